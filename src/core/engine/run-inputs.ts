import { changedFields, haveSame } from '../../basics/unchanged';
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

/** Whether two states of a project differ, but in nothing that a scheduling run would read. */
export function wantsNoRun(before: Schedule, after: Schedule): boolean {
  // Of the WBS, only what is below what counts: it says how far WBS summaries reach.
  const isIdle = (field: keyof Schedule) =>
    idleFields.has(field) || (field === 'wbs' && haveSame(['id', 'parentId'], before.wbs, after.wbs));
  return before !== after && changedFields(before, after).every(isIdle);
}
