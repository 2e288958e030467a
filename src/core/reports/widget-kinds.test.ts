import { expect, it } from 'vitest';
import { withSettings } from '../../basics/unchanged';
import type { Widget, WidgetKind } from './widget';
import { exampleWidget } from './widget.fixture';
import { changeOfKind, widgetKinds } from './widget-kinds';

const changed = (widget: Widget, to: WidgetKind) =>
  withSettings(widget, changeOfKind(widget, widgetKinds.find(({ kind }) => kind === to)!));

it('keeps title, size and what only the old kind was told when the kind is changed', () => {
  const table = exampleWidget('table', { title: 'Soon', filter: 'starting-soon', days: 21, limit: 40 });
  expect(changed(table, 'milestones')).toEqual({ ...table, kind: 'milestones', limit: 12 });
});

it('keeps typed weights for as long as they belong to the groups', () => {
  const weightage = { Civil: 60, Power: 40 };
  const byCode = exampleWidget('progress', { dimension: 'code:Discipline', weightage });
  expect(changed(byCode, 'groupbars')).toEqual(exampleWidget('groupbars', { dimension: 'wbs1', basis: 'cost' }));
  expect(changed(byCode, 'donut').weightage).toBe(weightage);
  expect(changed(exampleWidget('progress', { weightage }), 'groupbars').weightage).toBe(weightage);
});
