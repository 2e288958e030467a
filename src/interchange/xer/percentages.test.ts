/*
 * Sends the progress of activities through an export and back, and checks that status and
 * percentages survive. Files are built from the example tables, read, given a recorded state,
 * settled, written and read again. The last test looks at reading alone, where a physical
 * percentage is kept apart from progress until work begins.
 */
import { expect, test } from 'vitest';
import { withSettledProgress } from '../../core/edits/settled-progress';
import type { Activity } from '../../core/schedule/activity';
import { at } from '../../core/schedule/example-project.fixture';
import type { Schedule, XerTables } from '../../core/schedule/schedule';
import { exampleTables, xerText } from './example-file.fixture';
import { openXerFile, readXerSchedule, readXerText } from './read-schedule';
import { exportXer } from './write-schedule';

const [task, later] = exampleTables.TASK;
/**
 * Swaps the activities and assignments of the example file for the given ones; without a second
 * argument there are no assignments.
 */
const fileOf = (TASK: XerTables[string], TASKRSRC: XerTables[string] = []) =>
  readXerText(xerText({ ...exampleTables, TASK, TASKRSRC }));
const reread = (schedule: Schedule) => readXerSchedule(openXerFile(exportXer(schedule).bytes));

const monday = at('2026-03-02 08:00');
const states: Partial<Activity>[] = [
  { status: 'not-started', actualStart: null, percentComplete: 0, physicalPercent: 33.3 },
  { status: 'in-progress', actualStart: monday, percentComplete: 50 },
  { status: 'complete', actualStart: monday, actualFinish: monday, percentComplete: 100 },
];

/**
 * Three variants: durations as the example has them, both empty, and both zero. The last two leave
 * no hours from which a percentage could be worked out.
 */
const hours = [{}, ...['', '0'].map((text) => ({ target_drtn_hr_cnt: text, remain_drtn_hr_cnt: text }))];
const crews = [exampleTables.TASKRSRC, []];

// Each type goes through 3 states, 3 sets of hours, 2 crews and 2 sources, which makes 36 round
// trips.
test.each(['CP_Phys', 'CP_Drtn', 'CP_Units'])('what was recorded of an activity of the type %s returns', (type) => {
  for (const state of states) {
    const rows = hours.map((own) => ({ ...later, complete_pct_type: type, ...own }));
    for (const read of rows.flatMap((row) => crews.map((crew) => fileOf([row], crew)))) {
      const activities = read.activities.map((activity) => ({ ...activity, ...state }));
      const recorded = withSettledProgress(read, { ...read, activities });
      // Exported once with the tables that the project came with and once without them, as the
      // writer must manage both.
      for (const source of [recorded, { ...recorded, sourceXer: null }]) {
        const [{ status, percentComplete, physicalPercent }] = reread(source).activities;
        expect({ status, percentComplete }).toEqual({ status: state.status, percentComplete: state.percentComplete });
        // Once work has begun, the reader gives an activity of the physical type no separate
        // physicalPercent, so this is compared only before the start.
        if (status === 'not-started') expect(physicalPercent).toBe(state.physicalPercent);
      }
    }
  }
});

test('what is physically done of work that has not begun is not yet its progress', () => {
  const rows = [
    { ...later, phys_complete_pct: '50' },
    { ...task, complete_pct_type: 'CP_Phys' },
  ];
  // The 50 of the first row stays a measurement beside a progress of 0. The second has begun, so
  // its physical percentage is its progress and is not stored twice.
  const { activities } = fileOf(rows);
  expect(activities.map((activity) => activity.percentComplete)).toEqual([0, 10]);
  expect(activities.map((activity) => activity.physicalPercent)).toEqual([50, undefined]);
});
