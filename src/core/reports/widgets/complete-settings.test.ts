/*
 * Checks that completeSettings changes nothing that a card shows: the content of a bare widget has
 * to equal that of the same widget with its defaults written out. The example project is made so
 * that a default which differs from what a card falls back on is likely to change a figure. Each
 * card is compared as JSON text, once for a project with costs and once for one without.
 */
import { expect, it } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { at, exampleAssignment, exampleResource } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { twoPhases } from '../progress/two-phases.fixture';
import type { Widget } from '../widget';
import { exampleWidget as widget } from '../widget.fixture';
import { comboCurveContent } from './charts/combo-curve';
import { donutContent } from './charts/donut';
import { groupBarsContent } from './charts/group-bars';
import { phaseCurvesContent } from './charts/phase-curves';
import { progressCurveContent } from './charts/progress-curve';
import { sCurveContent } from './charts/s-curve';
import { completeSettings } from './complete-settings';
import { figureCardsContent } from './figures/figure-cards';
import { gaugeContent } from './figures/gauge';
import { kpiTileContent } from './figures/kpi-tile';
import { activityTableContent } from './tables/activity-table';
import { controlTableContent } from './tables/control-table';
import { lookAheadTableContent } from './tables/look-ahead-table';
import { milestoneTableContent } from './tables/milestone-table';
import { progressTableContent } from './tables/progress-table';

/**
 * Keyed by activity code and spread over the activities of the fixture. For a code that is not
 * listed, undefined is spread, which adds nothing.
 */
const special: Record<string, Partial<Activity>> = {
  // Between the seven days that one figure looks back and the fourteen of others.
  Piles: { baselineFinish: at('2026-03-06') },
  Handover: { totalFloatHours: 6 * 8 },
};

/** Costs lie in one phase, hours in the other, so that each way to weigh them gives other figures. */
const project: Schedule = {
  ...twoPhases,
  activities: twoPhases.activities.map((activity) => ({ ...activity, ...special[activity.code] })),
  resources: [exampleResource('Crew')],
  assignments: [
    exampleAssignment('Piles', 'Crew', { budgetQty: 10, budgetCost: 900 }),
    exampleAssignment('Cables', 'Crew', { budgetQty: 90, budgetCost: 100 }),
  ],
};
/**
 * Keeps the budgeted quantities and clears just the costs, so that hours are what is left to weigh
 * by.
 */
const withoutCosts: Schedule = {
  ...project,
  assignments: project.assignments.map((assignment) => ({ ...assignment, budgetCost: 0 })),
};

/** What a card says, without the functions that say it. */
const told = (content: object) =>
  JSON.stringify(content, (_, value) => (value instanceof Map ? [...value] : value), 1).split('\n');

// Pairs a bare widget with the function that makes its content. A default in usualSettings is
// covered only if some row here has a content that depends on it, so a new default may need a new
// row.
it.each<[Widget, (schedule: Schedule, widget: Widget) => object]>([
  [widget('kpi'), kpiTileContent],
  [widget('kpi', { metric: 'bac' }), kpiTileContent],
  [widget('kpi', { metric: 'startingSoon' }), kpiTileContent],
  [widget('kpi', { metric: 'ppc' }), kpiTileContent],
  [widget('gauge', { metric: 'percentComplete' }), gaugeContent],
  [widget('gauge', { metric: 'percentComplete', measure: 'hours' }), gaugeContent],
  [widget('gauge', { metric: 'actualPct' }), gaugeContent],
  [widget('cards', { rows: [{ label: '', metric: 'actualPct', value: '' }] }), figureCardsContent],
  [widget('donut'), donutContent],
  [widget('donut', { split: 'weight' }), donutContent],
  [widget('scurve'), sCurveContent],
  [widget('pscurve'), progressCurveContent],
  [widget('phasecurves'), phaseCurvesContent],
  [widget('groupbars'), groupBarsContent],
  [widget('combo'), comboCurveContent],
  [widget('table'), activityTableContent],
  [widget('table', { filter: 'starting-soon' }), activityTableContent],
  [widget('milestones'), milestoneTableContent],
  [widget('lookahead'), lookAheadTableContent],
  [widget('progress'), progressTableContent],
  [widget('controltable'), controlTableContent],
])('%o shows the same once it says what it went by', (bare, contentOf) => {
  for (const schedule of [project, withoutCosts]) {
    // `told` unfolds maps into their entries, since JSON would print any map as {} and different
    // bar values would then look equal.
    expect(told(contentOf(schedule, completeSettings(bare, schedule)))).toEqual(told(contentOf(schedule, bare)));
  }
});

it('names hours where there are no costs to go by', () => {
  const unset = (schedule: Schedule | null) => {
    const { measure, basis } = completeSettings(widget('gauge', { metric: 'percentComplete' }), schedule);
    return [measure, basis];
  };
  // In the order of the inputs: without a schedule the answer is cost, as there is no data to look
  // at; with one, the budgets decide.
  expect([null, project, withoutCosts].map(unset)).toEqual([
    ['cost', 'cost'],
    ['cost', 'cost'],
    ['hours', 'hours'],
  ]);
});
