/*
 * Checks metric figures as a reader sees them, by building small example projects and comparing
 * the shown value and tone with texts worked out by hand. The cases go from projects that lack
 * data, through budgets, months and baselines, to earned schedule and schedule health. Many
 * expected numbers depend on the defaults of the example project, such as its data date and
 * working hours, so a change to that fixture can shift them.
 */
import { describe, expect, test } from 'vitest';
import { twentyFourHourCalendar } from '../../calendar/calendar';
import type { Activity } from '../../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { indexTone } from '../tones';
import { exampleWidget } from '../widget.fixture';
import { baselinePlanAtCutoff, cutoffLabel } from '../widgets/cut-off';
import { metricLabels } from './metric-labels';
import { type MetricOptions, metricValue } from './metric-value';

/** A figure as it is seen: "+12 days bad". */
function seen(project: Schedule, id: string, options?: MetricOptions): string {
  const { value, tone } = metricValue(project, id, options);
  // A figure without a tone gives the bare value, so an expected text without "good" or "bad" also
  // checks that no tone was given.
  return tone ? `${value} ${tone}` : value;
}

/**
 * Without baseline dates of its own, an activity is planned exactly as it is forecast.
 */
const dates = (start: string, finish: string, baselineStart = start, baselineFinish = finish): Partial<Activity> => ({
  start: at(start),
  finish: at(finish),
  baselineStart: at(baselineStart),
  baselineFinish: at(baselineFinish),
});

const complete = { status: 'complete', percentComplete: 100 } as const;

describe('a project that lacks what figures come from', () => {
  const bare = exampleProject({ A: { start: null, finish: null } });
  // Goes further than the project above: no activities, no calendars and no data date.
  const empty: Schedule = { ...bare, activities: [], calendars: [], dataDate: null };

  test.each([bare, empty])('has no figure that is not a number', (project) => {
    // The ids come from the labels, so a newly offered metric is covered without a change here.
    for (const id of Object.keys(metricLabels)) {
      // The default keeps an absent hint from being printed as "undefined", which the pattern
      // below would reject.
      const { value, raw, hint = '' } = metricValue(project, id);
      expect(`${id} ${value} ${hint}`).not.toMatch(/NaN|Infinity|undefined|null/);
      expect(raw === null || Number.isFinite(raw), id).toBe(true);
    }
  });

  test('says so with a dash', () => {
    // The last id is no metric but a name that objects inherit, so a careless lookup by id would
    // find a function.
    const ids = [
      'finish',
      'finishVariance',
      'spi',
      'bac',
      'spiT',
      'esFinish',
      'sai',
      'overrun',
      'ppc',
      'lags',
      'toString',
    ];
    expect(ids.map((id) => seen(bare, id))).toEqual(ids.map(() => '–'));
    expect(metricValue(bare, 'finishVariance').hint).toBe('No baseline');
    // The counts are told even when the share itself is a dash.
    expect(metricValue(bare, 'ppc').hint).toMatch(/ 0 of 0 planned\.$/);
  });
});

// The distance is rounded to whole days: 09:36 on the day itself is 0.4 of a day and on time,
// while 14:24 on the next day is 1.6 and becomes 2.
test.each([
  ['2026-04-10 09:36', 'On time good'],
  ['2026-04-11 14:24', '+2 days bad'],
  ['2026-04-11', '+1 day bad'],
  ['2026-04-07', '-3 days good'],
])('a finish on %s against a baseline of 10 April is %s', (finish, text) => {
  const project = exampleProject({ A: dates('2026-03-02', finish, '2026-03-02', '2026-04-10') });
  expect(seen(project, 'finishVariance')).toBe(text);
});

