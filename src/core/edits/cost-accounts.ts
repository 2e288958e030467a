import { firstFree } from '../../basics/texts';
import { subtreeIds } from '../../basics/tree';
import { sameItems, withList } from '../../basics/unchanged';
import { withRest } from '../merged-projects/member-sources';
import { accountOf, bookedTo, costAccountTree } from '../schedule/cost-accounts';
import { sharedId } from '../schedule/lookups';
import type { ProjectMember, Schedule } from '../schedule/schedule';
import { addRecord, changeRecord } from './change-records';
import { mapRegister, withRegisterText } from './registers';

/** Adds an account below another one, or with null at the top. */
export function addCostAccount(schedule: Schedule, id: string, parentId: string | null): Schedule {
  const siblings = (schedule.costAccounts ?? []).filter((account) => account.parentId === parentId);
  // The expenses that name a code would move to a new account that has it.
  const named = (schedule.registers?.expenses ?? []).map(({ values }) => (values['Cost Account'] ?? '').trim());
  const taken = [...siblings.map(({ code }) => code), ...named];
  const code = firstFree('', 10 * (siblings.length + 1), taken, 10);
  return addRecord(schedule, 'costAccounts', { id, parentId, code, name: 'New cost account' });
}

/** The ids of the expenses that are booked to an account. */
export function expensesOfAccount(schedule: Schedule, id: string): Set<string> {
  const own = (schedule.registers?.expenses ?? []).filter((expense) => accountOf(schedule, expense)?.id === id);
  return new Set(own.map((row) => row.id));
}

/** Gives an account another code. The given expenses are booked to it whatever it is called; all others stay where they are. */
export function recodeCostAccount(
  schedule: Schedule,
  id: string,
  code: string,
  expenseIds: ReadonlySet<string>,
): Schedule {
  const recoded = changeRecord(schedule, 'costAccounts', id, (account) => ({ ...account, code }));
  return mapRegister(recoded, 'expenses', (expense) => {
    if (expenseIds.has(expense.id)) return bookedTo(recoded, expense, id);
    const account = accountOf(schedule, expense);
    // A text that names no account may read like the code for a moment, while that is typed.
    return account && account.id !== id ? bookedTo(recoded, expense, account.id) : expense;
  });
}

/**
 * The schedule without an account and all that are below it. Assignments booked to them have no account then; expenses
 * go on naming its code, unless another account has that too.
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
  const left = {
    ...withList(schedule, 'assignments', assignments),
    costAccounts: costAccounts.filter((account) => !gone.has(account.id)),
    ...(gone.has(defaultCostAccountId ?? '') && { defaultCostAccountId: null }),
    ...(projects && { projects: sameItems(projects, projects.map(withoutDefault)) }),
  };
  return mapRegister(left, 'expenses', (expense) => {
    const account = accountOf(schedule, expense);
    if (account && !gone.has(account.id)) return bookedTo(left, expense, account.id);
    return account && accountOf(left, expense) ? withRegisterText(expense, 'Cost Account', '') : expense;
  });
}
