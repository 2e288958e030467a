/*
 * Runs each command that takes activities away on the same small linked project, and expects one
 * sentence about the model in whatever the planner gets to read. Activity A goes and B stays, so
 * only elements linked to A count.
 */
import { expect, test, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { projectStore } from '../../state/project-store';
import { askToConfirm } from '../../ui/dialogs/questions';
import { deleteSelected, dissolveSelected } from '../activities/add-and-delete';
import { cutActivities } from '../activities/clipboard';
import { deleteActivity } from '../activities/delete-activity';
import { runCommand } from '../command';
import { replaceProject } from '../files/replace-project';
import { deleteSelectedRows } from '../tasks/insert-and-delete';

vi.mock('../../platform/clipboard');
vi.mock('../../ui/dialogs/questions');

test.each([
  ['Delete', deleteSelected],
  ['Delete in the details', deleteActivity],
  ['Dissolve', dissolveSelected],
  ['Cut', cutActivities],
  ['Delete in the task sheet', deleteSelectedRows],
])('%s tells how many elements of the model lose their work', async (_, command) => {
  const schedule = exampleProject({ A: {}, B: {} });
  const [a, b] = schedule.activities.map(({ id }) => id);
  const link = (elementId: string, activityId: string) => ({ elementId, activityId, profileId: 'install' });
  // Wall and slab lose A, which makes 2. The link to an activity that was not there before is no
  // loss, and the roof keeps B.
  replaceProject(schedule, { links: [link('wall', a), link('wall', 'gone'), link('slab', a), link('roof', b)] });
  projectStore.getState().selectActivity(a);
  const asked = vi.mocked(askToConfirm).mockReset().mockResolvedValue(true);
  await runCommand(command);
  expect(projectStore.getState().schedule?.activities).toHaveLength(1);
  // A command that asks nothing says it in the status instead; the reset above keeps the question
  // of an earlier case out.
  const said = asked.mock.lastCall?.[0] ?? projectStore.getState().status;
  expect(said).toMatch(/ 2 elements of the model lose this work( until it is pasted)?\. ?/);
});
