/*
 * Builds yes-or-no checks from small combinators and sets them out by field name in tables that
 * follow the types of a schedule. A record check hands each named field to its own check, and one
 * failure makes the whole answer false without telling which field it was. isSoundProject answers
 * for the fields beside the lists, the tables of record fields for what is in the lists and
 * registers. Only filing consists of shapes, which pass over what is malformed instead of refusing
 * it. The types tie the tables to the schedule: a new field without a check does not compile,
 * unless it is a flag.
 */
import { each } from '../basics/grouping';
import { aNumberFrom, aText, isRecord, listOf, recordOf, type Shape, valuesOf } from '../basics/shapes';
import { anEpsPath } from '../core/company/eps-path';
import { activityTypeChoices, constraintTypeOptions, relationshipTypes } from '../core/schedule/activity';
import type { LevelingOptions, ScheduleOptions } from '../core/schedule/options';
import type { RegisterRow, Schedule } from '../core/schedule/schedule';

/*
 * What a stored schedule has to hold, so that no computation and no screen stumbles over it.
 */

/** Says whether a value is sound as a whole. A `Shape` would leave out what is not, and with it somebody's work. */
export type Check = (value: unknown) => boolean;

/** One for each field of a record, so that none is forgotten. Flags need none: whatever stands there is true or false. */
type Checks<Item> = { [Field in keyof Item as Item[Field] extends boolean | undefined ? never : Field]-?: Check };

/** The fields of a schedule that hold a list of records. */
type RecordList = {
  /**
   * NonNullable lets an optional list count as well. A field of any other kind becomes never and
   * drops out of the union; a list of plain texts such as expenseCategories is no object[] and so
   * stays with isSoundProject.
   */
  [Field in keyof Schedule]-?: NonNullable<Schedule[Field]> extends object[] ? Field : never;
}[keyof Schedule];

/**
 * The [number] takes the type of one record out of its list, so the compiler asks for a check for
 * each field of that record.
 */
type RecordChecks<List extends RecordList> = { [Name in List]: Checks<NonNullable<Schedule[Name]>[number]> };

/**
 * The lists named here belong in recordFields; optionalRecordFields takes the remaining ones
 * through Exclude. Each list therefore has its checks in exactly one of the two tables, and adding
 * a name here means moving its entry.
 */
type UsualList = 'activities' | 'relationships' | 'wbs' | 'calendars' | 'resources' | 'assignments';

/**
 * Asks for the type alone, so an empty text passes, even where a field is required.
 */
const isText: Check = (value) => typeof value === 'string';
/** A JSON text can hold 1e999, which is read as Infinity and would spread into every sum. */
const isNumber: Check = (value) => Number.isFinite(value);
/** Within what a date can be. */
const isTime: Check = (value) => typeof value === 'number' && Math.abs(value) <= 8.64e15;

/**
 * The loose comparison with null also catches undefined, so a missing field and a null count
 * alike, while 0, '' and false still go to the check. Where it is placed matters: around isListOf
 * it allows the list to be absent, inside isListOf it allows null entries.
 */
const optional =
  (check: Check): Check =>
  (value) =>
    value == null || check(value);
/**
 * An empty list passes, since there is no entry to fail; one unsound entry makes the whole list
 * unsound.
 */
