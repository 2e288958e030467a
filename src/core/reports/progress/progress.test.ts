/*
 * The cases run the weighing, grouping, slicing and curve functions of this folder on small
 * projects and compare exact figures. Most start from one shared project and spread it into
 * changed copies, so no case alters what another one reads. Weights are settled first, since the
 * shares of groups, totals and curves all divide by them. Slices then narrow a project before the
 * same figures are taken, and merged projects show that each member keeps its own data date and
 * calendar.
 */
import { expect, test } from 'vitest';
import { mergeProjects } from '../../merged-projects/merge';
import type { Activity } from '../../schedule/activity';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
} from '../../schedule/example-project.fixture';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { controlRows } from './control-rows';
import { dimensionOptions, dimensionReader, dimensionValues, offeredValues } from './dimensions';
import { groupProgress } from './group-progress';
import { type PhaseOptions, phaseProgress, progressCurve } from './progress-by-period';
import {
  applySlices,
  isSlicedAway,
  ownScopeText,
  slicedDimension,
  slicesText,
  type WidgetScope,
  widgetSchedule,
  withOnlyValue,
} from './slices';
import { twoPhases } from './two-phases.fixture';
import { activityWeights, weightsText } from './weights';

const schedule = twoPhases;

/**
 * The quantity counts as labour hours only on the crew. On the crane, which is equipment, it adds
 * nothing to the hours, though its cost still counts.
 */
const work = (code: string, resourceId: string, budgetQty: number, budgetCost: number) =>
  exampleAssignment(code, resourceId, { budgetQty, budgetCost });
/**
 * Replaces resources and assignments as a whole, so a case has just the budgets it names. The ids
 * crew and crane must match those passed to work.
 */
const assigned = (...assignments: Assignment[]): Schedule => ({
  ...schedule,
  resources: [exampleResource('crew'), exampleResource('crane', { type: 'equipment' })],
  assignments,
});

test('activities weigh by their budgets; without any cost by their labour, and without that by their durations', () => {
  // An activity without a weight is not in the list at all, rather than there with 0, so toEqual
  // also proves that nobody else is weighed.
  const weights = (project: Schedule, basis: 'cost' | 'hours' | 'equal') =>
    Object.fromEntries(activityWeights(project, basis).map(({ activity, weight }) => [activity.code, weight]));
  // Assignments of one activity add up: Piles costs 100 + 200 = 300. By hours it has 30, as the
  // crane's 5 is left out, and Cables, with a crane alone, drops out.
  const both = assigned(work('Piles', 'crew', 30, 100), work('Piles', 'crane', 5, 200), work('Cables', 'crane', 9, 50));
  expect(weights(both, 'cost')).toEqual({ Piles: 300, Cables: 50 });
  expect(weights(both, 'hours')).toEqual({ Piles: 30 });
  const unpriced = assigned(work('Piles', 'crew', 30, 0), work('Cables', 'crane', 9, 0));
  expect(weights(unpriced, 'cost')).toEqual({ Piles: 30 });
  expect(weights(schedule, 'cost')).toEqual({ Piles: 40, Cables: 40 });
  expect(weights(schedule, 'equal')).toEqual({ Piles: 1, Cables: 1 });
});

test('what levels of effort and milestones cost does not decide by what the others weigh', () => {
  const site = work('Site', 'crew', 7, 900);
  const fee = work('Handover', 'crane', 0, 50);
  const weighed = (...assignments: Assignment[]) => {
    const project = assigned(...assignments);
    const weights = activityWeights(project, 'cost').map(({ activity, weight }) => `${activity.code} ${weight}`);
    return [...weights, weightsText(project, 'cost')];
  };
  // Site and Handover cost 950 together, yet neither may decide the basis, so it falls through to
  // durations.
  expect(weighed(site, fee)).toEqual(['Piles 40', 'Cables 40', 'By duration']);
  // 30 hours without a cost on Piles move the basis to labour. The text names only levels of
  // effort as left out, because Handover has no labour hours to leave out.
  expect(weighed(site, fee, work('Piles', 'crew', 30, 0))).toEqual([
    'Piles 30',
    'By labour hours, without levels of effort',
  ]);
  // A cost of 1 on an activity that counts is enough to make cost the basis. Cables, having none,
  // then weighs nothing, and the 900 and the 50 are both named as left out.
  expect(weighed(site, fee, work('Piles', 'crew', 30, 1))).toEqual([
    'Piles 1',
    'By cost, without levels of effort and milestones',
  ]);
});

