/*
 * Checks what happens to recorded work when the remaining duration of an activity is changed by
 * table, bar or keystrokes. An activity is first brought to 1 July with a quarter of it done, then
 * given more or less to do, and its assignment and monthly usage are compared with figures worked
 * out by hand. Edits since the last run replace one another, while a run settles what they
 * recorded, so the place of each run matters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { usageByPeriod } from '../core/cost/usage';
import { recorded } from '../core/edits/progress';
import { at, exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import { projectStore } from '../state/project-store';
import { editCell } from './activities/cells';
import { resizeBar } from './activities/drag-bars';
import { runSchedule } from './run-schedule';
import { updateProgress } from './update-progress';

const state = projectStore.getState;

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** Fitters are to work from June to September 2026; at the end of June, 22 of 88 days are done as planned. */
function openInJuly(): void {
  // 88 days of 8 hours are 704 hours, which cost 35,200 at 50 an hour. The 22 working days of June
  // make 176 hours and 8,800 of it.
  const work = { budgetQty: 704, remainingQty: 704, budgetCost: 35_200, remainingCost: 35_200 };
  const project = exampleProject({ Site: { hours: 704 } }, [], {
    dataDate: at('2026-06-01 08:00'),
    resources: [exampleResource('fitters', { pricePerUnit: 50 })],
    assignments: [exampleAssignment('Site', 'fitters', work)],
  });
  state().setSchedule(project);
  runSchedule();
  record('2026-07-01');
}

function record(date: string): void {
  updateProgress(at(`${date} 08:00`), undefined, vi.fn());
  runSchedule();
}

/** As in the details, where each key tells how much is left of what it was when the field got the focus. */
function typeDaysLeft(...keys: number[]): void {
  // Read once, before the first key, so that each patch is worked out from the schedule at focus
  // and not from what the key before it left behind.
  const { schedule } = state();
  for (const days of keys) {
    const patch = recorded(schedule!, schedule!.activities[0], { hoursLeft: days * 8 });
    if (typeof patch === 'object') state().updateActivity('id-Site', patch, 'Edit remaining duration');
    vi.advanceTimersByTime(2000);
  }
}

test.each<[how: string, tell: () => void]>([
  ['typed into the table', () => editCell('id-Site', 'rd', 77)],
  ['pulled out with the bar', () => resizeBar('id-Site', 15)],
  ['typed key by key, with pauses', () => typeDaysLeft(7, 77)],
])('what was done by June stays there once more is left to do, %s', (_how, tell) => {
  // 66 days are left at first, up to 30 September. Pulling the bar 15 calendar days on to 15
  // October adds 11 working days, which gives the same 77 as typing does.
  openInJuly();
  tell();
  runSchedule();
  // The percentage follows the duration, (88 - 77) / 88 = 12.5, while the units done stay at 176
  // and leave 528.
  expect(state().schedule).toMatchObject({
    activities: [{ remainingDurationHours: 616, percentComplete: 12.5 }],
    assignments: [{ actualQty: 176, actualCost: 8800, remainingQty: 528, remainingCost: 26_400 }],
  });
  const months = () =>
    usageByPeriod(state().schedule!, { by: 'resource', step: 'month', measure: 'units' }).rows[0].values.map(
      Math.round,
    );
  const planned = months();
  // The 528 hours are spread over 77 days, about 6.86 a day: 23 days in July give 158, 21 in
  // August 144, 22 in September 151 and 11 in October 75.
  expect(planned).toEqual([176, 158, 144, 151, 75]);
  for (const date of ['2026-08-03', '2026-10-16']) {
    record(date);
    expect(months()).toEqual(planned);
  }
});

// Typing 66 again brings back 176 hours. The bar goes 14 days out and 15 back, so it ends a day
// early with 65 days left: 704 - 520 = 184. With 60 left, 28 days or 224 hours are done, and the
// run in between keeps them when 77 is typed.
test.each<[what: string, tell: () => void, done: number]>([
  ['a mistyped figure is typed again', () => [6, 66].map((days) => editCell('id-Site', 'rd', days)), 176],
  ['a bar is pulled out too far', () => [14, -15].map((days) => resizeBar('id-Site', days)), 184],
  [
    'less was left, and more is found after a run',
    () => {
      editCell('id-Site', 'rd', 60);
      runSchedule();
      editCell('id-Site', 'rd', 77);
    },
    224,
  ],
])('the last word on an activity counts, until a run is asked for: %s', (_what, tell, done) => {
  openInJuly();
  tell();
  expect(state().schedule!.assignments).toMatchObject([{ actualQty: done, remainingQty: 704 - done }]);
});
