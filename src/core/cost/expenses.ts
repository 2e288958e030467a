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

/** When a cost is due: with the start of its activity, with its end, or else along with the work. */
export type Accrual = 'start' | 'prorated' | 'end';

export const accrualTypes: Readonly<Record<Accrual, string>> = {
  start: 'Start of Activity',
  end: 'End of Activity',
  prorated: 'Uniform Over Activity',
};

/** When an expense is due, by what planners typed about it. */
export function expenseAccrual({ values }: RegisterRow): Accrual {
  const typed = (values['Accrual Type'] ?? '').trim().toLowerCase();
  const isTyped = (accrual: Accrual) => accrualTypes[accrual].toLowerCase() === typed;
  return isTyped('start') ? 'start' : isTyped('end') ? 'end' : 'prorated';
}

/** The expenses with an amount that cannot be read. */
export const unreadableExpenses = remembered((expenses: readonly RegisterRow[]) =>
  expenses.filter((expense) => expenseAmounts(expense).unreadable.length > 0),
);
