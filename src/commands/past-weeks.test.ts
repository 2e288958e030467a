/*
 * Checks that the units and costs shown for past weeks stay in the weeks they were recorded in,
 * whatever is changed later. A crew's work is opened and scheduled, then edited through the same
 * commands that the tables use, and the usage per week is read from the result. The first group
 * changes resources, dates or prices after work was recorded; the second types cumulative hours
 * week by week, with the data date set before or after them.
 */
import { expect, test, vi } from 'vitest';
import { standardCalendar } from '../core/calendar/calendar';
import { withQuantityGiven } from '../core/cost/assignment-costs';
import type { Measure } from '../core/cost/over-time';
import { usageByPeriod } from '../core/cost/usage';
import { withRunDays } from '../core/edits/schedule-settings';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
} from '../core/schedule/example-project.fixture';
import type { TaskEditKey } from '../core/tasks/cells/shown-texts';
import { changeResource } from '../core/tasks/resources/change-resource';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { editCell } from './activities/cells';
import { moveStatusDate } from './move-data-date';
import { runSchedule } from './run-schedule';
import { editTaskCell } from './tasks/edit-cell';
import { updateProjectTo } from './tasks/project/update-project';

vi.stubGlobal('document', { hidden: true });

const state = projectStore.getState;

/**
 * Eight hours on all seven days, so the Gang also works on weekends, unlike the standard calendar.
 */
const daily = Array<string>(7).fill('8-12, 13-17');

/** A crew at 50 an hour begins on 2 March 2026. */
function openIn(mode: 'p6' | 'msp', days: number): void {
  // Set for every case, because the stores outlive a test.
  configStore.setState({ config: { ...configStore.getState().config, mode } });
  projectStore.setState({ inProjectLayout: mode === 'msp' });
  const work = { budgetQty: days * 8, remainingQty: days * 8, budgetCost: days * 400, remainingCost: days * 400 };
  state().setSchedule(
    exampleProject({ Works: { hours: days * 8 } }, [], {
      calendars: [standardCalendar(), exampleCalendar(daily, 'daily')],
      dataDate: at('2026-03-02 08:00'),
      plannedStart: at('2026-03-02 08:00'),
      ...(mode === 'msp' && { noStatusDate: true }),
      resources: [
        exampleResource('Crew', { pricePerUnit: 50 }),
        exampleResource('Agency'),
        exampleResource('Gang', { calendarId: 'daily' }),
      ],
      assignments: [exampleAssignment('Works', 'Crew', work)],
    }),
  );
  runSchedule();
}

/** What a run in the Project layout follows, which is each edit. */
function inProject(...edits: (() => unknown)[]): void {
  // The edits come as functions, so that each one meets the schedule as the run after the previous
  // edit left it.
  for (const edit of edits) {
    edit();
    runSchedule();
  }
}

const cell = (key: TaskEditKey, text: string) => () => editTaskCell('id-Works', key, text);
const through = (day: string) => () => updateProjectTo(at(`2026-03-${day} 17:00`), 'project');
const statusDate = (day: string) => () => moveStatusDate(at(`2026-03-${day} 17:00`));

/** What the crew has done or cost in each of the first weeks of March. */
function weeksOfCrew(measure: Measure, count: number): number[] {
  const { rows } = usageByPeriod(state().schedule!, { by: 'resource', step: 'week', measure });
  const { values } = rows.find(({ label }) => label === 'Crew')!;
  // Rounded, since hours spread over days can come out as fractions. Weeks after the ones asked
  // for are cut off.
  return values.slice(0, count).map(Math.round);
}