describe('what is done', () => {
  const resources = [exampleResource('labor'), exampleResource('equipment', { type: 'equipment' })];
  // B is longer than A on purpose, so that a share by durations differs from one by a budget that
  // both have in equal parts.
  const work = { A: complete, B: { hours: 120 } };

  test('counts by the budget that is asked for, else by the one that there is', () => {
    const assignments = [
      exampleAssignment('A', 'labor', { budgetQty: 30, budgetCost: 100, actualCost: 125 }),
      exampleAssignment('B', 'labor', { budgetQty: 10, budgetCost: 100, remainingCost: 100 }),
    ];
    const project = exampleProject(work, [], { resources, assignments });
    const texts = ['percentComplete', 'bac', 'vac', 'cpi'].map((id) => [seen(project, id), seen(project, id, hours)]);
    // By cost, A has earned 100 of 200, VAC is 200 − 125 − 100 = −25 and CPI is 100 / 125 = 0.80.
    // By hours, A has 30 of 40, and as no hours have been spent, there is no CPI.
    expect(texts).toEqual([
      ['50.0%', '75.0%'],
      ['200', '40 h'],
      ['-25 bad', '40 h good'],
      ['0.80 bad', '–'],
    ]);
    const inHours = { ...project, assignments: assignments.map((one) => ({ ...one, budgetCost: 0 })) };
    // Cost is asked for, but with all cost budgets at zero the hours decide, again 30 of 40.
    expect(seen(inHours, 'percentComplete', { measure: 'cost' })).toBe('75.0%');
  });

  test('counts by durations where only machines without a price are planned', () => {
    const assignments = [
      exampleAssignment('A', 'equipment', { budgetQty: 10 }),
      exampleAssignment('B', 'equipment', { budgetQty: 10 }),
    ];
    // Counting the machine hours would give 50%, as both have 10. By durations A has 40 of 160
    // hours.
    expect(seen(exampleProject(work, [], { resources, assignments }), 'percentComplete')).toBe('25.0%');
  });

  test('goes by the percentages of activities, however their WBS element earns its budget', () => {
    const wbs = [{ id: 'w', parentId: null, code: '1', name: 'Works', seq: 0, evTechnique: '0-100' } as const];
    const begun = { status: 'in-progress', percentComplete: 60, wbsId: 'w' } as const;
    const assignments = [exampleAssignment('A', 'labor', { budgetCost: 100, actualCost: 60 })];
    const project = exampleProject({ A: begun }, [], { wbs, assignments });
    // Under "0-100" nothing is earned before completion, so CPI is 0 / 60, while progress still
    // shows the 60% of the activity.
    expect([seen(project, 'percentComplete'), seen(project, 'cpi')]).toEqual(['60.0%', '0.00 bad']);
  });

  // The tests above can read this although it comes last, because their callbacks run only after
  // the whole block has been collected.
  const hours = { measure: 'hours' } as const;
});

test('an index is judged by all of its decimals, but not by errors of rounding', () => {
  // The baseline ends before the data date, so the whole budget is planned and the SPI is the
  // percentage over 100.
  const spi = (percentComplete: number) => {
    const activity = { ...dates('2026-01-01', '2026-02-01'), status: 'in-progress', percentComplete } as const;
    const assignments = [exampleAssignment('A', 'labor', { budgetCost: 1000 })];
    return seen(exampleProject({ A: activity }, [], { assignments }), 'spi');
  };
  // The tone goes by the unrounded index: 0.996 is shown as 1.00 but is not good yet, and 0.946 is
  // shown as 0.95 but is already bad.
  expect([100, 99.6, 95, 94.6].map(spi)).toEqual(['1.00 good', '1.00', '0.95', '0.95 bad']);
  // In floating point this quotient lies just under 1, and must still count as 1.
  expect(indexTone(0.3 / (0.1 + 0.2))).toBe('good');
});

