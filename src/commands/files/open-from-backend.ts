import { messageOf } from '../../basics/errors';
import type { ProjectFile } from '../../interchange/project-file';
import { sampleModelKeyForFile } from '../../interchange/samples/registry';
import { configStore } from '../../state/config-store';
import { forgetFailedSave } from '../../state/failed-saves';
import { projectStore } from '../../state/project-store';
import { showProgress } from '../long-work';
import { applyProjectFile, checkedSchedule } from './project-file';
import { mayReplace } from './replace-project';
import { savesEnded } from './save-to-backend';

/** How many projects have been asked for. Only the last of them counts. */
let opensAsked = 0;

/**
 * Opens a stored project in the place of the present one; false when a later one was asked for, or the user keeps what
 * is open. A failure changes nothing, is told in the status line and goes on to the caller.
 */
export async function openProjectFromBackend(id: string): Promise<boolean> {
  const open = ++opensAsked;
  const isOvertaken = () => open !== opensAsked;
  const { backend } = configStore.getState();
  const before = projectStore.getState();
  const { setStatus, setCurrentProject } = before;
  // Who has been told of a failed save and opens a project all the same has given that work up.
  forgetFailedSave(before.session);
  try {
    const onProgress = showProgress(`Opening from ${backend.label}…`);
    // Or the version that is being replaced by the user's own save would be opened.
    await savesEnded(backend, id);
    const stored = await backend.getProject(id, (share) => isOvertaken() || onProgress(share));
    if (isOvertaken()) return false;
    if (!stored) throw new Error('Project not found');
    const schedule = await checkedSchedule(stored.project);
    if (isOvertaken()) return false;
    const isWanted = await mayReplace(before, 'the stored project');
    if (isOvertaken()) return false;
    if (!isWanted) {
      setStatus('Project not opened.');
      return false;
    }
    applyProjectFile(stored.project, schedule);
    setCurrentProject(id, stored.version, backend.place);
    setStatus(openedStatus(stored.project, stored.version));
    return true;
  } catch (error) {
    if (isOvertaken()) return false;
    const failure =
      error instanceof SyntaxError ? new Error('The stored project is damaged.', { cause: error }) : error;
    setStatus(`Could not open project: ${messageOf(failure)}`);
    throw failure;
  }
}

function openedStatus({ schedule, modelFileName }: ProjectFile, version: number): string {
  const opened = `Opened ${schedule?.projectCode || 'project'} (version ${version}).`;
  const needsModel = modelFileName && !sampleModelKeyForFile(modelFileName);
  return needsModel ? `${opened} Open ${modelFileName} with Import model to see the 4D links.` : opened;
}
