/*
 * Describes a progress report with key figures on top and weighted progress and its curve below.
 */
import { figureRows, template } from './template';

/**
 * Every widget sets its own width, so only the shared height of 1 takes effect. The key figures, 8
 * wide and 2 high, leave room for two widgets of 4 by 1 beside them.
 */
export const progressReport = template({
  id: 'progress',
  name: 'Progress report (EPC style)',
  hint: 'Key figures, weighted progress, S-curve',
  dashboard: { name: 'Monthly progress report', theme: 'report', slices: [] },
  common: { w: 6, h: 1 },
  widgets: [
    {
      kind: 'info',
      title: 'Key figures',
      w: 8,
      h: 2,
      rows: figureRows(
        ['Overall progress (actual)', 'percentComplete'],
        ['POI %'],
        ['Total man-months spent'],
        ['Provisions to be liquidated'],
        ['Attendance %'],
      ),
    },
    { kind: 'kpi', title: 'Schedule Data Date', w: 4, metric: 'dataDate' },
    { kind: 'slicer', title: 'Discipline', w: 4, dimension: 'wbs1' },
    { kind: 'banner', title: 'Progress {datadate}', w: 12, h: 0.5 },
    { kind: 'progress', title: 'Overall', w: 12, h: 2, dimension: 'wbs1', basis: 'cost', totalLabel: 'TOTAL EPC' },
    { kind: 'pscurve', title: 'Progress S-curve', w: 12, h: 3, basis: 'cost', step: 'month' },
  ],
});
