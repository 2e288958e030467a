import { type CatalogEntry, changeCatalog } from './catalog';
import type { CloudFile } from './cloud-client';
import { projectFiles } from './file-names';
import { attempts, type Folder, stateOf } from './folder';
import { heldSave, type Save, stampOf } from './project-document';

/** What has just been done to a document: a file that holds a save, or the file that was removed. */
type Done = { file: CloudFile; save: Save } | { file: CloudFile | null; save: null };

interface Alignment {
  /** Undefined for a project that is gone. */
  entry?: CatalogEntry | undefined;
  /** A listed save that the document has replaced without building on it. */
  displaced?: Save | undefined;
}

/** The save that a document holds. Drives also change etags by themselves, so another etag alone proves nothing. */
export async function storedSave(folder: Folder, file: CloudFile, id: string, listed?: CatalogEntry): Promise<Save> {
  if (listed?.fileState === stateOf(file)) return listed;
  return heldSave(id, await stampOf(await folder.read(file), id), listed);
}

/** Makes a project's entry tell what its document holds by now, whoever has written or removed that last. */
export async function alignEntry(folder: Folder, id: string, done: Done): Promise<Alignment> {
  // The search of a drive can lag behind its writes.
  const findDocument = async () => {
    const found = await folder.find(projectFiles.nameOf(id));
    if (done.save) return found ?? done.file;
    return found?.id === done.file?.id ? null : found;
  };
  const saveIn = async (file: CloudFile, listed?: CatalogEntry) =>
    done.save && stateOf(file) === stateOf(done.file)
      ? heldSave(id, done.save, listed)
      : storedSave(folder, file, id, listed);

  const result: Alignment = {};
  for (let attempt = 0; attempt < attempts; attempt++) {
    await changeCatalog(folder, async ({ projects, deleted }) => {
      const listed = projects.get(id);
      const file = await findDocument();
      const entry = file ? { ...(await saveIn(file, listed)), fileState: stateOf(file) } : undefined;
      result.entry = entry;
      if (!entry) {
        if (listed) deleted.set(id, listed.version);
        return projects.delete(id);
      }
      if (done.save && listed?.saveId !== entry.saveId && entry.version > done.save.version) result.displaced = listed;
      projects.set(id, entry);
      return listed?.fileState !== entry.fileState;
    });
    const file = await findDocument();
    if ((file ? stateOf(file) : undefined) === result.entry?.fileState) break;
  }
  return result;
}
