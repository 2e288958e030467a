import { aNumberFrom, aText, isRecord, recordOf as recordShape, type Shape } from '../basics/shapes';
import { anEpsPath } from '../core/company/eps-path';
import { activityTypeChoices, constraintTypeOptions, relationshipTypes } from '../core/schedule/activity';

/*
 * What a stored schedule has to hold, so that no computation and no screen stumbles over it.
 */

export type Check = (value: unknown) => boolean;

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

/** Texts by name, as registers, activity codes and user fields keep them. */
const isTexts: Check = (value) => isRecord(value) && Object.values(value).every(optional(isText));

const isSpans = listOf((span) => Array.isArray(span) && span.length === 2 && span.every(isNumber));

const rateFields = { prices: optional(listOf(optional(isNumber))), maxUnitsPerHour: optional(isNumber) };

/** What resources and roles have alike. */
const rateHolderFields: Record<string, Check> = {
  ...rateFields,
  pricePerUnit: optional(isNumber),
  rates: optional(listOf(recordOf({ ...rateFields, from: isTime, pricePerUnit: isNumber }))),
};

const isDates = listOf(optional(isTime));
const isPeriodActuals = recordOf({ pct: isNumber, actualCost: isNumber, actualUnits: isNumber });

const codeTypeFields: Record<string, Check> = {
  name: isText,
  nameInFile: optional(isText),
  scope: optional(oneOf(['global', 'eps', 'project'])),
  epsNode: optional(isText),
  values: listOf(recordOf({ value: isText, nameInFile: optional(isText), description: optional(isText) })),
};

/** Whether what a schedule holds beside its lists is sound. */
export const isSoundProject = recordOf({
  projectCode: isText,
  projectName: isText,
  dataDate: optional(isTime),
  plannedStart: optional(isTime),
  mustFinishBy: optional(isTime),
  currencyCode: optional(isText),
  originalBudget: optional(isNumber),
  expenseCategories: optional(listOf(isText)),
  riskMatrix: optional(
    recordOf({
      probability: listOf(recordOf({ label: isText, from: isNumber })),
      impact: listOf(recordOf({ label: isText, scheduleDays: isNumber, cost: isNumber })),
      scores: listOf(listOf(isNumber)),
      high: isNumber,
      medium: isNumber,
    }),
  ),
  projectDefaults: optional(
    recordOf({
      idPrefix: optional(isText),
      idSuffix: optional(isNumber),
      idIncrement: optional(isNumber),
      durationDays: optional(isNumber),
    }),
  ),
  scheduleOptions: optional(
    recordOf({
      outOfSequence: optional(oneOf(['retained-logic', 'progress-override', 'actual-dates'])),
      floatType: optional(oneOf(['finish', 'start', 'smallest'])),
      criticalBy: optional(oneOf(['float', 'longest-path'])),
      criticalFloatHours: optional(isNumber),
    }),
  ),
});

/** What sorts a project among others. It can do without, so what is malformed there is passed over. */
export const filing: Record<string, Shape<unknown>> = {
  eps: anEpsPath,
  projectCodes: (value) =>
    isRecord(value) ? Object.fromEntries(Object.entries(value).filter(([, code]) => isText(code))) : undefined,
  strategicPriority: aNumberFrom(0, 10_000),
  reflectionOf: recordShape({ dbId: aText, code: aText, createdAt: aText }, ['dbId', 'code', 'createdAt']),
};

/** What resources, roles and assignments count as when a file says nothing of it. */
export const usualResource = { type: 'labor', unit: 'h', pricePerUnit: 0 };
export const usualRole = { pricePerUnit: 0 };
export const noWork = { budgetQty: 0, actualQty: 0, remainingQty: 0, budgetCost: 0, actualCost: 0, remainingCost: 0 };

/** The fields that an activity may lack in a file; in an open schedule they are then null. */
export const nullableFields: Record<string, Check> = {
  wbsId: optional(isText),
  calendarId: optional(isText),
  start: optional(isTime),
  finish: optional(isTime),
  baselineStart: optional(isTime),
  baselineFinish: optional(isTime),
  actualStart: optional(isTime),
  actualFinish: optional(isTime),
  originalDurationHours: optional(isNumber),
  remainingDurationHours: optional(isNumber),
  totalFloatHours: optional(isNumber),
  constraint: optional(recordOf({ type: oneOf(constraintTypeOptions.map(([type]) => type)), date: optional(isTime) })),
};

