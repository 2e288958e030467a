import { firstFree } from '../../basics/texts';
import { subtreeIds } from '../../basics/tree';
import { sameItems, withList } from '../../basics/unchanged';
import { accountNamed, costAccountTree } from '../cost/cost-accounts';
import { withRest } from '../portfolio/member-sources';
import { sharedId } from '../portfolio/members';
import type { ProjectMember, Schedule } from '../schedule/schedule';
import { addRecord, changeRecord } from './change-records';
import { withTextInRows } from './registers';

/** Adds an account below another one, or with null at the top. */
export function addCostAccount(schedule: Schedule, id: string, parentId: string | null): Schedule {
  const siblings = (schedule.costAccounts ?? []).filter((account) => account.parentId === parentId);
  // The expenses that name a code would move to a new account that has it.
  const named = (schedule.registers?.expenses ?? []).map(({ values }) => (values['Cost Account'] ?? '').trim());
  const taken = [...siblings.map(({ code }) => code), ...named];
  const code = firstFree('', 10 * (siblings.length + 1), taken, 10);
  return addRecord(schedule, 'costAccounts', { id, parentId, code, name: 'New cost account' });
}

/** The ids of the expenses that name an account by its code, unless another one has that code too. */
export function expensesOfAccount({ costAccounts = [], registers }: Schedule, id: string): Set<string> {
  const others = costAccounts.filter((account) => account.id !== id);
  const own = (registers?.expenses ?? []).filter(({ values }) => {
    const code = values['Cost Account'];
    return accountNamed(costAccounts, code)?.id === id && !accountNamed(others, code);
  });
  return new Set(own.map((row) => row.id));
}

/** Gives an account another code, which some expenses then name. */
export function recodeCostAccount(
  schedule: Schedule,
  id: string,
  code: string,
  expenseIds: ReadonlySet<string>,
): Schedule {
  const recoded = changeRecord(schedule, 'costAccounts', id, (account) => ({ ...account, code }));
  return withTextInRows(recoded, 'expenses', expenseIds, 'Cost Account', code);
}

/**
 * The schedule without an account and all that are below it. Assignments booked to them have no account then; expenses
 * go on naming its code.
 */
export function deleteCostAccount(schedule: Schedule, id: string): Schedule {
  const { costAccounts = [], defaultCostAccountId, projects } = schedule;
  const gone = subtreeIds(costAccountTree(costAccounts), id);
  if (gone.size === 0) return schedule;
  const assignments = schedule.assignments.map((assignment) =>
    gone.has(assignment.costAccountId ?? '') ? { ...assignment, costAccountId: null } : assignment,
  );
  // Projects that are open together keep their default accounts aside.
  const withoutDefault = (member: ProjectMember) => {
    const own = member.rest.defaultCostAccountId;
    return own && gone.has(sharedId(costAccounts, member.key, own))
      ? withRest(member, { defaultCostAccountId: null })
      : member;
  };
  return {
    ...withList(schedule, 'assignments', assignments),
    costAccounts: costAccounts.filter((account) => !gone.has(account.id)),
    ...(gone.has(defaultCostAccountId ?? '') && { defaultCostAccountId: null }),
    ...(projects && { projects: sameItems(projects, projects.map(withoutDefault)) }),
  };
}
