/*
 * Records the work of one crew in many ways and checks that each hour costs the price of the day
 * it was done on. The helper opens a project in one of two modes, with a price that may rise on a
 * given day, and runs it. Each case then applies its edits, with runs where a planner would ask
 * for one, and the actual units and cost of the assignment are compared with sums done by hand.
 * Where a price rises on 9 March, the first five working days cost 50 an hour and later ones 60.
 */
import { expect, test, vi } from 'vitest';
import { withQuantityGiven } from '../core/cost/assignment-costs';
import { recalculateAssignmentCosts } from '../core/cost/costs-by-date';
import { dataDateOn } from '../core/edits/data-date';
import { withRunDays } from '../core/edits/schedule-settings';
import { at, exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import { changeResource } from '../core/tasks/resources/change-resource';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { editCell } from './activities/cells';
import { moveDataDate, moveStatusDate } from './move-data-date';
import { runSchedule } from './run-schedule';
import { editTaskCell } from './tasks/edit-cell';
import { updateProgress } from './update-progress';

vi.stubGlobal('document', { hidden: true });

const state = projectStore.getState;

/** A crew at 50 an hour is to do some work from 2 March 2026 on. It costs 60 from a day on that is known before. */
function openIn(mode: 'p6' | 'msp', days: number, dearerFrom?: string, before: Record<string, { hours: number }> = {}) {
  // The stores are shared by all cases, so mode and layout are set anew for each.
  configStore.setState({ config: { ...configStore.getState().config, mode } });
  projectStore.setState({ inProjectLayout: mode === 'msp' });
  const [hours, dataDate] = [days * 8, at('2026-03-02 08:00')];
  const rates = dearerFrom ? [{ from: at(dearerFrom), pricePerUnit: 60 }] : [];
  // Priced at 50 throughout, even where a dearer rate is known. The stored costs take in that rate
  // only once something prices them again, as `priceAnew` does.
  const work = { budgetQty: hours, remainingQty: hours, budgetCost: hours * 50, remainingCost: hours * 50 };
  state().setSchedule(
    exampleProject(
      { ...before, Works: { hours } },
      Object.keys(before).map((code) => `${code} FS Works`),
      {
        ...{ dataDate, plannedStart: dataDate, ...(mode === 'msp' && { noStatusDate: true }) },
        resources: [exampleResource('Crew', { pricePerUnit: 50, rates })],
        assignments: [exampleAssignment('Works', 'Crew', work)],
      },
    ),
  );
  runSchedule();
}

/**
 * Puts the costs of all assignments on the rates of their dates. Cases that leave it out start
 * from costs at a flat 50.
 */
const priceAnew = () => state().commit(recalculateAssignmentCosts(state().schedule!).schedule, 'Recalculate');
/** From now on, the crew costs 60 an hour. */
const raisePrice = () => {
  state().commit(
    changeResource(state().schedule!, 'Crew', (one) => ({ ...one, pricePerUnit: 60 })),
    'Edit',
  );
  priceAnew();
};
const type = (column: string, value: number | string) => editCell('id-Works', column, value);
const typeUnits = (part: 'actual' | 'remaining', units: number) => {
  // Read anew at each call, since an assignment from before the last edit would bring old figures
  // back.
  const [work] = state().schedule!.assignments;
  state().upsertAssignment(withQuantityGiven(state().schedule!, work, part, units));
};

test.each<[how: string, hoursAndCost: number[], tell: () => void]>([
  [
    'by an actual finish that comes early',
    [8, 400],
    () => {
      // Only 2 March is worked, 8 × 50 = 400, although the status date lies beyond the day the
      // price rises.
      openIn('msp', 2, '2026-03-23');
      const cell = (key: 'actualStart' | 'actualFinish') => () => editTaskCell('id-Works', key, '02/03/26');
      for (const edit of [() => moveStatusDate(at('2026-04-24 17:00')), cell('actualStart'), cell('actualFinish')]) {
        edit();
        runSchedule();
      }
    },
  ],
  [
    'as planned, on later days than it was priced for',
    [80, 4800],
    () => {
      // Piling first takes 20 days, which puts Works on 30 March with two days at the old price.
      // With 22 days, Works begins on 1 April, so all 80 hours cost 60.
      openIn('p6', 10, '2026-04-01', { Piling: { hours: 160 } });
      editCell('id-Piling', 'od', 22);
      runSchedule();
      updateProgress(at('2026-05-01'), undefined, () => {}, dataDateOn);
    },
  ],
  [
    'by dates, and then by hours for the same days',
    [56, 2960],
    () => {
      // From 2 to 10 March there are seven working days, five at 50 and two at 60: 2,000 + 960 =
      // 2,960. The 56 hours typed afterwards are those same seven days and must not change the
      // cost.
      openIn('p6', 2, '2026-03-09');
      type('actualStart', at('2026-03-02 08:00'));
      type('actualFinish', at('2026-03-10 17:00'));
      typeUnits('actual', 56);
    },
  ],
  [
    'by fewer hours than its duration had',
    [72, 3920],
    () => {
      // Nine working days up to 12 March give 72 hours: 40 × 50 + 32 × 60 = 3,920.
      openIn('p6', 10, '2026-03-09');
      type('actualStart', at('2026-03-02 08:00'));
      type('rd', 5);
      type('actualFinish', at('2026-03-12 17:00'));
      typeUnits('actual', 72);
    },
  ],
  [
    'as a whole by mistake, then in part and as a whole again',
    [80, 4000],
    () => {
      // The ten days end on 13 March, before the price rises, so going back to 50 percent and up
      // again must end at 80 × 50.
      openIn('msp', 10, '2026-03-23');
      for (const percent of ['100', '50', '100']) {
        editTaskCell('id-Works', 'pct', percent);
        runSchedule();
      }
    },
  ],
  [
    'behind its plan, with a new price from the data date on',
    [64, 3776],
    () => {
      // Ten percent of 64 hours are 6.4, done before the data date at 50, which makes 320. The
      // other 57.6 are done from 9 March on at 60, which makes 3,456.
      openIn('p6', 8, '2026-03-09');
      type('pct', 10);
      moveDataDate(at('2026-03-09 08:00'), 'Data date');
      runSchedule();
      type('rd', 3);
      updateProgress(at('2026-03-16'), undefined, () => {}, dataDateOn);
    },
  ],
  [
    'by hours, once the rest has another price',
    [360, 19_840],
    () => {
      // The 22 working days of March are recorded first, 176 hours for 8,800. The 184 hours that
      // are typed on top cost the new price, 11,040, and what was recorded before keeps the old
      // one.
      openIn('p6', 88);
      updateProgress(at('2026-04-01'), undefined, () => {}, dataDateOn);
      raisePrice();
      typeUnits('actual', 360);
      typeUnits('remaining', 344);
    },
  ],
  [
    'by hours that were mistyped at first',
    [100, 5500],
    () => {
      // The ten days up to 16 March lie half before and half after the rise. The 100 hours are
      // spread over them evenly, so 50 × 50 + 50 × 60 = 5,500.
      openIn('p6', 20, '2026-03-09');
      updateProgress(at('2026-03-16'), undefined, () => {}, dataDateOn);
      for (const hours of [72, 80, 100]) typeUnits('actual', hours);
    },
  ],
  [
    'by hours that were mistyped at first, once the rest has another price',
    [80, 4400],
    () => {
      // The first week, 40 hours at 50, is recorded before the price is raised. Falling to 30
      // hours on the way must not lose that: the end is 2,000 + 40 × 60 = 4,400.
      openIn('p6', 20);
      updateProgress(at('2026-03-09'), undefined, () => {}, dataDateOn);
      raisePrice();
      for (const hours of [80, 30, 80]) typeUnits('actual', hours);
    },
  ],
  [
    'by hours, and then by what is left of its duration',
    [80, 4400],
    () => {
      // Ten of 20 days are left, so the 80 hours belong to the ten days up to 13 March, half of
      // them at each price.
      openIn('p6', 20, '2026-03-09');
      type('actualStart', at('2026-03-02 08:00'));
      typeUnits('actual', 80);
      typeUnits('remaining', 80);
      type('rd', 10);
    },
  ],
  [
    'by its units, and then by what is left of its duration',
    [80, 4400],
    () => {
      // Here the percentage sets the units, 40 hours and then 80. The remaining duration typed
      // after each must leave both units and cost as they are.
      openIn('p6', 20, '2026-03-09');
      type('pctType', 'Units');
      priceAnew();
      type('actualStart', at('2026-03-02 08:00'));
      for (const [percent, daysLeft] of [
        [25, 15],
        [50, 10],
      ]) {
        type('pct', percent);
        type('rd', daysLeft);
      }
    },
  ],
  [
    'behind its plan, week by week',
    [48, 2640],
    () => {
      // Three days are done in the first week and three in the second, 24 × 50 + 24 × 60 = 2,640.
      // The runs keep the first three at their price when the next ones are recorded.
      openIn('p6', 10, '2026-03-09');
      priceAnew();
      for (const [monday, daysLeft] of [
        ['09', 7],
        ['16', 4],
      ]) {
        moveDataDate(at(`2026-03-${monday} 08:00`), 'Data date');
        runSchedule();
        type('actualStart', at('2026-03-02 08:00'));
        type('rd', daysLeft);
        runSchedule();
      }
    },
  ],
  [
    'behind its plan, before each data date is set',
    [32, 1760],
    () => {
      // Two days are recorded before the data date moves and two after: 16 × 50 + 16 × 60 = 1,760.
      openIn('p6', 10, '2026-03-09');
      type('actualStart', at('2026-03-02 08:00'));
      type('rd', 8);
      moveDataDate(at('2026-03-09 08:00'), 'Data date');
      runSchedule();
      type('rd', 6);
    },
  ],
  [
    'as further than its status date',
    [56, 2960],
    () => {
      // Seventy percent are seven days, two more than the status date of 6 March allows for. Those
      // two count as 9 and 10 March, at 60.
      openIn('msp', 10, '2026-03-09');
      moveStatusDate(at('2026-03-06 17:00'));
      editTaskCell('id-Works', 'actualStart', '02/03/26');
      runSchedule();
      editTaskCell('id-Works', 'pct', '70');
    },
  ],
  [
    'for days before its true start is told',
    [80, 4800],
    () => {
      // The update takes the work as begun on 2 March. Once the start is told as 9 March, all of
      // its 80 hours lie after the rise and cost 4,800.
      openIn('p6', 20, '2026-03-09');
      priceAnew();
      updateProgress(at('2026-03-16'), undefined, () => {}, dataDateOn);
      type('actualStart', at('2026-03-09 08:00'));
    },
  ],
  [
    'by hours that were cleared at first, once the rest has another price',
    [80, 4400],
    () => {
      // As with the mistyped hours, but through zero: clearing the units must not make the first
      // 40 hours forget their price of 50.
      openIn('p6', 20);
      updateProgress(at('2026-03-09'), undefined, () => {}, dataDateOn);
      raisePrice();
      for (const hours of [80, 0, 80]) typeUnits('actual', hours);
    },
  ],
  [
    'as done, before its true dates are told',
    [160, 9200],
    () => {
      // The whole work covers 20 days, 40 hours at 50 and 120 at 60, which makes 9,200. The true
      // dates are the planned ones, so telling them changes nothing.
      openIn('p6', 20, '2026-03-09');
      state().commit(withRunDays(state().schedule!, { dataDate: at('2026-03-30 08:00'), forecastStart: null }), 'Edit');
      runSchedule();
      type('pct', 100);
      type('actualStart', at('2026-03-02 08:00'));
      type('actualFinish', at('2026-03-27 17:00'));
    },
  ],
])('work that is recorded %s costs what its days do', (_how, hoursAndCost, tell) => {
  tell();
  const { assignments } = state().schedule!;
  // Piling has no assignment, so the list holds just the hours and the cost of Works.
  expect(assignments.flatMap(({ actualQty, actualCost }) => [actualQty, actualCost])).toEqual(hoursAndCost);
});

test.each(['p6', 'msp'] as const)(
  'what is left costs what it was planned to, with the data date set first (%s)',
  (mode) => {
    openIn(mode, 20, '2026-03-09');
    priceAnew();
    // A quarter of the 160 hours is recorded each week. Actual and remaining cost add up to the
    // planned 9,200 every time, as the cheap week is the first to leave the remainder.
    const costs = ['09', '16', '23'].map((monday, week) => {
      moveDataDate(at(`2026-03-${monday} 08:00`), 'Data date');
      runSchedule();
      if (week === 0) type('actualStart', at('2026-03-02 08:00'));
      type('pct', 25 * (week + 1));
      const [{ actualCost, remainingCost }] = state().schedule!.assignments;
      return [actualCost, remainingCost];
    });
    expect(costs).toEqual([
      [2000, 7200],
      [4400, 4800],
      [6800, 2400],
    ]);
  },
);

// The update records 80 hours over two weeks, 4,400. At 25 percent, 40 hours are spread over the
// same days, 20 × 50 + 20 × 60 = 2,200, and 50 percent brings the 4,400 back. The rest costs 50 an
// hour where nothing has priced it again.
test.each([
  ['key by key', 60],
  ['in two edits', 60],
  ['in two edits', 50],
])(
  'a percentage that is corrected and put back %s costs what it did, with %d for an hour that is left',
  (how, price) => {
    openIn('p6', 20, '2026-03-09');
    if (price === 60) priceAnew();
    type('pctType', 'Units');
    updateProgress(at('2026-03-16'), undefined, () => {}, dataDateOn);
    const costs = [25, 50].map((percent) => {
      type('pct', percent);
      if (how === 'in two edits') runSchedule();
      const [{ actualCost, remainingCost }] = state().schedule!.assignments;
      return [actualCost, remainingCost];
    });
    expect(costs).toEqual([
      [2200, 120 * price],
      [4400, 80 * price],
    ]);
  },
);

test('a cost that is typed stays, also once it is corrected', () => {
  openIn('p6', 20, '2026-03-09');
  updateProgress(at('2026-03-16'), undefined, () => {}, dataDateOn);
  // By its days the work would cost 4,400. A typed cost stands instead, and the second one
  // replaces the first.
  for (const actualCost of [500, 5000]) state().upsertAssignment({ ...state().schedule!.assignments[0], actualCost });
  expect(state().schedule!.assignments).toMatchObject([{ actualCost: 5000 }]);
});
