/*
 * Sends exports of a plan back into it, unchanged or edited as text, and checks which tasks are
 * recognised and what they keep. Each test starts with the same five scheduled tasks in a new
 * project. The mocked file functions close the loop: the blob that an export saves is read as
 * text, and that text is what the next import picks.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { mergeProjects } from '../../core/merged-projects/merge';
import { at } from '../../core/schedule/example-project.fixture';
import { pickFile, saveBlob } from '../../platform/files';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { markAsKept } from '../../state/unsaved-work';
import { askBeforeLoss, askForText, askToConfirm } from '../../ui/dialogs/questions';
import { runCommand } from '../command';
import { runSchedule } from '../run-schedule';
import { setBaseline } from '../set-baseline';
import { deleteSelectedRows, insertTask, newTaskFromBlankRow } from '../tasks/insert-and-delete';
import { exportMspdi } from './export-schedule';
import { importSchedule, newFromSchedule } from './import-schedule';
import { newProject } from './new-project';
import { lossByLeaving } from './replace-project';

// Only the picker and the saving are replaced; the rest of the module stays real.
vi.mock('../../platform/files', async (original) => ({ ...(await original()), pickFile: vi.fn(), saveBlob: vi.fn() }));
vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

const { getState } = projectStore;
const project = () => getState().schedule!;
const taskOf = (name: string) => project().activities.find((one) => one.name === name)!;
/**
 * Keyed by name, so two tasks with one name would count as one here.
 */
const baselines = () => Object.fromEntries(project().activities.map((one) => [one.name, one.baselineStart !== null]));

async function exported(): Promise<string> {
  await runCommand(exportMspdi);
  // Reads the latest saved blob, so the export has to have finished first.
  return (vi.mocked(saveBlob).mock.lastCall![1] as Blob).text();
}

async function sendBack(xml: string, command = importSchedule): Promise<void> {
  vi.mocked(pickFile).mockResolvedValue(new File([xml], 'house.xml'));
  await runCommand(command);
}

async function begin(name: string): Promise<void> {
  vi.mocked(askForText).mockResolvedValue(name);
  await runCommand(newProject);
  for (const task of ['Dig', 'Slab', 'Walls', 'Roof', 'Paint']) newTaskFromBlankRow(task);
  runSchedule();
}

beforeEach(async () => {
  // The reset removes the mocked answers along with the recorded calls, so they are given again
  // before `begin` runs its commands.
  vi.resetAllMocks();
  vi.mocked(askToConfirm).mockResolvedValue(true);
  vi.mocked(askBeforeLoss).mockResolvedValue(true);
  vi.setSystemTime(at('2026-03-02 08:00'));
  configStore.getState().update({ mode: 'msp' });
  await begin('House 1');
});

test('a plan that was begun here keeps its baseline when a colleague sends it back', async () => {
  await runCommand(setBaseline);
  getState().selectActivity(taskOf('Slab').id);
  await runCommand(insertTask);
  getState().updateActivity(taskOf('<New Task>').id, { name: 'Drain' });
  // Drain came after the baseline was set, so it is the only one without.
  const own = { Dig: true, Drain: false, Slab: true, Walls: true, Roof: true, Paint: true };
  expect(baselines()).toEqual(own);
  // Marked as kept just before the export, so the loss reported afterwards can only come from the
  // export itself.
  markAsKept(getState());
  const file = await exported();
  expect(lossByLeaving()).toContain('not been saved since it was exported');
  markAsKept(getState());
  expect(lossByLeaving()).toBeNull();
  await sendBack(file);
  expect([baselines(), getState().status]).toEqual([own, expect.stringContaining('0 added, 0 removed')]);
  // Only the name changes in the file and the unique id stays. With 0 added, Walls must have been
  // recognised by something other than its name, and its baseline goes on under the new one.
  await sendBack(file.replace('>Walls<', '>Outer walls<'));
  const { Walls: _, ...others } = own;
  expect([baselines(), getState().status]).toEqual([
    { ...others, 'Outer walls': true },
    expect.stringContaining('0 added'),
  ]);
});

