import { messageOf } from '../../basics/errors';
import { configStore } from '../../state/config-store';
import type { StorageBackend } from '../../storage/backend';
import { forgetDeletedProject, inTurnAt } from '../files/pending-saves';
import { tellOutcome } from '../long-work';

/** Deletes stored projects. One that is open stays open, stored nowhere. */
export async function deleteProjects(ids: readonly string[]): Promise<void> {
  const { backend } = configStore.getState();
  // A save that is asked for meanwhile has to wait, or what it stores would be deleted.
  await tellOutcome('Deleting…', (onProgress) => inTurnAt(backend, () => deleteAll(backend, ids, onProgress)));
}

async function deleteAll(
  backend: StorageBackend,
  ids: readonly string[],
  onProgress: (share: number) => void,
): Promise<string> {
  const codes = new Map((await backend.listProjects()).map(({ id, code }) => [id, code]));
  const deleted: string[] = [];
  for (const id of ids) {
    onProgress(deleted.length / ids.length);
    const code = codes.get(id) ?? id;
    try {
      await backend.deleteProject(id);
    } catch (error) {
      const others = deleted.length > 0 ? ` Deleted before it: ${deleted.join(', ')}.` : '';
      throw new Error(`${code}: ${messageOf(error)}${others}`, { cause: error });
    }
    forgetDeletedProject(backend, id);
    deleted.push(code);
  }
  return `Deleted ${deleted.join(', ')}.`;
}
