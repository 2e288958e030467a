/*
 * Checks that bookings survive when cost accounts are added, recoded or deleted, also while
 * several projects are open as one. Assignments and the default hold the id of an account, but an
 * expense can name it by a text, either the bare code or the path of codes from the top. The cases
 * on expenses therefore compare the texts and the accounts that these lead to.
 */
import { expect, test } from 'vitest';
import { costAccountRollup } from '../cost/cost-accounts';
import { mergeProjects } from '../merged-projects/merge';
import { splitProjects } from '../merged-projects/split';
import { accountOf, costAccountPath } from '../schedule/cost-accounts';
import { exampleProject } from '../schedule/example-project.fixture';
import type { CostAccount, Schedule } from '../schedule/schedule';
import { addCostAccount, deleteCostAccount, expensesOfAccount, recodeCostAccount } from './cost-accounts';
import { withRegisterText } from './registers';

const account = (id: string, parentId: string | null = null): CostAccount => ({ id, parentId, code: id, name: id });
const expense = (id: string, code?: string) => ({
  id,
  activityId: null,
  values: { 'Budgeted Cost': '5', ...(code !== undefined && { 'Cost Account': code }) },
});
const costs = { budgetQty: 0, actualQty: 0, remainingQty: 0, budgetCost: 1, actualCost: 0, remainingCost: 0 };
const assignment = (id: string, costAccountId?: string) => ({
  id,
  activityId: 'id-A',
  resourceId: 'r',
  ...costs,
  ...(costAccountId && { costAccountId }),
});

/**
 * `100` holds `10`, which holds `11`, and `200` stands beside them. Expense `e` leads to account
 * `10` in spite of its blanks, `f` names a code that no account has, and `g` names none.
 */
const project: Schedule = exampleProject({ A: {} }, [], {
  costAccounts: [account('100'), account('200'), account('10', '100'), account('11', '10')],
  defaultCostAccountId: '11',
  assignments: [assignment('a', '11'), assignment('b', '200'), assignment('c')],
  registers: { expenses: [expense('e', ' 10 '), expense('f', '40'), expense('g')] },
});

test('a new account counts on from its neighbours, past codes that they or an expense have', () => {
  const codes = (schedule: Schedule) => schedule.costAccounts!.slice(4).map(({ id }) => costAccountPath(schedule, id));
  let schedule = addCostAccount(project, 'n1', null);
  schedule = addCostAccount(schedule, 'n2', null);
  schedule = addCostAccount(schedule, 'n3', '100');
  // At the top, two siblings give 30, and three give 40, which expense `f` names, so 50 is next.
  // Below `100`, one sibling gives 20.
  expect(codes(schedule)).toEqual(['30', '50', '100.20']);
  const { costAccounts } = addCostAccount(deleteCostAccount(schedule, '200'), 'n4', null);
  // Three accounts are left at the top, so counting starts at 40 again, where 40 and 50 are taken.
  expect(costAccounts!.at(-1)!.code).toBe('60');
});

test('an account goes with all below it, and nothing is booked to them any more', () => {
  const left = deleteCostAccount(project, '100');
  expect(left.costAccounts!.map(({ id }) => id)).toEqual(['200']);
  expect(left.defaultCostAccountId).toBeNull();
  expect(left.assignments).toEqual([
    { ...assignment('a'), costAccountId: null },
    assignment('b', '200'),
    assignment('c'),
  ]);
  // Without an account are the assignments `a` and `c` with 1 each and three expenses with 5 each,
  // which makes 17.
  expect(costAccountRollup(left).map(({ account: own, budget }) => [own?.id, budget])).toEqual([
    ['200', 1],
    [undefined, 17],
  ]);
  expect([left.registers, deleteCostAccount(project, 'x')]).toEqual([project.registers, project]);

  const { defaultCostAccountId: _none, ...withoutDefault } = project;
  const without = deleteCostAccount(withoutDefault, '10');
  // The edit must not add a default of null to a schedule that had no such field.
  expect(without).not.toHaveProperty('defaultCostAccountId');
});

