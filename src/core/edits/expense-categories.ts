import { countedBy } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { firstFree } from '../../basics/texts';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import { withTextInRows } from './registers';

/* Categories have no ids: they go by their place in the list, and expenses name them by their text. */

/** How many expenses there are of each category, by its name. */
export const expensesPerCategory = remembered((expenses: readonly RegisterRow[]) =>
  countedBy(expenses, ({ values }) => values.Category ?? ''),
);

/** Adds a category at the end of the list, under a name that no expense has yet. */
export function addExpenseCategory(schedule: Schedule): Schedule {
  const { expenseCategories = [], registers } = schedule;
  const taken = [...expenseCategories, ...expensesPerCategory(registers?.expenses ?? []).keys()];
  const name = firstFree('Category ', expenseCategories.length + 1, taken);
  return { ...schedule, expenseCategories: [...expenseCategories, name] };
}

/** The ids of the expenses that name a category, unless another one has that name too. Those without one are nobody's. */
export function expensesOfCategory({ expenseCategories = [], registers }: Schedule, name: string): Set<string> {
  const isOnlyOne = name !== '' && expenseCategories.indexOf(name) === expenseCategories.lastIndexOf(name);
  const own = isOnlyOne ? (registers?.expenses ?? []).filter(({ values }) => values.Category === name) : [];
  return new Set(own.map(({ id }) => id));
}

/** Gives a category another name, which some expenses then have. */
export function renameExpenseCategory(
  schedule: Schedule,
  place: number,
  name: string,
  expenseIds: ReadonlySet<string>,
): Schedule {
  const { expenseCategories = [] } = schedule;
  const renamed = { ...schedule, expenseCategories: expenseCategories.with(place, name) };
  return withTextInRows(renamed, 'expenses', expenseIds, 'Category', name);
}

/** The schedule without a category. Its expenses go on naming it. */
export function deleteExpenseCategory(schedule: Schedule, place: number): Schedule {
  const { expenseCategories = [] } = schedule;
  if (place >= expenseCategories.length) return schedule;
  return { ...schedule, expenseCategories: expenseCategories.toSpliced(place, 1) };
}
