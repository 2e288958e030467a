/*
 * Checks the texts, tones, hints and limits that tiles, cards, dials, key figures and rings show,
 * and the notes on how their percentages are weighed. The first test calls figureText directly;
 * the later ones build whole widget contents, largely from the `twoPhases` project or variations
 * of it. Many expected numbers follow from that project, so a change to it moves results across
 * these tests. Where a test compares two widgets, the point is that they agree on the same
 * schedule.
 */
import { expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../../schedule/example-project.fixture';
import type { Schedule } from '../../../schedule/schedule';
import { amountFigure, countFigure, dateFigure, decimalFigure, type Figure } from '../../metrics/figures';
import { applySlices } from '../../progress/slices';
import { twoPhases } from '../../progress/two-phases.fixture';
import type { Widget } from '../../widget';
import { exampleWidget as widget } from '../../widget.fixture';
import { basisNote } from '../basis-note';
import { donutContent } from '../charts/donut';
import { progressTableContent } from '../tables/progress-table';
import { figureCardsContent } from './figure-cards';
import { figureText } from './figure-texts';
import { gaugeContent } from './gauge';
import { keyFiguresContent } from './key-figures';
import { kpiTileContent } from './kpi-tile';

/**
 * The raw value has more digits than the text, so a case can show whether decimals are taken from
 * the number or from the finished text.
 */
const done: Figure = { value: '45.7%', raw: 0.4567, form: { kind: 'share', decimals: 1, unit: '%' } };

// A suffix takes the place of the unit, and without decimals the finished text is kept. Amounts
// from 10,000 on are told compactly whatever the decimals: 12,345 h becomes 12k h, while 9876
// stays in full. Dates and counts ignore the decimals. In the last case the text "3 (4.2%)" gives
// way to the raw number, as decimals are asked for.
test.each<[Figure, Partial<Widget>, string]>([
  [done, { decimals: 2 }, '45.67%'],
  [done, { decimals: 1, suffix: ' pts' }, '45.7 pts'],
  [done, { prefix: 'Progress ' }, 'Progress 45.7%'],
  [amountFigure(1_234_567, ''), { decimals: 0 }, '1.23M'],
  [amountFigure(9876, ''), { decimals: 0 }, '9876'],
  [amountFigure(45.6, ''), { decimals: 1 }, '45.6'],
  [amountFigure(12_345, 'h'), { decimals: 0 }, '12k h'],
  [dateFigure(Date.UTC(2026, 2, 30)), { decimals: 2 }, '30-Mar-26'],
  [countFigure(3), { decimals: 1 }, '3'],
  [decimalFigure(4.52, 1, 'm'), { decimals: 2 }, '4.52m'],
  [{ ...decimalFigure(4.23, 0, '%'), value: '3 (4.2%)' }, { decimals: 1 }, '4.2%'],
])('%o is told with the decimals of the widget where it has some', (figure, settings, text) => {
  // figureText takes a MetricValue, hence the empty label added to the bare figure.
  expect(figureText({ label: '', ...figure }, settings)).toBe(text);
});

test('limits of the widget judge a tile, those of the progress in per cent', () => {
  // The order of the two limits tells which direction is good: above `bad`, more is better; below
  // it, less is better.
  const tone = (good: number, bad: number, metric = 'percentComplete') =>
    kpiTileContent(twoPhases, widget('kpi', { metric, good, bad, decimals: 0 })).tone;
  // 12.5% are done; the finish is 7 days late.
  expect([tone(10, 5), tone(13, 10), tone(30, 20)]).toEqual(['good', undefined, 'bad']);
  // Seven days late is within a good limit of 10, but lies between 5 and 10, where no tone is
  // given.
  expect([tone(10, 20, 'finishVariance'), tone(5, 10, 'finishVariance')]).toEqual(['good', undefined]);
  // A date is not judged, even though limits are set.
  expect(tone(1, 0, 'blFinish')).toBeUndefined();
  expect(kpiTileContent(twoPhases, widget('kpi', { metric: 'finishVariance' })).tone).toBe('bad');
});

test('a figure that cannot be worked out says what is missing', () => {
  const spi = kpiTileContent(twoPhases, widget('kpi', { metric: 'spi', good: 1, bad: 0.9 }));
  expect([spi.text, spi.hint]).toEqual(['–', 'No costs or labour hours were planned up to the data date.']);
  const cpi = gaugeContent(twoPhases, widget('gauge', { metric: 'cpi' }));
  expect(cpi.hint).toBe('No costs or labour hours have been spent yet.');
  // toEqual passes over keys that are undefined, so this also demands that the tile has no tone.
  expect(kpiTileContent(twoPhases, widget('kpi', { metric: 'vac' }))).toEqual({
    text: '–',
    hint: 'No activity has costs or labour hours.',
  });
  // An activity with a finish but no baseline: lateness cannot be told, which must show as a dash
  // and not as zero.
  const unplanned = exampleProject({ A: { finish: at('2026-03-20') } });
  const late = figureCardsContent(unplanned, widget('cards', { rows: [{ label: 'Late', metric: 'late', value: '' }] }));
  expect(late.figures).toMatchObject([{ text: '–', hint: 'No activity has baseline dates.' }]);
});

test('without costs, progress and its plan are both told in hours, on all cards', () => {
  const assignments = [
    exampleAssignment('Piles', 'Crew', { budgetQty: 80 }),
    exampleAssignment('Cables', 'Crane', { budgetQty: 99 }),
  ];
  // The crane is equipment, so its 99 hours are no labour hours and must not weigh.
  const resources = [exampleResource('Crew'), exampleResource('Crane', { type: 'equipment' })];
  const project = { ...twoPhases, resources, assignments };
  // The table must reach the same progress as the tile. Its total is a share, hence the division
  // by 100: 25.00% is 0.25.
  const overall = (schedule: Schedule) => {
    const tile = widget('kpi', { metric: 'percentComplete', decimals: 2 });
    const table = widget('progress');
    const { text } = kpiTileContent(schedule, tile);
    expect(progressTableContent(schedule, table).total).toMatchObject({ actual: Number.parseFloat(text) / 100 });
    expect(basisNote(table, schedule)).toBe(basisNote(tile, schedule));
    return `${text} ${basisNote(tile, schedule)}`;
  };
  // The piles are 25% done and the cables 0%. Labour hours lie on the piles alone, giving 25%.
  // With the crane alone there are none, so duration weighs both alike: 12.5%. Costs on the cables
  // alone give 0%.
  const byMachines = { ...project, assignments: assignments.slice(1) };
  const atCost = { ...project, assignments: [exampleAssignment('Cables', 'Crane', { budgetCost: 9 })] };
  expect([project, byMachines, atCost].map(overall)).toEqual([
    '25.00% By labour hours',
    '12.50% By duration',
    '0.00% By cost',
  ]);
  const { text, hint } = gaugeContent(project, widget('gauge', { metric: 'percentComplete' }));
  // Two of the four weeks of the piles have passed.
  expect([text, hint]).toEqual(['25%', 'Baseline plan 50.0%']);
});

test('progress with the earned value counts levels of effort, and the plan beside it says by what it is weighed', () => {
  // All the cost lies on Site, which is 40% done, so progress by cost is 40%. The plan leaves that
  // activity out, finds no other cost and falls back to duration, and the note has to name both
  // weights.
  const activities = twoPhases.activities.map((one) => (one.code === 'Site' ? { ...one, percentComplete: 40 } : one));
  const assignments = [exampleAssignment('Site', 'Crew', { budgetCost: 900 })];
  const project = { ...twoPhases, activities, resources: [exampleResource('Crew')], assignments };
  const dial = widget('gauge', { metric: 'percentComplete' });
  const { text, hint } = gaugeContent(project, dial);
  expect([text, hint, basisNote(dial, project)]).toEqual(['40%', 'Baseline plan 41.7%', 'By cost · Plan: by duration']);
});

test('where nothing weighs there are no weighted percentages, and each card says why', () => {
  // Hides the figure of the same name above. One milestone is complete, so the dash cannot come
  // from a lack of progress: with zero hours there is simply nothing to weigh.
  const done = { type: 'finish-milestone', hours: 0, status: 'complete', percentComplete: 100 } as const;
  const milestones = exampleProject({ Permit: done, Handover: { type: 'finish-milestone', hours: 0 } });
  const metrics = ['actualPct', 'blPlanPct', 'estPlanPct', 'blUtm', 'estUtm', 'estFtm', 'actFtm', 'gapFtm'];
  // The metric is passed as the message of each expectation, so a failure names it.
  for (const metric of metrics) {
    const none = { text: '–', hint: 'No weighted activities.' };
    expect(kpiTileContent(milestones, widget('kpi', { metric })), metric).toMatchObject(none);
    expect(gaugeContent(milestones, widget('gauge', { metric })), metric).toMatchObject(none);
  }
  const rows = metrics.map((metric) => ({ label: metric, metric, value: '' }));
  const notes = (['kpi', 'gauge', 'cards', 'info', 'progress'] as const).map((kind) =>
    basisNote(widget(kind, { rows, metric: 'actualPct' }), milestones),
  );
  // In the order of the kinds above. Tile and dial have an empty note, as their hint already gives
  // the reason.
  expect(notes).toEqual(['', '', 'No weighted activities', 'No weighted activities', '']);
});

test('a card names the weights of its percentages, by their labels where they differ', () => {
  const assignments = [
    exampleAssignment('Piles', 'Crew', { budgetQty: 80, budgetCost: 9 }),
    exampleAssignment('Site', 'Crew', { budgetQty: 8 }),
  ];
  const project = { ...twoPhases, resources: [exampleResource('Crew')], assignments };
  const row = (label: string, metric: string | null) => ({ label, metric, value: '' });
  // The row without a metric has no weights, so its label must not turn up in the notes.
  const rows = [row('Done', 'percentComplete'), row('Client', null), row('Planned', 'blPlanPct')];
  const notes = (['cards', 'info', 'table', 'combo', 'scurve', 'donut'] as const).map((kind) =>
    basisNote(widget(kind, { rows }), project),
  );
  // Labels are added on the cards because their two percentages are weighed differently. The key
  // figures name one weight, so they need no labels.
  expect(notes).toEqual([
    'By cost: Done · By labour hours, without levels of effort: Planned',
    'By cost',
    '',
    'By labour hours, without levels of effort',
    'By cost',
    'Without levels of effort and milestones',
  ]);
  // The basis of the widget changes the plan of this dial, while the progress itself stays by
  // cost.
  expect(basisNote(widget('gauge', { metric: 'percentComplete', basis: 'equal' }), project)).toBe(
    'By cost · Plan: all activities alike',
  );
});

test('a limit that is not set never crosses the one that is', () => {
  const limits = (settings: Partial<Widget>) => {
    const { good, bad } = gaugeContent(twoPhases, widget('gauge', { metric: 'percentComplete', ...settings }));
    // Turns shares into per cent with one decimal: 0.41667 becomes 41.7. A missing limit would
    // become NaN and fail the comparison.
    return [good, bad].map((limit) => Math.round(limit! * 1000) / 10);
  };
  // 41.7% are planned.
  expect([limits({}), limits({ good: 90 }), limits({ bad: 10 })]).toEqual([
    [41.7, 36.7],
    [90, 36.7],
    [41.7, 10],
  ]);
  // The default bad limit is 5 points below the plan, 36.7, but is lowered to a good limit of 30.
  // Likewise the default good limit, 41.7, is raised to a bad limit of 80.
  expect([limits({ good: 30 }), limits({ bad: 80 })]).toEqual([
    [30, 30],
    [80, 80],
  ]);
});

test('a dial tells the progress beside the plan, and of a date only its text', () => {
  const progress = gaugeContent(twoPhases, widget('gauge', { metric: 'percentComplete' }));
  // Without decimals set, the 12.5% done are rounded to 13%, while the plan keeps one decimal.
  expect([progress.text, progress.hint]).toEqual(['13%', 'Baseline plan 41.7%']);
  // With no activities there is no plan to compare with, so no limit may be given.
  const unplanned = gaugeContent({ ...twoPhases, activities: [] }, widget('gauge', { metric: 'percentComplete' }));
  expect([unplanned.good, unplanned.hint]).toEqual([undefined, 'No weighted activities.']);
  // The cutoff moves the plan to the end of the month before the data date, where nothing was
  // planned yet. The progress stays at 12.5.
  const weighted = gaugeContent(twoPhases, widget('gauge', { metric: 'actualPct', cutoff: 'monthstart' }));
  expect([weighted.text, weighted.marker?.label]).toEqual(['12.5', '0.0']);
  expect(weighted.hint).toBe('Baseline plan 0.0 (to last month end)');
  const date = gaugeContent(twoPhases, widget('gauge', { metric: 'blFinish', good: 1, bad: 0 }));
  expect([date.value, date.text, date.good]).toEqual([null, '30-Mar-26', undefined]);
});

test('a dial reaches beyond its limits, and below zero where a figure lies there', () => {
  const ends = (metric: string, settings: Partial<Widget> = {}) => {
    const { min, max, text } = gaugeContent(twoPhases, widget('gauge', { metric, ...settings }));
    return [min, max, text];
  };
  // The scale ends at 1.5 times the larger limit: 10 gives 15. A limit of -10 mirrors it to -15,
  // although the figure itself is positive.
  expect(ends('finishVariance', { good: 5, bad: 10, decimals: 1 })).toEqual([0, 15, '7 days']);
  expect(ends('finishVariance', { good: 0, bad: -10 })).toEqual([-15, 15, '7 days']);
  // Without limits the figure sets the scale: 3 gives 4.5, rounded up to 5 because it is a count.
  expect(ends('activities')).toEqual([0, 5, '3']);
  // 1.5 times 90 would be 135, but a percentage stops at 100 unless the figure is higher.
  expect(ends('fsPct', { good: 90 })).toEqual([0, 100, '100.0%']);
});

test('cards and key figures show computed and typed values', () => {
  const rows = [
    { label: 'Done', metric: 'percentComplete', value: '' },
    { label: 'By', metric: null, value: '{datadate}' },
    { label: 'Remarks', metric: null, value: '' },
  ];
  const cards = figureCardsContent(twoPhases, widget('cards', { rows, decimals: 1, cardCols: 12 }));
  const info = keyFiguresContent(twoPhases, widget('info', { rows }));
  const texts = [cards.figures, info.rows].map((figures) => figures.map(({ text }) => text));
  // Both widgets must give the same three texts: a computed value, a filled placeholder and a dash
  // for an empty text.
  expect(texts).toEqual(Array(2).fill(['12.5%', '16-Mar-26', '–']));
  expect(cards.columns).toBe(8);
});

test('a ring shows activities by their state, or what each group weighs', () => {
  // Formats the values with the formatter of the content, so a mismatch between values and
  // formatter shows up here.
  const shown = (settings: Partial<Widget>) => {
    const { slices, fmtValue, caption } = donutContent(twoPhases, widget('donut', settings));
    return [caption, ...slices.map(({ label, value }) => `${label} ${fmtValue(value)}`)];
  };
  expect(shown({})).toEqual(['activities', 'Complete 0', 'In progress 1', 'Not started 1']);
  expect(shown({ split: 'critical' })[0]).toBe('open');
  expect(shown({ split: 'weight' })).toEqual(['weight %', 'Civil 50.00%', 'Electrical 50.00%']);
  const civil = applySlices(twoPhases, [{ dimension: 'wbs1', values: ['Civil'] }]);
  const typed = widget('donut', { split: 'weight', weightage: { Civil: 60, Electrical: 40 } });
  // Typed weights are not scaled up when a slice leaves out a group: Civil alone still makes 60%.
  expect([twoPhases, civil].map((project) => donutContent(project, typed).total)).toEqual(['100%', '60%']);
});
