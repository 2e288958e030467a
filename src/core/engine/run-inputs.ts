import { changedFields, haveSame } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { projectsDifferOnlyIn } from '../schedule/own-project';
import type { Assignment, Resource, Role } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';

/** What no scheduling run reads. A field that is not named here may move a date. */
const idleFields: ReadonlySet<keyof Schedule> = new Set([
  'projectCode',
  'projectName',
  'projectStatus',
  'obsId',
  'eps',
  'anticipatedStart',
  'anticipatedFinish',
  'originalBudget',
  'currencyCode',
  'costAccounts',
  'defaultCostAccountId',
  'obs',
  'expenseCategories',
  'roles',
  'curves',
  'registers',
  'codeTypes',
  'resourceCodeTypes',
  'projectCodeTypes',
  'projectCodes',
  'udfDefs',
  'notebookTopics',
  'stepTemplates',
  'budgetChanges',
  'fundingSources',
  'funding',
  'spendingPlan',
  'riskMatrix',
  'baselines',
  'compareBaselines',
  'baselineInfo',
  'periods',
  'financialPeriods',
  'projectDefaults',
  'projectSettings',
  'earlierPlan',
  'sentXer',
  'sentBefore',
]);

/** The same of an activity. */
const idleActivityFields: ReadonlySet<keyof Activity> = new Set([
  'name',
  'seq',
  'notebook',
  'notes',
  'baselineStart',
  'baselineFinish',
  'baselineBudget',
  'onTimeline',
]);

/** The same of a resource: a run asks when it works, and how much of it there is. */
const idleResourceFields: ReadonlySet<keyof Resource> = new Set([
  'code',
  'name',
  'unit',
  'pricePerUnit',
  'prices',
  'codes',
  'roleIds',
  'group',
  'email',
  'overtimeRate',
  'costPerUse',
  'accrueAt',
]);

/** The same of an assignment. */
const idleAssignmentFields: ReadonlySet<keyof Assignment> = new Set([
  'roleId',
  'budgetCost',
  'actualCost',
  'remainingCost',
  'curveId',
  'costAccountId',
  'rateType',
  'rateSource',
  'priceOverride',
  'buckets',
  'bucketsFrom',
  'doneBefore',
  'workMarks',
]);

/** Whether two states of a project differ, but in nothing that a scheduling run would read. */
export function wantsNoRun(before: Schedule, after: Schedule): boolean {
  if (after.scheduleOptions?.recalcCosts && !haveSamePrices(before, after)) return false;
  const isIdle = (field: keyof Schedule) => {
    if (field === 'activities') return differOnlyIn(idleActivityFields, before.activities, after.activities);
    if (field === 'resources') return differOnlyIn(idleResourceFields, busyResources(before), busyResources(after));
    if (field === 'assignments') return differOnlyIn(idleAssignmentFields, before.assignments, after.assignments);
    // Of the WBS, only what is below what counts: it says how far WBS summaries reach.
    if (field === 'wbs') return haveSame(['id', 'parentId'], before.wbs, after.wbs);
    if (field === 'projects') return projectsDifferOnlyIn(idleFields, before, after);
    return idleFields.has(field);
  };
  return before !== after && changedFields(before, after).every(isIdle);
}

/** Whether whoever is at work costs the same, which a run reads only where it is to price that work anew. */
function haveSamePrices(before: Schedule, after: Schedule): boolean {
  return (
    haveSame(['pricePerUnit', 'prices'], busyResources(before), busyResources(after)) &&
    haveSame(['pricePerUnit', 'prices', 'rates'], busyRoles(before), busyRoles(after))
  );
}

function busyRoles({ roles = [], assignments }: Schedule): readonly Role[] {
  const busy = new Set(assignments.map(({ roleId }) => roleId));
  return roles.filter(({ id }) => busy.has(id));
}

/** A resource that has no work moves no date, whether it comes or goes. */
function busyResources({ resources, assignments }: Schedule): readonly Resource[] {
  const busy = new Set(assignments.map(({ resourceId }) => resourceId));
  return resources.filter(({ id }) => busy.has(id));
}

function differOnlyIn<Item extends object>(
  idle: ReadonlySet<keyof Item>,
  before: readonly Item[],
  after: readonly Item[],
): boolean {
  const isSame = (old: Item, place: number) =>
    old === after[place] || changedFields(old, after[place]).every((field) => idle.has(field));
  return before.length === after.length && before.every(isSame);
}
