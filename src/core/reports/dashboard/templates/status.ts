/*
 * Describes a general status report: headline figures, a cost curve, lists of activities and a
 * histogram.
 */
import { template } from './template';

/**
 * Four figures of width 3 fill the first row; the curve of 8 by 2 then leaves 4 columns for two
 * figures, one above the other. The 14 days in a title are plain text and must agree with `days`.
 */
export const projectStatus = template({
  id: 'status',
  name: 'Project status',
  hint: 'KPIs, S-curve, critical and late work',
  dashboard: { name: 'Project status' },
  common: { w: 3, h: 1 },
  widgets: [
    { kind: 'kpi', title: 'Forecast finish', metric: 'finish' },
    { kind: 'kpi', title: 'Finish variance vs baseline', metric: 'finishVariance' },
    { kind: 'kpi', title: 'Schedule performance (SPI)', metric: 'spi' },
    { kind: 'kpi', title: 'Cost performance (CPI)', metric: 'cpi' },
    { kind: 'scurve', title: 'Progress S-curve', w: 8, h: 2, measure: 'cost' },
    { kind: 'kpi', title: 'Critical activities', w: 4, metric: 'critical' },
    { kind: 'kpi', title: 'Late against baseline', w: 4, metric: 'late' },
    { kind: 'table', title: 'Critical and late activities', w: 12, h: 2, filter: 'late', limit: 15 },
    {
      kind: 'table',
      title: 'Starting in the next 14 days',
      w: 6,
      h: 2,
      filter: 'starting-soon',
      days: 14,
      limit: 12,
    },
    { kind: 'histogram', title: 'Labour and plant usage', w: 6, h: 2 },
  ],
});
