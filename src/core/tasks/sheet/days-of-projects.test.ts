/*
 * Opens two projects with days of different length as one schedule and checks that durations, lags
 * and variances are shown and read in days of the project that a task belongs to. Most tests start
 * from a newly merged and scheduled pair, change it through cells, forms or new tasks, and look at
 * the hours or texts that result. Each edit gives back a schedule, which the next one takes.
 */
import { expect, test } from 'vitest';
import { scheduleProject } from '../../engine/schedule-project';
import { mergeProjects } from '../../merged-projects/merge';
import { splitProjects } from '../../merged-projects/split';
import type { Activity } from '../../schedule/activity';
import { at, exampleCalendar, exampleProject } from '../../schedule/example-project.fixture';
import { findActivityByCode } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { applyTaskCellEdit } from '../cells/cell-edits';
import type { TaskEditKey } from '../cells/shown-texts';
import { applyTaskForm } from '../information/apply-task-form';
import { taskFormOf } from '../information/task-form';
import { withInsertedTask } from '../outline/new-task';
import { addRecurringTasks, newRecurrenceForm } from '../outline/recurrence-form';
import { networkBoxTexts } from '../views/network-box-texts';
import { columnByKey } from './columns';
import { buildSheetContext } from './sheet-context';
import { sheetOptions } from './sheet-options.fixture';
import { buildSheetRows } from './sheet-rows';

/* Two projects are open as one: a day of the first has 20 hours, one of the second 8. */

const late: Partial<Activity> = { baselineStart: at('2026-03-05 08:00'), baselineFinish: at('2026-03-10 17:00') };

/**
 * Dig has 40 hours, 2 of its long days; Pour has 24, 3 of the short ones. The order of merging
 * sets the row numbers that the tests type and expect: Dig is row 2, Pour row 4 and Cure row 5.
 */
function openTogether(): Schedule {
  // The shifts and the hours per day have to agree: from 2 to 22 is 20 hours.
  const long = { ...exampleCalendar(Array(5).fill('2-22'), 'long'), hoursPerDay: 20 };
  const first = exampleProject({ Dig: { hours: 40 } }, [], {
    projectCode: 'ONE',
    calendars: [long],
    defaultCalendarId: 'long',
  });
  const second = exampleProject({ Pour: { hours: 24, ...late }, Cure: { hours: 8 } }, ['Pour FS+16 Cure'], {
    projectCode: 'TWO',
  });
  return scheduleProject(mergeProjects([{ schedule: first }, { schedule: second }])).schedule;
}

const task = (schedule: Schedule, code: string) => findActivityByCode(schedule.activities, code)!;
const typed = (schedule: Schedule, code: string, key: TaskEditKey, text: string) =>
  applyTaskCellEdit(schedule, task(schedule, code).id, key, text);
/**
 * Splits the merged schedule again, to look at the tasks as their own project holds them.
 */
const apart = (schedule: Schedule) => splitProjects(schedule).map((member) => member.schedule);

test('each row is told in days of its own project', () => {
  const schedule = openTogether();
  const context = buildSheetContext(schedule);
  const rows = buildSheetRows(context, sheetOptions);
  const cells = (key: string) => rows.map((row) => columnByKey(key)!.text(row, context));
  expect(cells('name')).toEqual(['Example', 'Activity Dig', 'Example', 'Activity Pour', 'Activity Cure']);
  // The second project lasts 6 days: 24 hours of Pour, a lag of 16 and 8 hours of Cure are 48, at
  // 8 a day.
  expect(cells('duration')).toEqual(['2 days', '2 days', '6 days', '3 days', '1 day']);
  expect(cells('pred')).toEqual(['', '', '', '', '4FS+2 days']);
  expect(cells('succ')).toEqual(['', '', '', '5FS+2 days', '']);
  expect(cells('finishVar').slice(2)).toEqual(['4 days', '1 day', '0 days']);
  expect(networkBoxTexts(schedule, task(schedule, 'Pour')).duration).toBe('3 days');
  // Sorting has to go by days too. By hours, Dig with 40 would come before Pour with 24. Without
  // summary rows, each row has a task whose code can be read.
  const longestFirst = { ...sheetOptions, summaryTasks: false, sort: { by: 'duration', desc: true } } as const;
  expect(buildSheetRows(context, longestFirst).map(({ a }) => a!.code)).toEqual(['Pour', 'Dig', 'Cure']);
});

// The week of lag from Dig to Pour is 5 days of 8 hours, as Pour is the successor; in days of Dig
// it would be 100 hours instead of 40.
test('and typed in them, in cells and forms; a lag counts in days of the successor', () => {
  const joined = typed(typed(openTogether(), 'Pour', 'duration', '5d'), 'Pour', 'pred', '2FS+1w');
  const pour = task(joined, 'Pour');
  const form = taskFormOf(joined, pour);
  expect([form.duration, form.predecessors[0].lag]).toEqual(['5 days', '5 days']);
  const predecessors = [{ ...form.predecessors[0], lag: '3d' }];
  const edited = applyTaskForm(joined, pour.id, form, { ...form, duration: '2w', predecessors });
  // Two weeks are 10 days of 8 hours in this project.
  expect(task(edited, 'Pour').originalDurationHours).toBe(80);
  expect(edited.relationships.at(-1)!.lagHours).toBe(24);
  // The same "5d" that gave Pour 40 hours gives Dig 100, as its days have 20.
  expect(typed(edited, 'Dig', 'duration', '5d').activities[0].originalDurationHours).toBe(100);
});

// The source format is set on each project before merging, and the edit is made in the merged
// schedule, where the type of the milestone must outlast a typed start.
test('a milestone of a P6 project stays the end of the work before it when its date is typed', () => {
  const done = exampleProject({ Done: { type: 'finish-milestone', hours: 0 } }, [], { sourceFormat: 'xer' });
  const other = { ...done, projectCode: 'OTHER' };
  const schedule = mergeProjects([{ schedule: done }, { schedule: other }]);
  expect(task(typed(schedule, 'Done', 'start', '12/03/2026'), 'Done').type).toBe('finish-milestone');
});

test('new tasks are on the calendar of the project that they are added to', () => {
  const schedule = openTogether();
  const { id } = task(schedule, 'Cure');
  const row = { kind: 'activity' as const, id };
  const fields = { id: 'new', name: 'Strip', now: 0, isMilestone: false };
  // With no row to insert above, the task goes after the last row, which is in the second project.
  const added = withInsertedTask(schedule, { below: undefined, lastRow: row }, fields);
  const form = { ...newRecurrenceForm(schedule, 0), duration: '1d', count: 1 };
  // Dates are there only after scheduling, so this comes before the split. The second project then
  // holds Pour, Cure and the two new tasks.
  const [, { activities }] = apart(scheduleProject(addRecurringTasks(added, form, row).schedule).schedule);
  // A calendar of null leaves a task to the default of its project. Working from 08:00 to 17:00
  // shows that this is the short day, not the one from 2 to 22.
  const day = { calendarId: null, start: at('2026-03-09 08:00'), finish: at('2026-03-09 17:00') };
  expect(activities.slice(2)).toMatchObject([day, day]);
});
