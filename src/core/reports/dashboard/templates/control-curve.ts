/*
 * Describes a dashboard of monthly progress curves with slicers on both sides and a strip of key
 * figures below. The `common` fields fill in whatever a widget leaves out.
 */
import { figureRows, template } from './template';

/**
 * A slicer's title is also the name by which `remapTemplateDimensions` seeks the project's field;
 * its `dimension` is the fallback. Widths of 2, 8 and 2 fill the twelve columns, and slicer
 * heights of 2 and 2.5 add up to the 4.5 of the curve between them.
 */
export const controlCurve = template({
  id: 'eppm-curve',
  name: 'Project control – S-curve',
  hint: 'Weight % curves with monthly histograms, slicers, date slider',
  dashboard: {
    name: 'Project control – S-curve',
    theme: 'classic',
    page: {
      header: '{project}',
      subtitle: 'Selected baseline: {baseline} of {baselinedate}',
      accent: '#1f3c88',
      dense: true,
      gap: 10,
    },
    slices: [],
  },
  common: { w: 2, h: 1, basis: 'hours' },
  widgets: [
    { kind: 'slicer', title: 'Discipline', h: 2, dimension: 'wbs1', slicerStyle: 'list' },
    { kind: 'combo', title: 'Progress S-curve', w: 8, h: 4.5, step: 'month' },
    { kind: 'slicer', title: 'Work package', h: 2.5, dimension: 'wbs2', slicerStyle: 'list' },
    { kind: 'slicer', title: 'Package', h: 2.5, dimension: 'wbs2', slicerStyle: 'list' },
    { kind: 'slicer', title: 'Domain', h: 2, dimension: 'wbs1', slicerStyle: 'list' },
    {
      kind: 'cards',
      title: '',
      w: 12,
      cardCols: 8,
      style: { hideTitle: true },
      rows: figureRows(
        ['Schedule data date', 'dataDate'],
        ['BL start date', 'blStart'],
        ['BL finish date', 'blFinish'],
        ['Estimated start date', 'start'],
        ['Estimated finish date', 'finish'],
        ['Baseline plan %', 'blUtm'],
        ['Current plan %', 'estUtm'],
        ['Actual %', 'actualPct'],
      ),
    },
  ],
});
