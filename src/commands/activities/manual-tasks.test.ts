/*
 * Checks that a manual task edited through applyTaskCellEdit and through editCell ends up the
 * same, and that scheduling then keeps its dates. Both edits go through the shared store, one
 * after the other, from the same project.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../../core/schedule/activity';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import { applyTaskCellEdit } from '../../core/tasks/cells/cell-edits';
import type { TaskEditKey } from '../../core/tasks/cells/shown-texts';
import { projectStore } from '../../state/project-store';
import { runSchedule } from '../run-schedule';
import { editCell } from './cells';

const week = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
const friday = { start: at('2026-03-13 17:00'), finish: at('2026-03-13 17:00'), hours: 0 };
/**
 * Work stops after 8 hours for 16 working hours, so 40 hours of work span 56: seven working days,
 * from Monday 9 to Tuesday 17.
 */
const pause = { splits: [{ at: 8, gap: 16 }], finish: at('2026-03-17 17:00') };

// Ten days with the pause take 80 + 16 hours, twelve working days, and end on the 24th instead of
// the 20th. A start typed on Saturday 14 goes on to Monday 16, a finish typed on Saturday 21 back
// to Friday 20. The start of a milestone follows its finish.
test.each<
  [
    special: Partial<Activity>,
    column: string,
    value: number,
    key: TaskEditKey,
    text: string,
    start: string,
    end: string,
  ]
>([
  [{}, 'od', 10, 'duration', '10d', '2026-03-09 08:00', '2026-03-20 17:00'],
  [pause, 'od', 10, 'duration', '10d', '2026-03-09 08:00', '2026-03-24 17:00'],
  [{}, 'start', at('2026-03-14 08:00'), 'start', '14/3/26', '2026-03-16 08:00', '2026-03-20 17:00'],
  [{}, 'finish', at('2026-03-21 17:00'), 'finish', '21/3/26', '2026-03-09 08:00', '2026-03-20 17:00'],
  [pause, 'finish', at('2026-03-20 17:00'), 'finish', '20/3/26', '2026-03-09 08:00', '2026-03-20 17:00'],
  [
    { type: 'finish-milestone', ...friday },
    'finish',
    at('2026-03-18 17:00'),
    'finish',
    '18/3/26',
    '2026-03-18 17:00',
    '2026-03-18 17:00',
  ],
])(
  'of a manual task %j, %s typed as %i does the same in all layouts, and lasts',
  (special, column, value, key, text, start, end) => {
    const project = exampleProject({ A: { ...week, taskMode: 'manual', ...special } });
    const { setSchedule, commit } = projectStore.getState();
    setSchedule(project);
    commit(applyTaskCellEdit(project, 'id-A', key, text), 'In the task sheet');
    const [wanted] = projectStore.getState().schedule!.activities;
    // Loading the project again drops the first edit, so the second does not build on it.
    setSchedule(project);
    expect(editCell('id-A', column, value)).toBe(true);
    expect(projectStore.getState().schedule!.activities).toEqual([wanted]);
    runSchedule();
    expect(projectStore.getState().schedule!.activities[0]).toMatchObject({ start: at(start), finish: at(end) });
  },
);

test('a finish that is no later than the start of a manual task is refused', () => {
  projectStore.getState().setSchedule(exampleProject({ A: { ...week, taskMode: 'manual' } }));
  // Friday 6 lies before the start on Monday 9.
  expect(editCell('id-A', 'finish', at('2026-03-06 17:00'))).toBe(false);
  expect(projectStore.getState().status).toBe('A has to finish after its start.');
});