test.each<[what: string, weeks: number[], tell: () => void, measure?: Measure]>([
  [
    'others take over, and he comes back',
    [40, 40, 0],
    () => {
      // The Agency does the third week, so the crew has 0 there. Getting the work back must not
      // give the crew those hours too.
      openIn('msp', 20);
      inProject(through('13'), cell('res', 'Agency'), through('20'), cell('res', 'Crew'));
    },
  ],
  [
    'others take over who work at weekends',
    [40, 40],
    () => {
      // The first two weeks were worked from Monday to Friday. A calendar with weekends must not
      // spread them anew.
      openIn('msp', 20);
      inProject(through('13'), cell('res', 'Gang'));
    },
  ],
  [
    'the status date moves on over a week without work',
    [40, 40, 0],
    () => {
      // The status date passes a week for which no work is recorded, and that week must stay at 0.
      openIn('msp', 20);
      inProject(through('13'), statusDate('20'));
    },
  ],
  [
    'he costs more from then on',
    [2000, 2320],
    () => {
      // Sixty percent of ten days are six, up to Monday 9 March. That Monday costs 400 at the old
      // price and the four days after it 32 × 60 = 1,920, so the second week comes to 2,320.
      openIn('msp', 10);
      const dearer = () => {
        const schedule = state().schedule!;
        state().commit(
          changeResource(schedule, 'Crew', (one) => ({ ...one, pricePerUnit: 60 })),
          'Edit',
        );
      };
      inProject(cell('pct', '60'), statusDate('09'), dearer, cell('actualFinish', '13/03/26'), statusDate('16'));
    },
    'cost',
  ],
])('the weeks of a crew stay as they were once %s', (_what, weeks, tell, measure = 'units') => {
  tell();
  expect(weeksOfCrew(measure, weeks.length)).toEqual(weeks);
});

/** In each week, the days that are left and the hours that have been worked by then. */
type Reports = readonly (readonly [monday: string, daysLeft: number, hours: number])[];

/**
 * The hours are totals since the start, so a week is the difference to the report before: 30, 80 -
 * 30 = 50 and 120 - 80 = 40.
 */
const uneven: Reports = [
  ['09', 15, 30],
  ['16', 10, 80],
  ['23', 5, 120],
];
/**
 * The first two reports match eight hours a day, and only the last falls short, with 20 hours in
 * its week.
 */
const evenAtFirst: Reports = [
  ['09', 15, 40],
  ['16', 10, 80],
  ['23', 5, 100],
];
/**
 * In the second report more days are left than in the first. The work gets longer, but the hours
 * of past weeks must not be stretched along with it.
 */
const moreLeft: Reports = [
  ['09', 15, 40],
  ['16', 18, 80],
  ['23', 13, 120],
  ['30', 11, 150],
];

// Each set of reports is tried with the data date set before the figures of a week and after them,
// which makes six tests.
test.each(
  [
    { reports: uneven, weeks: [30, 50, 40] },
    { reports: evenAtFirst, weeks: [40, 40, 20] },
    { reports: moreLeft, weeks: [40, 40, 40, 30] },
  ].flatMap((one) => [
    { ...one, order: 'first' },
    { ...one, order: 'last' },
  ]),
)('hours that are typed each week are those of that week: $weeks, with the data date $order', (one) => {
  const { reports, weeks, order } = one;
  openIn('p6', 20);
  const setDate = (day: string) => {
    const dataDate = at(`2026-03-${day} 08:00`);
    state().commit(withRunDays(state().schedule!, { dataDate, forecastStart: null }), 'Edit');
    runSchedule();
  };
  editCell('id-Works', 'actualStart', at('2026-03-02 08:00'));
  for (const [monday, daysLeft, hours] of reports) {
    if (order === 'first') setDate(monday);
    // The days left come before the hours, so the typed hours have the last word on the units.
    editCell('id-Works', 'rd', daysLeft);
    const { assignments } = state().schedule!;
    state().upsertAssignment(withQuantityGiven(state().schedule!, assignments[0], 'actual', hours));
    if (order === 'last') setDate(monday);
  }
  // With the data date set first, the figures of the last week have not been through a run yet.
  runSchedule();
  expect(weeksOfCrew('units', weeks.length)).toEqual(weeks);
});
