/*
 * Checks how units and costs are spread over periods, and how cost accounts, WBS budgets, expenses
 * and the spending plan add up. Where a test needs a schedule, it builds one around a single
 * activity A through the project helper, changing just the fields it is about. The expected
 * figures largely go back to one assignment of 10 hours at 100 each, so 1000 in cost. The shared
 * constants are copied by spreading and not changed, so the tests do not depend on their order.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../schedule/activity';
import { costAccountPath } from '../schedule/cost-accounts';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { fillSpendingPlan, spendingPlanRows, wbsBudgetSummary } from './budget';
import { costAccountRollup } from './cost-accounts';
import { expenseAmounts, unreadableExpenses } from './expenses';
import { makeFinancialPeriods } from './financial-periods';
import { type UsageOptions, unitsByMonth, usageByPeriod } from './usage';

/**
 * The amounts agree with the price of the crew below: 10 hours at 100 make 1000. Changing one
 * without the other would upset the expected costs.
 */
const work: Assignment = {
  id: 'w',
  activityId: 'id-A',
  resourceId: 'crew',
  budgetQty: 10,
  actualQty: 0,
  remainingQty: 10,
  budgetCost: 1000,
  actualCost: 0,
  remainingCost: 1000,
};
const crew = { id: 'crew', code: 'C', name: 'Crew', type: 'labor', unit: 'h', pricePerUnit: 100 } as const;
const roles = [{ id: 'rigger', code: 'R', name: 'Rigger', pricePerUnit: 0 }];
/**
 * Monday to Friday of one week, so that work on these dates falls into a single weekly period.
 */
const june: Partial<Activity> = { start: at('2025-06-02 08:00'), finish: at('2025-06-06 17:00') };

function project(
  activity: Partial<Activity>,
  assignments: Partial<Assignment>[],
  rest: Partial<Schedule> = {},
): Schedule {
  // The special fields come last and win over the defaults. Ids go by position, so two assignments
  // of one project stay apart unless a test names them itself.
  const own = assignments.map((special, index) => ({ ...work, id: `w${index}`, ...special }));
  // The day before the work of June starts, so what remains lies wholly ahead of the data date.
  const dataDate = at('2025-06-01');
  // The rest is spread last, so a test can replace the resources or add registers and periods of
  // its own.
  return exampleProject({ A: activity }, [], { dataDate, resources: [crew], roles, assignments: own, ...rest });
}

const byWeek: UsageOptions = { by: 'resource', step: 'week', measure: 'units' };

test('usage falls into the periods of the work', () => {
  const sheet = usageByPeriod(project(june, [{}, { resourceId: '', roleId: 'rigger' }]), byWeek);
  expect(sheet.periods.map(({ label }) => label)).toEqual(['02-Jun']);
  expect(sheet.rows).toMatchObject([
    { label: 'C', sub: 'Crew (h)', values: [10], total: 10 },
    { label: 'R', sub: 'Rigger (unstaffed role)', values: [10] },
  ]);
  expect(sheet.totals).toEqual([20]);
  // Limiting the rows only shortens the list: the row count stays 2 and the total stays 20,
  // including the row left out.
  const short = usageByPeriod(project(june, [{}, { resourceId: '', roleId: 'rigger' }]), { ...byWeek, mostRows: 1 });
  expect([short.rows.length, short.rowCount, short.totals]).toEqual([1, 2, [20]]);
  const costs = usageByPeriod(project(june, [{}]), { by: 'activity', step: 'financial', measure: 'cost' });
  expect([costs.periods[0].label, costs.rows[0].label, costs.totals]).toEqual(['Jun-25', 'A', [1000]]);
});

test('what has been used stands in the past, and what was planned by period where it was put', () => {
  const instant = at('2025-05-05 08:00');
  // Start and finish are the same instant, so the work has no length to spread over. Its 4 units
  // must still land in the week of 5 May, and the 10 remaining of a complete activity must not
  // show up.
  const done = { ...june, status: 'complete', actualStart: instant, actualFinish: instant } as const;
  const past = usageByPeriod(project(done, [{ actualQty: 4 }]), byWeek);
  expect([past.periods.map(({ label }) => label), past.totals]).toEqual([['05-May'], [4]]);
  const buckets = [
    { start: at('2025-06-09'), finish: at('2025-06-10'), qty: 3 },
    { start: at('2025-06-23'), finish: at('2025-06-24'), qty: 1 },
  ];
  // The buckets lie outside the dates of the activity and still decide. Their 3 and 1 units share
  // the cost of 1000 as 750 and 250, with an empty week between them.
  const planned = usageByPeriod(project(june, [{ buckets }]), { ...byWeek, measure: 'cost' });
  expect(planned.totals).toEqual([750, 0, 250]);
});

