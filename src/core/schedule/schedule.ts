import type { Time } from '../../basics/time';
import type { WorkCalendar } from '../calendar/calendar';
import type { Activity, ActivityType, AgreedBudget, DurationType, PercentType, Relationship } from './activity';
import type { LevelingOptions, ScheduleOptions } from './options';
import type { Assignment, Resource, ResourceCurve, Role, WorkShift } from './resources';

/**
 * The open project as one value. It is never changed in place: an edit copies the record and the lists that lead
 * to what changed. Optional fields are absent when they carry nothing.
 */
export interface Schedule {
  /** Identity in the source; "multi" for several projects opened as one. */
  projectId: string;
  /** The Project ID that planners see. */
  projectCode: string;
  projectName: string;
  /** 1 to 10000; absent is 500. */
  strategicPriority?: number;
  projectStatus?: 'planned' | 'active' | 'inactive' | 'what-if';
  obsId?: string | null;
  /** The path in the enterprise structure, root first; each text is a node id and its name joined by "|". */
  eps?: string[];
  dataDate: Time | null;
  /**
   * Whether the data date is no status date: figures are told for it, but unfinished work does not wait for it. Only
   * projects from Microsoft Project can do without a status date, and those say always which of the two it is.
   */
  noStatusDate?: boolean;
  /** With `noStatusDate`: the file has a status date all the same, which put nothing off there. It is shown as such. */
  idleStatusDate?: boolean;
  /**
   * The data date that the last update left alone, as P6 still had an old one beside newer progress, and the working hours that had
   * been done there since that.
   */
  keptDataDate?: { date: Time | null; hoursSince: number };
  /** While several are open as one, each keeps its own. */
  earlierPlan?: EarlierPlan;
  plannedStart?: Time | null;
  mustFinishBy?: Time | null;
  scheduleFrom?: 'start' | 'finish';
  anticipatedStart?: Time | null;
  anticipatedFinish?: Time | null;
  newTaskMode?: 'manual' | 'auto';
  originalBudget?: number;
  /** The currency that the source names for its amounts, such as "AED". */
  currencyCode?: string;
  activities: Activity[];
  /** Without the project's own node: top nodes have no parent. */
  wbs: WbsNode[];
  relationships: Relationship[];
  calendars: WorkCalendar[];
  defaultCalendarId: string | null;
  resources: Resource[];
  assignments: Assignment[];
  roles?: Role[];
  shifts?: WorkShift[];
  curves?: ResourceCurve[];
  costAccounts?: CostAccount[];
  defaultCostAccountId?: string | null;
  obs?: ObsNode[];
  expenseCategories?: string[];
  registers?: Partial<Record<RegisterKind, RegisterRow[]>>;
  codeTypes?: CodeType[];
  resourceCodeTypes?: CodeType[];
  projectCodeTypes?: CodeType[];
  /** Project code values by the name of their code type. */
  projectCodes?: Record<string, string>;
  udfDefs?: UdfDefinition[];
  notebookTopics?: string[];
  stepTemplates?: StepTemplate[];
  budgetChanges?: BudgetChange[];
  fundingSources?: FundingSource[];
  funding?: FundingEntry[];
  spendingPlan?: SpendingPlanEntry[];
  riskMatrix?: RiskMatrix;
  baselines?: StoredBaseline[];
  /** The stored baselines shown as baselines 2 and 3. */
  compareBaselines?: { bl2?: string | null; bl3?: string | null };
  baselineInfo?: BaselineInfo;
  periods?: StoredPeriod[];
  financialPeriods?: FinancialPeriod[];
  projectDefaults?: ProjectDefaults;
  projectSettings?: ProjectSettings;
  scheduleOptions?: Partial<ScheduleOptions>;
  levelingOptions?: Partial<LevelingOptions>;
  /**
   * Present on a reflection: the stored project that it is a copy of, and what that was like, without the tables of its file.
   * Only a merge reads it. It is packed until then, as the project is copied, compared and stored far more often. After updates
   * from Microsoft Project, there is also what these would have made of it. A copy of a reflection knows whose that was.
   */
  reflectionOf?: {
    dbId: string;
    code: string;
    createdAt: string;
    asCopied?: string;
    asUpdated?: string;
    earlierIds?: string[];
  };
  /** Present while several projects are open as one. */
  projects?: ProjectMember[];
  externalRelationships?: ExternalRelationship[];
  /** The tables of the XER file that the project came from, so that it can be written back into them. */
  sourceXer?: XerTables | null;
  /** The tables of the XER file that was exported since, as P6 may have taken that in. Their records have the ids that they have here. */
  sentXer?: XerTables | null;
  /** The export before that, as P6 may have taken in this one. */
  sentBefore?: EarlierExport | null;
  sourceFormat?: 'xer' | 'mspdi' | 'p6-eppm' | 'p6-db';
  /** What its last file called it, if that was one from Microsoft Project. */
  calledInFile?: NamesInFile;
  /** What its files call it by the last update, but for names that they have from here. */
  namedByFiles?: NamesInFile;
  /** ISO text of its last update from a newer file, whose ids its records have since then. */
  updatedAt?: string;
  /** The Primavera P6 connection that the schedule came from. */
  p6Source?: { connectionId: string; kind: string };
}

