import { aNumberFrom, aText, isRecord, recordOf as recordShape, type Shape } from '../basics/shapes';
import { anEpsPath } from '../core/company/eps-path';
import { activityTypeChoices, constraintTypeOptions, relationshipTypes } from '../core/schedule/activity';
import type { LevelingOptions, ScheduleOptions } from '../core/schedule/options';
import type { RegisterRow, Schedule } from '../core/schedule/schedule';

/*
 * What a stored schedule has to hold, so that no computation and no screen stumbles over it.
 */

export type Check = (value: unknown) => boolean;

/** One for each field of a record, so that none is forgotten. Flags need none: whatever stands there is true or false. */
type Checks<Item> = { [Field in keyof Item as Item[Field] extends boolean | undefined ? never : Field]-?: Check };

/** The fields of a schedule that hold a list of records. */
type RecordList = {
  [Field in keyof Schedule]-?: NonNullable<Schedule[Field]> extends object[] ? Field : never;
}[keyof Schedule];

type RecordChecks<List extends RecordList> = { [Name in List]: Checks<NonNullable<Schedule[Name]>[number]> };

type UsualList = 'activities' | 'relationships' | 'wbs' | 'calendars' | 'resources' | 'assignments';

const isText: Check = (value) => typeof value === 'string';
/** A JSON text can hold 1e999, which is read as Infinity and would spread into every sum. */
const isNumber: Check = (value) => Number.isFinite(value);
/** Within what a date can be. */
const isTime: Check = (value) => typeof value === 'number' && Math.abs(value) <= 8.64e15;

const optional =
  (check: Check): Check =>
  (value) =>
    value == null || check(value);
