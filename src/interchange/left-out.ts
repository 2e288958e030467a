import { sum } from '../basics/numbers';
import { counted, nounFor } from '../basics/texts';
import type { Activity } from '../core/schedule/activity';
import { hasOnlyPlannedDates } from '../core/schedule/assigned-baseline';
import { byId } from '../core/schedule/lookups';
import type { Schedule } from '../core/schedule/schedule';
import { namedExceptions } from '../core/tasks/working-time/exceptions';
import { expensesOfActivities } from './xer/write-costs';

type Kind = [count: number, one: string, many?: string];

/** The records that an XER file has no place for, counted by kind: "2 documents". An activity goes by the noun. */
export function leftOutOfXer(schedule: Schedule, noun = 'activity'): string[] {
  const { registers, funding = [] } = schedule;
  const expenses = (registers?.expenses ?? []).length - expensesOfActivities(schedule).length;
  const ofElements = funding.filter(({ wbsId }) => wbsId).length;
  const exceptionNames = sum(schedule.calendars.map((calendar) => namedExceptions(calendar).length));
  const tasks = (test: (activity: Activity) => unknown) => schedule.activities.filter(test).length;
  return countedKinds([
    ...onlyHere(schedule),
    [exceptionNames, 'name of a calendar exception', 'names of calendar exceptions'],
    [expenses, `expense of no ${noun}`, `expenses of no ${noun}`],
    [ofElements, 'funding of a WBS element', 'fundings of WBS elements'],
    [tasks(({ taskMode }) => taskMode === 'manual'), `manually scheduled ${noun}`],
    [tasks(({ elapsed }) => elapsed), 'elapsed duration'],
    [schedule.relationships.filter(({ elapsedLag }) => elapsedLag).length, 'elapsed lag'],
    [tasks(isSplit), `split ${noun}`],
    [tasks(({ deadline }) => deadline != null), 'deadline'],
    [tasks(({ priority = 500 }) => priority !== 500), `${noun} priority`],
    [tasks(isDelayed), 'levelling delay'],
  ]);
}

/** The same of a file for Microsoft Project, which knows work, resources and their costs, but no cost control. */
export function leftOutOfMspXml(schedule: Schedule, noun = 'activity', idName = 'Activity ID'): string[] {
  const { activities, relationships, assignments, resources, registers, wbs, originalBudget } = schedule;
  const { obs = [], costAccounts = [] } = schedule;
  const { budgetChanges = [], funding = [], spendingPlan = [], codeTypes = [], udfDefs = [] } = schedule;
  const linkedPairs = new Set(relationships.map((link) => `${link.predecessorId} ${link.successorId}`));
  const budgets = [originalBudget, ...wbs.map((element) => element.originalBudget)].filter(Boolean);
  return countedKinds([
    [activities.filter(({ code }) => schedule.sourceXer || !isOfRowNumber.test(code)).length, idName],
    ...onlyHere(schedule),
    [assignments.filter(({ resourceId }) => !byId(resources).has(resourceId ?? '')).length, 'unstaffed role'],
    [registers?.expenses?.length ?? 0, 'expense'],
    [budgets.length, 'budget'],
    [budgetChanges.length, 'budget change'],
    [funding.length, 'funding'],
    [new Set(spendingPlan.map(({ month }) => month)).size, 'month of the spending plan', 'months of the spending plan'],
    [obs.length, 'element of the organisation', 'elements of the organisation'],
    [costAccounts.length, 'cost account'],
    [codeTypes.length, `${noun} code`],
    [udfDefs.length, 'user field'],
    [activities.filter(isSplit).length, `split ${noun}`],
    [activities.filter(isDelayed).length, 'levelling delay'],
    [
      hasOnlyPlannedDates(schedule) ? activities.filter(({ baselineFinish }) => baselineFinish !== null).length : 0,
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

/** Unless P6 gave it, such an ID is made of the number that the file gives a task, and comes back with it. */
const isOfRowNumber = /^(T|UID)\d+$/;

function isSplit({ splits = [] }: Activity): boolean {
  return splits.length > 0;
}

function isDelayed({ leveledDelayHours }: Activity): boolean {
  return leveledDelayHours != null;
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