test('activities are grouped by the upper levels of the WBS, by codes and by user fields', () => {
  const [piles, cables, handover] = schedule.activities;
  // The field toString is on no activity, but every plain object inherits a member of that name.
  // The reader must answer (none) instead of picking up the inherited function.
  const values = (activity: Activity) =>
    ['wbs1', 'wbs2', 'code:Area', 'user:toString'].map((dimension) => dimensionReader(schedule, dimension)(activity));
  expect(values(piles)).toEqual(['Civil', 'Piles', 'North', '(none)']);
  expect(values(cables)).toEqual(['Electrical', 'Electrical', '(none)', '(none)']);
  expect(values(handover)[0]).toBe('(no WBS)');
  expect(dimensionOptions(schedule).map(({ value }) => value)).toEqual(['wbs1', 'wbs2', 'code:Area']);
  const loose = { ...piles, id: 'loose', wbsId: null };
  // A loose activity comes first and the rest are reversed, so the expected order cannot stem from
  // the order of activities. The value for no WBS comes last, while the one for no code comes
  // first.
  const more = { ...schedule, activities: [loose, ...schedule.activities.toReversed()] };
  expect(dimensionValues(more, 'wbs1')).toEqual(['Civil', 'Electrical', '(no WBS)']);
  expect(dimensionValues(more, 'code:Area')).toEqual(['(none)', 'North']);
  // As text, 10 would sort before 9.5. The number type in udfDefs is what puts 9.5 first.
  const lots = [{ ...piles, userFields: { Lot: '10' } }, cables, { ...loose, userFields: { Lot: '9.5' } }];
  const numbered: Schedule = { ...schedule, activities: lots, udfDefs: [{ name: 'Lot', type: 'number' }] };
  expect(dimensionValues(numbered, 'user:Lot')).toEqual(['(none)', '9.5', '10']);
});

test('what was chosen is still offered when the project has it no longer, or is not there', () => {
  // Piping is not in the project but stays on offer, and Civil, both chosen and present, is listed
  // once.
  expect(offeredValues(schedule, 'wbs1', ['Piping', 'Civil'])).toEqual(['Piping', 'Civil', 'Electrical']);
  expect(offeredValues(null, 'wbs1', ['Civil'])).toEqual(['Civil']);
});

test('groups say what is planned and done at the data date; the total weighs them', () => {
  const { rows, total } = groupProgress(schedule, { dimension: 'wbs1', basis: 'duration' });
  expect(rows).toMatchObject([
    { key: 'Civil', weightage: 0.5, plan: 0.5, actual: 0.25, forecast: 0.5, variance: -0.25 },
    { key: 'Electrical', weightage: 0.5, plan: 1 / 3, actual: 0, forecast: 0 },
  ]);
  expect(total).toMatchObject({ key: '__total', weightage: 1, actual: 0.125, forecast: 0.25 });
  // Half of 1/2 plus half of 1/3 is 5/12. Thirds are not exact in floating point, hence the
  // comparison by closeness.
  expect(total.plan).toBeCloseTo(5 / 12);
});

test('typed weights count as they were typed, also when slicers leave only some of the groups', () => {
  const civil = applySlices(schedule, [{ dimension: 'wbs1', values: ['Civil'] }]);
  const options = { dimension: 'wbs1', basis: 'cost', weightage: { Civil: 60, Electrical: 40 } } as const;
  const { rows, total } = groupProgress(civil, options);
  expect(rows.map(({ key, weightage }) => [key, weightage])).toEqual([['Civil', 0.6]]);
  // The divisor stays 60 + 40 although Electrical is sliced away, so Civil keeps 0.6. The total is
  // not scaled up to 1 either: plan is 0.6 × 0.5 = 0.3 and actual 0.6 × 0.25 = 0.15.
  expect(total).toMatchObject({ weightage: 0.6, plan: 0.3, actual: 0.15 });
});

