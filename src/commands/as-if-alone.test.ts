/*
 * Checks that projects planned together come out as if each had been planned alone. The same run
 * of edits, scheduling and progress updates is applied to each project by itself and then to the
 * merged one. Afterwards the merged schedule is split again, and its dates, activities and report
 * figures are compared with those from the single runs. Everything passes through the one project
 * store, so results must be read before the next plan begins.
 */
import { expect, test } from 'vitest';
import type { Span } from '../core/calendar/calendar';
import { dataDateOn, withStatusDay } from '../core/edits/data-date';
import { withRunDays } from '../core/edits/schedule-settings';
import { mergeProjects } from '../core/merged-projects/merge';
import { splitProjects } from '../core/merged-projects/split';
import { controlRows } from '../core/reports/progress/control-rows';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
} from '../core/schedule/example-project.fixture';
import type { Schedule } from '../core/schedule/schedule';
import { columnByKey } from '../core/tasks/sheet/columns';
import { buildSheetContext } from '../core/tasks/sheet/sheet-context';
import { sheetOptions } from '../core/tasks/sheet/sheet-options.fixture';
import { buildSheetRows } from '../core/tasks/sheet/sheet-rows';
import { overallocatedDays } from '../core/tasks/work/overallocations';
import { projectStore } from '../state/project-store';
import { commitSchedule } from './commit-schedule';
import { runSchedule } from './run-schedule';
import { editTaskCell } from './tasks/edit-cell';
import { updateProjectTo } from './tasks/project/update-project';
import { updateProgress } from './update-progress';

/*
 * Three projects, each with a gang that frames, then roofs, and is done: one of P6 that works all week from a data date at
 * midnight, one that was begun here, and one of Microsoft Project with days of ten hours, whose status date is the end of a day.
 */

const state = projectStore.getState;

/**
 * Builds one project whose calendar and gang carry its code in their names, so that they can be
 * told apart after merging. The special fields are spread last and win over the ones set here.
 */
function project(projectCode: string, days: number, hours: string, special: Partial<Schedule>): Schedule {
  const id = `calendar of ${projectCode}`;
  const [from, to] = [at('2026-03-02 08:00'), at('2026-03-06 17:00')];
  // The Site code equals the project code. The control report groups by it and so yields a row for
  // each project, even when all are merged.
  const agreed = { baselineStart: from, baselineFinish: to, codes: { Site: projectCode } };
  // The hours 7-12 and 13-18 make 5 + 5 = 10, while 8-12 and 13-17 make 4 + 4 = 8.
  const dayHours = hours === '7-12, 13-18' ? 10 : 8;
  const calendar = { ...exampleCalendar(Array(days).fill(hours), id), hoursPerDay: dayHours };
  // Five days of work for a gang of one unit: 50 hours with days of ten hours, 40 with days of
  // eight.
  const work = { budgetQty: 5 * dayHours, remainingQty: 5 * dayHours };
  return exampleProject(
    {
      Frame: { ...agreed, hours: 5 * dayHours },
      Roof: { ...agreed, hours: 5 * dayHours },
      Done: { ...agreed, hours: 8 },
    },
    ['Frame FS Roof', 'Roof FS Done'],
    {
      projectCode,
      calendars: [calendar],
      defaultCalendarId: id,
      resources: [exampleResource(`gang of ${projectCode}`, { maxUnitsPerHour: 1 })],
      assignments: ['Frame', 'Roof'].map((code) => exampleAssignment(code, `gang of ${projectCode}`, work)),
      ...special,
    },
  );
}

const projects = [
  project('P6', 7, '8-12, 13-17', { sourceFormat: 'xer', dataDate: at('2026-03-02') }),
  project('HERE', 5, '8-12, 13-17', { dataDate: at('2026-03-02 08:00'), plannedStart: at('2026-03-02 08:00') }),
  project('MSP', 5, '7-12, 13-18', {
    sourceFormat: 'mspdi',
    noStatusDate: false,
    dataDate: at('2026-03-01 17:00'),
    scheduleFrom: 'finish',
    mustFinishBy: at('2026-03-31 18:00'),
  }),
];

