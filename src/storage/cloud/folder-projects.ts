import { formatLocalDateTime } from '../../basics/dates';
import { makeId } from '../../basics/ids';
import { compareNatural } from '../../basics/texts';
import { withoutFileTables } from '../../core/schedule/xer-source';
import { type ProjectFile, projectFileOf } from '../../interchange/project-file';
import { summaryOf } from '../../interchange/team/project-list';
import { isOfToday } from '../../interchange/xer/catch-up';
import { type OnProgress, type ProjectOperations, VersionConflictError } from '../backend';
import { fromJsonBlob, toJsonBlob } from '../large-json';
import { listedProject, readCatalog } from './catalog';
import { alignEntry, storedSave } from './catalog-entry';
import type { CloudFile } from './cloud-client';
import { projectFiles } from './file-names';
import { attempts, type Folder } from './folder';
import { heldSave, type Save, stamped, stampOf } from './project-document';

/**
 * The projects of a folder: a document each, and the catalogue that lists them. Nothing is locked. The write of the
 * document, under its etag, decides between two saves; the catalogue follows it, and is always read before it.
 */
export function folderProjects(folder: Folder, updatedBy: string | null): ProjectOperations {
  /** Saves of this page that failed and may have arrived all the same, with the version that each started from. */
  const brokenOff = new Map<string | undefined, number | undefined>();
  /** Files that are not to be listed: put there by other means, or deleted and not yet gone from the drive's search. */
  const passedOver = new Set<string>();

  return {
    listProjects: async () => {
      const { projects } = await readCatalog(folder);
      // A save that broke off leaves its document without an entry, as can two at the same moment on Google Drive.
      for (const file of await folder.list()) {
        const id = projectFiles.idOf(file.name);
        if (id === null || projects.has(id) || passedOver.has(file.id)) continue;
        const stamp = await stampOf(await folder.read(file), id);
        if (!stamp) {
          passedOver.add(file.id);
          continue;
        }
        projects.set(id, { ...stamp, fileState: undefined });
        // Who may only read the folder still gets the list.
        await alignEntry(folder, id, { file, save: stamp }).catch(() => {});
      }
      const entries = [...projects.values()].map(({ saveId, fileState, ...entry }) => entry);
      return entries.sort((a, b) => compareNatural(a.code, b.code));
    },

    getProject: async (id, onProgress) => {
      const { listed } = await listedProject(folder, id);
      const file = await folder.find(projectFiles.nameOf(id));
      if (!file) return null;
      const document = await folder.read(file);
      const { version } = heldSave(id, await stampOf(document, id), listed);
      return { project: await projectIn(document, file, onProgress), version };
    },

    // A drive hands out files whole. What is spared are the requests for the catalogue.
    getSchedule: async (id) => {
      const file = await folder.find(projectFiles.nameOf(id));
      if (!file) return null;
      const { schedule } = await projectIn(await folder.read(file), file);
      return schedule && isOfToday(schedule.sourceXer) ? withoutFileTables(schedule) : schedule;
    },

    saveProject: async (id, project, expected, onProgress) => {
      // The slow part comes before the version is tested.
      const json = await toJsonBlob(project, (share) => onProgress?.(share * writingShare));
      onProgress?.('sending');
      // Only a large file goes in parts, so that there is a share to tell.
      const onUpload = (share: number) => onProgress?.(writingShare + share * (1 - writingShare));
      const name = projectFiles.nameOf(id);
      let startedFrom = expected;
      for (let attempt = 0; attempt < attempts; attempt++) {
        const { listed, deletedVersion = 0 } = await listedProject(folder, id);
        const file = await folder.find(name);
        const stored = file ? await storedSave(folder, file, id, listed) : listed;
        if (startedFrom !== undefined) {
          // Whatever turns up where nothing was is the work of somebody else.
          if (!stored) startedFrom = 0;
          else if (stored.version !== startedFrom && brokenOff.get(stored.saveId) !== expected)
            throw savedAfter(stored);
        }

        const version = (stored?.version ?? deletedVersion) + 1;
        const updatedAt = new Date().toISOString();
        const save = { id, ...summaryOf(project), version, updatedAt, updatedBy, saveId: makeId('save') };
        brokenOff.set(save.saveId, expected);
        const written = await folder.writeOver(file, name, stamped(json, save), onUpload);
        const { entry, displaced } = written ? await alignEntry(folder, id, { file: written, save }) : {};
        brokenOff.delete(save.saveId);
        if (!entry) continue;
        if (expected === undefined) return entry.saveId === save.saveId ? entry.version : version;
        // Google Drive tests an etag and writes in two requests, so it may have accepted two saves of one version.
        if (entry.saveId !== save.saveId) throw savedAfter(entry);
        if (displaced) throw savedAtOnce(displaced, entry.version);
        return entry.version;
      }
      throw new Error('The project in the cloud folder kept changing; try again.');
    },

    deleteProject: async (id) => {
      const file = await folder.remove(projectFiles.nameOf(id));
      if (file) passedOver.add(file.id);
      await alignEntry(folder, id, { file, save: null });
    },
  };
}

async function projectIn(document: Blob, { name }: CloudFile, onProgress?: OnProgress): Promise<ProjectFile> {
  const json = await fromJsonBlob(document, onProgress).catch((cause) => {
    throw cause instanceof SyntaxError ? new Error(`${name} in the cloud folder is damaged.`, { cause }) : cause;
  });
  return projectFileOf(json);
}

/** About what share of a save goes by before the upload begins. */
const writingShare = 0.2;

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
