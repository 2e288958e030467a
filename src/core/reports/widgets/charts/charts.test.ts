/*
 * Runs the content builders of the charts on the example project with two phases, varying the data
 * date, the assignments or the open model. The builders return data and draw nothing, so series,
 * points, periods and the text for an empty chart are compared directly. Several tests guard
 * agreement between charts, above all that what is achieved is taken at the data date.
 */
import { expect, test } from 'vitest';
import type { ModelElement } from '../../../model/records';
import { at, exampleAssignment, exampleResource } from '../../../schedule/example-project.fixture';
import type { Schedule } from '../../../schedule/schedule';
import { applySlices } from '../../progress/slices';
import { twoPhases } from '../../progress/two-phases.fixture';
import { exampleWidget as widget } from '../../widget.fixture';
import { comboCurveContent } from './combo-curve';
import { groupBarsContent } from './group-bars';
import { histogramContent } from './histogram';
import { phaseCurvesContent } from './phase-curves';
import { progressCurveContent } from './progress-curve';
import { type OpenModel, quantityCurveContent } from './quantity-curve';
import { sCurveContent } from './s-curve';

/** Forty hours of a resource on the piles, of which ten are worked. */
const work = (resourceId: string) =>
  exampleAssignment('Piles', resourceId, { budgetQty: 40, actualQty: 10, remainingQty: 30 });

test('a cost curve without costs is drawn in hours, without the hidden lines, and says when there are neither', () => {
  const project = {
    ...twoPhases,
    resources: [exampleResource('r')],
    assignments: [work('r')],
  };
  const shown = sCurveContent(project, widget('scurve', { measure: 'cost', hiddenSeries: ['fc', 'ac'] }));
  expect([shown.missing, shown.unit, shown.series.map(({ id }) => id)]).toEqual([undefined, 'h', ['pv', 'ev']]);
  // `toBe` asks for the very same object: a title, or leaving out the measure when it is cost,
  // must not lead to a second calculation.
  expect(sCurveContent(project, widget('scurve', { title: 'Typed', hiddenSeries: ['fc', 'ac'] }))).toBe(shown);
  expect(sCurveContent(twoPhases, widget('scurve')).missing).toBe('No cost or labour data in this project.');
});

test('the forecast begins a month before the data date, as what lies before it was done', () => {
  const late = { ...twoPhases, dataDate: at('2026-05-04') };
  // With weekly steps the forecast starts on 6 April, 28 days before the data date of 4 May, while
  // plan and actual start with the work.
  const { lines, markers, bars } = progressCurveContent(late, widget('pscurve', { step: 'week' }));
  expect(lines.map(({ id, points }) => [id, points[0].t])).toEqual([
    ['plan', at('2026-03-09')],
    ['actual', at('2026-03-09')],
    ['fc', at('2026-04-06')],
  ]);
  expect([markers[0].label, bars.length]).toEqual(['Data date 04-May-26', 5]);
  // What is done by now, in the middle of the month, would be taken for the value at the end of the line.
  const notes = (project: Schedule) =>
    progressCurveContent(project, widget('pscurve')).lines.map(({ endNote }) => endNote);
  // On 16 April the last finished month is March, so the actual line ends there and its note says
  // so. On 1 April that end is only a day old and no note is needed.
  expect(notes({ ...twoPhases, dataDate: at('2026-04-16') })).toEqual([undefined, 'on 31-Mar-26', undefined]);
  expect(notes({ ...twoPhases, dataDate: at('2026-04-01') })).toEqual([undefined, undefined, undefined]);
});

test('the head of a phase takes actual and plan at the data date, like the bars by group', () => {
  // By the end of March, the plan of the piles is 100 %; up to the end of February, nothing was done.
  const { phases } = phaseCurvesContent(twoPhases, widget('phasecurves'));
  expect(phases.map(({ name, now }) => [name, now])).toEqual([
    ['Civil', 'Actual 25% · Plan 50%'],
    ['Electrical', 'Actual 0% · Plan 33%'],
  ]);
});

test('quantities are those of the open model, and only for the project that it belongs to', () => {
  // The volume is text as a model holds it, with or without a unit: "30 m3" has to be read as 30.
  const element = (id: string, volume: string): ModelElement => ({
    id,
    expressId: 1,
    ifcType: 'IFCPILE',
    name: id,
    properties: { 'BaseQuantities.NetVolume': volume },
  });
  // Element "b" is linked to no activity, so its 10 must not be counted and the curves end at 30
  // instead of 40.
  const open: OpenModel = {
    schedule: twoPhases,
    elements: [element('a', '30 m3'), element('b', '10')],
    links: [{ elementId: 'a', activityId: 'id-Piles', profileId: 'p' }],
    profiles: [],
  };
  // A part of the project still belongs to the open model, as long as its activities are found
  // there.
  const sliced = { ...twoPhases, activities: twoPhases.activities.slice(0, 2) };
  const said = (project: typeof twoPhases, key?: string, model = open) =>
    quantityCurveContent(project, widget('quantity', { quantityKey: key ?? '' }), model).missing;
  const { series } = quantityCurveContent(sliced, widget('quantity'), open);
  expect(series.map(({ label, points }) => [label, points.length, points[0].v, points[30].v])).toEqual([
    ['Current plan', 31, 0, 30],
    ['Baseline', 31, 0, 30],
  ]);
  const needsModel = "Quantity curves need the project's model open in Vantrel.";
  const [piles, ...others] = twoPhases.activities;
  // The id of the activity is unchanged here; a different code is enough for the model to count as
  // that of another project.
  expect(said({ ...twoPhases, activities: [{ ...piles, code: 'Other' }, ...others] })).toBe(needsModel);
  expect(said({ ...twoPhases, projectId: '2' })).toBe(needsModel);
  expect(said(twoPhases, '', { ...open, elements: [] })).toBe(needsModel);
  expect(said(twoPhases, 'Weight')).toBe('The model has no element with "Weight".');
  // Without the piles the project is still recognised, but the single link leads to none of its
  // activities, which gives a different message.
  expect(said({ ...twoPhases, activities: others })).toContain('linked to these activities');
});

