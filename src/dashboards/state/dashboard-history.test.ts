/*
 * Tests how changes to a dashboard gather into steps, how undo and redo mirror each other, and how
 * many steps are kept. Times are passed in as numbers, so no clock is involved.
 */
import { expect, it } from 'vitest';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { type DashboardHistory, noHistory, redone, undone, withDashboardBefore } from './dashboard-history';

const named = (name: string): Dashboard => ({ id: 'd', name, projectId: null, widgets: [], updatedAt: '' });
const names = (dashboards: readonly Dashboard[]) => dashboards.map(({ name }) => name);

it('takes changes in quick succession as one step, and goes back and forth between steps', () => {
  let history = withDashboardBefore(noHistory, named('Old'), 10_000);
  for (const [name, at] of [
    ['N', 10_700],
    ['Ne', 11_300],
    ['New', 12_001],
  ] as const) {
    // The gaps are 700, 600 and 701. The first two changes still belong to the step of "Old",
    // though "Ne" comes 1300 after it; the third begins a new one.
    history = withDashboardBefore(history, named(name), at);
  }
  expect(names(history.past)).toEqual(['Old', 'New']);

  // The current dashboard is passed in because the past holds only earlier ones; redo needs it to
  // come back.
  const back = undone(history, named('Newer'))!;
  expect(back.dashboard.name).toBe('New');
  expect(redone(back.history, back.dashboard)).toEqual({
    dashboard: named('Newer'),
    history: { past: history.past, future: [], at: 0 },
  });
  // However soon it follows, a change after undo is a step, and nothing can be brought back any more.
  const changed = withDashboardBefore(back.history, back.dashboard, 12_002);
  expect([names(changed.past), changed.future]).toEqual([['Old', 'New'], []]);
  expect([undone(noHistory, named('A')), redone(changed, named('A'))]).toEqual([null, null]);
});

it('keeps the last sixty steps', () => {
  let history: DashboardHistory = noHistory;
  // Steps 1000 apart do not merge, so the 61st pushes out "1".
  for (let step = 1; step <= 61; step++) history = withDashboardBefore(history, named(`${step}`), step * 1000);
  expect([history.past.length, history.past[0].name]).toEqual([60, '2']);
});
