/*
 * Lookup tables turn the codes found in XER rows into values of the schedule model, and three
 * objects name the tables and columns that hold codes of activities, resources and projects. The
 * lookups accept any string as key, so a misspelt or unlisted code passes type checking and yields
 * undefined at run time. Some prefixes recur with other meanings, such as FT_ for floats and for
 * user fields, so a code has to be looked up in the table for its own column. Functions such as
 * codeNames index rows through a CodeTables object, which lets one routine serve all three kinds.
 */
import type {
  ActivityStatus,
  ActivityType,
  ConstraintType,
  DurationType,
  PercentType,
  RelationshipType,
} from '../../core/schedule/activity';
import type { ScheduleOptions } from '../../core/schedule/options';
import type { Assignment } from '../../core/schedule/resources';
import type { BudgetChange, CodeType, IndicatorColor, UdfDefinition, WbsNode } from '../../core/schedule/schedule';

/*
 * What the codes of XER files stand for. A code that is not listed takes the default of its reader; of several that
 * stand for one value, the first is written.
 */

export const activityTypes: Record<string, ActivityType> = {
  TT_Task: 'task',
  TT_Mile: 'milestone',
  TT_FinMile: 'finish-milestone',
  TT_LOE: 'loe',
  TT_WBS: 'wbs-summary',
  TT_Rsrc: 'resource-dependent',
};

export const activityStatuses: Record<string, ActivityStatus> = {
  TK_NotStart: 'not-started',
  TK_Active: 'in-progress',
  TK_Complete: 'complete',
};

export const linkTypes: Record<string, RelationshipType> = { PR_FS: 'FS', PR_SS: 'SS', PR_FF: 'FF', PR_SF: 'SF' };

/**
 * CS_MSO and CS_MANDSTART stay apart although both fix a start: in P6 a mandatory date holds even
 * against the logic of the network.
 */
export const constraintTypes: Record<string, ConstraintType> = {
  CS_MSOA: 'start-on-or-after',
  CS_MSOB: 'start-on-or-before',
  CS_MEOA: 'finish-on-or-after',
  CS_MEOB: 'finish-on-or-before',
  CS_MSO: 'start-on',
  CS_MEO: 'finish-on',
  CS_MANDSTART: 'mandatory-start',
  CS_MANDFIN: 'mandatory-finish',
  CS_ALAP: 'as-late-as-possible',
};

/**
 * N gives false but an unlisted code gives undefined, so a default has to be applied with ??; with
 * || an explicit N would be lost.
 */
export const flags: Record<string, boolean> = { Y: true, N: false };

export const floatTypes: Record<string, ScheduleOptions['floatType']> = {
  FT_FF: 'finish',
  FT_SS: 'start',
  FT_Min: 'smallest',
};

export const criticalPaths: Record<string, ScheduleOptions['criticalBy']> = {
  CT_TotFloat: 'float',
  CT_DrivPath: 'longest-path',
};

/**
 * The calendar decides how long a lag lasts: 24 hours end after one day around the clock, but take
 * three days of eight working hours.
 */
export const lagCalendars: Record<string, ScheduleOptions['lagCalendar']> = {
  rcal_Predecessor: 'predecessor',
  rcal_Successor: 'successor',
  rcal_24Hour: '24h',
  rcal_ProjDefault: 'project',
};

export const lagStarts: Record<string, ScheduleOptions['ssLagFrom']> = { Y: 'early-start', N: 'actual-start' };

export const resourceTypes: Record<string, 'labor' | 'equipment' | 'material'> = {
  RT_Labor: 'labor',
  RT_Equip: 'equipment',
  RT_Mat: 'material',
};

/**
 * The numbers rise as the priority falls, so an ascending sort puts PT_Top first.
 */
export const xerLevelingPriorities: Record<string, number> = {
  PT_Top: 1,
  PT_High: 2,
  PT_Normal: 3,
  PT_Low: 4,
  PT_Lowest: 5,
};

export const rateTypes: Record<string, number> = {
  COST_PER_QTY: 1,
  COST_PER_QTY2: 2,
  COST_PER_QTY3: 3,
  COST_PER_QTY4: 4,
  COST_PER_QTY5: 5,
};

/**
 * The order matters where types merge: with FT_INT ahead of FT_FLOAT_2_DECIMALS, number fields
 * would be written as integers.
 */
export const xerUserFieldTypes: Record<string, UdfDefinition['type']> = {
  FT_TEXT: 'text',
  FT_FLOAT_2_DECIMALS: 'number',
  FT_INT: 'number',
  FT_MONEY: 'cost',
  FT_START_DATE: 'date',
  FT_END_DATE: 'date',
  FT_STATICTYPE: 'indicator',
};

