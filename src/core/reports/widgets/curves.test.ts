/*
 * Tests the figures behind the curves and bar charts of a report, mostly on the example project
 * with two phases. The cases cover which lines are hidden, what a chart says when it has nothing
 * to draw, where the forecast begins, and how sums and colours come out. The expected numbers
 * follow from the dates of the activities, the data date and the small assignments built by the
 * helpers.
 */
import { expect, test } from 'vitest';
import type { ModelElement } from '../../model/records';
import { at } from '../../schedule/example-project.fixture';
import type { Assignment, Resource } from '../../schedule/resources';
import { applySlices } from '../progress/slices';
import { twoPhases } from '../progress/two-phases.fixture';
import type { Widget, WidgetKind } from '../widget';
import { comboFigures } from './combo-curve';
import { groupBarsFigures, slicesWithGroup } from './group-bars';
import { histogramFigures } from './histogram';
import { phaseCurvesFigures } from './phase-curves';
import { progressCurveFigures } from './progress-curve';
import { type OpenModel, quantityFigures } from './quantity-curve';
import { sCurveFigures } from './s-curve';

/** Forty hours of a resource on the piles, of which ten are worked. */
const work = (resourceId: string): Assignment => ({
  id: resourceId,
  activityId: 'id-Piles',
  resourceId,
  budgetQty: 40,
  actualQty: 10,
  remainingQty: 30,
  budgetCost: 0,
  actualCost: 0,
  remainingCost: 0,
});
/**
 * Without a price, like the zero costs in `work`, so that a project made of these has just hours
 * to go by.
 */
const crew = (id: string): Resource => ({ id, code: id, name: '', type: 'labor', unit: 'h', pricePerUnit: 0 });

const widget = (kind: WidgetKind, settings: Partial<Widget> = {}): Widget => ({
  id: 'w',
  kind,
  title: '',
  w: 6,
  h: 2,
  ...settings,
});

test('a cost curve without costs is drawn in hours, without the hidden lines, and says when there are neither', () => {
  const project = {
    ...twoPhases,
    resources: [crew('r')],
    assignments: [work('r')],
  };
  const shown = sCurveFigures(project, widget('scurve', { measure: 'cost', hiddenSeries: ['fc', 'ac'] }));
  expect([shown.missing, shown.unit, shown.series.map(({ id }) => id)]).toEqual([undefined, 'h', ['pv', 'ev']]);
  // `toBe` asks for the very same object. Another title and a missing measure must not lead to a
  // new calculation, as both widgets come down to hours and the same hidden lines.
  expect(sCurveFigures(project, widget('scurve', { title: 'Typed', hiddenSeries: ['fc', 'ac'] }))).toBe(shown);
  expect(sCurveFigures(twoPhases, widget('scurve')).missing).toBe('No cost or labour data in this project.');
  expect(sCurveFigures(project, widget('scurve', { hiddenSeries: ['pv', 'ev', 'ac', 'fc'] })).missing).toContain(
    'hidden',
  );
});

test('the forecast begins a month before the data date, as what lies before it was done', () => {
  const late = { ...twoPhases, dataDate: at('2026-05-04') };
  const { lines, markers, bars } = progressCurveFigures(late, widget('pscurve', { step: 'week' }));
  // 31 days before 4 May is 3 April. Of the five weekly points from 9 March to 6 April, the last
  // is the only one late enough for the forecast line.
  expect(lines.map(({ id, points }) => [id, points[0].t])).toEqual([
    ['plan', at('2026-03-09')],
    ['actual', at('2026-03-09')],
    ['fc', at('2026-04-06')],
  ]);
  expect([markers[0].label, bars.length]).toEqual(['Data date 04-May-26', 5]);
});

