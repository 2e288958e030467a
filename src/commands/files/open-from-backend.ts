import { messageOf } from '../../basics/errors';
import { byId } from '../../core/schedule/lookups';
import type { ProjectFile } from '../../interchange/project-file';
import { sampleModelKeyForFile } from '../../interchange/samples/registry';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import type { StorageBackend } from '../../storage/backend';
import { showProgress } from '../long-work';
import { applyProjectFile } from './project-file';
import { type ReadProject, readStoredProject } from './read-stored-project';
import { mayLeaveProject, mayReplace } from './replace-project';

/**
 * Opens a stored project in the place of the present one; false when a later one was asked for, or the user keeps what
 * is open. A failure changes nothing, is told in the status line and goes on to the caller.
 */
export function openProjectFromBackend(id: string): Promise<boolean> {
  return openInstead([id], ([project]) => {
    if (!project) throw new Error('Project not found');
    return () => openAlone(project);
  });
}

/** Opens a project that has been read as the stored one that it is, and tells the status line of it. */
export function openAlone({ copies, project, version, schedule }: ReadProject): string {
  applyProjectFile(project, schedule);
  projectStore.getState().setCopies(copies);
  return openedStatus(project, version);
}

/** Makes what is to be opened of the projects that were found. The result opens it, and words the status line. */
type Prepare = (projects: readonly ReadProject[], backend: StorageBackend) => (() => string) | Promise<() => string>;

/** How many times something has been asked for. Only the last of them counts. */
let opensAsked = 0;

/** Opens what is made of stored projects, by the same rules. */
export async function openInstead(ids: readonly string[], prepare: Prepare): Promise<boolean> {
  if (!(await mayLeaveProject(`Open ${ids.length > 1 ? 'other projects' : 'the stored project'}`))) return false;
  const asked = ++opensAsked;
  const isOvertaken = () => asked !== opensAsked;
  const { backend } = configStore.getState();
  const { setStatus } = projectStore.getState();
  try {
    for (;;) {
      const before = projectStore.getState();
      const projects = await readAll(backend, ids, isOvertaken);
      if (isOvertaken()) return false;
      const open = await prepare(projects, backend);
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

/** Reads those that are there, as long as they are wanted. */
async function readAll(
  backend: StorageBackend,
  ids: readonly string[],
  isOvertaken: () => boolean,
): Promise<ReadProject[]> {
  const show = showProgress(`Opening from ${backend.label}…`);
  const projects: ReadProject[] = [];
  for (const [place, id] of ids.entries()) {
    if (isOvertaken()) break;
    const onProgress = (share: number) => void (isOvertaken() || show((place + share) / ids.length));
    const project = await readStoredProject(backend, id, onProgress).catch(async (error) => {
      throw ids.length > 1 ? await named(backend, id, error) : error;
    });
    if (project) projects.push(project);
  }
  return projects;
}

/** The failure with the Project ID in front, as the user has asked for several. */
async function named(backend: StorageBackend, id: string, error: unknown): Promise<unknown> {
  const listed = await backend.listProjects().catch(() => []);
  const code = listed.find((entry) => entry.id === id)?.code;
  return code ? new Error(`${code}: ${messageOf(error)}`, { cause: error }) : error;
}

function openedStatus({ schedule, modelFileName, links }: ProjectFile, version: number): string {
  const opened = `Opened ${schedule?.projectCode || 'project'} (version ${version}).`;
  // The planner's own model stays when the project changes, and may be the very one.
  const loaded = byId(projectStore.getState().elements);
  const hasModel = sampleModelKeyForFile(modelFileName) || links.some(({ elementId }) => loaded.has(elementId));
  const needsModel = modelFileName && !hasModel;
  return needsModel ? `${opened} Open ${modelFileName} with Import model to see the 4D links.` : opened;
}