/**
 * The digit changes the meaning: UDF_G1 is Red while UDF_G is Green. UDF_G0 maps to an empty text,
 * which is a result and not a missing entry.
 */
export const indicatorColors: Record<string, IndicatorColor | ''> = {
  UDF_G0: '',
  UDF_G1: 'Red',
  UDF_G2: 'Yellow',
  UDF_G3: 'Green',
  UDF_G4: 'Blue',
  UDF_R: 'Red',
  UDF_Y: 'Yellow',
  UDF_G: 'Green',
  UDF_B: 'Blue',
};

export const codeScopes: Record<string, NonNullable<CodeType['scope']>> = {
  AS_Global: 'global',
  AS_EPS: 'eps',
  AS_Project: 'project',
};

export const accrualTypes: Record<string, string> = {
  CL_Uniform: 'Uniform Over Activity',
  CL_Start: 'Start of Activity',
  CL_End: 'End of Activity',
};

/**
 * CS_Rejected and CS_NotAppr become one status, so a change read as CS_NotAppr can't be told from
 * a rejected one afterwards.
 */
export const budgetStatuses: Record<string, BudgetChange['status']> = {
  CS_Appr: 'approved',
  CS_Pend: 'pending',
  CS_Rejected: 'not-approved',
  CS_NotAppr: 'not-approved',
};

export const wbsStatuses: Record<string, NonNullable<WbsNode['status']>> = {
  WS_Planned: 'planned',
  WS_Open: 'active',
  WS_Closed: 'inactive',
  WS_Whatif: 'what-if',
};

/**
 * ST_Rsrc is listed although its value is undefined, so that a search by value can still find a
 * code for an assignment without a source.
 */
export const rateSources: Record<string, Assignment['rateSource']> = {
  ST_Rsrc: undefined,
  ST_Role: 'role',
  ST_Custom: 'override',
};

export const percentTypes: Record<string, PercentType> = {
  CP_Drtn: 'duration',
  CP_Phys: 'physical',
  CP_Units: 'units',
};

export const xerDurationTypes: Record<string, DurationType> = {
  DT_FixedDrtn: 'fixed-duration-units-time',
  DT_FixedDUR2: 'fixed-duration-units',
  DT_FixedRate: 'fixed-units-time',
  DT_FixedQty: 'fixed-units',
};

/** The dates that few activities have, with their fields. */
export const progressDates = [
  ['expectedFinish', 'expect_end_date'],
  ['suspendDate', 'suspend_date'],
  ['resumeDate', 'resume_date'],
] as const;

/** The tables and fields of one kind of codes. */
export interface CodeTables {
  types: string;
  /**
   * This column must have the same name in the table of types and in that of values, since
   * codeNames reads both through it.
   */
  typeId: string;
  typeName: string;
  values: string;
  /**
   * The assignments are joined to the values by this same column name.
   */
  valueId: string;
  /**
   * Comes before the longer name wherever a value needs a text; codeNames falls back to the id
   * last.
   */
  shortName: string;
  name: string;
  /**
   * Holds the valueId of the value above, from which codesByPlace builds its tree.
   */
  parentId: string;
  /** The table that says who has which value. */
  assignments: string;
}

/**
 * codesReadTwice compares with this very object to decide whether names depend on the project, so
 * a copy with equal fields would be treated as another kind.
 */
export const activityCodeTables: CodeTables = {
  types: 'ACTVTYPE',
  typeId: 'actv_code_type_id',
  typeName: 'actv_code_type',
  values: 'ACTVCODE',
  valueId: 'actv_code_id',
  shortName: 'short_name',
  name: 'actv_code_name',
  parentId: 'parent_actv_code_id',
  assignments: 'TASKACTV',
};

/**
 * Column names follow no common pattern across the kinds, as short_name and rsrc_catg_short_name
 * show, so each is spelt out.
 */
export const resourceCodeTables: CodeTables = {
  types: 'RCATTYPE',
  typeId: 'rsrc_catg_type_id',
  typeName: 'rsrc_catg_type',
  values: 'RCATVAL',
  valueId: 'rsrc_catg_id',
  shortName: 'rsrc_catg_short_name',
  name: 'rsrc_catg_name',
  parentId: 'parent_rsrc_catg_id',
  assignments: 'RSRCRCAT',
};

export const projectCodeTables: CodeTables = {
  types: 'PCATTYPE',
  typeId: 'proj_catg_type_id',
  typeName: 'proj_catg_type',
  values: 'PCATVAL',
  valueId: 'proj_catg_id',
  shortName: 'proj_catg_short_name',
  name: 'proj_catg_name',
  parentId: 'parent_proj_catg_id',
  assignments: 'PROJPCAT',
};
