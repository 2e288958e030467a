import { messageOf } from '../../basics/errors';
import { mergeProjectsInSteps } from '../../core/portfolio/merge';
import type { StorageBackend } from '../../storage/backend';
import { afterNextPaint, runInSteps } from '../../ui/timing';
import { openAlone, openInstead } from '../files/open-from-backend';
import { type ReadProject, readStoredProject } from '../files/read-stored-project';
import { replaceProject } from '../files/replace-project';

/**
 * Opens several stored projects as one network, in which each is a band; a single one that is left of them opens alone.
 * False when the user keeps what is open.
 */
export function openProjectsTogether(ids: readonly string[]): Promise<boolean> {
  return openInstead(async ({ backend, onProgress, isOvertaken }) => {
    const projects: ReadProject[] = [];
    for (const [index, id] of ids.entries()) {
      if (isOvertaken()) break;
      const share = (done: number) => onProgress((index + done) / ids.length);
      const project = await readStoredProject(backend, id, share).catch((error) => named(backend, id, error));
      if (project) projects.push(project);
    }
    if (projects.length === 1) return { projects, open: () => openAlone(projects[0], backend) };
    // The server may have another release of the application by the time they are saved.
    await import('./save-merged-projects');
    const { place } = backend;
    const members = projects.map(({ id, version, schedule }) => ({ dbId: id, version, place, schedule }));
    const merged = await runInSteps(mergeProjectsInSteps(members));
    // Taking the network in and drawing it is long enough for a stretch of its own.
    await afterNextPaint();
    const open = () => {
      replaceProject(merged);
      const opened = `Opened ${projects.length} projects together: ${merged.projectCode}.`;
      return `${opened} Press F9 to schedule them as one network; Commit saves each project back.`;
    };
    return { projects, open };
  });
}

/** Fails with the Project ID in front, as the user has asked for several. */
async function named(backend: StorageBackend, id: string, error: unknown): Promise<never> {
  const listed = await backend.listProjects().catch(() => []);
  const code = listed.find((entry) => entry.id === id)?.code;
  throw code ? new Error(`${code}: ${messageOf(error)}`, { cause: error }) : error;
}
