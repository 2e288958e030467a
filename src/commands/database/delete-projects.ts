import { messageOf } from '../../basics/errors';
import { configStore } from '../../state/config-store';
import { forgetStored, inTurnAt } from '../files/save-to-backend';
import { tellOutcome } from '../long-work';

/** Deletes stored projects. One that is open stays open, stored nowhere. */
export async function deleteProjects(ids: readonly string[]): Promise<void> {
  const { backend } = configStore.getState();
  await tellOutcome('Deleting…', async (onProgress) => {
    const listed = await backend.listProjects();
    const codes = new Map(listed.map(({ id, code }) => [id, code]));
    const deleted: string[] = [];
    for (const id of ids) {
      onProgress(deleted.length / ids.length);
      const code = codes.get(id) ?? id;
      try {
        await inTurnAt(backend, async () => {
          await backend.deleteProject(id);
          forgetStored(backend, id);
        });
      } catch (error) {
        const others = deleted.length > 0 ? ` Deleted before it: ${deleted.join(', ')}.` : '';
        throw new Error(`${code}: ${messageOf(error)}${others}`, { cause: error });
      }
      deleted.push(code);
    }
    return `Deleted ${deleted.join(', ')}.`;
  });
}
