import { each } from '../basics/grouping';
import { sum } from '../basics/numbers';
import { counted, nounFor } from '../basics/texts';
import { type FieldWith, fieldsWith } from '../basics/traits';
import type { Activity, ActivityType } from '../core/schedule/activity';
import { activityFields } from '../core/schedule/activity-fields';
import { isRowNumber } from '../core/schedule/activity-ids';
import { isHeldAgainstPlan } from '../core/schedule/assigned-baseline';
import { byId } from '../core/schedule/lookups';
import { codeTypesInUse, userFieldsInUse } from '../core/schedule/names-in-use';
import { assignmentFields, resourceFields } from '../core/schedule/resource-fields';
import type { Schedule } from '../core/schedule/schedule';
import { xerSourceOf } from '../core/schedule/xer-source';
import { namedExceptions } from '../core/tasks/working-time/exceptions';
import { countUnwrittenLinks } from './xer/external-links';
import { expensesOfActivities } from './xer/write-costs';

/** What planners call something, one of it and several. */
type Name = readonly [one: string, many?: string];
type Kind = readonly [count: number, ...name: Name];
type Lacking = 'notInXer' | 'notInMspXml';

/** The fields for which some kind of file has no place. Null is one that nobody would miss, or that is told otherwise. */
type Names<Table extends Record<string, readonly string[]>> = Record<
  Exclude<FieldWith<Table, Lacking>, FieldWith<Table, 'derived'>>,
  Name | null
>;

const namesOfActivities = (noun: string): Names<typeof activityFields> => ({
  // Activity IDs, codes and user fields are counted by themselves.
  ...each(null, 'code', 'codes', 'userFields'),
  // Every program works them out by its own rules.
  ...each(null, 'longestPath', 'floatPath', 'floatPathOrder'),
  // P6 numbers and sorts its rows itself, takes notes into the notebook, and has all activities count.
  ...each(null, 'mspUid', 'seq', 'notes', 'inactive'),
  leveledDelayHours: ['levelling delay'],
  expectedFinish: ['expected finish', 'expected finishes'],
  deadline: ['deadline'],
  steps: [`${noun} with steps`, `${nounFor(2, noun)} with steps`],
  notebook: ['notebook'],
  secondaryConstraint: ['secondary constraint'],
  pctType: ['type of percent complete', 'types of percent complete'],
  levelingPriority: ['levelling priority'],
  onTimeline: [`${noun} on the timeline`, `${nounFor(2, noun)} on the timeline`],
  taskMode: [`manually scheduled ${noun}`],
  priority: [`${noun} priority`],
  estimated: ['estimated duration'],
  markedMilestone: ['milestone that takes time', 'milestones that take time'],
  elapsed: ['elapsed duration'],
  effortDriven: [`effort-driven ${noun}`],
  hideBar: ['hidden bar'],
  splits: [`split ${noun}`],
});

const namesOfAssignments: Names<typeof assignmentFields> = {
  // Roles without a resource and cost accounts are counted by themselves.
  ...each(null, 'roleId', 'costAccountId', 'priceOverride', 'bucketsFrom', 'takenOff', 'openBudget'),
  drivesDates: ['assignment that sets no dates', 'assignments that set no dates'],
  curveId: ['resource curve of an assignment', 'resource curves of assignments'],
  rateType: ['price level of an assignment', 'price levels of assignments'],
  rateSource: ['price of an assignment', 'prices of assignments'],
  buckets: ['plan by period', 'plans by period'],
};

const namesOfResources: Names<typeof resourceFields> = {
  codes: null,
  roleIds: ['resource with roles', 'resources with roles'],
  prices: ['resource with several price levels', 'resources with several price levels'],
  rates: ['resource with dated prices', 'resources with dated prices'],
  notLeveled: ['resource that is not levelled', 'resources that are not levelled'],
  shiftId: ['resource on shifts', 'resources on shifts'],
  group: ['resource group'],
  email: ['e-mail address', 'e-mail addresses'],
  overtimeRate: ['overtime rate'],
  costPerUse: ['cost per use', 'costs per use'],
  accrueAt: ['cost that accrues at once', 'costs that accrue at once'],
};

const linkName: Name = ['link from another project', 'links from other projects'];

/** What a field holds as a rule, where that is not nothing. */
const usual = new Map<string, unknown>(
  Object.entries({
    pctType: 'duration',
    levelingPriority: 3,
    leveledDelayHours: 0,
    priority: 500,
    taskMode: 'auto',
    drivesDates: true,
  }),
);

/** What is not written into an XER file, counted by kind: "2 documents". An activity goes by the noun. */
export function leftOutOfXer(schedule: Schedule, noun = 'activity'): string[] {
  const { registers, funding = [] } = schedule;
  const expenses = (registers?.expenses ?? []).length - expensesOfActivities(schedule).length;
  const ofElements = funding.filter(({ wbsId }) => wbsId).length;
  const exceptionNames = sum(schedule.calendars.map((calendar) => namedExceptions(calendar).length));
  return countedKinds([
    ...onlyHere(schedule),
    [exceptionNames, 'name of a calendar exception', 'names of calendar exceptions'],
    [expenses, `expense of no ${noun}`, `expenses of no ${noun}`],
    [ofElements, 'funding of a WBS element', 'fundings of WBS elements'],
    [schedule.relationships.filter(({ elapsedLag }) => elapsedLag).length, 'elapsed lag'],
    [countUnwrittenLinks(schedule, xerSourceOf(schedule)), ...linkName],
    ...missingFields(schedule, noun, 'notInXer'),
  ]);
}