/** What the records of the lists that every screen reads have to hold. */
export const recordFields: Record<string, Record<string, Check>> = {
  activities: {
    id: isText,
    code: isText,
    name: isText,
    type: oneOf(activityTypeChoices.map(([type]) => type)),
    status: oneOf(['not-started', 'in-progress', 'complete']),
    percentComplete: isNumber,
    codes: isTexts,
    seq: optional(isNumber),
    steps: optional(listOf(recordOf({ pct: isNumber, weight: isNumber }))),
    lateStart: optional(isTime),
    lateFinish: optional(isTime),
    expectedFinish: optional(isTime),
    suspendDate: optional(isTime),
    resumeDate: optional(isTime),
    deadline: optional(isTime),
    splits: optional(listOf(recordOf({ at: isNumber, gap: isNumber }))),
    ...nullableFields,
  },
  relationships: {
    id: isText,
    predecessorId: isText,
    successorId: isText,
    type: oneOf(relationshipTypes),
    lagHours: isNumber,
  },
  wbs: {
    id: isText,
    parentId: optional(isText),
    code: isText,
    name: isText,
    seq: isNumber,
    originalBudget: optional(isNumber),
    evCustomStartPct: optional(isNumber),
    milestones: optional(listOf(recordOf({ weight: isNumber }))),
  },
  calendars: {
    id: isText,
    name: isText,
    week: listOf(isSpans),
    holidays: listOf(isTime),
    workdays: optional(listOf(recordOf({ date: isTime, spans: isSpans }))),
    exceptionNames: optional(isTexts),
    hoursPerDay: isNumber,
  },
  resources: {
    id: isText,
    code: isText,
    name: isText,
    codes: optional(isTexts),
    ...rateHolderFields,
    roleIds: optional(listOf(isText)),
  },
  assignments: {
    id: isText,
    activityId: isText,
    resourceId: isText,
    ...Object.fromEntries(Object.keys(noWork).map((field) => [field, optional(isNumber)])),
    priceOverride: optional(isNumber),
    remainingPerHour: optional(isNumber),
    pacedDurationHours: optional(isNumber),
    buckets: optional(listOf(recordOf({ start: isTime, finish: isTime, qty: isNumber }))),
  },
};

/** Lists that a schedule may lack, with what would stop the computations that read them. */
export const optionalRecordFields: Record<string, Record<string, Check>> = {
  roles: { id: isText, code: isText, name: isText, ...rateHolderFields },
  shifts: { id: isText, periods: listOf(recordOf({ start: isNumber, maxUnits: isNumber })) },
  curves: { id: isText, name: isText, values: listOf(isNumber) },
  costAccounts: { id: isText, code: isText },
  obs: { id: isText, parentId: optional(isText), name: isText, description: optional(isText) },
  codeTypes: codeTypeFields,
  resourceCodeTypes: codeTypeFields,
  projectCodeTypes: codeTypeFields,
  udfDefs: {
    name: isText,
    formula: optional(isText),
    indicatorRule: optional(recordOf({ field: isText, rules: listOf(isRecord) })),
  },
  stepTemplates: { name: isText, steps: listOf(isRecord) },
  budgetChanges: { amount: isNumber, id: isText, date: isTime, reason: isText, responsible: isText, status: isText },
  fundingSources: { id: isText, name: isText },
  funding: { id: isText, sourceId: isText, amount: isNumber },
  spendingPlan: { month: isText, spending: isNumber, benefit: optional(isNumber) },
  baselines: { id: isText, dates: (dates) => isRecord(dates) && Object.values(dates).every(optional(isDates)) },
  periods: {
    id: isText,
    name: isText,
    date: isTime,
    actuals: (actuals) => isRecord(actuals) && Object.values(actuals).every(isPeriodActuals),
  },
  financialPeriods: { id: isText, name: isText, start: isTime, finish: isTime },
  projects: { key: isText, code: isText, rest: isRecord },
  externalRelationships: {
    predecessorProject: isText,
    predecessorCode: isText,
    successorId: isText,
    type: oneOf(relationshipTypes),
    lagHours: isNumber,
  },
};

const isResponseStep = recordOf({
  id: isText,
  step: isText,
  owner: isText,
  start: optional(isTime),
  finish: optional(isTime),
  cost: isNumber,
  status: isText,
});

/** The rows of all registers. */
export const registerRowFields: Record<string, Check> = {
  id: isText,
  values: isTexts,
  history: optional(listOf(recordOf({ at: isText, text: isText }))),
  responsePlan: optional(listOf(isResponseStep)),
  description: optional(isText),
  links: optional(recordOf({ activities: optional(listOf(isText)), wbs: optional(listOf(isText)) })),
  reviews: optional(listOf(recordOf({ at: isText, by: isText, decision: isText, comment: optional(isText) }))),
};
