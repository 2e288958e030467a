import { remembered } from '../../basics/remembered';
import type { RegisterRow } from '../schedule/schedule';
import { parseMoney } from '../schedule/typed-text';

/** The columns of an expense that hold money. */
export const expenseAmountTitles = ['Budgeted Cost', 'Actual Cost', 'Remaining Cost'];

interface ExpenseAmounts {
  budget: number;
  actual: number;
  remaining: number;
  /** The texts that cannot be read and count as nothing, as "<title>: <text>". */
  unreadable: readonly string[];
}

/** What an expense costs, by what planners typed about it. */
export const expenseAmounts = remembered(({ values }: RegisterRow): ExpenseAmounts => {
  const unreadable: string[] = [];
  const [budget, actual, remaining] = expenseAmountTitles.map((title) => {
    const text = values[title] ?? '';
    const amount = text.trim() === '' ? 0 : parseMoney(text);
    if (amount === null) unreadable.push(`${title}: ${text}`);
    return amount ?? 0;
  });
  return { budget, actual, remaining, unreadable };
});

/** The expenses with an amount that cannot be read. */
export const unreadableExpenses = remembered((expenses: readonly RegisterRow[]) =>
  expenses.filter((expense) => expenseAmounts(expense).unreadable.length > 0),
);