test.each([
  ['Start of Activity', ['02-Jun 1000']],
  [' end of activity', ['09-Jun 1000']],
  ['', ['02-Jun 500', '09-Jun 500']],
])('an expense with the accrual type "%s" is spent when it is due', (accrual, spent) => {
  // Over two working weeks, 1000 falls whole into the first or the last one, or half into each.
  // The second case also shows that case and outer spaces in the accrual type do not matter.
  const values = { 'Remaining Cost': '1000', 'Accrual Type': accrual };
  const expenses = [{ id: 'e', activityId: 'id-A', values }];
  const twoWeeks = project({ ...june, finish: at('2025-06-13 17:00') }, [], { registers: { expenses } });
  const { periods, totals } = usageByPeriod(twoWeeks, { ...byWeek, measure: 'cost' });
  expect(periods.map(({ label }, place) => `${label} ${totals[place]}`)).toEqual(spent);
});

test('cubic metres are added neither to hours nor to one another, but what they cost is', () => {
  const concrete = { id: 'm3', code: 'M', name: 'Concrete', type: 'material', unit: 'm3', pricePerUnit: 100 } as const;
  const schedule = project(june, [{}, { resourceId: 'm3' }], { resources: [crew, concrete] });
  const told = (by: UsageOptions['by'], measure: UsageOptions['measure']) => {
    const { rows, totals } = usageByPeriod(schedule, { ...byWeek, by, measure });
    return [rows.map(({ total }) => total), totals];
  };
  // Both rows show their own 10, but the total is 10 and not 20, since cubic metres are left out
  // of it. Costs share one currency, so there both thousands count.
  expect(told('resource', 'units')).toEqual([[10, 10], [10]]);
  expect(told('activity', 'units')).toEqual([[10], [10]]);
  expect(told('activity', 'cost')).toEqual([[2000], [2000]]);
});

test('units by month are those of the sheet, from the first month of each row to its last', () => {
  const begun = { ...june, finish: at('2025-09-05 17:00'), status: 'in-progress', actualStart: june.start! } as const;
  const buckets = [{ start: at('2025-08-20'), finish: at('2025-09-10'), qty: 6 }];
  const schedule = project(begun, [{ actualQty: 4 }, { resourceId: '', roleId: 'rigger', buckets }]);
  const { periods, rows } = usageByPeriod(schedule, { ...byWeek, step: 'month' });
  const found = unitsByMonth(schedule);
  // A row of unitsByMonth covers only its own months. Zeros for the periods before and after bring
  // it to the width of the sheet, so that both can be compared.
  const padded = rows.map(({ id }) => {
    const { start, end, units } = found.get(id)!;
    const before = periods.filter((period) => period.start < start).map(() => 0);
    return [...before, ...units, ...periods.filter((period) => period.end > end).map(() => 0)];
  });
  expect(padded).toEqual(rows.map(({ values }) => values));
  // The first row runs from June to September, 4 months; the bucket from 20 August to 10 September
  // touches 2.
  expect([...found.values()].map(({ units }) => units.length)).toEqual([4, 2]);
});

test('financial periods may leave out a part of the work, and the sheet tells', () => {
  const byPeriod = (first: string, end: string) => {
    const financialPeriods = makeFinancialPeriods(at(first), at(end), 'week').map((one) => ({ ...one, name: '' }));
    const { periods, isPartial } = usageByPeriod(project(june, [{}], { financialPeriods }), {
      ...byWeek,
      step: 'financial',
    });
    return [periods.map(({ label }) => label), isPartial];
  };
  // The last week is made whole and runs beyond 5 June, so it holds all the work. Starting on 4
  // June loses the first two days, and periods that end before June hold nothing, which is partial
  // too.
  expect(byPeriod('2025-05-01', '2025-06-05')).toEqual([['02-Jun-25'], false]);
  expect(byPeriod('2025-06-04', '2025-06-05')).toEqual([['04-Jun-25'], true]);
  expect(byPeriod('2025-01-01', '2025-02-01')).toEqual([[], true]);
});