describe('the month', () => {
  /** On 16 March: one activity was finished in February, one this month, one is half done. */
  const project = exampleProject(
    {
      A: {
        ...complete,
        ...dates('2026-02-02', '2026-02-20'),
        actualStart: at('2026-02-02'),
        actualFinish: at('2026-02-20'),
      },
      B: {
        ...complete,
        ...dates('2026-03-02', '2026-03-12'),
        actualStart: at('2026-03-02'),
        actualFinish: at('2026-03-12'),
      },
      C: {
        ...dates('2026-03-12', '2026-03-24'),
        status: 'in-progress',
        percentComplete: 30,
        actualStart: at('2026-03-12'),
      },
      D: dates('2026-04-01', '2026-05-01'),
    },
    [],
    { dataDate: at('2026-03-16') },
  );

  test('is to add what it has finished, too', () => {
    const ids = ['actualPct', 'blPlanPct', 'blUtm', 'estUtm', 'estFtm', 'actFtm', 'gapFtm', 'sai'];
    const texts = ids.map((id) => `${id} ${seen(project, id)}`);
    // Each of the four activities weighs 25%. Done are A, B and 30% of C, which makes 57.5. By the
    // end of March A, B and C should be finished, which makes 75, and February had 25 of it: so 50
    // is due this month, 32.5 is done and 17.5 is short. The adherence index is 57.5 / 75.
    expect(texts).toEqual([
      'actualPct 57.5',
      'blPlanPct 56.3',
      'blUtm 75.0',
      'estUtm 75.0',
      'estFtm 50.0',
      'actFtm 32.5',
      'gapFtm 17.5 bad',
      'sai 0.77 bad',
    ]);
  });

  test('is the one that a data date at its last midnight closes', () => {
    const control = exampleWidget('controltable', { cutoff: 'monthend' });
    const figuresOn = (date: string) => {
      const closed = { ...project, dataDate: at(date) };
      const ids = ['blUtm', 'estUtm', 'estFtm', 'actFtm', 'sai'];
      return [...ids.map((id) => seen(closed, id)), baselinePlanAtCutoff(closed, control)];
    };
    // A data date at midnight on 1 April still belongs to March, just like the last minute before
    // it.
    expect(figuresOn('2026-04-01')).toEqual(figuresOn('2026-03-31 23:59'));
    expect(figuresOn('2026-04-01')[3]).toBe('32.5');
    // One minute later April has begun, and nothing has been done in it. Index 3 is `actFtm`.
    expect(figuresOn('2026-04-01 00:01')[3]).toBe('0.0');
    const closed = { ...project, dataDate: at('2026-04-01') };
    const now = baselinePlanAtCutoff(closed, exampleWidget('controltable'));
    for (const cutoff of ['monthstart', 'monthend'] as const) {
      // At that midnight the start of the new month and the end of the closed one are the same
      // moment, so both cut-offs must agree with the plan at the data date.
      expect(baselinePlanAtCutoff(closed, { ...control, cutoff })).toBeCloseTo(now);
      expect(cutoffLabel(closed, { cutoff })).toBe('to last month end');
    }
  });

  test('never ends with more than all of the work', () => {
    const ahead = { status: 'in-progress', percentComplete: 95, actualStart: at('2026-01-01') } as const;
    const alone = exampleProject({ A: { ...dates('2026-01-01', '2026-03-31'), ...ahead } });
    // With 95% done, no more than 5% can still be added by the end of the month.
    expect(seen(alone, 'estUtm')).toBe('100.0');
  });
});

test('no time has passed of a project that has yet to start', () => {
  const project = exampleProject({ A: dates('2026-04-01', '2026-05-01') });
  // Zero rather than a negative duration, although the data date lies before the start.
  expect([seen(project, 'elapsed'), seen(project, 'elapsedPct')]).toEqual(['0.0m', '0.0%']);
});

describe('against the baseline', () => {
  test('what is complete counts for what was due, also when it was due later', () => {
    const due = dates('2026-03-01', '2026-03-05');
    const later = dates('2026-03-01', '2026-03-20');
    const project = exampleProject({ A: due, B: { ...due, ...complete }, C: { ...later, ...complete }, D: later });
    // B and C are complete, A and B were due: 2 / 2. That C was due later does not matter for this
    // index.
    expect(seen(project, 'bei')).toBe('1.00 good');
    // Here only what was due counts: B of A and B, which is 50% and below the limit of 75.
    expect(metricValue(project, 'ppc')).toMatchObject({
      value: '50%',
      tone: 'bad',
      label: expect.stringMatching(/, last 7 days$/),
    });
    // Nothing was due within the last two days, so there is no share to tell.
    expect(seen(project, 'ppc', { days: 2 })).toBe('–');
  });

  test('a start may be a day late', () => {
    // Exactly one day after the baseline is still on time, and a minute more is late. C has not
    // started and is left out of the two.
    const started = (time: string) => ({ baselineStart: at('2026-03-02'), actualStart: at(time) });
    const project = exampleProject({ A: started('2026-03-03'), B: started('2026-03-03 00:01'), C: {} });
    expect(metricValue(project, 'startsOnTime')).toMatchObject({
      value: '50%',
      hint: expect.stringMatching(/ 1 of 2\.$/),
    });
  });

  // All rows are measured from 9 March. The third has a must-finish date, which goes before the
  // baseline: 19 days over 20 is 0.95. In the last the finish is the data date itself, so no
  // length remains.
  test.each([
    ['2026-03-29', '2026-03-29', null, '1.00 good'],
    ['2026-03-29', '2026-03-19', null, '0.50 bad'],
    ['2026-03-29', '2026-03-19', '2026-03-28', '0.95'],
    ['2026-03-09', '2026-03-09', null, '–'],
  ])('the way to a finish on %s, planned for %s and due by %s, is %s', (finish, planned, mustFinishBy, text) => {
    const project = exampleProject({ A: dates('2026-03-02', finish, '2026-03-02', planned) }, [], {
      dataDate: at('2026-03-09'),
      mustFinishBy: mustFinishBy ? at(mustFinishBy) : null,
    });
    expect(seen(project, 'cpli')).toBe(text);
  });
});