test('bars by group end with the total, and show the forecast only when asked to', () => {
  // An empty total label falls back to "TOTAL". The total of 0.125 is the mean of 0.25 and 0, as
  // both groups weigh the same.
  const { rows, series } = groupBarsContent(twoPhases, widget('groupbars', { totalLabel: '' }));
  expect(rows.map(({ label, values }) => [label, values.actual])).toEqual([
    ['Civil', 0.25],
    ['Electrical', 0],
    ['TOTAL', 0.125],
  ]);
  expect(series.map(({ id }) => id)).toEqual(['plan', 'actual']);
  // An empty list hides nothing, so the forecast joins the other two; leaving the setting out, as
  // above, keeps it hidden.
  expect(groupBarsContent(twoPhases, widget('groupbars', { hiddenSeries: [] })).series.length).toBe(3);
  // Without activities there is no total row either.
  const empty = groupBarsContent({ ...twoPhases, activities: [] }, widget('groupbars'));
  expect([empty.rows.length, empty.note]).toEqual([0, 'No weighted activities.']);
});

test('the month of the data date is divided there into what is achieved and what is to come', () => {
  const { periods, lines, marker } = comboCurveContent(twoPhases, widget('combo'));
  // Rounded to one decimal, because sums of fractions are not exact. For March, 12.5 achieved and
  // 72.5 to come make the 85 % forecast for its end, which leaves 15 for April.
  const rounded = periods.map(({ bl, act, rem }) => [bl, act, rem].map((value) => Math.round(value * 10) / 10));
  // At the end of March, the piles are done and seven of the cables' ten working days.
  expect(rounded).toEqual([
    [100, 12.5, 72.5],
    [0, 0, 15],
  ]);
  expect(periods[0].t0).toBe(at('2026-03-01'));
  // Periods follow each other without a gap or an overlap: the next begins one millisecond after
  // the last ends.
  expect(periods[1].t0).toBe(periods[0].t + 1);
  const [, actual, remaining] = lines;
  // No month has ended before 16 March, so the line consists of the point at the data date alone.
  expect(actual.points).toEqual([{ t: at('2026-03-16'), v: 12.5 }]);
  // Both lines share this point, so the remaining one continues where the actual one stops.
  expect(remaining.points[0]).toEqual(actual.points[0]);
  expect(remaining.points.at(-1)!.v).toBeCloseTo(100);
  expect(marker.label).toBe('Data date 16-Mar-26');
  // "bars" is hidden through the same list as the lines but is no line itself, so it shows in
  // `showBars`.
  const bare = comboCurveContent(twoPhases, widget('combo', { hiddenSeries: ['bars', 'baseline'] }));
  expect([bare.showBars, bare.lines.map(({ id }) => id)]).toEqual([false, ['actual', 'remaining']]);
});

test('by week, periods before the data date are achieved and later ones are to come', () => {
  const { periods } = comboCurveContent(
    { ...twoPhases, dataDate: at('2026-03-18') },
    widget('combo', { step: 'week' }),
  );
  // Whether a part is above zero is enough here: just the week that holds 18 March may have both.
  const sums = periods.map(({ act, rem }) => [act > 0, rem > 0]);
  expect(sums).toEqual([
    [true, false],
    [true, false],
    [true, true],
    [false, true],
    [false, true],
  ]);
  // The parts add up to the whole, so the divided week is neither counted twice nor cut short.
  expect(periods.reduce((total, { act, rem }) => total + act + rem, 0)).toBeCloseTo(100);
});

test('of many resources, those beyond the colours are drawn as one', () => {
  // Twelve resources are four more than the eight drawn singly. The four have equal hours, so
  // "others" is four times "r0": 20 beside 5, and 60 beside 15.
  const ids = Array.from({ length: 12 }, (_, place) => `r${place}`);
  const { bars, series } = histogramContent({
    ...twoPhases,
    resources: ids.map((id) => exampleResource(id)),
    assignments: ids.map(work),
  });
  expect(series.map(({ label }) => label)).toEqual([...ids.slice(0, 8), '4 others']);
  // Of each, ten hours are worked in the first two weeks, and thirty remain for two more.
  expect(bars.map(({ values }) => [values.get('r0'), values.get('others')])).toEqual([
    [5, 20],
    [5, 20],
    [15, 60],
    [15, 60],
  ]);
  expect(histogramContent(twoPhases).missing).toBe('No resource assignments to chart.');
});

test('a resource keeps its colour when a slicer leaves only some of the others', () => {
  // The mason works on the civil piles and the fitter on the electrical cables, so the slice below
  // leaves the fitter alone.
  const assignments = [work('mason'), { ...work('fitter'), activityId: 'id-Cables' }];
  const project = { ...twoPhases, resources: ['mason', 'fitter'].map((id) => exampleResource(id)), assignments };
  const electrical = applySlices(project, [{ dimension: 'wbs1', values: ['Electrical'] }]);
  // The fitter must look as in the whole project, where it comes second, and not take the first
  // colour for being the only one left.
  expect(histogramContent(electrical).series).toEqual([histogramContent(project).series[1]]);
});
