/*
 * Checks the command that sends progress to P6: when it is offered, what it hands to the backend
 * and which status it leaves for each kind of answer. The tests work on the real project store,
 * with the dialogs mocked and `p6Push` put into the configured backend. Setup opens a P6 project,
 * `runCommand` drives the command, and the outcome is read from the mock and the store.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { P6PushResult } from '../../interchange/team/connections';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { browserBackend } from '../../storage/browser-backend';
import { askToConfirm } from '../../ui/dialogs/questions';
import { isOffered, runCommand } from '../command';
import { pushP6 } from './push-progress';
import { replaceProject } from './replace-project';

vi.mock('../../ui/dialogs/questions');

const p6Push = vi.fn<(...sent: unknown[]) => Promise<P6PushResult>>();
/**
 * Each call builds a new object, so a test can open an equal project that is still another one.
 */
const fromP6 = (kind = 'eppm') => ({
  ...exampleProject({ A: {} }, [], { projectCode: 'BRIDGE' }),
  sourceXer: {
    ERMHDR: [{ import: 'monday' }],
    PROJECT: [{ proj_id: '1', proj_short_name: 'BRIDGE' }],
    TASK: [{ task_id: 'id-A', proj_id: '1', task_code: 'A', remain_drtn_hr_cnt: '40' }],
  },
  p6Source: { connectionId: 'head-office', kind },
});

beforeEach(() => {
  // The reset also drops mocked answers, so the user's yes has to be set after it.
  vi.resetAllMocks();
  vi.mocked(askToConfirm).mockResolvedValue(true);
  configStore.setState({ backend: { ...browserBackend('place', 'Server'), p6Push } });
  replaceProject(fromP6());
});

it('is there only for a project that came from P6 EPPM', () => {
  expect(isOffered(pushP6)).toBe(true);
  replaceProject(fromP6('p6-sqlite'));
  expect(isOffered(pushP6)).toBe(false);
  replaceProject(exampleProject({ A: {} }));
  expect(isOffered(pushP6)).toBe(false);
});

it.each<[P6PushResult | Error, string]>([
  [
    { pendingApproval: true },
    'Sent for approval: an admin reviews the change in Settings > Security before it goes to P6.',
  ],
  [{ updated: 12, skipped: [] }, 'Sent progress for 12 tasks to P6. Reschedule in P6 (F9).'],
  [
    { updated: 1, skipped: [...'abcdefghi'] },
    'Sent progress for 1 task to P6. Not sent (new in Vantrel, use XER): a, b, c, d, e, f, g, h…. Reschedule in P6 (F9).',
  ],
  [
    { updated: 1, skipped: [], changedInP6: ['A', 'B'] },
    'Sent progress for 1 task to P6. Not sent (changed in P6 since, update from there first): A, B. Reschedule in P6 (F9).',
  ],
  [new Error('P6 is down.'), 'P6 update failed: P6 is down.'],
])('sends the project without its XER tables, and tells of %j', async (answer, status) => {
  // A throw inside the async function becomes a rejected promise, so one table covers both answers
  // and failures.
  p6Push.mockImplementation(async () => {
    if (answer instanceof Error) throw answer;
    return answer;
  });
  await runCommand(pushP6);
  // The import id `monday` stems from the `ERMHDR` table, which is itself not sent; `changed` is
  // empty as nothing was edited after opening.
  const { sourceXer, ...project } = fromP6();
  const sent = { ...project, importedProgress: { importId: 'monday', changed: [] } };
  expect(p6Push).toHaveBeenCalledExactlyOnceWith('head-office', sent, expect.any(Function));
  expect(projectStore.getState()).toMatchObject({ status, busy: false });
});

it('sends nothing when another project has been opened while the question waited', async () => {
  // The project is replaced before the yes arrives. Its content is equal, so the test shows that a
  // yes holds only for the project it was asked about.
  vi.mocked(askToConfirm).mockImplementation(async () => {
    replaceProject(fromP6());
    return true;
  });
  await runCommand(pushP6);
  expect(p6Push).not.toHaveBeenCalled();
});
