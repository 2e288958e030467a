/*
 * Checks that the assignment rows of an exported XER file follow their activity when it moves,
 * changes its length, begins or ends, and that their hourly rates fit afterwards. The tests read a
 * schedule from table text, edit it in memory, export it and open the written bytes again, so they
 * judge the texts that go out and not values on the way. They share one activity of 80 hours with
 * four assignments, whose differing dates show what each rule does.
 */
import { describe, expect, test } from 'vitest';
import { workHoursBetween } from '../../core/calendar/work-time';
import { withWeekday } from '../../core/edits/calendars';
import { scheduleProject } from '../../core/engine/schedule-project';
import { withCellValue } from '../../core/fields/cell-edits';
import { columnsById } from '../../core/fields/columns';
import type { Activity } from '../../core/schedule/activity';
import { at } from '../../core/schedule/example-project.fixture';
import { activityCalendar } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { exampleTables, rows, xerText } from './example-file.fixture';
import { openXerFile, readXerText } from './read-schedule';
import { exportXer } from './write-schedule';

/** Two weeks of work that have not begun, in which P6 has four resources at different times. */
const task = {
  ...exampleTables.TASK[1],
  early_start_date: '2026-03-09 08:00',
  restart_date: '2026-03-09 08:00',
  reend_date: '2026-03-20 17:00',
  target_start_date: '2026-03-09 08:00',
  target_end_date: '2026-03-20 17:00',
  target_drtn_hr_cnt: '80',
  remain_drtn_hr_cnt: '80',
};
/**
 * At one unit an hour, the first works throughout, the second joins after 16 hours, the third
 * leaves after 32, and the fourth joins after 24 and works for 16. The lag spelled 16.0 reveals in
 * the expectations whether a text was left as it was read.
 */
const TASKRSRC = rows(
  'taskrsrc_id|task_id|proj_id|rsrc_id|restart_date|reend_date|relag_drtn_hr_cnt|target_qty|remain_qty|remain_qty_per_hr|target_qty_per_hr',
  '1|1001|1|20|2026-03-09 08:00|2026-03-20 17:00|0|80|80|1|1',
  '2|1001|1|20|2026-03-11 08:00|2026-03-20 17:00|16.0|64|64|1|1',
  '3|1001|1|20|2026-03-09 08:00|2026-03-12 17:00|0|32|32|1|1',
  '4|1001|1|20|2026-03-12 08:00|2026-03-13 17:00|24|16|16|1|1',
);

const monday = at('2026-03-09 08:00');

/** The days of the resources: those on which they were at work, and those on which they will be. */
function daysOf(edit: Partial<Activity>, dataDate = monday) {
  const schedule = readXerText(xerText({ ...exampleTables, TASK: [task], TASKRSRC }));
  const activities = schedule.activities.map((activity) => ({ ...activity, ...edit }));
  const written = openXerFile(exportXer({ ...schedule, dataDate, activities }).bytes).TASKRSRC;
  // Turns 2026-03-09 08:00 into 09. Other times of day stay in the text and so fail the
  // comparison, and a date that is missing or empty leaves nothing, which makes an absent span a
  // lone hyphen.
  const day = (text = '') => text.slice(8).replace(/ (08|17):00/, '');
  return {
    done: written.map((row) => `${day(row.act_start_date)}-${day(row.act_end_date)}`),
    left: written.map((row) => `${day(row.restart_date)}-${day(row.reend_date)}`),
    lags: written.map((row) => row.relag_drtn_hr_cnt).join(' '),
  };
}

const lasting = (hours: number, finish: string) => ({
  finish: at(finish),
  originalDurationHours: hours,
  remainingDurationHours: hours,
});

const withCell = (schedule: Schedule, column: string, value: unknown) =>
  withCellValue(schedule, schedule.activities[0], columnsById(schedule).get(column)!, value);

/**
 * Budget and remaining units grow together while the durations stay, so the planned rate has to
 * double as well.
 */
const withTwiceTheUnits = ({ assignments, ...rest }: Schedule): Schedule => ({
  ...rest,
  assignments: assignments.map((one) => ({ ...one, budgetQty: 2 * one.budgetQty, remainingQty: 2 * one.remainingQty })),
});

const withSaturdays = ({ calendars, ...rest }: Schedule): Schedule => ({
  ...rest,
  calendars: calendars.map((calendar) => withWeekday(calendar, 6, calendar.week[1])),
});

