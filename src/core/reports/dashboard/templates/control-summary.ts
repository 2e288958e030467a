/*
 * Describes a one-page summary of a project: key dates, weighted progress, durations and a table
 * by discipline. Sizes and basis left out by a widget come from the `common` fields, so the
 * figures are weighted by hours unless a widget says otherwise.
 */
import { figureRows, template } from './template';

/** Tells the planner what to type; it is not for readers of the report. */
export const textToReplace = 'Type the status of extension of time claims here (Customise → select this card → Data).';

/**
 * The first four widgets, each 3 wide, fill the twelve columns; the two of height 2 that follow
 * bring their columns to the 4 of the key dates. The donut and the control table are both
 * regrouped by the project's "Discipline" field, whatever their titles: the donut because it
 * splits by weight, the table because of its kind. Without such a field they stay with `wbs1`.
 * Both also ignore the slicers. A row with a label alone names no metric.
 */
export const controlSummary = template({
  id: 'eppm-summary',
  name: 'Project control – summary',
  hint: 'EPPM style: key dates, weighted %, FTM/UTM, durations, discipline table',
  dashboard: {
    name: 'Project control – summary',
    theme: 'classic',
    page: {
      header: '{project}',
      subtitle: 'Selected baseline: {baseline} of {baselinedate}',
      accent: '#1f3c88',
      showDataDate: true,
      dense: true,
      gap: 10,
    },
    slices: [],
  },
  common: { w: 3, h: 1, basis: 'hours' },
  widgets: [
    {
      kind: 'cards',
      title: 'Key dates',
      h: 4,
      cardCols: 2,
      rows: figureRows(
        ['NOA / LOA date'],
        ['Schedule adherence (SAI)', 'sai'],
        ['Contract start date', 'blStart'],
        ['Contract finish date', 'blFinish'],
        ['Baseline start', 'blStart'],
        ['Baseline finish', 'blFinish'],
        ['Estimated start', 'start'],
        ['Estimated finish', 'finish'],
      ),
    },
    { kind: 'gauge', title: 'Weighted percent', h: 2, metric: 'actualPct', cutoff: 'monthstart' },
    {
      kind: 'donut',
      title: 'Scope composition weightage',
      h: 2.5,
      split: 'weight',
      dimension: 'wbs1',
      ignoreSlicers: true,
    },
    {
      kind: 'cards',
      title: 'Progress summary',
      h: 2,
      style: { accent: '#c62828' },
      rows: figureRows(
        ['Estimated FTM', 'estFtm'],
        ['Actual FTM', 'actFtm'],
        ['Shortfall FTM', 'gapFtm'],
        ['Baseline UTM', 'blUtm'],
        ['Estimated UTM', 'estUtm'],
        ['Actual to date', 'actualPct'],
      ),
    },
    {
      kind: 'cards',
      title: 'Project durations',
      h: 2,
      style: { accent: '#c62828' },
      rows: figureRows(
        ['Baseline duration', 'blDuration'],
        ['Estimated', 'estDuration'],
        ['Elapsed duration', 'elapsed'],
        ['Elapsed duration %', 'elapsedPct'],
        ['Remaining', 'remainingDuration'],
        ['Overrun (m)', 'overrun'],
      ),
    },
    { kind: 'text', title: 'Contract description', h: 2, text: '{project}' },
    {
      kind: 'controltable',
      title: 'Discipline',
      w: 12,
      h: 2.5,
      dimension: 'wbs1',
      cutoff: 'monthstart',
      ignoreSlicers: true,
    },
    {
      kind: 'text',
      title: 'Status of EOT',
      h: 1.5,
      text: textToReplace,
    },
  ],
});
