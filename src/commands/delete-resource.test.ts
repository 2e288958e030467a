/*
 * Deletes a resource with recorded work twice through the same command, and checks the question,
 * the status and the selection after each step. The first call only takes away the work that is
 * left, so it returns false and the resource stays selected; the second finds nothing left to do
 * and removes it. The two calls must run in this order on one store, since the second starts from
 * what the first has committed.
 */
import { expect, test, vi } from 'vitest';
import { exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import type { Assignment } from '../core/schedule/resources';
import { mspUiStore } from '../state/msp-ui-store';
import { projectStore } from '../state/project-store';
import { askToConfirm } from '../ui/dialogs/questions';
import { deleteSelectedResource } from './tasks/resources';

vi.mock('../ui/dialogs/questions');

const question = 'This resource has 1 assignment. Delete it and its assignment?';

// The text shows units only where the recorded cost adds up to 0: a cost of 177,000 reads 177k,
// while 176 units without cost read 176 h.
test.each<[string, Partial<Assignment>, recorded: string]>([
  ['money', { actualQty: 3540, actualCost: 177_000 }, '177k'],
  ['hours that cost nothing', { actualQty: 176 }, '176 h'],
])('who has recorded %s is deleted in two steps, and each question says what becomes of it', async (_, done, text) => {
  const schedule = exampleProject({ Wall: { status: 'in-progress' } }, [], {
    resources: [exampleResource('Masons', { code: 'MAS', name: 'Masons' })],
    assignments: [exampleAssignment('Wall', 'Masons', { budgetQty: 4000, remainingQty: 460, ...done })],
  });
  projectStore.getState().setSchedule(schedule);
  const opened = projectStore.getState().schedule;
  mspUiStore.setState({ selRes: 'Masons' });
  vi.mocked(askToConfirm).mockResolvedValue(true);
  const resources = () => projectStore.getState().schedule!.resources.length;

  expect([await deleteSelectedResource(), resources(), mspUiStore.getState().selRes]).toEqual([false, 1, 'Masons']);
  expect(askToConfirm).toHaveBeenLastCalledWith(
    `${question}\n\n${text} that it has recorded stays, and so does the resource, with nothing left to do.`,
  );
  expect(projectStore.getState().status).toBe(
    `Masons has nothing left to do. ${text} that it has recorded stays until you delete it again.`,
  );

  expect([await deleteSelectedResource(), resources(), mspUiStore.getState().selRes]).toEqual([true, 0, null]);
  expect(askToConfirm).toHaveBeenLastCalledWith(`${question}\n\n${text} that it has recorded goes with it.`);
  expect(projectStore.getState().status).toBe(`Deleted Masons, and ${text} that it had recorded.`);
  // Each of the two steps was a commit of its own, so it takes two undos to get back to the start.
  projectStore.getState().undo();
  projectStore.getState().undo();
  expect(projectStore.getState().schedule).toEqual(opened);
});
