/*
 * Takes one small project through the whole life of a baseline: set from the plan, replaced by one
 * read from a file, undone and redone, joined by another, saved and reopened. The helpers read the
 * project store afresh at each call, so they follow every commit, undo and reopening. Each step
 * builds on the state that the one before it has left, so the order cannot be changed.
 */
import { expect, test, vi } from 'vitest';
import { deleteActivities } from '../../core/edits/activity-sets';
import { assignBaseline, createBaseline } from '../../core/edits/baselines';
import { assignedBaseline } from '../../core/schedule/assigned-baseline';
import { agreedInForce } from '../../core/schedule/baselines';
import { exampleAssignment, exampleProject, exampleResource } from '../../core/schedule/example-project.fixture';
import { exportXer } from '../../interchange/xer/write-schedule';
import { pickFile } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { runCommand } from '../command';
import { commitSchedule } from '../commit-schedule';
import { enterMemoryPlace } from '../database/memory-place.fixture';
import { runSchedule } from '../run-schedule';
import { setBaseline } from '../set-baseline';
import { assignBaseline as assignFromFile } from './assign-baseline';
import { openProjectFromBackend } from './open-from-backend';
import { replaceProject } from './replace-project';
import { saveProjectToBackend } from './save-to-backend';

vi.mock('../../ui/dialogs/questions');
vi.mock('../../platform/files');
vi.stubGlobal('document', { hidden: true });

const open = () => projectStore.getState().schedule!;
const stored = () => (open().baselines ?? []).map(({ name }) => name);
const inForce = () => {
  const { name, dataDate } = assignedBaseline(open())!;
  return { name, dataDate, agreed: open().activities.map((one) => [one.code, agreedInForce(one)]) };
};

test('a baseline that another one replaces is a stored one from then on, and can be assigned again', async () => {
  const place = enterMemoryPlace();
  replaceProject(
    exampleProject({ Dig: { hours: 40 }, Pour: { hours: 16 }, Paint: { hours: 8 } }, ['Dig FS Pour'], {
      projectCode: 'YARD',
      resources: [exampleResource('crew')],
      assignments: [exampleAssignment('Dig', 'crew', { budgetQty: 40, remainingQty: 40, budgetCost: 900 })],
    }),
  );
  runSchedule();
  await runCommand(setBaseline);
  const contract = inForce();
  expect(contract.agreed[0]).toMatchObject(['Dig', { budget: { cost: 900 } }]);

  // Doubling Dig from 40 to 80 hours makes the exported file differ from the contract, so a mix-up
  // of the two baselines would show.
  projectStore.getState().updateActivity('id-Dig', { originalDurationHours: 80, remainingDurationHours: 80 });
  runSchedule();
  vi.mocked(pickFile).mockResolvedValue(new File([exportXer(open()).bytes.slice()], 'yard.xer'));
  await runCommand(assignFromFile);
  const fromFile = inForce();
  expect([stored(), fromFile.name]).toEqual([['Baseline'], expect.stringContaining('YARD')]);
  projectStore.getState().undo();
  // A single undo both brings the contract back into force and empties the stored list, so the
  // import has to be one commit.
  expect([stored(), inForce()]).toEqual([[], contract]);
  projectStore.getState().redo();

  // What was agreed on work that is gone by now is kept as well.
  commitSchedule((project) => deleteActivities(project, ['id-Paint']), 'Delete');
  commitSchedule((project) => createBaseline(project, 'Rev 1').schedule, 'Add baseline');
  const assign = (index: number) =>
    commitSchedule((project) => assignBaseline(project, project.baselines![index].id), '');
  // Assigning Rev 1 leaves it in the list and adds the baseline from the file, which was in force
  // until then, as the third.
  assign(1);
  await saveProjectToBackend();
  await openProjectFromBackend(place.ids()[0]);
  expect(stored()).toEqual(['Baseline', 'Rev 1', fromFile.name]);
  expect(Object.keys(open().baselines![2].dates)).toEqual(['Dig', 'Pour', 'Paint']);
  // The index is 0 or 1, so this assigns entries 0 and 2, the contract and the file. Paint was
  // third and is deleted, so only the first two agreed values are compared.
  for (const [index, was] of [contract, fromFile].entries()) {
    assign(2 * index);
    expect(inForce()).toEqual({ ...was, agreed: was.agreed.slice(0, 2) });
  }
  expect(stored()).toHaveLength(3);
});
