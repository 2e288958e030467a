/*
 * Checks the edits on register rows, from adding and linking them to the texts, history and
 * response steps they hold. The edits are pure: every one returns a schedule or a row, so the
 * tests nest calls and compare the results. Expenses take the most cases, because their remaining
 * cost is sometimes derived and sometimes kept as given.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import type { RegisterRow, ResponseStep } from '../schedule/schedule';
import {
  addRegisterRow,
  addResponseStep,
  changeRegisterRow,
  changeResponseStep,
  linkRegisterRow,
  removeRegisterRow,
  responseTotals,
  withChangeNoted,
  withExpenseText,
  withRegisterText,
} from './registers';

const now = Date.parse('2026-03-09T08:00:00Z');

test('rows are added for the selected activity, linked, changed and removed', () => {
  const project = exampleProject({ A: {}, B: {} }, [], { registers: { risks: [] } });
  const added = addRegisterRow(addRegisterRow(project, 'issues', 'i', 'id-A'), 'thresholds', 't', 'id-A');
  // The threshold has no activity although id-A was selected for it, and the empty risks register
  // is carried along untouched.
  expect(added.registers).toEqual({
    risks: [],
    issues: [{ id: 'i', activityId: 'id-A', values: {} }],
    thresholds: [{ id: 't', activityId: null, values: {} }],
  });
  expect(linkRegisterRow(added, 'issues', 'i', 'id-B').registers?.issues?.[0].activityId).toBe('id-B');
  expect(removeRegisterRow(added, 'issues', 'i').registers?.issues).toEqual([]);
  expect(removeRegisterRow(added, 'issues', 'gone')).toBe(added);
  // The callback would hand back a different row, but no row has this id, so it has nothing to act
  // on and the schedule stays the same object.
  expect(changeRegisterRow(added, 'issues', 'gone', () => added.registers!.issues![0])).toBe(added);
});

test.each([
  ['what is typed into a new expense', {}, 'Budgeted Cost', '12,500.50 €', '12500.5'],
  ['a part that is paid', { 'Budgeted Cost': '500', 'Remaining Cost': '500.00' }, 'Actual Cost', '200', '300'],
  ['more than the budget', { 'Budgeted Cost': '500', 'Remaining Cost': '500' }, 'Actual Cost', '700', '0'],
  ['a credit', {}, 'Budgeted Cost', '-500', '-500'],
  ['an amount of its own', { 'Budgeted Cost': '500', 'Remaining Cost': '650' }, 'Actual Cost', '200', '650'],
  ['words of its own', { 'Remaining Cost': 'ask Tom' }, 'Budgeted Cost', '200', 'ask Tom'],
])('what remains of an expense follows its budget, unless it was given: %s', (_, values, column, text, remaining) => {
  const expense: RegisterRow = { id: 'e', activityId: null, values };
  // With 500 budgeted and 200 paid, 300 remains. Paying 700 leaves -200, whose sign differs from
  // the budget's, so it becomes 0; a credit of -500 keeps its sign and stays. 650 is not the 500
  // that was left before, so it counts as given.
  expect(withExpenseText(expense, column, text).values['Remaining Cost']).toBe(remaining);
  // Half of a typed amount is no other one.
  const half = withExpenseText(expense, column, '1');
  // The untouched expense goes in as the state before typing, so the half-typed row does not
  // decide whether the remaining cost was given.
  expect(withExpenseText(half, column, text, expense).values['Remaining Cost']).toBe(remaining);
});

test('the history of an issue tells what a text was before, unless it is that again', () => {
  const issue: RegisterRow = { id: 'i', activityId: null, values: { Status: 'Open' } };
  const raised = withChangeNoted(withRegisterText(issue, 'Priority', 'High'), 'Priority', '', now);
  // The new text is written first and noted second, since the note compares what the row holds now
  // with the old text passed in.
  const closed = withChangeNoted(withRegisterText(raised, 'Status', ''), 'Status', 'Open', now);
  expect(closed.history).toEqual([
    { at: '2026-03-09T08:00:00.000Z', text: 'Priority: (empty) → High' },
    { at: '2026-03-09T08:00:00.000Z', text: 'Status: Open → (empty)' },
  ]);
  // A column without a value reads as the empty text, which equals the old one here.
  expect(withChangeNoted(closed, 'Notes', '', now)).toBe(closed);
});

test('the steps against a risk cost what was not rejected', () => {
  const steps: Partial<ResponseStep>[] = [{ cost: 100 }, { cost: 20, status: 'rejected' }, { cost: 3, status: 'done' }];
  const risk = steps.reduce<RegisterRow>(
    (one, fields, place) => changeResponseStep(addResponseStep(one, `rp${place}`), `rp${place}`, fields),
    { id: 'r', activityId: null, values: {} },
  );
  expect(risk.responsePlan?.map(({ step }) => step)).toEqual(['Step 1', 'Step 2', 'Step 3']);
  // 100 + 3 makes 103; the rejected 20 is left out.
  expect(responseTotals(risk.responsePlan!)).toEqual({ cost: 103, done: 1 });
});