test('a task that was deleted here and comes back has its baseline again', async () => {
  await runCommand(setBaseline);
  const file = await exported();
  getState().selectActivity(taskOf('Roof').id);
  await runCommand(deleteSelectedRows);
  await sendBack(file);
  expect(baselines()).toEqual({ Dig: true, Slab: true, Walls: true, Roof: true, Paint: true });
});

test('notes on a task that was added here do not go to another that has got its unique id elsewhere', async () => {
  await sendBack(await exported());
  // This export is taken before Inspection exists, so the file that is built from it below knows
  // nothing of that task.
  const original = await exported();
  newTaskFromBlankRow('Inspection');
  getState().updateActivity(taskOf('Inspection').id, { notes: 'By the owner' });
  // Run for its effect on the project: the unique id of Inspection is read right after it.
  await exported();
  // The lookahead refuses any task that another one follows, so this matches the last task block,
  // Paint. The s flag lets the dots run across lines.
  const [last] = original.match(/ *<Task>(?!.*<Task>).*?<\/Task>\n/s)!;
  const uid = String(taskOf('Inspection').mspUid);
  // Without the g flag only the first UID in the block is replaced, which gives the copy of Paint
  // the number that Inspection has here.
  const added = last.replace(/<UID>\d+/, `<UID>${uid}`).replace('>Paint<', '>Scaffolding<');
  await sendBack(original.replace(last, last + added));
  expect([taskOf('Scaffolding').mspUid, taskOf('Scaffolding').notes]).toEqual([Number(uid), undefined]);
});

test('a task that was added here and renamed since the export is known when that comes back', async () => {
  await sendBack(await exported());
  newTaskFromBlankRow('Inspection');
  const file = await exported();
  const { id } = taskOf('Inspection');
  getState().updateActivity(id, { name: 'Inspection by the owner' });
  await sendBack(file);
  // The name in the file wins over the later one, and there are still six tasks: a failed match
  // would show as a seventh or a lost one.
  expect(project().activities.map(({ name }) => name)).toEqual(['Dig', 'Slab', 'Walls', 'Roof', 'Paint', 'Inspection']);
});

test('an export of several projects leaves their tasks the unique ids that they have', async () => {
  await sendBack(await exported());
  const schedule = project();
  // The same schedule goes in twice, so tasks of both halves start from the same unique ids.
  getState().setSchedule(mergeProjects([{ schedule }, { schedule }]));
  newTaskFromBlankRow('Handover');
  const before = project().activities.map(({ mspUid }) => mspUid);
  await exported();
  // A task that had no id may get any number, but an id that was there has to stay.
  expect(project().activities.map(({ mspUid }) => mspUid)).toEqual(before.map((uid) => uid ?? expect.any(Number)));
});

test('a similar project replaces none: it opens as a new one, or Enter says so', async () => {
  const house1 = { ...project(), projectCode: 'H1' };
  await begin('House 2');
  const file = await exported();
  for (const command of [newFromSchedule, importSchedule]) {
    // Each pass starts from House 1 with a stored copy. The empty `copies` expected below shows
    // that House 2 does not take over the place where House 1 is kept.
    projectStore.setState({ schedule: house1, copies: [{ place: 'here', id: 'house 1', version: 1 }] as never });
    markAsKept(getState());
    // A refusal does not cancel here: House 2 is expected to open all the same. Clearing in each
    // pass makes the checks after the loop speak of the import alone, which runs last.
    vi.mocked(askBeforeLoss).mockClear().mockResolvedValue(false);
    vi.mocked(askToConfirm).mockClear();
    await sendBack(file, command);
    expect([project().projectName, getState().copies, project().activities.length]).toEqual(['House 2', [], 5]);
  }
  expect(vi.mocked(askBeforeLoss).mock.lastCall![0]).toMatch(/\n\nIt holds .*House 2\. 5 tasks match/);
  expect(askToConfirm).not.toHaveBeenCalled();
});
