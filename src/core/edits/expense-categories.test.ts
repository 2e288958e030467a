import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import {
  addExpenseCategory,
  deleteExpenseCategory,
  expensesOfCategory,
  renameExpenseCategory,
} from './expense-categories';

const categories = ['Travel', 'Travel abroad', 'Fees'];
const texts = ['Travel', 'Travel abroad', '', undefined, 'Category 4'];
const expenses = texts.map((text, place) => ({
  id: `e${place}`,
  activityId: null,
  values: text === undefined ? {} : { Category: text },
}));
const project: Schedule = exampleProject({}, [], { expenseCategories: categories, registers: { expenses } });
const named = (schedule: Schedule) => schedule.registers!.expenses!.map(({ values }) => values.Category);

test('a category takes its own expenses through every name that is typed on the way, and no others', () => {
  const own = expensesOfCategory(project, 'Travel abroad');
  const names = ['Travel', '', 'F', 'Fees', 'Flights'];
  const typed = names.reduce((edited, name) => renameExpenseCategory(edited, 1, name, own), project);
  expect(typed.expenseCategories).toEqual(['Travel', 'Flights', 'Fees']);
  expect(named(typed)).toEqual(['Travel', 'Flights', '', undefined, 'Category 4']);
  expect(expensesOfCategory(project, '').size).toBe(0);
  // What names two categories belongs to neither.
  const twice = { ...project, expenseCategories: [...categories, 'Travel'] };
  expect([project, twice].map((schedule) => expensesOfCategory(schedule, 'Travel').size)).toEqual([1, 0]);
});

test('a new category has a name of its own, and a deleted one leaves its name with the expenses', () => {
  expect(addExpenseCategory(project).expenseCategories).toEqual([...categories, 'Category 5']);
  const left = deleteExpenseCategory(project, 0);
  expect([left.expenseCategories, named(left)]).toEqual([categories.slice(1), texts]);
});
