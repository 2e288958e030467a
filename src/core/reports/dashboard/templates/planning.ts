/*
 * Describes a planner's overview, from gauges and status donuts down to milestones and a
 * look-ahead.
 */
import { template } from './template';

/**
 * Only the slicer follows the project's own "Discipline" field; the bars and phase curves keep
 * `wbs1`, and the donuts split by status and float, not by weight. No basis is shared here, so the
 * two widgets that weigh by cost say so themselves. The "3-week" in the last title is plain text
 * and has to be changed together with `weeks`.
 */
export const planningDashboard = template({
  id: 'planning',
  name: 'Planning dashboard',
  hint: 'Gauges, milestones, look-ahead, E/P/C curves',
  dashboard: {
    name: 'Planning dashboard',
    theme: 'classic',
    page: {
      header: '{project}',
      subtitle: 'Weekly schedule update · data date {datadate}',
      accent: '#0b4f8a',
      showDataDate: true,
    },
    slices: [],
  },
  common: { w: 3, h: 1 },
  widgets: [
    { kind: 'gauge', title: 'Schedule performance (SPI)', metric: 'spi', good: 1, bad: 0.9 },
    { kind: 'gauge', title: 'Cost performance (CPI)', metric: 'cpi', good: 1, bad: 0.9 },
    { kind: 'gauge', title: 'Physical progress', metric: 'percentComplete' },
    { kind: 'kpi', title: 'Forecast finish', metric: 'finish' },
    { kind: 'slicer', title: 'Discipline', w: 12, h: 0.5, dimension: 'wbs1' },
    { kind: 'groupbars', title: 'Plan vs actual by discipline', w: 6, h: 2, dimension: 'wbs1', basis: 'cost' },
    { kind: 'donut', title: 'Activity status', h: 2, split: 'status' },
    { kind: 'donut', title: 'Float health', h: 2, split: 'float' },
    { kind: 'phasecurves', title: 'Progress by phase', w: 12, h: 2, dimension: 'wbs1', basis: 'cost', step: 'month' },
    { kind: 'milestones', title: 'Milestone tracker', w: 6, h: 2.5, limit: 12 },
    { kind: 'lookahead', title: '3-week look-ahead', w: 6, h: 2.5, weeks: 3, limit: 30 },
  ],
});
