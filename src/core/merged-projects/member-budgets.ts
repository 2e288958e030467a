/*
 * Puts the budget changes, funding and spending plans of all open projects into three lists, in
 * the order of the projects. The entries are copied with the ids that nodes and funding sources
 * have in the merged schedule, while the members keep theirs. A member without such a list adds
 * nothing.
 */
import { remembered } from '../../basics/remembered';
import { memberId, memberRootId } from '../schedule/member-ids';
import type { ProjectMember, Schedule } from '../schedule/schedule';
import { combineRecords } from './combine-records';

type Budgets = Required<Pick<Schedule, 'budgetChanges' | 'funding' | 'spendingPlan'>>;

/** The money that projects which are open as one keep aside, each entry under its WBS node in the whole. */
export const memberBudgets = remembered((projects: readonly ProjectMember[]): Budgets => {
  const { translators } = combineRecords(projects);
  const budgets: Budgets = { budgetChanges: [], funding: [], spendingPlan: [] };
  for (const [m, { key, rest }] of projects.entries()) {
    const { budgetChanges = [], funding = [], spendingPlan = [] } = rest;
    // An entry without a node is meant for the whole project, so it goes to that project's band:
    // null becomes p2~__root for the member p2.
    const placed = <Entry extends { wbsId: string | null }>(entry: Entry) => ({
      ...entry,
      wbsId: entry.wbsId ? memberId(key, entry.wbsId) : memberRootId(key),
    });
    const own = (id: string) => memberId(key, id);
    budgets.budgetChanges.push(...budgetChanges.map((change) => ({ ...placed(change), id: own(change.id) })));
    budgets.funding.push(
      ...funding.map((entry) => ({
        ...placed(entry),
        id: own(entry.id),
        sourceId: translators[m]('fundingSources', entry.sourceId),
      })),
    );
    budgets.spendingPlan.push(...spendingPlan.map(placed));
  }
  return budgets;
});
