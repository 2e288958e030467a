import { counted } from '../basics/texts';
import { byId } from '../core/schedule/lookups';
import type { Schedule } from '../core/schedule/schedule';
import { expensesOfActivities } from './xer/write-costs';

type Kind = [count: number, one: string, many?: string];

/** The records that an XER file has no place for, counted by kind: "2 documents". */
export function leftOutOfXer(schedule: Schedule): string[] {
  const { registers, funding = [] } = schedule;
  const expenses = (registers?.expenses ?? []).length - expensesOfActivities(schedule).length;
  const ofElements = funding.filter(({ wbsId }) => wbsId).length;
  return countedKinds([
    ...onlyHere(schedule),
    [expenses, 'expense of no activity', 'expenses of no activity'],
    [ofElements, 'funding of a WBS element', 'fundings of WBS elements'],
  ]);
}

/** The same of a file for Microsoft Project, which knows work, resources and their costs, but no cost control. */
export function leftOutOfMspXml(schedule: Schedule): string[] {
  const { assignments, resources, registers, obs = [], costAccounts = [], wbs, originalBudget } = schedule;
  const { budgetChanges = [], funding = [], spendingPlan = [], codeTypes = [], udfDefs = [] } = schedule;
  const budgets = [originalBudget, ...wbs.map((element) => element.originalBudget)].filter(Boolean);
  return countedKinds([
    ...onlyHere(schedule),
    [assignments.filter(({ resourceId }) => !byId(resources).has(resourceId ?? '')).length, 'unstaffed role'],
    [registers?.expenses?.length ?? 0, 'expense'],
    [budgets.length, 'budget'],
    [budgetChanges.length, 'budget change'],
    [funding.length, 'funding'],
    [new Set(spendingPlan.map(({ month }) => month)).size, 'month of the spending plan', 'months of the spending plan'],
    [obs.length, 'element of the organisation', 'elements of the organisation'],
    [costAccounts.length, 'cost account'],
    [codeTypes.length, 'activity code'],
    [udfDefs.length, 'user field'],
  ]);
}

/** What no other program takes. */
function onlyHere({ registers = {}, assignments, periods = [], financialPeriods = [] }: Schedule): Kind[] {
  const { documents = [], issues = [], risks = [], thresholds = [] } = registers;
  return [
    [documents.length, 'document'],
    [issues.length, 'issue'],
    [risks.length, 'risk'],
    [thresholds.length, 'threshold'],
    [periods.length, 'stored period'],
    [financialPeriods.length, 'financial period'],
    [assignments.filter(({ buckets }) => buckets).length, 'plan by period', 'plans by period'],
  ];
}

function countedKinds(kinds: readonly Kind[]): string[] {
  return kinds.filter(([count]) => count > 0).map(([count, one, many]) => counted(count, one, many));
}