test('weights that were typed for the groups of another project count for nothing', () => {
  const options = { dimension: 'wbs1', basis: 'cost' } as const;
  const weigh = (weightage: Record<string, number>) => groupProgress(schedule, { ...options, weightage });
  expect(weigh({ 'Building 1': 50, Roads: 50 })).toEqual(groupProgress(schedule, options));
  // Roads is no group of this project, so its 60 leaves the divisor: 30 / 40 = 0.75 and 10 / 40 =
  // 0.25. A group that is merely sliced away, by contrast, still counts in it.
  expect(weigh({ Civil: 30, Electrical: 10, Roads: 60 }).rows.map(({ weightage }) => weightage)).toEqual([0.75, 0.25]);
});

test('a group counts by its typed weight also where only others have a budget', () => {
  const project = assigned(work('Piles', 'crew', 30, 0));
  const options = { dimension: 'wbs1', basis: 'hours', weightage: { Civil: 40, Electrical: 60 } } as const;
  // By hours across the project, Electrical would have no weighed activity and so no row. Typed
  // weights make each group weigh its activities on its own, which keeps the row. The total is 0.4
  // × 0.25 + 0.6 × 0 = 0.1.
  const { rows, total } = groupProgress(project, options);
  expect(rows.map(({ key, weightage }) => [key, weightage])).toEqual([
    ['Civil', 0.4],
    ['Electrical', 0.6],
  ]);
  expect(total.actual).toBeCloseTo(0.1);
});

test('a filter is told in words, and a card says where it shows another part than the page', () => {
  const slices = [
    { dimension: 'wbs1', values: ['Civil'] },
    { dimension: 'wbs2', values: [] },
    { dimension: 'user:Zone', values: [...'ABCDEFG'] },
  ];
  expect([undefined, [], slices].map((some) => slicesText(null, some))).toEqual([
    ...['', ''],
    'WBS level 1 = Civil; Zone = A, B, C, D, E and 2 more',
  ]);
  // The room is counted in letters, not values: "A, B, C" takes seven. One value is named even
  // where the room is 1.
  expect([1, 7].map((room) => slicesText(null, slices, room))).toEqual([
    'WBS level 1 = Civil; Zone = A and 6 more',
    'WBS level 1 = Civil; Zone = A, B, C and 4 more',
  ]);
  const where = [{ dimension: 'code:Area', values: ['North'] }];
  const cards: WidgetScope[] = [{ kind: 'kpi' }, { where }, { where, ignoreSlicers: true }, { kind: 'portfolio' }];
  // Each pair is the text with the page's slices and then without them. Ignoring slicers is worth
  // a word only when there is something to ignore, so the second text loses that part.
  expect(cards.map((card) => [ownScopeText(null, card, slices), ownScopeText(null, card, [])])).toEqual([
    ['', ''],
    ['Area = North', 'Area = North'],
    ['Whole project · Area = North', 'Area = North'],
    ['Whole projects', ''],
  ]);
});

test('slices leave the activities that pass all of them, with the links and the work among these', () => {
  const slices = [
    { dimension: 'wbs1', values: ['Civil', 'Electrical'] },
    { dimension: 'code:Area', values: [] },
  ];
  const project = { ...schedule, assignments: [work('Piles', 'crew', 1, 1), work('Site', 'crew', 1, 1)] };
  const sliced = applySlices(project, slices);
  expect(sliced.activities.map(({ code }) => code)).toEqual(['Piles', 'Cables']);
  // A link stays only when both its ends stay, and the work on Site goes with Site.
  expect([sliced.relationships.length, sliced.assignments.length]).toEqual([1, 1]);
  // Equal slices in a new array give the very same object, so figures remembered for a sliced
  // project are found again. A slice without values filters nothing, and the project itself comes
  // back.
  expect(applySlices(project, structuredClone(slices))).toBe(sliced);
  expect(applySlices(project, slices.slice(1))).toBe(project);
  const where = [{ dimension: 'code:Area', values: ['North'] }];
  const shown = (widget: Parameters<typeof widgetSchedule>[1]) => widgetSchedule(project, widget, slices)!.activities;
  expect(shown({ kind: 'kpi', where }).length).toBe(1);
  expect(shown({ kind: 'kpi', ignoreSlicers: true })).toBe(project.activities);
  expect(shown({ kind: 'slicer', where })).toBe(project.activities);
  const elsewhere = applySlices(sliced, [{ dimension: 'wbs1', values: ['Roads'] }]);
  // Sliced away means empty now but not as a whole project, so one that never had activities does
  // not count as such.
  expect([sliced, elsewhere, { ...project, activities: [] }].map(isSlicedAway)).toEqual([false, true, false]);
});

