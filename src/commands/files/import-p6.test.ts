/*
 * Sends made-up projects through pullFromP6 and checks which question comes up and what a no does
 * to the open project. The fake p6Import hands back the given schedule as it is. The project store
 * is shared, so each test opens its own project first.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { ActivityStatus } from '../../core/schedule/activity';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { projectStore } from '../../state/project-store';
import { browserBackend } from '../../storage/browser-backend';
import { askToConfirm } from '../../ui/dialogs/questions';
import { pullFromP6 } from './import-p6';
import { replaceProject } from './replace-project';

vi.mock('../../ui/dialogs/questions');

const bridge = (status: ActivityStatus, projectCode = 'BRIDGE') =>
  exampleProject({ A: { status } }, [], { projectCode });

async function pull(pulled: ReturnType<typeof bridge>): Promise<boolean> {
  const backend = { ...browserBackend('place', 'Server'), p6Import: async () => pulled };
  const row = { objectId: 1, code: pulled.projectCode, name: '', dataDate: '' };
  return pullFromP6(backend, { id: 'p6', name: 'Company P6', kind: 'eppm' }, row, () => true);
}

beforeEach(() => {
  vi.stubGlobal('document', { hidden: true });
  // The reset wipes answers as well as calls, so the default no must be set after it.
  vi.resetAllMocks();
  vi.mocked(askToConfirm).mockResolvedValue(false);
});

// One row for each half of the condition in mayLoseProgress: the first counts because P6 says
// not-started, the second because the open task is complete.
it.each<[open: ActivityStatus, inP6: ActivityStatus]>([
  ['in-progress', 'not-started'],
  ['complete', 'in-progress'],
])('asks before progress that was never sent is lost: %s here, %s in P6', async (open, inP6) => {
  replaceProject(bridge(open));
  const { schedule } = projectStore.getState();
  expect(await pull(bridge(inP6))).toBe(false);
  expect(askToConfirm).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^1 task has been started or finished/));
  expect(projectStore.getState().schedule).toBe(schedule);
});

it.each([
  ['P6 knows more', bridge('complete')],
  ['it is another project', bridge('not-started', 'TUNNEL')],
])('asks only whether to update when %s', async (_, pulled) => {
  replaceProject(bridge('in-progress'));
  // The no declines only the update, so the project is loaded as a new one and the pull still
  // gives true.
  expect(await pull(pulled)).toBe(true);
  expect(askToConfirm).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^Update the open schedule/));
});