/** The same of a file for Microsoft Project, which knows work, resources and their costs, but no cost control. */
export function leftOutOfMspXml(schedule: Schedule, noun = 'activity', idName = 'Activity ID'): string[] {
  const { activities, relationships, assignments, resources, registers, wbs, originalBudget } = schedule;
  const { obs = [], costAccounts = [], resourceCodeTypes = [] } = schedule;
  const { budgetChanges = [], funding = [], spendingPlan = [], codeTypes = [], udfDefs = [] } = schedule;
  const { projectCodes = {}, mustFinishBy, scheduleFrom } = schedule;
  const linkedPairs = new Set(relationships.map((link) => `${link.predecessorId} ${link.successorId}`));
  const budgets = [originalBudget, ...wbs.map((element) => element.originalBudget)].filter(Boolean);
  const ofType = (type: ActivityType) => activities.filter((activity) => activity.type === type).length;
  const isMandatory = ({ constraint }: Activity) => constraint?.type.startsWith('mandatory');
  return countedKinds([
    // Unless P6 gave it, such an ID comes back with the row of the task.
    [activities.filter(({ code }) => schedule.sourceXer || !isRowNumber(code)).length, idName],
    ...onlyHere(schedule),
    [assignments.filter(({ resourceId }) => !byId(resources).has(resourceId ?? '')).length, 'unstaffed role'],
    [registers?.expenses?.length ?? 0, 'expense'],
    [budgets.length, 'budget'],
    [budgetChanges.length, 'budget change'],
    [funding.length, 'funding'],
    [new Set(spendingPlan.map(({ month }) => month)).size, 'month of the spending plan', 'months of the spending plan'],
    [obs.length, 'element of the organisation', 'elements of the organisation'],
    [costAccounts.length, 'cost account'],
    [countNames(codeTypes, codeTypesInUse(activities)), `${noun} code`],
    [resourceCodeTypes.length, 'resource code'],
    [Object.keys(projectCodes).length, 'project code'],
    [countNames(udfDefs, userFieldsInUse(activities)), 'user field'],
    // There it belongs to plans that are scheduled from their finish.
    [mustFinishBy != null && scheduleFrom !== 'finish' ? 1 : 0, 'must-finish-by date'],
    [ofType('loe'), 'level of effort', 'levels of effort'],
    [ofType('wbs-summary'), 'WBS summary', 'WBS summaries'],
    [ofType('resource-dependent'), `resource-dependent ${noun}`],
    [activities.filter(isMandatory).length, 'mandatory constraint'],
    ...missingFields(schedule, noun, 'notInMspXml'),
    [countUnwrittenLinks(schedule, null), ...linkName],
    [
      activities.filter((activity) => isHeldAgainstPlan(schedule, activity)).length,
      'planned start and finish',
      'planned starts and finishes',
    ],
    [
      relationships.length - linkedPairs.size,
      `second link between the same ${nounFor(2, noun)}`,
      `second links between the same ${nounFor(2, noun)}`,
    ],
  ]);
}

/** Whoever types a new name into an activity need not define it. */
function countNames(defined: readonly { name: string }[], inUse: readonly string[]): number {
  return new Set([...defined.map(({ name }) => name), ...inUse]).size;
}

/** What no export writes. P6 has these too: what came from there stays in its file, and this is what was added here. */
function onlyHere({ registers = {}, periods = [], financialPeriods = [] }: Schedule): Kind[] {
  const { documents = [], issues = [], risks = [], thresholds = [] } = registers;
  return [
    [documents.length, 'document'],
    [issues.length, 'issue'],
    [risks.length, 'risk'],
    [thresholds.length, 'threshold'],
    [periods.length, 'stored period'],
    [financialPeriods.length, 'financial period'],
  ];
}

/** In how many records something is entered for which a kind of file has no place, field by field. */
function missingFields({ activities, assignments, resources }: Schedule, noun: string, lacking: Lacking): Kind[] {
  const count = <Item extends object>(
    records: readonly Item[],
    table: Record<string, readonly string[]>,
    names: Readonly<Record<string, Name | null>>,
  ) =>
    fieldsWith(table, lacking).flatMap((field): Kind[] => {
      const name = Object.hasOwn(names, field) ? names[field] : null;
      return name ? [[records.filter((record) => isEntered(record[field as keyof Item], field)).length, ...name]] : [];
    });
  return [
    ...count(activities, activityFields, namesOfActivities(noun)),
    ...count(assignments, assignmentFields, namesOfAssignments),
    ...count(resources, resourceFields, namesOfResources),
  ];
}

function isEntered(value: unknown, field: string): boolean {
  if (value == null || value === '' || value === (usual.get(field) ?? false)) return false;
  return typeof value !== 'object' || Object.keys(value).length > 0;
}

function countedKinds(kinds: readonly Kind[]): string[] {
  return kinds.filter(([count]) => count > 0).map(([count, one, many]) => counted(count, one, many));
}
