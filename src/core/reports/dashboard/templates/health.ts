/*
 * Describes a dashboard of single figures in two parts, execution against the baseline and quality
 * of the schedule, each opened by a flat banner across the whole width.
 */
import { template } from './template';

/**
 * Eight figures of width 3 fill two rows below the first banner. The second part has nine, so the
 * last one leaves 9 columns free, which is the width of the table. Adding or removing a figure
 * upsets that fit. With no slicer, control table or weight donut, `remapTemplateDimensions` leaves
 * these widgets as they are.
 */
export const scheduleHealth = template({
  id: 'health',
  name: 'Schedule health and execution',
  hint: 'BEI, CPLI, SPI(t), PPC, on-time starts/finishes and the DCMA 14-point checks',
  dashboard: {
    name: 'Schedule health and execution',
    page: { header: '{project}', subtitle: 'Schedule health – data date {datadate}' },
  },
  common: { w: 3, h: 1 },
  widgets: [
    { kind: 'banner', title: 'Execution against the baseline', w: 12, h: 0.5 },
    { kind: 'kpi', title: 'BEI', metric: 'bei' },
    { kind: 'kpi', title: 'CPLI', metric: 'cpli' },
    { kind: 'kpi', title: 'SPI(t)', metric: 'spiT' },
    { kind: 'kpi', title: 'Finish by earned schedule', metric: 'esFinish' },
    { kind: 'kpi', title: 'PPC, last 7 days', metric: 'ppc', days: 7 },
    { kind: 'kpi', title: 'Starts on time', metric: 'startsOnTime' },
    { kind: 'kpi', title: 'Finishes on time', metric: 'finishesOnTime' },
    { kind: 'kpi', title: 'Finish variance', metric: 'finishVariance' },
    { kind: 'banner', title: 'Schedule quality (DCMA 14-point)', w: 12, h: 0.5 },
    { kind: 'kpi', title: 'Missing logic', metric: 'missingLogic' },
    { kind: 'kpi', title: 'Leads', metric: 'leads' },
    { kind: 'kpi', title: 'Lags', metric: 'lags' },
    { kind: 'kpi', title: 'FS relationships', metric: 'fsPct' },
    { kind: 'kpi', title: 'Hard constraints', metric: 'hardConstraints' },
    { kind: 'kpi', title: 'High float', metric: 'highFloat' },
    { kind: 'kpi', title: 'Negative float', metric: 'negFloat' },
    { kind: 'kpi', title: 'Long durations', metric: 'longDuration' },
    { kind: 'kpi', title: 'Invalid dates', metric: 'invalidDates' },
    { kind: 'table', title: 'Negative float', w: 9, h: 2, filter: 'negative-float', limit: 15 },
  ],
});
