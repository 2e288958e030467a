/*
 * Opens the recurrence form on a small project, changes single answers and checks the tasks and
 * the summary task that come out. The example project holds two tasks, A under the summary task
 * "roof" and B at the top level, and its status date falls on Monday 9 March 2026, from which the
 * dates below are counted.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { addRecurringTasks, newRecurrenceForm, type RecurrenceForm } from './recurrence-form';

const node = (id: string, parentId: string | null) => ({ id, parentId, code: id, name: id, seq: 1 });
const project = exampleProject({ A: { wbsId: 'roof' }, B: {} }, [], {
  wbs: [node('site', null), node('roof', 'site')],
});

/**
 * The 0 for today is 1 January 1970, so a form that began today instead of on the status date
 * would miss the expected dates.
 */
function add(form: Partial<RecurrenceForm>, beside?: Parameters<typeof addRecurringTasks>[2]) {
  return addRecurringTasks(project, { ...newRecurrenceForm(project, 0), ...form }, beside);
}

test('the form begins with ten meetings of an hour, on Mondays from the status date', () => {
  const { schedule, name } = add({});
  // The first two activities are A and B; the series is appended after them.
  const meetings = schedule.activities.slice(2);
  expect(meetings).toHaveLength(10);
  // Nine weeks after the first meeting: 9 March plus 63 days is 11 May.
  expect(meetings[9]).toMatchObject({ start: at('2026-05-11 08:00'), finish: at('2026-05-11 09:00') });
  expect([name, schedule.wbs.at(-1)?.name]).toEqual(['Progress meeting', 'Progress meeting']);
  expect(add({ name: ' ' })).toMatchObject({ name: 'Recurring task', added: 10 });
});

test.each([
  ['under the summary task of a task', { kind: 'activity', id: 'id-A' }, 'roof'],
  ['beside a summary task', { kind: 'wbs', id: 'roof' }, 'site'],
  ['at the top level beside a task there', { kind: 'activity', id: 'id-B' }, null],
  ['at the top level without a row', undefined, null],
] as const)('the series goes %s', (_, beside, parentId) => {
  expect(add({}, beside).schedule.wbs.at(-1)?.parentId).toBe(parentId);
});

test('only the chosen end counts, and that day is still part of the series', () => {
  // 9 and 16 March both count when the end day rules, although the count says 1.
  const untilMonday = { end: at('2026-03-16'), count: 1 };
  expect(add({ ...untilMonday, ends: 'by' }).added).toBe(2);
  expect(add({ ...untilMonday, ends: 'after' }).added).toBe(1);
  // Without an end day the start stands in for it, which leaves one meeting.
  expect(add({ end: null, ends: 'by' }).added).toBe(1);
});

test.each<[Partial<RecurrenceForm>, string]>([
  [{ duration: 'long' }, '"long" is not a duration.'],
  [{ start: null }, 'Enter a start date.'],
  [{ ends: 'by', end: at('2026-03-08') }, 'No occurrences fall in that range.'],
])('%s is refused', (form, sentence) => {
  expect(() => add(form)).toThrow(sentence);
});