test('of several open projects, none keeps a deleted account as its default', () => {
  const members = [project, { ...project, projectId: '2', costAccounts: [{ ...account('11'), name: 'Other' }] }];
  const merged = mergeProjects(members.map((schedule) => ({ schedule })));
  // Both projects call their default `11`, but the accounts differ in name and stay two when
  // merged, so only the first project's default means the deleted one.
  const [first, second] = splitProjects(deleteCostAccount(merged, '11')).map(({ schedule }) => schedule);
  expect([first.defaultCostAccountId, second.defaultCostAccountId]).toEqual([null, '11']);
});

test('the expenses of an account follow its code while it is typed, and no others', () => {
  // Taken once, before the typing starts: at `40`, expense `f` would count as booked to this
  // account as well, and would follow it to `41`.
  const own = expensesOfAccount(project, '10');
  // On the way it reads like account 200, and then like the code that another expense names.
  const codes = ['', '2', '200', '4', '40', '41'];
  const typed = codes.reduce((edited, code) => recodeCostAccount(edited, '10', code, own), project);
  const booked = (schedule: Schedule) => schedule.registers!.expenses!.map(({ values }) => values['Cost Account']);
  expect(booked(typed)).toEqual(['41', '40', undefined]);
  expect(typed.costAccounts![2].code).toBe('41');
});

test('expenses stay with their accounts when others get the same code, lose it or go', () => {
  // Mechanical and Electrical, each with accounts of the same codes.
  const codes = { m: '1', m1: '1', m2: '2', e: '2', e1: '1' };
  const costAccounts = Object.entries(codes).map(([id, code]) => ({
    id,
    parentId: id.length > 1 ? id[0] : null,
    code,
    name: id,
  }));
  // Text and account id with a blank between, so a row that leads to no account ends in the blank.
  const booked = (schedule: Schedule) =>
    schedule.registers!.expenses!.map((row) => [row.values['Cost Account'], accountOf(schedule, row)?.id].join(' '));
  const recode = (schedule: Schedule, id: string, code: string) =>
    recodeCostAccount(schedule, id, code, expensesOfAccount(schedule, id));

  const expenses = [
    { ...expense('read', '1.1'), costAccountId: 'm1' },
    ...['1', ' 2.1', '9'].map((text) => expense(text, text)),
  ];
  const branches = { ...project, costAccounts, registers: { expenses } };
  expect(booked(branches)).toEqual(['1.1 m1', '1 m', ' 2.1 e1', '9 ']);

  // Once no other account has the code, the bare code is enough, as `1` is for `e1`. When `7` is
  // then given twice, the texts become the paths `8.7` and `2.7`.
  const unique = recode(recode(branches, 'm1', '7'), 'm', '8');
  expect(booked(unique)).toEqual(['7 m1', '8 m', '1 e1', '9 ']);
  expect(booked(recode(unique, 'e1', '7'))).toEqual(['8.7 m1', '8 m', '2.7 e1', '9 ']);
  // The deleted account leaves no text behind that is another one's.
  expect(booked(deleteCostAccount(branches, 'm'))).toEqual(['1.1 ', ' ', '1 e1', '9 ']);

  // A typed text counts over the account id that the row was read with.
  const typed = withRegisterText(branches.registers.expenses[0], 'Cost Account', '1');
  expect(accountOf(branches, typed)?.id).toBe('m');

  const other = {
    ...branches,
    costAccounts: [{ ...account('m1'), code: '1.1', name: 'Other' }],
    registers: { expenses: [expense('o', '1.1')] },
  };
  const merged = mergeProjects([branches, other].map((schedule) => ({ schedule })));
  const names = merged.registers!.expenses!.map((row) => accountOf(merged, row)?.name);
  // The same `1.1` means `m1` in one project and `Other` in the other, and must go on doing so in
  // the merged schedule.
  expect(names).toEqual(['m1', 'm', 'e1', undefined, 'Other']);
  expect(splitProjects(merged).map(({ schedule }) => booked(schedule))).toEqual([branches, other].map(booked));
});
