import { messageOf } from '../../basics/errors';
import type { ProjectFile } from '../../interchange/project-file';
import { sampleModelKeyForFile } from '../../interchange/samples/registry';
import { configStore } from '../../state/config-store';
import { forgetFailedSave } from '../../state/failed-saves';
import { projectStore } from '../../state/project-store';
import type { OnProgress, StorageBackend } from '../../storage/backend';
import { showProgress } from '../long-work';
import { applyProjectFile } from './project-file';
import { type ReadProject, readStoredProject } from './read-stored-project';
import { mayReplace } from './replace-project';

/**
 * Opens a stored project in the place of the present one; false when a later one was asked for, or the user keeps what
 * is open. A failure changes nothing, is told in the status line and goes on to the caller.
 */
export function openProjectFromBackend(id: string): Promise<boolean> {
  return openInstead(async ({ backend, onProgress }) => {
    const project = await readStoredProject(backend, id, onProgress);
    if (!project) throw new Error('Project not found');
    return { projects: [project], open: () => openAlone(project, backend) };
  });
}

/** Opens a project that has been read as the stored one that it is, and tells the status line of it. */
export function openAlone({ id, project, version, schedule }: ReadProject, backend: StorageBackend): string {
  applyProjectFile(project, schedule);
  projectStore.getState().setCurrentProject(id, version, backend.place);
  return openedStatus(project, version);
}

interface Reading {
  backend: StorageBackend;
  onProgress: OnProgress;
  /** Whether something else was asked for since, so that reading on is in vain. */
  isOvertaken: () => boolean;
}

interface ToOpen {
  /** What was read for it. */
  projects: readonly ReadProject[];
  /** Opens it, and words the status line. */
  open: () => string;
}

/** How many projects have been asked for. Only the last of them counts. */
let opensAsked = 0;

/** The same for anything that is read from the place in use. */
export async function openInstead(read: (reading: Reading) => Promise<ToOpen>): Promise<boolean> {
  const asked = ++opensAsked;
  const isOvertaken = () => asked !== opensAsked;
  const { backend } = configStore.getState();
  const { session, setStatus } = projectStore.getState();
  // Who has been told of a failed save and opens a project all the same has given that work up.
  forgetFailedSave(session);
  try {
    const show = showProgress(`Opening from ${backend.label}…`);
    const onProgress = (share: number) => void (isOvertaken() || show(share));
    for (;;) {
      const before = projectStore.getState();
      const { projects, open } = await read({ backend, onProgress, isOvertaken });
      if (isOvertaken()) return false;
      const isWanted = await mayReplace(before, 'the stored project');
      if (isOvertaken()) return false;
      if (isWanted && projects.some((project) => project.isOutdated())) continue;
      setStatus(isWanted ? open() : 'Project not opened.');
      return isWanted;
    }
  } catch (error) {
    if (isOvertaken()) return false;
    setStatus(`Could not open project: ${messageOf(error)}`);
    throw error;
  }
}

function openedStatus({ schedule, modelFileName }: ProjectFile, version: number): string {
  const opened = `Opened ${schedule?.projectCode || 'project'} (version ${version}).`;
  const needsModel = modelFileName && !sampleModelKeyForFile(modelFileName);
  return needsModel ? `${opened} Open ${modelFileName} with Import model to see the 4D links.` : opened;
}
