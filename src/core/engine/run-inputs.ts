import { changedFields, haveSame } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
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
]);

/** The same of an activity. */
const idleActivityFields: ReadonlySet<keyof Activity> = new Set([
  'name',
  'notebook',
  'notes',
  'baselineStart',
  'baselineFinish',
]);

/** Whether two states of a project differ, but in nothing that a scheduling run would read. */
export function wantsNoRun(before: Schedule, after: Schedule): boolean {
  const isIdle = (field: keyof Schedule) => {
    if (field === 'activities') return haveSameWork(before.activities, after.activities);
    // Of the WBS, only what is below what counts: it says how far WBS summaries reach.
    if (field === 'wbs') return haveSame(['id', 'parentId'], before.wbs, after.wbs);
    return idleFields.has(field);
  };
  return before !== after && changedFields(before, after).every(isIdle);
}

function haveSameWork(before: readonly Activity[], after: readonly Activity[]): boolean {
  const isSame = (old: Activity, place: number) =>
    old === after[place] || changedFields(old, after[place]).every((field) => idleActivityFields.has(field));
  return before.length === after.length && before.every(isSame);
}
