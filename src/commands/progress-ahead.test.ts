/*
 * Checks that a task further along than the status date keeps the dates of its plan, and that
 * telling what is left of it does move its finish. The tests share the one project store. Each
 * puts in a small plan with open, moves the status date or records progress by a command, and
 * compares dates after a further run of the schedule. The expected dates count eight working hours
 * a day from Monday to Friday.
 */
import { beforeEach, expect, test } from 'vitest';
import type { Activity } from '../core/schedule/activity';
import { at, exampleProject } from '../core/schedule/example-project.fixture';
import { findActivity } from '../core/schedule/lookups';
import type { Schedule } from '../core/schedule/schedule';
import { readMspXml } from '../interchange/mspdi/read-schedule';
import { writeMspXml } from '../interchange/mspdi/write-schedule';
import { projectStore } from '../state/project-store';
import { editCell } from './activities/cells';
import { resizeBar } from './activities/drag-bars';
import { moveStatusDate } from './move-data-date';
import { runSchedule } from './run-schedule';
import { editTaskCell } from './tasks/edit-cell';
import { updateProjectTo } from './tasks/project/update-project';
import { recordProgressToDataDate } from './update-progress';

const state = projectStore.getState;

/** A plan of the Project layout that begins on Monday 2 March 2026. */
function open(activities: Parameters<typeof exampleProject>[0], links: string[]): void {
  state().setSchedule(exampleProject(activities, links, { dataDate: at('2026-03-02 08:00'), noStatusDate: true }));
  runSchedule();
}

/**
 * A null from editTaskCell means that the cell took the value. The run belongs to the step, since
 * the dates are compared as scheduling leaves them.
 */
function press(code: string, percent: number): void {
  expect(editTaskCell(`id-${code}`, 'pct', String(percent))).toBeNull();
  runSchedule();
}

/**
 * Cuts month and day out of the ISO text, which is in UTC: 2026-03-13T17:00:00.000Z gives 03-13.
 * The hour is lost, so a finish at the wrong time of the right day would pass.
 */
function datesOf({ activities }: Schedule, name: string): string {
  const { start, finish } = activities.find((one) => one.name === `Activity ${name}`)!;
  return [start, finish].map((time) => new Date(time!).toISOString().slice(5, 10)).join(' to ');
}

// Some tests turn the Project layout off, and the store outlives a test, so both its first state
// and the layout are set anew.
beforeEach(() => projectStore.setState({ ...projectStore.getInitialState(), inProjectLayout: true }));

// The inner brackets hand over the list as one argument. Progress rises, falls back from 75 to 50,
// or jumps to 100, and the dates must be the same on all three ways.
test.each([[[50, 75, 100]], [[75, 50, 100]], [[100]]])(
  'a task that has begun after the status date ends when it was to, with %j percent done',
  (percents) => {
    open({ Dig: {}, Slab: {}, Walls: {} }, ['Dig FS Slab', 'Slab FS Walls']);
    moveStatusDate(at('2026-03-06'));
    press('Dig', 100);
    for (const percent of percents) {
      press('Slab', percent);
      const dates = ['Slab', 'Walls'].map((name) => datesOf(state().schedule!, name));
      expect([percent, ...dates]).toEqual([percent, '03-09 to 03-13', '03-16 to 03-20']);
    }
  },
);

/**
 * Of 80 hours, 16 are done on 2 and 3 March. The other 64 are eight working days from 16 March,
 * which end on 25 March.
 */
const suspended: Partial<Activity> = {
  status: 'in-progress',
  actualStart: at('2026-03-02 08:00'),
  remainingDurationHours: 64,
  suspendDate: at('2026-03-03 17:00'),
  resumeDate: at('2026-03-16 08:00'),
};

// The split comes after 48 hours, at the end of 9 March, and its gap of 16 hours takes the 10th
// and 11th. The last 32 hours then run from the 12th to the 17th.
test.each<[what: string, special: Partial<Activity>, finish: string]>([
  ['goes on', {}, '03-13'],
  ['pauses', { splits: [{ at: 48, gap: 16 }] }, '03-17'],
  ['is suspended', suspended, '03-25'],
])(
  'a task that %s and is ahead of the status date ends when it was to, also once a file has been read',
  (_, special, finish) => {
    open({ Long: { hours: 80, ...special }, Next: {} }, ['Long FS Next']);
    updateProjectTo(at('2026-03-06 17:00'), 'project');
    for (const percent of [60, 75, 90, 100]) {
      press('Long', percent);
      expect([percent, datesOf(state().schedule!, 'Long')]).toEqual([percent, `03-02 to ${finish}`]);
      // Kept so that the next percentage is entered in the schedule of the store, not in the one
      // that went through XML; a loss in the file would otherwise carry over from step to step.
      const known = state().schedule!;
      state().setSchedule(readMspXml(writeMspXml(known)));
      runSchedule();
      expect([percent, datesOf(state().schedule!, 'Long')]).toEqual([percent, `03-02 to ${finish}`]);
      state().setSchedule(known);
    }
  },
);

test('what was half done on the status date is done when it was to be', () => {
  open({ Long: { hours: 80 } }, []);
  moveStatusDate(at('2026-03-06'));
  for (const percent of [50, 100]) press('Long', percent);
  expect(findActivity(state().schedule!.activities, 'id-Long')!.actualFinish).toBe(at('2026-03-13 17:00'));
});

// At 75 percent, 60 of 80 hours are done, which reaches to the middle of 11 March. Five days from
// there end in the middle of the 18th, one day in the middle of the 12th. The bar moves by
// calendar days, from the 13th to the 17th.
test.each<[told: string, tell: () => void, finish: string]>([
  ['five days are left, in the Project layout', () => editTaskCell('id-Long', 'remDuration', '5d'), '03-18'],
  ['five days are left, in the P6 layout', () => editCell('id-Long', 'rd', 5), '03-18'],
  ['one day is left, in the P6 layout', () => editCell('id-Long', 'rd', 1), '03-12'],
  ['its bar ends four days later', () => resizeBar('id-Long', 4), '03-17'],
])('of a task that is ahead, more or less can be left: %s', (told, tell, finish) => {
  open({ Long: { hours: 80 } }, []);
  updateProjectTo(at('2026-03-06 17:00'), 'project');
  press('Long', 75);
  // The layout follows from the title of the case, so rewording a title can change what is tested.
  projectStore.setState({ inProjectLayout: told.includes('Project') });
  tell();
  runSchedule();
  expect(datesOf(state().schedule!, 'Long')).toBe(`03-02 to ${finish}`);
});

test('what was told in the P6 layout to be left is left from the new status date on', () => {
  open({ Long: { hours: 80 } }, []);
  updateProjectTo(at('2026-03-06 17:00'), 'project');
  projectStore.setState({ inProjectLayout: false });
  moveStatusDate(at('2026-03-11'));
  // Three days after 11 March are the 12th, 13th and 16th, with the weekend left out.
  editCell('id-Long', 'rd', 3);
  recordProgressToDataDate(undefined, 'As planned');
  runSchedule();
  expect(datesOf(state().schedule!, 'Long')).toBe('03-02 to 03-16');
});