test('what a filter leaves of several open projects is told for the data date of those', () => {
  const [early, late] = ['2026-03-02', '2026-06-01'].map((day) => ({
    schedule: exampleProject({ A: {} }, [], { projectName: day, dataDate: at(day) }),
  }));
  const left = applySlices(mergeProjects([early, late]), [{ dimension: 'wbs1', values: ['2026-03-02'] }]);
  expect([left.activities.length, left.dataDate]).toEqual([1, at('2026-03-02')]);
});

test('each of several open projects is measured to the month of its own data date', () => {
  const agreed = { baselineStart: at('2026-03-02 08:00'), baselineFinish: at('2026-03-06 17:00') };
  const members = ['2026-03-16', '2026-06-15'].map((day) => ({
    schedule: exampleProject({ A: agreed }, [], { projectName: day, dataDate: at(day) }),
  }));
  const options = { dimension: 'wbs1', basis: 'duration', cutoff: 'monthstart' } as const;
  // Cut back to the start of their months, the dates are 1 March, before the baseline begins, and
  // 1 June, after it ends. One shared date would give both rows the same plan.
  expect(groupProgress(mergeProjects(members), options).rows.map(({ plan }) => plan)).toEqual([0, 1]);
});

test('a click on a group chooses it alone, and a click on one of the chosen ones chooses none', () => {
  const area = { dimension: 'code:Area', values: ['North'] };
  const slices = [{ dimension: 'wbs1', values: ['A', 'B'] }, area];
  expect(withOnlyValue(slices, 'wbs1', 'C')).toEqual([area, { dimension: 'wbs1', values: ['C'] }]);
  expect(withOnlyValue(slices, 'wbs1', 'B')).toEqual([area]);
});

test('cards from before and after a field was renamed choose together', () => {
  const codeTypes = [{ name: 'Zone', formerNames: ['Area'], values: [] }];
  const renamed = exampleProject({ A: { codes: { Zone: 'North' } } }, [], { codeTypes });
  const dimensions = ['code:Area', 'code:Zone'];
  for (const chosen of dimensions) {
    const slices = [{ dimension: chosen, values: ['North'] }];
    // The answer is the name the slices already use, whichever name is asked for, so that a click
    // changes the existing slice instead of adding a second one for the same field.
    expect(dimensions.map((one) => slicedDimension(renamed, slices, one))).toEqual([chosen, chosen]);
  }
  expect(slicedDimension(renamed, [], 'code:Area')).toBe('code:Area');
  expect(slicesText(renamed, [{ dimension: 'code:Area', values: ['North'] }])).toBe('Zone = North');
});

test('the curve tells plan, achievement and forecast by week; what is done ends at the data date', () => {
  const curve = progressCurve(schedule, { basis: 'equal', step: 'week' });
  const column = (read: (point: (typeof curve)[number]) => number | null) =>
    curve.map((point) => {
      // Null must stay null: rounded, it would become 0 and hide the difference between nothing
      // done and not yet known.
      const value = read(point);
      return value === null ? null : Math.round(value * 10_000) / 100;
    });
  expect(curve.map(({ t }) => t)).toEqual(
    ['2026-03-09', '2026-03-16', '2026-03-23', '2026-03-30', '2026-04-06'].map((day) => at(day)),
  );
  // Both activities weigh 1 of 2. On 16 March the plan is (1/2 + 1/3) / 2 = 41.67 per cent, and
  // the period adds 41.67 − 12.5 = 29.17.
  expect(column(({ plan }) => plan)).toEqual([12.5, 41.67, 70.83, 100, 100]);
  expect(column(({ periodPlan }) => periodPlan)).toEqual([12.5, 29.17, 29.17, 29.17, 0]);
  expect(column(({ actual }) => actual)).toEqual([6.25, 12.5, null, null, null]);
  expect(column(({ periodActual }) => periodActual)).toEqual([6.25, 6.25, null, null, null]);
  // Forecast is what is achieved plus the work left that has fallen due. On 16 March none of the
  // latter has, so it equals the actual 12.5; a week later 18.75 is added.
  expect(column(({ forecast }) => forecast)).toEqual([6.25, 12.5, 31.25, 75, 100]);
});