/** What a file calls a project. A part is absent where no file has said it. */
export interface NamesInFile {
  code?: string;
  name?: string;
}

/** Table name to its rows, each a map of field name to text, in the order of the file. */
export type XerTables = Record<string, XerRow[]>;
export type XerRow = Record<string, string>;

/** An export as it differs from the next one, and the one before it. */
export interface EarlierExport {
  tables: Record<string, (XerRow | SharedRows)[]>;
  before?: EarlierExport;
  /** Whether there were others between this one and the next. */
  isApart?: boolean;
}

/** Rows that stand in the next export as well, from a place on. */
export interface SharedRows {
  from: number;
  count: number;
}

export interface WbsNode {
  id: string;
  parentId: string | null;
  code: string;
  name: string;
  /** Its place among what stands beside it, activities included as far as they have one. */
  seq: number;
  obsId?: string | null;
  originalBudget?: number;
  status?: 'planned' | 'active' | 'inactive' | 'what-if';
  anticipatedStart?: Time | null;
  anticipatedFinish?: Time | null;
  milestones?: WbsMilestone[];
  evTechnique?: 'activity-pct' | '0-100' | '50-50' | 'custom' | 'wbs-milestones';
  evCustomStartPct?: number;
}

export interface WbsMilestone {
  id: string;
  name: string;
  weight: number;
  done: boolean;
}

export interface CostAccount {
  id: string;
  parentId: string | null;
  code: string;
  name: string;
}

export interface ObsNode {
  id: string;
  parentId: string | null;
  name: string;
  description?: string;
}

export interface CodeType {
  name: string;
  /** What it was called before: what lies outside the project, such as filters, still names it so. */
  formerNames?: string[];
  /** What its XER file calls it, if it was renamed here. */
  nameInFile?: string;
  scope?: 'global' | 'eps' | 'project';
  epsNode?: string;
  values: CodeValue[];
}

export interface CodeValue {
  value: string;
  /** What its XER file calls it, if it was renamed here. */
  nameInFile?: string;
  description?: string;
  /** "#" and six hexadecimal digits. */
  color?: string;
}

/**
 * The data date that a project had before, and what had been recorded then. What its marks mean, "The road of one record" in
 * ARCHITECTURE.md tells.
 */
export interface EarlierPlan {
  dataDate: Time | null;
  noStatusDate?: boolean;
  /** How many activities were complete. */
  complete: number;
  /**
   * The working hours that were done and left then, by the ids of the activities that were under way, and whether it has been
   * told since what is left.
   */
  underWay: Record<string, { done: number; left: number; isTold?: true }>;
  /** The actual finishes that lay ahead then, by the ids of their activities. */
  ahead?: Record<string, Time>;
  /**
   * When work began, and how many hours of it were done, by the ids of its activities. Its planners count it only once it is
   * complete, so these say that they have not begun.
   */
  uncounted?: Record<string, { start: Time; done: number }>;
  isClosed?: true;
  isPutOff?: boolean;
  isOver?: true;
}

export interface UdfDefinition {
  name: string;
  /** As those of a code type. */
  formerNames?: string[];
  type: 'text' | 'number' | 'cost' | 'date' | 'indicator';
  formula?: string;
  indicatorRule?: IndicatorRule;
}

export type IndicatorColor = 'Red' | 'Yellow' | 'Green' | 'Blue';

/** Decides the colour of an indicator field: the first rule that holds for the value of a column. */
export interface IndicatorRule {
  field: string;
  rules: { op: '<' | '<=' | '=' | '>=' | '>'; value: number; color: IndicatorColor }[];
  otherwise?: IndicatorColor;
}

export type RegisterKind = 'issues' | 'risks' | 'documents' | 'expenses' | 'thresholds';

/** A row of a register, its texts by column title. */
export interface RegisterRow {
  id: string;
  activityId: string | null;
  values: Record<string, string>;
  /** The account of an expense, as long as its text "Cost Account" is that account's. */
  costAccountId?: string;
  history?: { at: string; text: string }[];
  responsePlan?: ResponseStep[];
  description?: string;
  links?: { activities?: string[]; wbs?: string[] };
  reviews?: DocumentReview[];
}

export interface ResponseStep {
  id: string;
  step: string;
  owner: string;
  start: Time | null;
  finish: Time | null;
  cost: number;
  status: 'proposed' | 'sanctioned' | 'rejected' | 'done';
}

export interface DocumentReview {
  at: string;
  by: string;
  decision: string;
  comment: string;
}

/** What was agreed on activities when a baseline was taken; `baselines.ts` finds it. */
export interface Agreement {
  /** Start and finish by the Activity ID of then. */
  dates: Record<string, [Time | null, Time | null]>;
  /** The Activity IDs of then by the ids of the activities, which may have others by now. */
  ids: Record<string, string>;
  /** What the activities were to cost and to take, by the Activity IDs of then. */
  budgets?: Record<string, AgreedBudget>;
}

