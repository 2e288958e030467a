/*
 * Runs one set of tests on three working weeks, the last with shifts that pass midnight, to check
 * that a day which is typed, stored or shown means the same whatever the site's hours are. Before
 * each test the store gets a fresh project, whose calendar is then changed by a commit and whose
 * dates come from a run. The tests edit through the P6 table, the task sheet, forms and commands,
 * and schedule again where they need new dates.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { formatDay } from '../basics/dates';
import { dataDateOn } from '../core/edits/data-date';
import { withProjectDay } from '../core/edits/project-details';
import { withRunDays } from '../core/edits/schedule-settings';
import { columnContext } from '../core/fields/column-context';
import { columnsById } from '../core/fields/columns';
import { constraintTypeLabels } from '../core/fields/labels';
import { typedCellValue } from '../core/fields/typed-cell';
import type { ConstraintType } from '../core/schedule/activity';
import { at, exampleCalendar, exampleProject, nightShifts } from '../core/schedule/example-project.fixture';
import { applyTaskForm } from '../core/tasks/information/apply-task-form';
import { taskFormOf } from '../core/tasks/information/task-form';
import { deadlineMissed } from '../core/tasks/sheet/indicators';
import { formatWeekdayDateOrNA } from '../core/tasks/texts/date-text';
import { saveWorkingTime } from '../core/tasks/working-time/save-working-time';
import { projectStore } from '../state/project-store';
import { editCell } from './activities/cells';
import { commitSchedule } from './commit-schedule';
import { moveDataDate, moveStatusDate } from './move-data-date';
import { runSchedule } from './run-schedule';
import { editTaskCell } from './tasks/edit-cell';
import { updateProjectTo } from './tasks/project/update-project';
import { recordProgress, recordProgressToDataDate } from './update-progress';

/* A plan begins on Monday 2 March 2026: Frame, and after it Roof, of five days each. The site gets its hours only then. */

const sites: [name: string, days: string[], ends: [frame: string, roof: string]][] = [
  ['08:00 to 17:00', Array(5).fill('8-12, 13-17'), ['2026-03-06', '2026-03-13']],
  ['07:00 to 16:00', Array(5).fill('7-12, 13-16'), ['2026-03-06', '2026-03-13']],
  ['20:00 to 04:00', nightShifts, ['2026-03-07', '2026-03-14']],
];

/**
 * These are functions because edits and runs put another schedule into the store: one that was
 * held from before would still show the old dates.
 */
const state = projectStore.getState;
const schedule = () => state().schedule!;
const frame = () => schedule().activities[0];
const days = () => schedule().activities.flatMap(({ start, finish }) => [formatDay(start), formatDay(finish)]);

/** Types a text into a cell of Frame in the P6 table. */
function type(columnId: string, text: string): void {
  // The text is parsed as the column would take it, in the context of the present schedule; an
  // edit that is refused fails the test here, before any date is compared.
  const value = typedCellValue(columnsById(schedule()).get(columnId)!, frame(), text, columnContext(schedule()));
  expect(editCell('id-Frame', columnId, value)).toBe(true);
}