test('financial periods run from a day on', () => {
  // 1 January 2025 is a Wednesday, so the first week is short. Each finish is the Monday after,
  // exclusive, while the name bears the Sunday before it.
  const weeks = makeFinancialPeriods(at('2025-01-01'), at('2025-01-15'), 'week');
  expect(weeks.map(({ name, finish }) => [name, finish])).toEqual([
    ['W/E 05-Jan-25', at('2025-01-06')],
    ['W/E 12-Jan-25', at('2025-01-13')],
    ['W/E 19-Jan-25', at('2025-01-20')],
  ]);
  const quarters = makeFinancialPeriods(at('2025-02-15'), at('2025-04-02'), 'quarter');
  expect(quarters.map(({ name, start }) => [name, start])).toEqual([
    ['Q1-2025', at('2025-02-15')],
    ['Q2-2025', at('2025-04-01')],
  ]);
  // From 1970 to 2100 there would be more than 6,700 weeks; the list stops at 2000.
  expect(makeFinancialPeriods(0, at('2100-01-01'), 'week')).toHaveLength(2000);
});

test('cost accounts add up what is booked below them', () => {
  const account = (code: string, parentId: string | null = null) => ({ id: `a${code}`, code, name: '', parentId });
  const twin = { ...account('7', 'a1'), id: 'earlier' };
  // Two accounts have the code 7, under different parents, and the parent of 9 does not exist.
  const costAccounts = [account('10'), account('2'), account('1'), twin, account('7', 'a2'), account('9', 'gone')];
  const expense = (id: string, values: Record<string, string>) => ({ id, activityId: null, values });
  const expenses = [
    expense('e', { 'Cost Account': ' 7 ', 'Budgeted Cost': '$1,000' }),
    expense('f', { 'Cost Account': 'abc', 'Budgeted Cost': '5', 'Actual Cost': '3 crates' }),
  ];
  const schedule = project(june, [{ costAccountId: 'a2' }], { costAccounts, registers: { expenses } });
  const rows = costAccountRollup(schedule).map(({ account: own, depth, budget }) => [own?.code, depth, budget]);
  // Codes sort as numbers, 2 before 10. Account 2 has 1000 from the assignment and 1000 from the
  // expense on the 7 below it. The code abc matches no account, so its 5 stands in a row without
  // one, and 9 does not appear.
  expect(rows).toEqual([
    ['1', 0, 0],
    ['7', 1, 0],
    ['2', 0, 2000],
    ['7', 1, 1000],
    ['10', 0, 0],
    [undefined, 0, 5],
  ]);
  expect(costAccountPath(schedule, 'a7')).toBe('2.7');
  expect(unreadableExpenses(expenses).map((expense) => expenseAmounts(expense).unreadable)).toEqual([
    ['Actual Cost: 3 crates'],
  ]);
});

test('the budget of a WBS element, handed down to its children', () => {
  const node = (id: string, parentId: string | null, originalBudget: number) => ({
    id,
    parentId,
    code: id,
    name: '',
    seq: 0,
    originalBudget,
  });
  const change = (amount: number, status: 'approved' | 'pending') => ({
    id: `${amount}`,
    wbsId: 'T',
    date: 0,
    amount,
    reason: '',
    responsible: '',
    status,
  });
  const schedule = project({ ...june, wbsId: 'T1' }, [{}], {
    wbs: [node('T', null, 1000), node('T1', 'T', 300), node('T2', 'T', 300)],
    budgetChanges: [change(200, 'approved'), change(50, 'approved'), change(100, 'pending')],
  });
  // Current is 1000 + 200 + 50, and the pending 100 counts only as proposed. The children hold 300
  // each, which leaves 1250 - 600 = 650. The planned cost comes from the assignment on T1, below
  // T.
  const expected = { current: 1250, proposed: 1350, distributed: 600, undistributed: 650, plannedCost: 1000 };
  expect(wbsBudgetSummary(schedule, 'T')).toMatchObject(expected);
});

test('the spending plan covers every month between its first and last', () => {
  const spendingPlan = ['2025-11', '2026-02'].map((month) => ({ wbsId: null, month, spending: 100 }));
  const rows = spendingPlanRows(project({}, [], { spendingPlan }), null);
  expect(rows.map(({ month, cumSpending }) => [month, cumSpending])).toEqual([
    ['2025-11', 100],
    ['2025-12', 100],
    ['2026-01', 100],
    ['2026-02', 200],
  ]);
  const filled = fillSpendingPlan(project(june, [{}], { spendingPlan }), null);
  // Filling replaces the months entered before with those of the planned work, here 1000 in June.
  expect(filled.spendingPlan).toEqual([{ wbsId: null, month: '2025-06', spending: 1000 }]);
  // Filling again changes nothing and must return the very same object, not an equal copy.
  expect(fillSpendingPlan(filled, null)).toBe(filled);
});
