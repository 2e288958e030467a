import { remembered } from '../../basics/remembered';
import { memberId, memberRootId } from '../schedule/member-ids';
import type { ProjectMember, Schedule } from '../schedule/schedule';

type Budgets = Required<Pick<Schedule, 'budgetChanges' | 'funding' | 'spendingPlan'>>;

/** The money that projects which are open as one keep aside, each entry under its WBS node in the whole. */
export const memberBudgets = remembered((projects: readonly ProjectMember[]): Budgets => {
  const entriesOf = <Entry extends { wbsId: string | null }>(listOf: (rest: ProjectMember['rest']) => Entry[]) =>
    projects.flatMap(({ key, rest }) =>
      listOf(rest).map((entry) => ({ ...entry, wbsId: entry.wbsId ? memberId(key, entry.wbsId) : memberRootId(key) })),
    );
  return {
    budgetChanges: entriesOf(({ budgetChanges = [] }) => budgetChanges),
    funding: entriesOf(({ funding = [] }) => funding),
    spendingPlan: entriesOf(({ spendingPlan = [] }) => spendingPlan),
  };
});