describe('the resources of an activity', () => {
  // biome-ignore format: a table
  test.each<[string, edit: Partial<Activity>, left: string[], lags: string]>([
    ['stay while it stays', { name: 'Caps' }, ['09-20', '11-20', '09-12', '12-13'], '0 16.0 0 24'],
    ['move with it', { start: at('2026-03-16 08:00'), finish: at('2026-03-27 17:00') }, ['16-27', '18-27', '16-19', '19-20'], '0 16.0 0 24'],
    ['stay until its end', lasting(120, '2026-03-27 17:00'), ['09-27', '11-27', '09-12', '12-13'], '0 16.0 0 24'],
    ['find room within it', lasting(32, '2026-03-12 17:00'), ['09-12', '11-12', '09-12', '11-12'], '0 16.0 0 16'],
  ])('%s', (_, edit, left, lags) => {
    // In the last row the activity ends on the 12th. The fourth assignment would join that morning
    // and need 16 hours, which runs past the end, so it is pulled back to the 11th and its lag
    // falls from 24 to 16. The second ended with the activity before, so it keeps its start and is
    // cut short instead.
    expect(daysOf(edit)).toEqual({ done: Array(4).fill('-'), left, lags });
  });

  const begun = { status: 'in-progress', start: monday, actualStart: monday } as const;

  // Half of the 80 hours are left, so each length is halved: the third goes from 32 hours to 16
  // and ends on the 17th, the fourth from 16 to 8 and ends on the 16th. The 40 hours done exceed
  // every lag, so all have joined and the lags are 0.
  test('begin with it, and have less left as it has', () => {
    expect(daysOf({ ...begun, remainingDurationHours: 40 }, at('2026-03-16 08:00'))).toEqual({
      done: Array(4).fill('09-'),
      left: ['16-20', '16-20', '16-17', '16-16'],
      lags: '0 0 0 0',
    });
  });

  // The added assignment copies one that works on the 12th and 13th only, but its id is in no row
  // that was read. It therefore gets the whole span of the activity, not the dates of its model.
  test('have its dates when they join', () => {
    const { activities, assignments, ...rest } = readXerText(xerText({ ...exampleTables, TASK: [task], TASKRSRC }));
    const written = exportXer({
      ...rest,
      activities: activities.map((activity) => ({ ...activity, ...begun })),
      assignments: [...assignments, { ...assignments[3], id: 'new' }],
    });
    expect(openXerFile(written.bytes).TASKRSRC.at(-1)).toMatchObject({
      act_start_date: '2026-03-09 08:00',
      restart_date: '2026-03-09 08:00',
      reend_date: '2026-03-20 17:00',
      target_end_date: '2026-03-20 17:00',
    });
  });

  test.each<[string, edit: (schedule: Schedule) => Schedule]>([
    ['another duration', (schedule) => withCell(schedule, 'rd', 5)],
    ['progress', (schedule) => withCell(withCell(schedule, 'pctType', 'duration'), 'pct', 50)],
    ['twice the units', withTwiceTheUnits],
    ['work on Saturdays', withSaturdays],
  ])('have a pace that fits their units and dates after %s', (_, edit) => {
    // Scheduling comes first, so that the exported dates already reflect the edit.
    const { schedule } = scheduleProject(edit(readXerText(xerText({ ...exampleTables, TASK: [task], TASKRSRC }))));
    const calendar = activityCalendar(schedule, schedule.activities[0]);
    for (const row of openXerFile(exportXer(schedule).bytes).TASKRSRC) {
      const hours = workHoursBetween(calendar, at(row.restart_date), at(row.reend_date));
      // The rate is written as rounded text, so the product is compared to four decimals only.
      expect(Number(row.remain_qty_per_hr) * hours).toBeCloseTo(Number(row.remain_qty), 4);
      // The planned rate rests on budget and original duration, so only the doubled units may
      // change it.
      expect(row.target_qty_per_hr).toBe(edit === withTwiceTheUnits ? '2' : '1');
    }
  });

  // With no working time, a search for the next work hour can find nothing. The doubled units and
  // the later finish make the export work out dates and rates anew, and it must still write all
  // five rows, the four read and the new one.
  test('go out also when their calendar has no working time left', () => {
    const { calendars, ...read } = readXerText(xerText({ ...exampleTables, TASKRSRC }));
    const withoutWork = calendars.map((calendar) => ({ ...calendar, week: calendar.week.map(() => []), workdays: [] }));
    const edited = withTwiceTheUnits({ ...read, calendars: withoutWork });
    const activities = edited.activities.map((activity) => ({ ...activity, finish: at('2026-04-01 17:00') }));
    const assignments = [...edited.assignments, { ...edited.assignments[0], id: 'new' }];
    expect(openXerFile(exportXer({ ...edited, activities, assignments }).bytes).TASKRSRC).toHaveLength(5);
  });

  // The activity ends on the 23rd instead of the 20th. Those that were to stay to its end now end
  // on the 23rd too, while the other two keep their earlier ends; nothing is left, so the
  // remaining dates are empty.
  test('end with it, unless they were to leave earlier', () => {
    const finish = at('2026-03-23 17:00');
    expect(daysOf({ ...begun, status: 'complete', finish, actualFinish: finish })).toEqual({
      done: ['09-23', '11-23', '09-12', '12-13'],
      left: Array(4).fill('-'),
      lags: '0 0 0 0',
    });
  });
});
