/*
 * Checks the edits of budgets, funding and monthly spending on small example projects, and that
 * figures stay the same once projects are merged. The edits return a new schedule and leave the
 * one they are given as it was, so a test can go on from an earlier result. Where nothing changes,
 * the tests ask with `toBe` for the very same object, not just an equal one.
 */
import { expect, test } from 'vitest';
import { spendingPlanRows, wbsBudgetSummary } from '../cost/budget';
import { mergeProjects } from '../merged-projects/merge';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import {
  deleteFundingSource,
  newBudgetChange,
  newFunding,
  newFundingSource,
  withOriginalBudget,
  withPlannedMonth,
} from './budgets';

const project = (rest: Partial<Schedule> = {}) => exampleProject({}, [], rest);
const bank = { id: 'bank', parentId: null, name: 'Bank' };
const loan = { id: 'loan', parentId: 'bank', name: 'Loan' };
/**
 * The id is made of source and amount, so two entries from one source need different amounts to be
 * told apart.
 */
const fundedBy = (sourceId: string, amount: number) => ({ id: `${sourceId}${amount}`, wbsId: null, sourceId, amount });

test('an original budget is never below 0, and an emptied one is none', () => {
  const withBudget = withOriginalBudget(project(), null, 500);
  expect(withBudget.originalBudget).toBe(500);
  expect(withOriginalBudget(withBudget, null, 500)).toBe(withBudget);
  expect(withOriginalBudget(withBudget, null, -5).originalBudget).toBe(0);
  // `not.toHaveProperty` also fails for a key that is there but undefined, so the key itself has
  // to go.
  expect(withOriginalBudget(withBudget, null, undefined)).not.toHaveProperty('originalBudget');
});

test('a new change is logged at the data date as it is, or else now', () => {
  const dataDate = at('2026-03-02 08:00');
  expect(newBudgetChange(project({ dataDate }), 'W').date).toBe(dataDate);
  // The time is passed in, as the wall clock would give another date on each run.
  expect(newBudgetChange(project({ dataDate: null }), 'W', 5).date).toBe(5);
});

test('funding is proposed for what is not funded yet', () => {
  const funded = (amount: number) =>
    project({ originalBudget: 1000, fundingSources: [bank], funding: [fundedBy('bank', amount)] });
  expect(newFunding(funded(300), null)).toMatchObject({ sourceId: 'bank', amount: 700 });
  // Funded by 200 more than the budget of 1000, which gives 0 and not -200.
  expect(newFunding(funded(1200), null).amount).toBe(0);
  expect(newFundingSource(funded(0)).name).toBe('Source 2');
});

test('a deleted source takes its funding along, but not the sources below it', () => {
  const schedule = project({
    fundingSources: [bank, loan],
    funding: [fundedBy('bank', 1), fundedBy('loan', 2), fundedBy('bank', 3)],
  });
  const left = deleteFundingSource(schedule, 'bank');
  // The loan moves up to the parent of the bank, which is null here.
  expect(left.fundingSources).toEqual([{ ...loan, parentId: null }]);
  expect(left.funding).toEqual([fundedBy('loan', 2)]);
});

test('of several open projects, each funds itself from its own source of an id', () => {
  // Both projects call their source `bank`, but only the second has funding from it.
  const funded = project({ fundingSources: [{ ...bank, name: 'Other bank' }], funding: [fundedBy('bank', 1)] });
  const members = [project({ fundingSources: [bank] }), funded];
  const together = mergeProjects(members.map((schedule) => ({ schedule })));
  const [unused, used] = together.fundingSources!;
  expect(deleteFundingSource(together, unused.id).fundingSources).toEqual([used]);
  // Merged projects keep their funding aside, so the edit has to look there and refuses.
  expect(() => deleteFundingSource(together, used.id)).toThrow('is funded from this source');
});

test('a month is planned anew for one owner, and what a file splits up becomes one entry', () => {
  const entry = (wbsId: string | null, spending: number) => ({ wbsId, month: '2026-03', spending, benefit: 7 });
  const schedule = project({ spendingPlan: [entry(null, 10), entry('W', 20), entry(null, 30)] });
  expect(spendingPlanRows(schedule, null)).toMatchObject([{ spending: 40, benefit: 14 }]);
  expect(wbsBudgetSummary(schedule, null).spendingPlan).toBe(40);
  // The two entries of the project already add up to 10 + 30 = 40, so they are not even joined
  // into one.
  expect(withPlannedMonth(schedule, null, '2026-03', { spending: 40 })).toBe(schedule);

  const changed = withPlannedMonth(schedule, null, '2026-03', { spending: 50 });
  // The joined entry takes the place of the first one it replaces, and keeps the benefit of 7 + 7
  // that the change doesn't mention.
  expect(changed.spendingPlan).toEqual([{ ...entry(null, 50), benefit: 14 }, entry('W', 20)]);
  const added = withPlannedMonth(changed, 'W', '2026-04', { benefit: 5 });
  // With no entry for that owner and month yet, the new one goes to the end and its spending
  // starts from 0.
  expect(added.spendingPlan!.at(-1)).toEqual({ wbsId: 'W', month: '2026-04', spending: 0, benefit: 5 });
});

test('a project has the same budget figures while others are open with it', () => {
  const wbs = [{ id: 'W', parentId: null, code: 'W', name: '', seq: 1, originalBudget: 60 }];
  const change = { ...newBudgetChange(project(), 'W'), amount: 5, status: 'approved' } as const;
  const schedule = project({
    originalBudget: 100,
    wbs,
    budgetChanges: [change],
    funding: [fundedBy('loan', 30)],
    spendingPlan: [{ wbsId: 'W', month: '2026-03', spending: 8 }],
  });
  const together = mergeProjects([project(), schedule].map((one) => ({ schedule: one })));
  expect(wbsBudgetSummary(together, 'p2~W')).toEqual(wbsBudgetSummary(schedule, 'W'));
  // The figures of a whole project, under null when it is alone, are found under its root element
  // once merged.
  expect(wbsBudgetSummary(together, 'p2~__root')).toEqual(wbsBudgetSummary(schedule, null));
  // The approved change counts: 60 + 5 = 65.
  expect(wbsBudgetSummary(schedule, 'W')).toMatchObject({ current: 65, spendingPlan: 8 });
});