/**
 * Commits an edit and insists that it was accepted. Otherwise a refused edit would leave the
 * single and the merged projects equally unchanged, and the comparison could pass without testing
 * it.
 */
const edit = (label: string, change: (schedule: Schedule) => Schedule) =>
  expect(commitSchedule(change, label)).toBe(true);

/** All people begin an hour earlier, and end an hour earlier. */
function beginEarlier({ calendars, ...schedule }: Schedule): Schedule {
  // Both ends move by the same hour, so 8-12 becomes 7-11 and the length of the working day stays
  // as it was.
  const earlier = ([from, to]: Span): Span => [from - 1, to - 1];
  const changed = calendars.map((calendar) => ({ ...calendar, week: calendar.week.map((day) => day.map(earlier)) }));
  return { ...schedule, calendars: changed };
}

/** A fortnight of planning in both layouts. */
function plan(opened: Schedule): void {
  // The first half is planned outside the project layout and the second half inside it. This is
  // set anew on each call, because the previous plan left the store in the other layout.
  projectStore.setState({ inProjectLayout: false });
  state().setSchedule(opened);
  edit('Data date', (schedule) => withRunDays(schedule, { dataDate: at('2026-03-03'), forecastStart: null }));
  runSchedule();
  updateProgress(at('2026-03-05'), undefined, () => {}, dataDateOn);
  edit('Calendars', beginEarlier);
  runSchedule();
  projectStore.setState({ inProjectLayout: true });
  // The merged schedule has an activity Done for each project, so the edit goes by id and reaches
  // all of them. A result other than null fails the test.
  for (const { id, code } of state().schedule!.activities) {
    if (code === 'Done') expect(editTaskCell(id, 'duration', '0')).toBeNull();
  }
  edit('Status Date', (schedule) => withStatusDay(schedule, at('2026-03-06')));
  updateProjectTo(at('2026-03-09'), 'project');
  runSchedule();
}

/** What reports and the task sheet say of each project, by its code. */
function figures(): Record<string, unknown[]> {
  const schedule = state().schedule!;
  const context = buildSheetContext(schedule);
  const groups = buildSheetRows(context, { ...sheetOptions, group: 'resource' }).filter(({ kind }) => kind === 'group');
  const overallocated = overallocatedDays(schedule);
  // The key of a row is the Site code, which also occurs in the name of the gang. None of P6, HERE
  // and MSP is part of another, so looking for the key inside a name finds just one gang.
  return Object.fromEntries(
    controlRows(schedule, { dimension: 'code:Site', basis: 'duration' }).rows.map(({ key, durationVariance }) => {
      const group = groups.find(({ name }) => name?.includes(key))!;
      const gang = schedule.resources.find(({ code }) => code.includes(key))!;
      return [key, [durationVariance, columnByKey('duration')!.text(group, context), overallocated.get(gang.id)]];
    }),
  );
}

/**
 * Splits what is in the store into its projects and keeps the fields to compare. A project planned
 * alone goes through the same split, so both sides have the same shape.
 */
const apart = () =>
  splitProjects(state().schedule!).map(({ schedule }) => {
    const { dataDate, noStatusDate, plannedStart, earlierPlan } = schedule;
    // The longest path is that of all projects.
    const activities = schedule.activities.map(({ longestPath: _, ...activity }) => activity);
    return { dataDate, noStatusDate, plannedStart, earlierPlan, activities };
  });

// Both orders are tried, so that a result which depends on the project that comes first in the
// merge would show.
test.each([[projects], [projects.toReversed()]])(
  'projects that are open together are planned as if each were open alone',
  (several) => {
    // Each project is planned and read in turn, since the next call of plan replaces the schedule
    // in the store.
    const alone = several.map((one) => {
      plan(one);
      return { schedule: apart()[0], said: figures() };
    });
    plan(mergeProjects(several.map((schedule) => ({ schedule }))));
    expect(apart()).toEqual(alone.map(({ schedule }) => schedule));
    // Each single run gives figures under its own project code, so joining the objects overwrites
    // nothing and yields one entry per project, as the merged run does.
    expect(figures()).toEqual(Object.assign({}, ...alone.map(({ said }) => said)));
  },
);
