/*
 * Checks which settings survive when a widget changes its kind or its metric. Each test applies
 * the computed change to a widget and compares the whole result, so a setting wrongly kept or lost
 * shows up.
 */
import { expect, it } from 'vitest';
import { withSettings } from '../../basics/unchanged';
import type { Widget, WidgetKind } from './widget';
import { exampleWidget } from './widget.fixture';
import { changeOfKind, changeOfMetric, widgetKinds } from './widget-kinds';

const changed = (widget: Widget, to: WidgetKind) =>
  withSettings(widget, changeOfKind(widget, widgetKinds.find(({ kind }) => kind === to)!));

it('keeps title, size and what only the old kind was told when the kind is changed', () => {
  const table = exampleWidget('table', { title: 'Soon', filter: 'starting-soon', days: 21, limit: 40 });
  expect(changed(table, 'milestones')).toEqual({ ...table, kind: 'milestones', limit: 12 });
});

it('keeps typed weights for as long as they belong to the groups', () => {
  const weightage = { Civil: 60, Power: 40 };
  const byCode = exampleWidget('progress', { dimension: 'code:Discipline', weightage });
  // Group bars start with the dimension "wbs1", so weights typed per discipline are dropped; a
  // donut sets no dimension and keeps them.
  expect(changed(byCode, 'groupbars')).toEqual(exampleWidget('groupbars', { dimension: 'wbs1', basis: 'cost' }));
  expect(changed(byCode, 'donut').weightage).toBe(weightage);
  // A widget without a dimension counts as "wbs1", so nothing changes for its weights.
  expect(changed(exampleWidget('progress', { weightage }), 'groupbars').weightage).toBe(weightage);
});

it('tells and judges a figure by what was set for another one only where both are alike', () => {
  const measured = (widget: Widget, metric: string) => withSettings(widget, changeOfMetric(widget, metric));
  const cost = exampleWidget('kpi', { metric: 'bac', prefix: 'AED ', good: 8e6, bad: 9e6 });
  expect(measured(cost, 'eac')).toEqual({ ...cost, metric: 'eac' });
  expect(measured(cost, 'finish')).toEqual(exampleWidget('kpi', { metric: 'finish' }));
  const soon = exampleWidget('kpi', { metric: 'startingSoon', days: 60 });
  expect(measured(soon, 'ppc')).toEqual(exampleWidget('kpi', { metric: 'ppc' }));

  const dial = exampleWidget('gauge', { good: 1, bad: 0.9 });
  const late = measured(dial, 'late');
  // Limits of 1 and 0.9 suit an index, not a count. Going on to "cpi" brings them back from the
  // gauge's defaults.
  expect(late).toEqual(exampleWidget('gauge', { metric: 'late' }));
  expect(measured(late, 'cpi')).toEqual({ ...dial, metric: 'cpi' });

  const fewLate = exampleWidget('kpi', { metric: 'late', good: 5, bad: 10 });
  // The histogram has no metric and leaves "late" with its limits untouched; they go when the KPI
  // tile sets "spi".
  expect(changed(changed(fewLate, 'histogram'), 'kpi')).toEqual(exampleWidget('kpi', { metric: 'spi' }));
});