describe.each(sites)('on a site that works from %s', (_, hours, [frameEnd, roofEnd]) => {
  const [frameDay, roofDay] = [at(frameEnd), at(roofEnd)];

  beforeEach(() => {
    const start = at('2026-03-02 08:00');
    // The plan starts at 08:00 on each site: as the first one's shift opens, an hour into the
    // second's and twelve hours before the third's.
    state().setSchedule(
      exampleProject({ Frame: {}, Roof: {} }, ['Frame FS Roof'], { dataDate: start, plannedStart: start }),
    );
    const edited = new Map([['std', { week: exampleCalendar(hours).week, exceptions: [] }]]);
    commitSchedule((project) => saveWorkingTime(project, { added: [], edited }), 'Change Working Time');
    runSchedule();
  });

  test('five days are five shifts', () => {
    expect(schedule().calendars[0].hoursPerDay).toBe(8);
    // The fifth night shift begins on Friday evening and ends at 04:00 on Saturday 7 March, so
    // Frame finishes a calendar day later there, while Roof still starts on Monday 9 March.
    expect(days()).toEqual(['2026-03-02', frameEnd, '2026-03-09', roofEnd].map((day) => formatDay(at(day))));
  });

  test.each([
    [
      'the P6 table',
      (kind: ConstraintType, day: number) => {
        type('constraint', constraintTypeLabels[kind]);
        type('constraintDate', formatDay(day));
      },
    ],
    [
      'Task Information',
      (kind: ConstraintType, day: number) => {
        const opened = taskFormOf(schedule(), frame());
        // The form as it was opened is handed over along with the edited one; the two differ in
        // the constraint alone.
        const edited = { ...opened, constraintType: kind, constraintDate: day };
        commitSchedule((project) => applyTaskForm(project, 'id-Frame', opened, edited), 'Task Information');
      },
    ],
  ])('constraints that are given in %s hold on the very day', (_, constrain) => {
    const thursday = at('2026-03-19');
    // The middle entry names the end of Frame that must fall on the day. 19 March lies beyond the
    // dates by logic, so those constraints push Frame out; the two "on or before" kinds get the
    // days it has anyway, which leaves them no float.
    const dated: [ConstraintType, 'start' | 'finish', number][] = [
      ['start-on', 'start', thursday],
      ['start-on-or-after', 'start', thursday],
      ['mandatory-start', 'start', thursday],
      ['finish-on', 'finish', thursday],
      ['finish-on-or-after', 'finish', thursday],
      ['mandatory-finish', 'finish', thursday],
      ['start-on-or-before', 'start', at('2026-03-02')],
      ['finish-on-or-before', 'finish', frameDay],
    ];
    // All kinds go through the same project in turn, each replacing the one before, so Frame must
    // also come back from 19 March to 2 March.
    for (const [kind, end, day] of dated) {
      constrain(kind, day);
      runSchedule();
      // The kind is compared along with the day so that a failure names the constraint it belongs
      // to.
      expect([kind, formatDay(frame()[end])]).toEqual([kind, formatDay(day)]);
      expect([kind, frame().totalFloatHours]).toEqual([kind, 0]);
    }
  });

  test('a start that is typed in either layout is the start that is shown', () => {
    type('start', '05-Mar-26');
    runSchedule();
    expect(formatDay(frame().start)).toBe('05-Mar-26');
    // The task sheet reads the day first: 10/03/26 is 10 March. This edit has to win over the
    // start typed before it.
    editTaskCell('id-Frame', 'start', '10/03/26');
    runSchedule();
    expect(formatDay(frame().start)).toBe('10-Mar-26');
  });

  test('a typed finish takes whole shifts', () => {
    editTaskCell('id-Frame', 'finish', formatWeekdayDateOrNA(roofDay));
    runSchedule();
    // From 2 March to Roof's last day there are ten shifts of 8 hours, hence 80, also where the
    // tenth ends on a Saturday morning.
    expect([frame().originalDurationHours, formatDay(frame().finish)]).toEqual([80, formatDay(roofDay)]);
  });

  test('what ends on its last day is in time', () => {
    editTaskCell('id-Frame', 'deadline', formatWeekdayDateOrNA(frameDay));
    commitSchedule((project) => withProjectDay(project, 'mustFinishBy', roofDay), 'Must Finish By');
    runSchedule();
    expect(deadlineMissed(frame())).toBe(false);
    // Roof ends on the very day the project must finish by. If that day ended before the shift
    // does, the float would fall below zero.
    expect(schedule().activities.map(({ totalFloatHours }) => totalFloatHours)).toEqual([0, 0]);

    updateProjectTo(frameDay, 'project');
    expect(schedule().activities.map(({ status }) => status)).toEqual(['complete', 'not-started']);
  });

  test('marked on track to a status date, as much is done as when the project is updated through that day', () => {
    const begunInProjectLayout = { ...schedule(), noStatusDate: true };
    const recorded = [
      () => updateProjectTo(frameDay, 'project'),
      () => {
        moveStatusDate(frameDay);
        recordProgressToDataDate(undefined, 'Mark on track');
      },
    ].map((record) => {
      // Each way begins from the same schedule, so the second does not build on the progress of
      // the first.
      state().setSchedule(begunInProjectLayout);
      record();
      return schedule();
    });
    expect(recorded[1]).toEqual(recorded[0]);
    // The store still holds what the second way has recorded.
    expect(frame().status).toBe('complete');
  });

  test('up to a status date, whole shifts are done, and none of the one that is still to begin', () => {
    updateProjectTo(at('2026-03-04'), 'project');
    // By the end of Wednesday 4 March, day sites have worked three of five shifts, which leaves 16
    // hours. At night, Wednesday's shift counts as still to begin, so two are done and 24 hours
    // remain.
    expect(frame().remainingDurationHours).toBe(hours === nightShifts ? 24 : 16);
  });

  test('work that is to begin on the data date has not begun', () => {
    const monday = at('2026-03-09');
    moveDataDate(monday, 'Data Date');
    const byHand = schedule().dataDate;
    commitSchedule((project) => withRunDays(project, { dataDate: monday, forecastStart: null }), 'Data date');
    // Both ways of setting the data date must turn the same Monday into the same moment, to the
    // millisecond.
    expect(schedule().dataDate).toBe(byHand);
    recordProgress(monday, undefined, 'Update Progress', dataDateOn);
    runSchedule();
    // Frame ended before Monday and is complete, but Roof, due on Monday itself, must not count as
    // begun.
    expect(schedule().activities.map(({ status }) => status)).toEqual(['complete', 'not-started']);
    expect(formatDay(schedule().activities[1].start)).toBe('09-Mar-26');
  });
});
