/*
 * Checks that hours of duration, float and lag become days by the calendar of the activity, not by
 * the default one of the project. project builds three activities that are equal in days but
 * different in hours, and each row of the table sends it through one route, such as a column, a
 * filter, an import, a report or the web site. The single test then expects the same answer three
 * times. The helpers rely on the activities staying in the order of lengths.
 */
import { expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import { standardCalendar } from '../../core/calendar/calendar';
import { applyThresholds } from '../../core/checks/thresholds';
import { buildScheduleLog } from '../../core/engine/schedule-log';
import { cellText } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { columnsById } from '../../core/fields/columns';
import { matchesFilter } from '../../core/fields/filters';
import { applyGlobalChangeInSteps } from '../../core/fields/global-change';
import { importActivityRowsInSteps } from '../../core/fields/import-cells';
import { activityList } from '../../core/reports/lists/activity-list';
import { drillDownContent } from '../../core/reports/widgets/tables/drill-down';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { writeActivityWorkbookInSteps } from '../sheets/activity-workbook';
import { readSpreadsheetInSteps } from '../sheets/read-spreadsheet';
import { compareSchedulesInSteps } from '../update/compare-schedules';
import { buildWebSite } from '../website/web-site';

/**
 * The place of a length here is also the place of its activity in the project, and daysPlanned
 * divides by it.
 */
const lengths = [8, 10, 24];

/** Work on calendars with days of 8, 10 and 24 hours, in a project whose own day has 22. Lags are three days long. */
function project(days: number): Schedule {
  const constraint = { type: 'as-late-as-possible', date: null } as const;
  const work = lengths.map((length) => {
    // With days = 5 this gives 40, 50 and 120 hours, and floats of -16, -20 and -48 hours, which
    // are two days each. Divided by the default 22, the floats would come out as three different
    // numbers.
    return [`A${length}`, { hours: days * length, totalFloatHours: -2 * length, calendarId: `${length}`, constraint }];
  });
  const threshold = { Parameter: 'Total Float', 'Lower Threshold': '0' };
  // The lag follows the calendar of the predecessor: 24 / 8, 30 / 10 and 72 / 24 are all 3. The
  // relations form a ring, so that each activity has one predecessor to show.
  return exampleProject(Object.fromEntries(work), ['A8 SS+24 A10', 'A10 SS+30 A24', 'A24 SS+72 A8'], {
    calendars: [22, ...lengths].map((hoursPerDay) => ({ ...standardCalendar(`${hoursPerDay}`), hoursPerDay })),
    defaultCalendarId: '22',
    registers: { thresholds: [{ id: 't', activityId: null, values: threshold }] },
  });
}

const cells = (id: string) => (schedule: Schedule) =>
  schedule.activities.map((one) => cellText(columnsById(schedule).get(id)!, one, columnContext(schedule)));

/**
 * Undoes the conversion by place, so an activity that moves in the list would be divided by the
 * wrong length.
 */
const daysPlanned = ({ activities }: Schedule) =>
  activities.map(({ originalDurationHours }, place) => originalDurationHours! / lengths[place]);

function workbook(schedule: Schedule): ReturnType<typeof readSpreadsheetInSteps> {
  // The code tells the import which activity a row belongs to; the duration comes second, where
  // the test of the export picks it up.
  const columns = ['code', 'od'].map((id) => columnsById(schedule).get(id)!);
  const parts: Uint8Array[] = [];
  // The parts arrive through the callback, so they can be joined only once the writing has run to
  // its end. The reading is returned still in steps, and callers pass it to resultOf.
  resultOf(writeActivityWorkbookInSteps(schedule, columns, schedule.activities, (part) => parts.push(part)));
  return readSpreadsheetInSteps('plan.xlsx', Buffer.concat(parts));
}

const when = (value: string) => ({
  id: '',
  name: '',
  match: 'all' as const,
  rules: [{ field: 'od', op: 'eq' as const, value }],
});

/** All that a text says by a pattern. */
const found = (text: string, pattern: RegExp) => Array.from(text.matchAll(pattern), ([, days]) => days);

test.each<[place: string, told: (schedule: Schedule) => unknown[], days: unknown]>([
  ['the table', cells('od'), '5'],
  ['the table for float', cells('tf'), '-2'],
  ['the table for lags', (s) => cells('preds')(s).map((text) => text.split(' ').at(-1)), '+3d'],
  ['a filter', (s) => s.activities.map((one) => matchesFilter(when('5'), one, columnsById(s), columnContext(s))), true],
  [
    'Global Change',
    (s) => {
      // Five days become six, so 40, 50 and 120 hours should turn into 48, 60 and 144. Adding the
      // same number of hours to each would not give 6 three times.
      const then = [{ field: 'od', op: 'add' as const, value: '1' }];
      return daysPlanned(resultOf(applyGlobalChangeInSteps(s, { id: '', name: '', when: when('5'), then })).schedule);
    },
    6,
  ],
  ['an exported workbook', (s) => resultOf(workbook(s)).rows.map(([, days]) => days), '5d'],
  [
    'an imported workbook',
    (s) => {
      // The file comes from a project with four days and goes into one with five, so an answer of
      // 4 proves that the cells were taken over.
      const { header, rows } = resultOf(workbook(project(4)));
      return daysPlanned(resultOf(importActivityRowsInSteps(s, header, rows, { addNew: false })).schedule);
    },
    4,
  ],
  ['a list of Reports', (s) => activityList(s, 'all').map(({ remDurDays }) => remDurDays), 5],
  [
    'the list behind a figure',
    (s) => {
      // A row without an id yields false, which fails the comparison instead of being passed over.
      const { columns, rows } = drillDownContent(s, { metric: 'activities' })!.table;
      return rows.map((row) => 'id' in row && columns.find(({ id }) => id === 'totalFloat')!.cell(row).text);
    },
    '-2',
  ],
  [
    'the web site',
    (s) => {
      const pages = buildWebSite(s, { title: '', description: '', topics: ['activities'], theme: 'light' });
      return found(pages.get('activities.html')!, /name">[^<]*<\/td><td class="num">([^<]*)/g);
    },
    '5',
  ],
  ['the schedule log', (s) => found(JSON.stringify(buildScheduleLog(s)), /total float (-[^"]+)"/g), '-2d'],
  ['an issue', (s) => found(JSON.stringify(applyThresholds(s).schedule.registers), /Total Float (\S+) on/g), '-2'],
  [
    'a comparison',
    (s) => resultOf(compareSchedulesInSteps(project(4), s)).changed.map(({ changes }) => changes[0].after),
    '5d',
  ],
])('%s tells days of the calendar of each activity', (_, told, days) => {
  // The list must have exactly three entries, so an activity that is left out fails as well as a
  // wrong number.
  expect(told(project(5))).toEqual(lengths.map(() => days));
});