const isListOf =
  (check: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(check);
/**
 * Walks the expected fields, not those of the value: unknown extra fields pass unnoticed, and a
 * missing one reaches its check as undefined. With { label: isText, from: isNumber }, the value {
 * label: 'Low' } fails because undefined is no number; only a check wrapped in optional would let
 * it through.
 */
const isRecordOf =
  (fields: Record<string, Check>): Check =>
  (value) =>
    isRecord(value) && Object.entries(fields).every(([field, check]) => check(value[field]));
/**
 * The comparison is exact, upper and lower case included. The cast only satisfies the compiler: a
 * number or null simply matches none of the values.
 */
const isOneOf =
  (values: readonly string[]): Check =>
  (value) =>
    values.includes(value as string);

/**
 * The counterpart of isRecordOf for records whose keys are not known beforehand, such as ids: the
 * keys are not looked at, each value goes through the same check, and an empty map passes.
 */
const isMapOf =
  (check: Check): Check =>
  (value) =>
    isRecord(value) && Object.values(value).every(check);

/** Texts by name, as activity codes and user fields keep them. */
const isTexts = isMapOf(optional(isText));

/**
 * Each span has to be exactly two finite numbers: [[8, 12], [13, 17]] passes, [[8]] and [[8,
 * null]] do not. An empty list passes too, so a calendar day can be without spans.
 */
const isSpans = isListOf((span) => Array.isArray(span) && span.length === 2 && span.every(isNumber));

/**
 * Spread both into the holder of the rates and into each entry of its list of rates, so a change
 * here reaches both. Single prices may be null: [50, null, 60] passes and the third price keeps
 * its position.
 */
const rateFields = { prices: optional(isListOf(optional(isNumber))), maxUnitsPerHour: optional(isNumber) };

/** What resources and roles have alike. */
const rateHolderFields = {
  ...rateFields,
  pricePerUnit: optional(isNumber),
  rates: optional(isListOf(isRecordOf({ ...rateFields, from: isTime, pricePerUnit: isNumber }))),
};

/**
 * The helper each gives several names the same check, here { cost, work, labor }. Any of the three
 * may be missing, so {} is a sound budget.
 */
const isBudget = isRecordOf(each(optional(isNumber), 'cost', 'work', 'labor'));
/**
 * Shared by the baselines and by leftOver in baselineInfo. The map of dates has to be there,
 * though its entries, and single dates within an entry, may be null. leftOver names ids again
 * after the spread, and as the later key wins, ids are required there and optional in a baseline.
 */
const agreementFields = {
  dates: isMapOf(optional(isListOf(optional(isTime)))),
  ids: optional(isTexts),
  budgets: optional(isMapOf(isBudget)),
};
/**
 * Kept as a table of fields, not as a finished check, so that it can be spread into both the
 * period's actuals and their asStored record.
 */
const periodSums = each(isNumber, 'actualCost', 'actualUnits');
/**
 * Both numbers are required: where nothing was done, a 0 has to be written, as null fails.
 */
const isUnitsAndCost = isRecordOf(each(isNumber, 'units', 'cost'));
/**
 * The percentage and the two sums are required, the rest may be missing. The maps differ in what
 * they hold: assignments a pair of units and cost for each key, expenses a bare number. Within
 * asStored even the percentage may be absent, but the sums may not.
 */
const isPeriodActuals = isRecordOf({
  pct: isNumber,
  ...periodSums,
  equipmentUnits: optional(isNumber),
  ...each(optional(isTime), 'actualStart', 'actualFinish'),
  earned: optional(isUnitsAndCost),
  assignments: optional(isMapOf(isUnitsAndCost)),
  expenses: optional(isMapOf(isNumber)),
  asStored: optional(isRecordOf({ ...periodSums, pct: optional(isNumber), earned: optional(isUnitsAndCost) })),
});

/**
 * One table for the code types of activities, resources and projects, so a stricter check here
 * applies to three lists at once. The list of values is required but may be empty, and each entry
 * needs only its value.
 */
const codeTypeFields = {
  name: isText,
  formerNames: optional(isListOf(isText)),
  ...each(optional(isText), 'nameInFile', 'epsNode'),
  scope: optional(isOneOf(['global', 'eps', 'project'])),
  values: isListOf(isRecordOf({ value: isText, ...each(optional(isText), 'nameInFile', 'description', 'color') })),
};

/**
 * Rows by table name. A row only has to be a record: its fields are not looked into, and a table
 * without rows passes.
 */
const isXerTables = isMapOf(isListOf(isRecord));
/**
 * Refers to itself, as an export can hold the one before it. The check is put together inside the
 * function, on each call; built directly, it would read the constant before it has a value and
 * throw when the module loads. The descent ends at the export whose before is null or missing, and
 * each one on the way needs its own tables.
 */
const isEarlierExport: Check = (value) => isRecordOf({ tables: isXerTables, before: optional(isEarlierExport) })(value);

/** Whether what a schedule holds beside its lists of records is sound. */
export const isSoundProject = isRecordOf({
  ...each(isText, 'projectCode', 'projectName'),
  ...each(optional(isTime), 'dataDate', 'plannedStart', 'mustFinishBy', 'anticipatedStart', 'anticipatedFinish'),
  ...each(optional(isText), 'projectId', 'projectStatus', 'obsId', 'scheduleFrom', 'newTaskMode', 'currencyCode'),
  ...each(optional(isText), 'defaultCalendarId', 'defaultCostAccountId', 'sourceFormat', 'updatedAt'),
  originalBudget: optional(isNumber),
  ...each(optional(isListOf(isText)), 'expenseCategories', 'notebookTopics'),
  registers: optional(isRecord),
  riskMatrix: optional(
    isRecordOf({
      probability: isListOf(isRecordOf({ label: isText, from: isNumber })),
      impact: isListOf(isRecordOf({ label: isText, scheduleDays: isNumber, cost: isNumber })),
      scores: isListOf(isListOf(isNumber)),
      high: isNumber,
      medium: isNumber,
    }),
  ),
  compareBaselines: optional(isRecordOf(each(optional(isText), 'bl2', 'bl3'))),
  baselineInfo: optional(
    isRecordOf({
      ...each(optional(isText), 'name', 'assignedAt', 'baselineId'),
      dataDate: optional(isTime),
      ...each(optional(isNumber), 'matched', 'missing'),
      leftOver: optional(isRecordOf({ ...agreementFields, ids: isTexts })),
    }),
  ),
  earlierPlan: optional(
    isRecordOf({
      dataDate: optional(isTime),
      complete: isNumber,
      underWay: isMapOf(isRecordOf(each(isNumber, 'done', 'left'))),
      ahead: optional(isMapOf(isTime)),
      uncounted: optional(isMapOf(isRecordOf({ start: isTime, done: isNumber }))),
    }),
  ),
  projectDefaults: optional(
    isRecordOf({
      ...each(optional(isText), 'durationType', 'pctType', 'activityType', 'calendarId', 'idPrefix'),
      ...each(optional(isNumber), 'durationDays', 'idSuffix', 'idIncrement'),
    }),
  ),
  projectSettings: optional(
    isRecordOf({
      ...each(optional(isText), 'wbsSeparator', 'evBaseline', 'currency'),
      fiscalYearStartMonth: optional(isNumber),
    }),
  ),
  p6Source: optional(isRecordOf(each(optional(isText), 'connectionId', 'kind'))),
  ...each(optional(isRecordOf(each(optional(isText), 'code', 'name'))), 'calledInFile', 'namedByFiles'),
  keptDataDate: optional(isRecordOf({ date: optional(isTime), hoursSince: isNumber })),
  ...each(optional(isXerTables), 'sourceXer', 'sentXer'),
  sentBefore: optional(isEarlierExport),
  scheduleOptions: optional(
    isRecordOf({
      outOfSequence: optional(isOneOf(['retained-logic', 'progress-override', 'actual-dates'])),
      floatType: optional(isOneOf(['finish', 'start', 'smallest'])),
      criticalBy: optional(isOneOf(['float', 'longest-path'])),
      criticalFloatHours: optional(isNumber),
      ...each(optional(isText), 'ssLagFrom', 'lagCalendar', 'floatBasis'),
      floatPaths: optional(isRecordOf({ endActivityId: optional(isText), count: optional(isNumber) })),
    } satisfies Checks<ScheduleOptions>),
  ),
  levelingOptions: optional(
    isRecordOf({
      priority: optional(isText),
      priorities: optional(isListOf(isRecordOf({ field: isText }))),
      resourceIds: optional(isListOf(isText)),
    } satisfies Checks<LevelingOptions>),
  ),
} satisfies Checks<Omit<Schedule, RecordList | keyof typeof filing>>);

/** What sorts a project among others. It can do without, so what is malformed there is passed over. */
export const filing = {
  eps: anEpsPath,
  projectCodes: valuesOf(aText),
  strategicPriority: aNumberFrom(0, 10_000),
  reflectionOf: recordOf<NonNullable<Schedule['reflectionOf']>>(
    { dbId: aText, code: aText, createdAt: aText, asCopied: aText, asUpdated: aText, earlierIds: listOf(aText) },
    ['dbId', 'code', 'createdAt'],
  ),
} satisfies Partial<Record<keyof Schedule, Shape<unknown>>>;

/** What records count as when a file says nothing of it, be it by a null: lists and maps are then absent. */
export const usualCalendar = { workdays: undefined, exceptionNames: undefined };
/**
 * rateHolderFields lets both of these be null or missing. A price of 0 can be calculated with,
 * whereas undefined would turn a product into NaN.
 */
export const usualRole = { pricePerUnit: 0, rates: undefined };
/**
 * Takes the price and the rates from usualRole, so a new default there holds for resources too.
 * Type and unit are optional in recordFields, which is why they need a value here.
 */
export const usualResource = { ...usualRole, type: 'labor', unit: 'h', roleIds: undefined };
/**
 * The checks of an assignment let each of these six be null or missing; with 0 in their place,
 * sums over assignments stay numbers.
 */
export const noWork = { budgetQty: 0, actualQty: 0, remainingQty: 0, budgetCost: 0, actualCost: 0, remainingCost: 0 };

/**
 * The options are pairs that start with the type, and only that first part is compared. The date
 * may be missing whatever the type is. Used for both the first and the secondary constraint of an
 * activity.
 */
const isConstraint = isRecordOf({ type: isOneOf(constraintTypeOptions.map(([type]) => type)), date: optional(isTime) });

/** The fields that an activity may lack in a file; in an open schedule they are then null. */
export const nullableFields = {
  ...each(optional(isText), 'wbsId', 'calendarId'),
  ...each(optional(isTime), 'start', 'finish', 'baselineStart', 'baselineFinish', 'actualStart', 'actualFinish'),
  ...each(optional(isNumber), 'originalDurationHours', 'remainingDurationHours', 'totalFloatHours'),
  constraint: optional(isConstraint),
};

/** What a link holds, wherever it comes from. */
const linkFields = {
  successorId: isText,
  type: isOneOf(relationshipTypes),
  lagHours: isNumber,
  freeFloatHours: optional(isNumber),
};

/** What the records of the lists that every screen reads have to hold. */
export const recordFields: RecordChecks<UsualList> = {
  activities: {
    ...each(isText, 'id', 'code', 'name'),
    type: isOneOf(activityTypeChoices.map(([type]) => type)),
    status: isOneOf(['not-started', 'in-progress', 'complete']),
    percentComplete: isNumber,
    codes: isTexts,
    ...each(optional(isTexts), 'userFields', 'notebook'),
    ...each(optional(isText), 'pctType', 'durationType', 'taskMode', 'notes', 'projectId', 'mspName'),
    ...each(optional(isNumber), 'seq', 'levelingPriority', 'priority', 'physicalPercent', 'mspUid'),
    ...each(optional(isNumber), 'freeFloatHours', 'floatPath', 'floatPathOrder', 'leveledDelayHours'),
    ...each(optional(isTime), 'lateStart', 'lateFinish', 'expectedFinish', 'suspendDate', 'resumeDate', 'deadline'),
    secondaryConstraint: optional(isConstraint),
    baselineBudget: optional(isBudget),
    steps: optional(isListOf(isRecordOf({ name: optional(isText), ...each(isNumber, 'pct', 'weight') }))),
    splits: optional(isListOf(isRecordOf(each(isNumber, 'at', 'gap')))),
    ...nullableFields,
  },
  relationships: { ...each(isText, 'id', 'predecessorId'), ...linkFields },
  wbs: {
    ...each(isText, 'id', 'code', 'name'),
    seq: isNumber,
    ...each(optional(isText), 'parentId', 'obsId', 'status', 'evTechnique'),
    ...each(optional(isNumber), 'originalBudget', 'evCustomStartPct'),
    ...each(optional(isTime), 'anticipatedStart', 'anticipatedFinish'),
    milestones: optional(isListOf(isRecordOf({ name: optional(isText), weight: isNumber }))),
  },
  calendars: {
    ...each(isText, 'id', 'name'),
    week: isListOf(isSpans),
    holidays: isListOf(isTime),
    workdays: optional(isListOf(isRecordOf({ date: isTime, spans: isSpans }))),
    exceptionNames: optional(isTexts),
    hoursPerDay: isNumber,
  },
  resources: {
    ...each(isText, 'id', 'code', 'name'),
    ...each(optional(isText), 'type', 'unit', 'shiftId', 'calendarId', 'group', 'email', 'accrueAt'),
    codes: optional(isTexts),
    ...rateHolderFields,
    ...each(optional(isNumber), 'overtimeRate', 'costPerUse'),
    roleIds: optional(isListOf(isText)),
  },
  assignments: {
    ...each(isText, 'id', 'activityId', 'resourceId'),
    ...each(optional(isNumber), 'budgetQty', 'actualQty', 'remainingQty', 'budgetCost', 'actualCost', 'remainingCost'),
    ...each(optional(isNumber), 'remainingPerHour', 'pacedDurationHours', 'rateType', 'priceOverride', 'units'),
    ...each(optional(isText), 'roleId', 'curveId', 'costAccountId', 'rateSource'),
    buckets: optional(isListOf(isRecordOf({ start: isTime, finish: isTime, qty: isNumber }))),
    bucketsFrom: optional(isTime),
    doneBefore: optional(isRecordOf(each(isNumber, 'hours', 'qty', 'cost'))),
    workMarks: optional(isListOf(isRecordOf({ date: isTime, ...each(isNumber, 'qty', 'cost') }))),
    openBudget: optional(isRecordOf(each(isNumber, 'qty', 'cost'))),
  },
};

/** Lists that a schedule may lack, with what would stop the computations that read them. */
export const optionalRecordFields: RecordChecks<Exclude<RecordList, UsualList>> = {
  roles: { ...each(isText, 'id', 'code', 'name'), ...rateHolderFields, responsibilities: optional(isText) },
  shifts: { id: isText, name: optional(isText), periods: isListOf(isRecordOf(each(isNumber, 'start', 'maxUnits'))) },
  curves: { ...each(isText, 'id', 'name'), values: isListOf(isNumber) },
  costAccounts: { ...each(isText, 'id', 'code'), ...each(optional(isText), 'parentId', 'name') },
  obs: { ...each(isText, 'id', 'name'), ...each(optional(isText), 'parentId', 'description') },
  codeTypes: codeTypeFields,
  resourceCodeTypes: codeTypeFields,
  projectCodeTypes: codeTypeFields,
  udfDefs: {
    name: isText,
    formerNames: optional(isListOf(isText)),
    ...each(optional(isText), 'type', 'formula'),
    indicatorRule: optional(isRecordOf({ field: isText, rules: isListOf(isRecord) })),
  },
  stepTemplates: { name: isText, steps: isListOf(isRecord) },
  budgetChanges: {
    amount: isNumber,
    ...each(isText, 'id', 'reason', 'responsible', 'status'),
    wbsId: optional(isText),
    date: isTime,
  },
  fundingSources: { ...each(isText, 'id', 'name'), ...each(optional(isText), 'parentId', 'description') },
  funding: { ...each(isText, 'id', 'sourceId'), wbsId: optional(isText), amount: isNumber },
  spendingPlan: { wbsId: optional(isText), month: isText, spending: isNumber, benefit: optional(isNumber) },
  baselines: {
    ...each(isText, 'id', 'name'),
    createdAt: optional(isText),
    dataDate: optional(isTime),
    dataDates: optional(isMapOf(optional(isTime))),
    ...agreementFields,
  },
  periods: { ...each(isText, 'id', 'name'), date: isTime, actuals: isMapOf(isPeriodActuals) },
  financialPeriods: { ...each(isText, 'id', 'name'), ...each(isTime, 'start', 'finish') },
  projects: {
    ...each(isText, 'key', 'code'),
    name: optional(isText),
    copies: optional(Array.isArray),
    rest: isRecord,
  },
  externalRelationships: {
    ...each(isText, 'predecessorProject', 'predecessorCode'),
    id: optional(isText),
    predecessor: optional(isRecordOf({ ...each(isText, 'projectId', 'activityId'), codeInFile: optional(isText) })),
    ...linkFields,
  },
};

/**
 * The dates of a step may still be open, but its cost has to be a finite number, 0 included. The
 * status may be any text, unlike that of an activity, which is held to three words.
 */
const isResponseStep = isRecordOf({
  ...each(isText, 'id', 'step', 'owner', 'status'),
  ...each(optional(isTime), 'start', 'finish'),
  cost: isNumber,
});

/** The rows of all registers. */
export const registerRowFields: Checks<RegisterRow> = {
  id: isText,
  ...each(optional(isText), 'activityId', 'costAccountId', 'description'),
  values: isTexts,
  history: optional(isListOf(isRecordOf({ at: isText, text: isText }))),
  responsePlan: optional(isListOf(isResponseStep)),
  links: optional(isRecordOf({ activities: optional(isListOf(isText)), wbs: optional(isListOf(isText)) })),
  reviews: optional(isListOf(isRecordOf({ at: isText, by: isText, decision: isText, comment: optional(isText) }))),
};