test('the head of a phase takes actual and plan at the data date, like the bars by group', () => {
  // By the end of March, the plan of the piles is 100 %; up to the end of February, nothing was done.
  const { phases } = phaseCurvesFigures(twoPhases, widget('phasecurves'));
  expect(phases.map(({ name, now }) => [name, now])).toEqual([
    ['Civil', 'Actual 25% · Plan 50%'],
    ['Electrical', 'Actual 0% · Plan 33%'],
  ]);
});

test('quantities are those of the open model, and only for the project that it belongs to', () => {
  const element = (id: string, volume: string): ModelElement => ({
    id,
    expressId: 1,
    ifcType: 'IFCPILE',
    name: id,
    properties: { 'BaseQuantities.NetVolume': volume },
  });
  const open: OpenModel = {
    schedule: twoPhases,
    elements: [element('a', '30 m3'), element('b', '10')],
    links: [{ elementId: 'a', activityId: 'id-Piles', profileId: 'p' }],
    profiles: [],
  };
  // Fewer activities, as a slicer would leave them, still belong to the open project, because
  // their ids and codes are known there.
  const sliced = { ...twoPhases, activities: twoPhases.activities.slice(0, 2) };
  const said = (project: typeof twoPhases, key?: string, model = open) =>
    quantityFigures(project, widget('quantity', { quantityKey: key ?? '' }), model).missing;
  const { series } = quantityFigures(sliced, widget('quantity'), open);
  // Thirty steps make 31 points, from 0 up to the 30 of element a. Element b has no link, so its
  // 10 is left out.
  expect(series.map(({ label, points }) => [label, points.length, points[0].v, points[30].v])).toEqual([
    ['Current plan', 31, 0, 30],
    ['Baseline', 31, 0, 30],
  ]);
  const needsModel = "Quantity curves need the project's model open in Vantrel.";
  const [piles, ...others] = twoPhases.activities;
  // The project id and the activity id stay the same here; one changed code is enough to make it
  // another project.
  expect(said({ ...twoPhases, activities: [{ ...piles, code: 'Other' }, ...others] })).toBe(needsModel);
  expect(said({ ...twoPhases, projectId: '2' })).toBe(needsModel);
  expect(said(twoPhases, '', { ...open, elements: [] })).toBe(needsModel);
  expect(said(twoPhases, 'Weight')).toBe('The model has no element with "Weight".');
  // Without the piles, the one link leads to an activity that is not in the project, so there are
  // elements but none that is linked.
  expect(said({ ...twoPhases, activities: others })).toContain('linked to these activities');
});

test('bars by group end with the total, and show the forecast only when asked to', () => {
  const { rows, series } = groupBarsFigures(twoPhases, widget('groupbars', { totalLabel: '' }));
  // A total of 0.125 from 0.25 and 0 means that the two phases weigh the same.
  expect(rows.map(({ label, values }) => [label, values.actual])).toEqual([
    ['Civil', 0.25],
    ['Electrical', 0],
    ['TOTAL', 0.125],
  ]);
  expect(series.map(({ id }) => id)).toEqual(['plan', 'actual']);
  // An empty list is a choice of its own and hides nothing, whereas an unset one hides the
  // forecast of this chart.
  expect(groupBarsFigures(twoPhases, widget('groupbars', { hiddenSeries: [] })).series.length).toBe(3);
  const empty = groupBarsFigures({ ...twoPhases, activities: [] }, widget('groupbars'));
  expect(empty.missing).toBe('No weighted activities.');
});

test('a click on a group chooses it alone, and a click on one of the chosen ones chooses none', () => {
  const area = { dimension: 'code:Area', values: ['North'] };
  const slices = [{ dimension: 'wbs1', values: ['A', 'B'] }, area];
  // The old slice of the dimension is replaced as a whole, and the new one goes to the end, behind
  // those of other dimensions.
  expect(slicesWithGroup(slices, 'wbs1', 'C')).toEqual([area, { dimension: 'wbs1', values: ['C'] }]);
  // B is one of two chosen values, yet A is not kept: the whole slice goes.
  expect(slicesWithGroup(slices, 'wbs1', 'B')).toEqual([area]);
});

