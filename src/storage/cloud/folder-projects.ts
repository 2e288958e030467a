import { makeId } from '../../basics/ids';
import { compareNatural } from '../../basics/texts';
import { formatLocalDateTime } from '../../basics/time';
import { projectFileOf } from '../../interchange/project-file';
import { summaryOf } from '../../interchange/team/project-list';
import { type ProjectOperations, VersionConflictError } from '../backend';
import { fromJsonBlob, toJsonBlob } from '../large-json';
import { type CatalogEntry, changeCatalog, listedEntry, readCatalog } from './catalog';
import type { CloudFile } from './cloud-client';
import { projectFiles } from './file-names';
import { attempts, type Folder, stateOf } from './folder';
import { heldSave, type Save, stamped, stampOf } from './project-document';

/**
 * The projects of a folder: a document each, and the catalogue that lists them. Nothing is locked. The write of the
 * document, under its etag, decides between two saves; the catalogue follows it, and is always read before it.
 */
export function folderProjects(folder: Folder, updatedBy: string | null): ProjectOperations {
  /** Saves of this page that failed and may have arrived all the same, with the version that each started from. */
  const brokenOff = new Map<string | undefined, number | undefined>();

  return {
    listProjects: async () => {
      const entries = [...(await readCatalog(folder)).values()];
      return entries.map(({ saveId, fileState, ...entry }) => entry).sort((a, b) => compareNatural(a.code, b.code));
    },

    getProject: async (id, onProgress) => {
      const listed = await listedEntry(folder, id);
      const file = await folder.find(projectFiles.nameOf(id));
      if (!file) return null;
      const document = await folder.read(file);
      const { version } = heldSave(id, await stampOf(document, id), listed);
      const json = await fromJsonBlob(document, onProgress).catch((cause) => {
        throw cause instanceof SyntaxError
          ? new Error(`${file.name} in the cloud folder is damaged.`, { cause })
          : cause;
      });
      return { project: projectFileOf(json), version };
    },

    saveProject: async (id, project, expected, onProgress) => {
      // The slow part comes before the version is tested.
      const json = await toJsonBlob(project, (share) => onProgress?.(share * writingShare));
      const onUpload = (share: number) => onProgress?.(writingShare + share * (1 - writingShare));
      const name = projectFiles.nameOf(id);
      let startedFrom = expected;
      for (let attempt = 0; attempt < attempts; attempt++) {
        const listed = await listedEntry(folder, id);
        const file = await folder.find(name);
        const stored = file ? await storedSave(folder, file, id, listed) : listed;
        if (startedFrom !== undefined) {
          // Whatever turns up where nothing was is the work of somebody else.
          if (!stored) startedFrom = 0;
          else if (stored.version !== startedFrom && brokenOff.get(stored.saveId) !== expected)
            throw savedAfter(stored);
        }

        const version = (stored?.version ?? 0) + 1;
        const updatedAt = new Date().toISOString();
        const save = { id, ...summaryOf(project), version, updatedAt, updatedBy, saveId: makeId('save') };
        brokenOff.set(save.saveId, expected);
        const written = await folder.writeOver(file, name, stamped(json, save), onUpload);
        const outcome = written && (await listSave(folder, written, save));
        brokenOff.delete(save.saveId);
        if (!outcome) continue;
        if (outcome.conflict && expected !== undefined) throw outcome.conflict;
        return outcome.version;
      }
      throw new Error('The project in the cloud folder kept changing; try again.');
    },

    deleteProject: async (id) => {
      const name = projectFiles.nameOf(id);
      const removed = await folder.remove(name);
      await changeCatalog(folder, async (catalog) => {
        // Somebody may have saved it anew since.
        const file = await folder.find(name);
        if (file && file.id !== removed?.id) return false;
        return catalog.delete(id) || removed !== null;
      });
    },
  };
}

/** About what share of a save goes by before the upload begins. */
const writingShare = 0.2;

/** The save that a document holds. Drives also change etags by themselves, so another etag alone proves nothing. */
async function storedSave(folder: Folder, file: CloudFile, id: string, listed?: CatalogEntry): Promise<Save> {
  if (listed?.fileState === stateOf(file)) return listed;
  return heldSave(id, await stampOf(await folder.read(file), id), listed);
}

interface Outcome {
  version: number;
  conflict?: VersionConflictError;
}

/**
 * Enters a save whose document has been written into the catalogue. Google Drive tests an etag and writes in two
 * requests, so two saves may both have been accepted: whichever of them can still be told of it is told here.
 */
async function listSave(folder: Folder, written: CloudFile, save: Save): Promise<Outcome> {
  let outcome: Outcome = { version: save.version };
  await changeCatalog(folder, async (catalog) => {
    const listed = catalog.get(save.id);
    const file = (await folder.find(written.name)) ?? written;
    const stamp = stateOf(file) === stateOf(written) ? save : await stampOf(await folder.read(file), save.id);
    const held = heldSave(save.id, stamp, listed);
    if (held.saveId !== save.saveId) {
      outcome = { version: save.version, conflict: savedAfter(held) };
      return false;
    }
    if (listed && held.version > save.version && listed.saveId !== save.saveId) {
      outcome = { version: held.version, conflict: savedAtOnce(listed, held.version) };
    }
    catalog.set(save.id, { ...held, fileState: stateOf(file) });
    return true;
  });
  return outcome;
}

function savedAfter({ updatedBy, code, updatedAt, version }: Save): VersionConflictError {
  const when = formatLocalDateTime(updatedAt);
  const message = `${updatedBy || 'Someone'} saved ${code}${when && ` at ${when}`} after you opened it.`;
  return new VersionConflictError(message, version);
}

function savedAtOnce({ updatedBy, code }: Save, version: number): VersionConflictError {
  const message =
    `${updatedBy || 'Someone'} saved ${code} at the same moment, and your state has taken the place of theirs. ` +
    "Please tell them: theirs is still in their window and among the file's earlier versions in the drive.";
  return new VersionConflictError(message, version);
}
