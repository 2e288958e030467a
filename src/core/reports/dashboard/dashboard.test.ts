/*
 * Pins down how a widget's stored size becomes grid columns and tracks, and what a copied
 * dashboard keeps, renews and drops.
 */
import { expect, it } from 'vitest';
import { exampleWidget } from '../widget.fixture';
import { clampWidgetWidth, copyDashboard, type Dashboard, widgetRows } from './dashboard';

it('finds a place on the grid for any size', () => {
  // What is no number falls back to 6, and so does 0; rounding comes before clamping, so 0.4 goes
  // by way of 0 to 1.
  expect([undefined, 0, 'x', 0.4, 2.5, '7.6', 40].map(clampWidgetWidth)).toEqual([6, 6, 6, 1, 3, 8, 12]);
  expect([undefined, 0, 0.2, 0.25, 1.5].map(widgetRows)).toEqual([2, 2, 1, 1, 3]);
});

it('copies a dashboard without sharing an id or a record with it', () => {
  const widget = exampleWidget('table', { columns: ['code'] });
  const template: Dashboard = {
    id: 'd',
    name: 'A',
    projectId: 'p',
    widgets: [widget],
    updatedAt: '',
    isTemplate: true,
  };
  const copy = copyDashboard(template, 'B');
  expect(copy).toMatchObject({ name: 'B', projectId: 'p', widgets: [{ ...widget, id: expect.stringMatching(/^w-/) }] });
  expect(copy.id).toMatch(/^dash-/);
  // Spreading a widget alone would still share its lists; the deep clone before it prevents that.
  expect(copy.widgets[0].columns).not.toBe(widget.columns);
  expect(copy).not.toHaveProperty('isTemplate');
  expect(copyDashboard(copy, 'C', true).isTemplate).toBe(true);
});
