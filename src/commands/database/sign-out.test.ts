/*
 * Checks the order in which saves and a sign-out reach one backend, for a server that answers,
 * fails or stays silent. Two saves are queued before signing out and one after it, and all three
 * have to finish.
 */
import { expect, test, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { makeProjectFile, projectParts } from '../../interchange/project-file';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { inTurnAt } from '../files/pending-saves';
import { enterMemoryPlace } from './memory-place.fixture';
import { signOut } from './sign-out';

test.each<[string, () => Promise<void>]>([
  ['answers', async () => {}],
  ['is gone', async () => Promise.reject(new Error('Cannot reach the Vantrel Server.'))],
  ['never answers', () => new Promise(() => {})],
])(
  'signing out ends the session behind the saves on their way, and nobody waits for a server that %s',
  async (_, answer) => {
    const { backend, ids } = enterMemoryPlace();
    backend.signOut = vi.fn(answer);
    const file = makeProjectFile({ ...projectParts(projectStore.getState()), schedule: exampleProject({ A: {} }) });
    const save = async (id: string) => {
      // The number of stored projects tells which save is running: the first two find 0 and 1 and
      // expect no sign-out yet, the third finds 2 and expects exactly one.
      expect(backend.signOut).toHaveBeenCalledTimes(ids().length < 2 ? 0 : 1);
      await backend.saveProject(id, file);
    };
    const saves = ['first', 'second'].map((id) => inTurnAt(backend, () => save(id)));
    signOut();
    // Read without waiting, so the switch must happen within the call, whatever the server does.
    expect(configStore.getState().backend.label).toBe('This browser');
    // After the next sign-in there.
    await Promise.all([...saves, inTurnAt(backend, () => save('third'))]);
  },
);