export interface StoredBaseline extends Agreement {
  id: string;
  name: string;
  createdAt: string;
  dataDate: Time | null;
  /** Where it was taken of several that were open as one: their own data dates, by the keys of those that it has a part of. */
  dataDates?: Record<string, Time | null>;
}

/** The baseline in force, whose dates and budgets stand with the activities. */
export interface BaselineInfo {
  name: string;
  dataDate: Time | null;
  /** The stored baseline that it is; absent for one from a file, or of the plan as it was. */
  baselineId?: string;
  assignedAt: string;
  matched: number;
  missing: number;
  /** What it says of activities that are gone: an update may bring them back. */
  leftOver?: Agreement;
}

export interface StoredPeriod {
  id: string;
  date: Time;
  name: string;
  /** Actuals by activity id. */
  actuals: Record<string, PeriodActuals>;
}

/** What had been done on an activity by the end of a period. */
export interface PeriodActuals {
  pct: number;
  actualCost: number;
  /** Those of labour. */
  actualUnits: number;
  /** The hours of equipment. Absent where there were none, and in what earlier builds have stored. */
  equipmentUnits?: number;
  /** When it had begun and ended. Absent where it had not, and in what earlier builds have stored. */
  actualStart?: Time;
  actualFinish?: Time;
  /** Its earned value in hours of labour and in money. Absent where there was none, and in what earlier builds have stored. */
  earned?: UnitsAndCost;
  /** What of it belongs to each assignment and each expense, by their ids. Absent in what earlier builds have stored. */
  assignments?: Record<string, UnitsAndCost>;
  expenses?: Record<string, number>;
  /** What was stored, once somebody has entered another percentage or other sums: each part goes along with those. */
  asStored?: Pick<PeriodActuals, 'actualCost' | 'actualUnits' | 'earned'> & { pct?: number };
}

export interface UnitsAndCost {
  units: number;
  cost: number;
}

export interface FinancialPeriod {
  id: string;
  name: string;
  start: Time;
  finish: Time;
}

export interface BudgetChange {
  id: string;
  wbsId: string | null;
  date: Time;
  amount: number;
  reason: string;
  responsible: string;
  status: 'pending' | 'approved' | 'not-approved';
}

export interface FundingSource {
  id: string;
  parentId: string | null;
  name: string;
  description?: string;
}

export interface FundingEntry {
  id: string;
  wbsId: string | null;
  sourceId: string;
  amount: number;
}

export interface SpendingPlanEntry {
  wbsId: string | null;
  /** "yyyy-mm" */
  month: string;
  spending: number;
  benefit?: number;
}

export interface StepTemplate {
  name: string;
  steps: { name: string; weight: number }[];
}

/** The scales of risk scoring. Levels are ordered; `scores` goes by probability level, then impact level. */
export interface RiskMatrix {
  probability: { label: string; from: number }[];
  impact: { label: string; scheduleDays: number; cost: number }[];
  scores: number[][];
  /** The lowest scores of the bands "high" and "medium". */
  high: number;
  medium: number;
}

export interface ProjectDefaults {
  durationType?: DurationType;
  pctType?: PercentType;
  activityType?: ActivityType;
  calendarId?: string | null;
  durationDays?: number;
  idPrefix?: string;
  idSuffix?: number;
  idIncrement?: number;
  incrementFromSelected?: boolean;
}

export interface ProjectSettings {
  wbsSeparator?: string;
  fiscalYearStartMonth?: number;
  evBaseline?: 'project' | 'bl2' | 'bl3';
  currency?: string;
}

/** A stored version that work goes on from. */
export interface StoredCopy {
  /** Where alone the id and the version count: other work may be stored under them elsewhere. */
  place: string;
  id: string;
  /** 0 where none is known, as long as the answer to a first save is missing. */
  version: number;
  /** ISO text; empty when not known. A place that is set back counts the same versions again, but at other times. */
  savedAt?: string;
}

/** One of several projects opened as one. Its activities, WBS nodes and links carry ids that begin with its key. */
export interface ProjectMember {
  key: string;
  /** At most one for each place; that of the place in use comes first. */
  copies: readonly StoredCopy[];
  code: string;
  name: string;
  rest: Partial<Schedule>;
}

/** A link into this project from an activity of another stored project, which it names, as that may not be open. */
export interface ExternalRelationship extends Omit<Relationship, 'id' | 'predecessorId'> {
  /** That of its row in the XER file of this project; none if the link was made here. */
  id?: string;
  predecessorProject: string;
  predecessorCode: string;
  /** What tells the predecessor when it is called otherwise; absent until both projects have been saved together. */
  predecessor?: {
    /** The id that its project is stored under, and its own id there. */
    projectId: string;
    activityId: string;
    /** What the file of its project calls it, if not as here: an update brings that back. */
    codeInFile?: string;
  };
}