describe('earned schedule', () => {
  /** Planned for the first 40 days of the year, all of them working days, of which 20 have passed. */
  const earning = (percentComplete: number) => {
    const progress = { status: 'in-progress', percentComplete, actualStart: at('2026-01-01') } as const;
    // The calendar without nights or weekends makes the planned curve rise evenly, so a percentage
    // turns directly into days.
    return exampleProject({ A: { ...dates('2026-01-01', '2026-02-10'), ...progress } }, [], {
      dataDate: at('2026-01-21'),
      calendars: [twentyFourHourCalendar('std')],
      assignments: [exampleAssignment('A', 'labor', { budgetCost: 1000 })],
    });
  };

  // 25% is what the plan had after 10 days, so the index is 10 / 20 and the forecast is 40 / 0.5 =
  // 80 days from 1 January. With 0% the forecast is infinite, and with 0.0001% it lies beyond the
  // longest one allowed; both give a dash.
  test.each([
    [50, '1.00 good', '10-Feb-26 good'],
    [25, '0.50 bad', '22-Mar-26 bad'],
    // The whole length of the curve counts as earned.
    [100, '2.00 good', '21-Jan-26 good'],
    [0, '0.00 bad', '–'],
    [0.0001, '0.00 bad', '–'],
  ])('with %s%% done is %s and leads to %s', (percent, index, finish) => {
    expect([seen(earning(percent), 'spiT'), seen(earning(percent), 'esFinish')]).toEqual([index, finish]);
  });

  // The dates run from the end of work on Friday to its start on Monday, while the plan stands
  // still at one half. Taking Friday evening as the time reached would give 4 days and 9 hours
  // over 7 days on Monday, far below 1.
  test.each(['2026-01-09 17:00', '2026-01-10', '2026-01-11 12:00', '2026-01-12 08:00'])(
    'is on plan all weekend, also on %s',
    (dataDate) => {
      const twoWeeks = dates('2026-01-05 08:00', '2026-01-16 17:00');
      const half = { status: 'in-progress', percentComplete: 50, actualStart: at('2026-01-05 08:00') } as const;
      const assignments = [exampleAssignment('A', 'labor', { budgetCost: 1000 })];
      const project = exampleProject({ A: { ...twoWeeks, ...half } }, [], { dataDate: at(dataDate), assignments });
      expect([seen(project, 'spi'), seen(project, 'spiT')]).toEqual(['1.00 good', '1.00 good']);
    },
  );

  test('needs a budget, not only costs', () => {
    const spent = [exampleAssignment('A', 'labor', { actualCost: 10, actualQty: 10 })];
    // Without a budget the planned curve never rises above zero, so there is nothing to measure
    // progress along.
    expect(seen({ ...earning(50), assignments: spent }, 'spiT')).toBe('–');
  });
});

test('the health of a schedule is told in counts and shares', () => {
  // A, B and C are the open activities that count; D is complete and L is a level of effort. A
  // sits exactly on the limit of 44 days of 8 hours and B one day above it, so only B is at fault.
  const project = exampleProject(
    {
      A: { totalFloatHours: 44 * 8, remainingDurationHours: 44 * 8 },
      B: { totalFloatHours: 45 * 8, remainingDurationHours: 45 * 8, constraint: { type: 'mandatory-start', date: 0 } },
      C: { totalFloatHours: -1, constraint: { type: 'start-on', date: 0 } },
      D: { ...complete, totalFloatHours: -1 },
      L: { type: 'loe' },
    },
    ['A FS B', 'B SS-8 C', 'C FS+8 D', 'A FS+8 L', 'L FS A'],
  );
  const ids = ['missingLogic', 'leads', 'lags', 'fsPct', 'hardConstraints', 'highFloat', 'negFloat', 'longDuration'];
  // A lacks logic because its only predecessor is L. Of the five links two have a positive lag and
  // four are finish-to-start. The start-on constraint of C is not a hard one, and the negative
  // float of D no longer counts.
  expect(ids.map((id) => `${id} ${seen(project, id)}`)).toEqual([
    'missingLogic 1 (33.3%) bad',
    'leads 1 bad',
    'lags 2 (40.0%) bad',
    'fsPct 80.0% bad',
    'hardConstraints 1 (33.3%) bad',
    'highFloat 1 (33.3%) bad',
    'negFloat 1 bad',
    'longDuration 1 (33.3%) bad',
  ]);
  expect(metricValue(project, 'lags').hint).toMatch(/ 2 of relationships\.$/);
});