const listOf =
  (check: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(check);
const recordOf =
  (fields: Record<string, Check>): Check =>
  (value) =>
    isRecord(value) && Object.entries(fields).every(([field, check]) => check(value[field]));
const oneOf =
  (values: readonly string[]): Check =>
  (value) =>
    values.includes(value as string);

const mapOf =
  (check: Check): Check =>
  (value) =>
    isRecord(value) && Object.values(value).every(check);
const each = <Field extends string>(check: Check, ...fields: Field[]) =>
  Object.fromEntries(fields.map((field) => [field, check])) as Record<Field, Check>;

/** Texts by name, as activity codes and user fields keep them. */
const isTexts = mapOf(optional(isText));

const isSpans = listOf((span) => Array.isArray(span) && span.length === 2 && span.every(isNumber));

const rateFields = { prices: optional(listOf(optional(isNumber))), maxUnitsPerHour: optional(isNumber) };

/** What resources and roles have alike. */
const rateHolderFields = {
  ...rateFields,
  pricePerUnit: optional(isNumber),
  rates: optional(listOf(recordOf({ ...rateFields, from: isTime, pricePerUnit: isNumber }))),
};

const isDates = listOf(optional(isTime));
const isPeriodActuals = recordOf({ pct: isNumber, actualCost: isNumber, actualUnits: isNumber });

const codeTypeFields = {
  name: isText,
  ...each(optional(isText), 'nameInFile', 'epsNode'),
  scope: optional(oneOf(['global', 'eps', 'project'])),
  values: listOf(recordOf({ value: isText, ...each(optional(isText), 'nameInFile', 'description', 'color') })),
};

/** Whether what a schedule holds beside its lists of records is sound. */
export const isSoundProject = recordOf({
  ...each(isText, 'projectCode', 'projectName'),
  ...each(optional(isTime), 'dataDate', 'plannedStart', 'mustFinishBy', 'anticipatedStart', 'anticipatedFinish'),
  ...each(optional(isText), 'projectId', 'projectStatus', 'obsId', 'scheduleFrom', 'newTaskMode', 'currencyCode'),
  ...each(optional(isText), 'defaultCalendarId', 'defaultCostAccountId', 'sourceFormat'),
  originalBudget: optional(isNumber),
  ...each(optional(listOf(isText)), 'expenseCategories', 'notebookTopics'),
  registers: optional(isRecord),
  riskMatrix: optional(
    recordOf({
      probability: listOf(recordOf({ label: isText, from: isNumber })),
      impact: listOf(recordOf({ label: isText, scheduleDays: isNumber, cost: isNumber })),
      scores: listOf(listOf(isNumber)),
      high: isNumber,
      medium: isNumber,
    }),
  ),
  compareBaselines: optional(recordOf(each(optional(isText), 'bl2', 'bl3'))),
  baselineInfo: optional(
    recordOf({
      ...each(optional(isText), 'name', 'assignedAt'),
      dataDate: optional(isTime),
      ...each(optional(isNumber), 'matched', 'missing'),
    }),
  ),
  projectDefaults: optional(
    recordOf({
      ...each(optional(isText), 'durationType', 'pctType', 'activityType', 'calendarId', 'idPrefix'),
      ...each(optional(isNumber), 'durationDays', 'idSuffix', 'idIncrement'),
    }),
  ),
  projectSettings: optional(
    recordOf({
      ...each(optional(isText), 'wbsSeparator', 'evBaseline', 'currency'),
      fiscalYearStartMonth: optional(isNumber),
    }),
  ),
  p6Source: optional(recordOf(each(optional(isText), 'connectionId', 'kind'))),
  sourceXer: optional(mapOf(listOf(isRecord))),
  scheduleOptions: optional(
    recordOf({
      outOfSequence: optional(oneOf(['retained-logic', 'progress-override', 'actual-dates'])),
      floatType: optional(oneOf(['finish', 'start', 'smallest'])),
      criticalBy: optional(oneOf(['float', 'longest-path'])),
      criticalFloatHours: optional(isNumber),
      ...each(optional(isText), 'ssLagFrom', 'lagCalendar', 'floatBasis'),
      floatPaths: optional(recordOf({ endActivityId: optional(isText), count: optional(isNumber) })),
    } satisfies Checks<ScheduleOptions>),
  ),
  levelingOptions: optional(
    recordOf({
      priority: optional(isText),
      priorities: optional(listOf(recordOf({ field: isText }))),
      resourceIds: optional(listOf(isText)),
    } satisfies Checks<LevelingOptions>),
  ),
} satisfies Checks<Omit<Schedule, RecordList | keyof typeof filing>>);

/** What sorts a project among others. It can do without, so what is malformed there is passed over. */
export const filing = {
  eps: anEpsPath,
  projectCodes: (value) =>
    isRecord(value) ? Object.fromEntries(Object.entries(value).filter(([, code]) => isText(code))) : undefined,
  strategicPriority: aNumberFrom(0, 10_000),
  reflectionOf: recordShape({ dbId: aText, code: aText, createdAt: aText }, ['dbId', 'code', 'createdAt']),
} satisfies Partial<Record<keyof Schedule, Shape<unknown>>>;

/** What records count as when a file says nothing of it, be it by a null: lists and maps are then absent. */
export const usualCalendar = { workdays: undefined, exceptionNames: undefined };
export const usualRole = { pricePerUnit: 0, rates: undefined };
export const usualResource = { ...usualRole, type: 'labor', unit: 'h', roleIds: undefined };
export const noWork = { budgetQty: 0, actualQty: 0, remainingQty: 0, budgetCost: 0, actualCost: 0, remainingCost: 0 };

const isConstraint = recordOf({ type: oneOf(constraintTypeOptions.map(([type]) => type)), date: optional(isTime) });

/** The fields that an activity may lack in a file; in an open schedule they are then null. */
export const nullableFields = {
  ...each(optional(isText), 'wbsId', 'calendarId'),
  ...each(optional(isTime), 'start', 'finish', 'baselineStart', 'baselineFinish', 'actualStart', 'actualFinish'),
  ...each(optional(isNumber), 'originalDurationHours', 'remainingDurationHours', 'totalFloatHours'),
  constraint: optional(isConstraint),
};

/** What the records of the lists that every screen reads have to hold. */
export const recordFields: RecordChecks<UsualList> = {
  activities: {
    ...each(isText, 'id', 'code', 'name'),
    type: oneOf(activityTypeChoices.map(([type]) => type)),
    status: oneOf(['not-started', 'in-progress', 'complete']),
    percentComplete: isNumber,
    codes: isTexts,
    ...each(optional(isTexts), 'userFields', 'notebook'),
    ...each(optional(isText), 'pctType', 'durationType', 'taskMode', 'notes', 'projectId'),
    ...each(optional(isNumber), 'seq', 'levelingPriority', 'priority', 'physicalPercent', 'mspUid'),
    ...each(optional(isNumber), 'freeFloatHours', 'floatPath', 'floatPathOrder', 'leveledDelayHours'),
    ...each(optional(isTime), 'lateStart', 'lateFinish', 'expectedFinish', 'suspendDate', 'resumeDate', 'deadline'),
    secondaryConstraint: optional(isConstraint),
    steps: optional(listOf(recordOf({ name: optional(isText), ...each(isNumber, 'pct', 'weight') }))),
    splits: optional(listOf(recordOf(each(isNumber, 'at', 'gap')))),
    ...nullableFields,
  },
  relationships: {
    ...each(isText, 'id', 'predecessorId', 'successorId'),
    type: oneOf(relationshipTypes),
    lagHours: isNumber,
    freeFloatHours: optional(isNumber),
  },
  wbs: {
    ...each(isText, 'id', 'code', 'name'),
    seq: isNumber,
    ...each(optional(isText), 'parentId', 'obsId', 'status', 'evTechnique'),
    ...each(optional(isNumber), 'originalBudget', 'evCustomStartPct'),
    ...each(optional(isTime), 'anticipatedStart', 'anticipatedFinish'),
    milestones: optional(listOf(recordOf({ name: optional(isText), weight: isNumber }))),
  },
  calendars: {
    ...each(isText, 'id', 'name'),
    week: listOf(isSpans),
    holidays: listOf(isTime),
    workdays: optional(listOf(recordOf({ date: isTime, spans: isSpans }))),
    exceptionNames: optional(isTexts),
    hoursPerDay: isNumber,
  },
  resources: {
    ...each(isText, 'id', 'code', 'name'),
    ...each(optional(isText), 'type', 'unit', 'shiftId', 'calendarId', 'group', 'email', 'accrueAt'),
    codes: optional(isTexts),
    ...rateHolderFields,
    ...each(optional(isNumber), 'overtimeRate', 'costPerUse'),
    roleIds: optional(listOf(isText)),
  },
  assignments: {
    ...each(isText, 'id', 'activityId', 'resourceId'),
    ...each(optional(isNumber), 'budgetQty', 'actualQty', 'remainingQty', 'budgetCost', 'actualCost', 'remainingCost'),
    ...each(optional(isNumber), 'remainingPerHour', 'pacedDurationHours', 'rateType', 'priceOverride', 'units'),
    ...each(optional(isText), 'roleId', 'curveId', 'costAccountId', 'rateSource'),
    buckets: optional(listOf(recordOf({ start: isTime, finish: isTime, qty: isNumber }))),
  },
};

/** Lists that a schedule may lack, with what would stop the computations that read them. */
export const optionalRecordFields: RecordChecks<Exclude<RecordList, UsualList>> = {
  roles: { ...each(isText, 'id', 'code', 'name'), ...rateHolderFields, responsibilities: optional(isText) },
  shifts: { id: isText, name: optional(isText), periods: listOf(recordOf(each(isNumber, 'start', 'maxUnits'))) },
  curves: { ...each(isText, 'id', 'name'), values: listOf(isNumber) },
  costAccounts: { ...each(isText, 'id', 'code'), ...each(optional(isText), 'parentId', 'name') },
  obs: { ...each(isText, 'id', 'name'), ...each(optional(isText), 'parentId', 'description') },
  codeTypes: codeTypeFields,
  resourceCodeTypes: codeTypeFields,
  projectCodeTypes: codeTypeFields,
  udfDefs: {
    name: isText,
    ...each(optional(isText), 'type', 'formula'),
    indicatorRule: optional(recordOf({ field: isText, rules: listOf(isRecord) })),
  },
  stepTemplates: { name: isText, steps: listOf(isRecord) },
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
    dates: mapOf(optional(isDates)),
  },
  periods: { ...each(isText, 'id', 'name'), date: isTime, actuals: mapOf(isPeriodActuals) },
  financialPeriods: { ...each(isText, 'id', 'name'), ...each(isTime, 'start', 'finish') },
  projects: {
    ...each(isText, 'key', 'code'),
    ...each(optional(isText), 'name', 'dbId', 'place'),
    version: optional(isNumber),
    rest: isRecord,
  },
  externalRelationships: {
    ...each(isText, 'predecessorProject', 'predecessorCode', 'successorId'),
    type: oneOf(relationshipTypes),
    lagHours: isNumber,
  },
};

const isResponseStep = recordOf({
  ...each(isText, 'id', 'step', 'owner', 'status'),
  ...each(optional(isTime), 'start', 'finish'),
  cost: isNumber,
});

/** The rows of all registers. */
export const registerRowFields: Checks<RegisterRow> = {
  id: isText,
  ...each(optional(isText), 'activityId', 'costAccountId', 'description'),
  values: isTexts,
  history: optional(listOf(recordOf({ at: isText, text: isText }))),
  responsePlan: optional(listOf(isResponseStep)),
  links: optional(recordOf({ activities: optional(listOf(isText)), wbs: optional(listOf(isText)) })),
  reviews: optional(listOf(recordOf({ at: isText, by: isText, decision: isText, comment: optional(isText) }))),
};