test('the month of the data date is divided there into what is achieved and what is to come', () => {
  const { periods, lines, marker } = comboFigures(twoPhases, widget('combo'));
  // With half the weight on each phase, the end of March stands at 50 + 50 × 9/14, about 82.1.
  // Less the 12.5 achieved, 69.6 is to come in that month, and the other five days of the cables
  // give 17.9 in the next.
  const rounded = periods.map(({ bl, act, rem }) => [bl, act, rem].map((value) => Math.round(value * 10) / 10));
  // At the end of March, the piles are done and nine of the cables' fourteen days.
  expect(rounded).toEqual([
    [100, 12.5, 69.6],
    [0, 0, 17.9],
  ]);
  expect(periods[0].t0).toBe(at('2026-03-01'));
  // A period begins one unit of time after the end of the one before, so that no moment belongs to
  // two.
  expect(periods[1].t0).toBe(periods[0].t + 1);
  const [, actual, remaining] = lines;
  expect(actual.points).toEqual([{ t: at('2026-03-16'), v: 12.5 }]);
  // The remaining line starts at the last actual point, so that the two lines join.
  expect(remaining.points[0]).toEqual(actual.points[0]);
  expect(remaining.points.at(-1)!.v).toBeCloseTo(100);
  expect(marker.label).toBe('Data date 16-Mar-26');
  // The bars are no line, so hiding them shows in a flag, while a hidden baseline drops out of
  // `lines`.
  const bare = comboFigures(twoPhases, widget('combo', { hiddenSeries: ['bars', 'baseline'] }));
  expect([bare.showBars, bare.lines.map(({ id }) => id)]).toEqual([false, ['actual', 'remaining']]);
});

test('by week, periods before the data date are achieved and later ones are to come', () => {
  const { periods } = comboFigures({ ...twoPhases, dataDate: at('2026-03-18') }, widget('combo', { step: 'week' }));
  // 18 March is a Wednesday, so the third period is cut by the data date and holds both kinds.
  const sums = periods.map(({ act, rem }) => [act > 0, rem > 0]);
  expect(sums).toEqual([
    [true, false],
    [true, false],
    [true, true],
    [false, true],
    [false, true],
  ]);
  // What is achieved and what is to come add up to the whole, so the cut week neither loses nor
  // repeats anything.
  expect(periods.reduce((total, { act, rem }) => total + act + rem, 0)).toBeCloseTo(100);
});

test('of many resources, those beyond the colours are drawn as one', () => {
  const ids = Array.from({ length: 12 }, (_, place) => `r${place}`);
  const { bars, series } = histogramFigures({ ...twoPhases, resources: ids.map(crew), assignments: ids.map(work) });
  // Eight resources keep a colour of their own. The other four are summed, so their bars are 4 × 5
  // = 20 and 4 × 15 = 60; up to three would be listed by label instead of counted.
  expect(series.map(({ label }) => label)).toEqual([...ids.slice(0, 8), '4 others']);
  // Of each, ten hours are worked in the first two weeks, and thirty remain for two more.
  expect(bars.map(({ values }) => [values.get('r0'), values.get('others')])).toEqual([
    [5, 20],
    [5, 20],
    [15, 60],
    [15, 60],
  ]);
  expect(histogramFigures(twoPhases).missing).toBe('No resource assignments to chart.');
});

test('a resource keeps its colour when a slicer leaves only some of the others', () => {
  const assignments = [work('mason'), { ...work('fitter'), activityId: 'id-Cables' }];
  const project = { ...twoPhases, resources: ['mason', 'fitter'].map(crew), assignments };
  const electrical = applySlices(project, [{ dimension: 'wbs1', values: ['Electrical'] }]);
  // The fitter is second in the whole project. Alone after slicing, it has to keep the second
  // colour and not move up to the first.
  expect(histogramFigures(electrical).series).toEqual([histogramFigures(project).series[1]]);
});
