import { countedBy } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { firstFree } from '../../basics/texts';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import { withRegisterText } from './registers';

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

/** The ids of the expenses of a category. Those without one are nobody's. */
export function expensesOfCategory({ registers }: Schedule, name: string): Set<string> {
  const own = (registers?.expenses ?? []).filter(({ values }) => name !== '' && values.Category === name);
  return new Set(own.map(({ id }) => id));
}

/** Gives a category another name, and with it those of its expenses that still have the old one. */
export function renameExpenseCategory(
  schedule: Schedule,
  place: number,
  name: string,
  expenseIds: ReadonlySet<string>,
): Schedule {
  const { expenseCategories = [] } = schedule;
  const old = expenseCategories[place];
  if (old === undefined || old === name) return schedule;
  const renamed = { ...schedule, expenseCategories: expenseCategories.with(place, name) };
  return withRegisterText(renamed, 'expenses', 'Category', { from: old, to: name, rowIds: expenseIds });
}

/** The schedule without a category. Its expenses go on naming it. */
export function deleteExpenseCategory(schedule: Schedule, place: number): Schedule {
  const { expenseCategories = [] } = schedule;
  if (place >= expenseCategories.length) return schedule;
  return { ...schedule, expenseCategories: expenseCategories.toSpliced(place, 1) };
}