test('months end with their last instant, from the first to the last one with a date', () => {
  const project = exampleProject({ A: { start: at('2026-01-10'), finish: at('2026-03-05') } }, [], {
    dataDate: at('2026-01-01'),
  });
  const curve = progressCurve(project, { basis: 'duration', step: 'month' });
  expect(curve.map(({ t }) => new Date(t).toISOString())).toEqual([
    '2026-01-31T23:59:59.999Z',
    '2026-02-28T23:59:59.999Z',
    '2026-03-31T23:59:59.999Z',
  ]);
});

test('each phase has the curve that it has as a project of its own', () => {
  const options: PhaseOptions = { dimension: 'wbs1', basis: 'cost', step: 'week', most: 2 };
  // Only the piles have a budget, so the cables weigh by their duration, whatever the level of effort beside them costs.
  const [piles, cables, handover, site] = schedule.activities;
  const activities = [piles, cables, handover, { ...site, wbsId: cables.wbsId }];
  const project = { ...assigned(work('Piles', 'crew', 1, 100), work('Site', 'crew', 1, 900)), activities };
  const phases = phaseProgress(project, options);
  expect(phases.map(({ key, basis }) => [key, basis])).toEqual([
    ['Civil', 'cost'],
    ['Electrical', 'duration'],
  ]);
  for (const { key, curve, now } of phases) {
    const own = applySlices(project, [{ dimension: 'wbs1', values: [key] }]);
    // The sliced project is asked for cost too, and has to fall back to the same basis by itself
    // as the phase did.
    expect(curve).toEqual(progressCurve(own, options));
    expect(groupProgress(own, options).rows).toMatchObject([now]);
  }
});

test('groups are late by working days, or by all days where these are asked for or no calendar tells others', () => {
  const disciplines = exampleProject({
    A: { codes: { D: 'Civil' }, finish: at('2026-06-15'), baselineFinish: at('2026-06-08') },
    Kept: { codes: { D: 'Civil' }, type: 'loe', finish: at('2026-06-16') },
    B: { codes: { D: 'Power' }, finish: at('2026-06-01'), baselineFinish: at('2026-06-08') },
    C: { codes: { D: 'Roads' }, finish: at('2026-06-01') },
  });
  const days = (schedule: Schedule, options = {}) => {
    const { rows, total } = controlRows(schedule, { dimension: 'code:D', basis: 'duration', ...options });
    return [...rows, total].map(({ durationVariance }) => durationVariance);
  };
  // Civil ends with Kept on 16 June, against a baseline of 8 June: 8 days, of which 6 are working
  // days. A level of effort thus counts for dates. Roads has no baseline finish and gives null.
  expect(days(disciplines)).toEqual([6, -5, null, 6]);
  const all = [8, -7, null, 8];
  expect([days(disciplines, { days: 'calendar' }), days({ ...disciplines, calendars: [] })]).toEqual([all, all]);
});

test('a group of several projects is late by the days of the one that ends last, whichever was opened first', () => {
  const endingOn = (finish: string, projectCode: string, workdays: number) =>
    exampleProject(
      { [projectCode]: { codes: { D: 'Civil' }, finish: at(finish), baselineFinish: at('2026-06-08') } },
      [],
      { projectCode, calendars: [exampleCalendar(Array<string>(workdays).fill('8-12, 13-17'))] },
    );
  const projects = [endingOn('2026-06-15', 'FIVE', 5), endingOn('2026-06-22', 'SIX', 6)];
  for (const opened of [projects, projects.toReversed()]) {
    const together = mergeProjects(opened.map((schedule) => ({ schedule })));
    const { rows, total } = controlRows(together, { dimension: 'code:D', basis: 'duration' });
    // From 8 to 22 June there are 12 working days in a six-day week but 10 in a five-day one, so
    // 12 shows that the calendar of SIX was used in either order.
    expect([...rows, total].map(({ durationVariance }) => durationVariance)).toEqual([12, 12]);
  }
});
