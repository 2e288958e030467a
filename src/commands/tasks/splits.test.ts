/*
 * Drives split mode through the shared stores: a click that is refused, one that splits, and the
 * removal, of which the last two leave an undo step each.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { isEnabled, runCommand } from '../command';
import { removeSplitsOfTask, splitTask, splitTaskAt } from './splits';

test('a click in split mode splits a task or says where to click, and ends the mode', async () => {
  const state = projectStore.getState;
  state().setSchedule(exampleProject({ A: { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') } }));
  state().selectActivity('id-A');
  const splits = () => state().schedule!.activities[0].splits;

  await runCommand(splitTask);
  // The mode goes off before the split is tried, so a refused click ends it as well.
  splitTaskAt('id-A', at('2026-03-09 08:05'));
  expect(state().status).toBe('Click inside the bar, away from its ends and after its progress, to split it.');
  expect([splits(), isEnabled(removeSplitsOfTask), mspUiStore.getState().splitMode]).toEqual([undefined, false, false]);

  splitTaskAt('id-A', at('2026-03-10 17:00'));
  // Monday and Tuesday hold 16 working hours, so the pause comes after 16 and lasts one day of 8.
  expect(splits()).toEqual([{ at: 16, gap: 8 }]);
  await runCommand(removeSplitsOfTask);
  expect(splits()).toBeUndefined();
  expect(state().past.map(({ label }) => label)).toEqual(['Split task', 'Remove splits']);
});
