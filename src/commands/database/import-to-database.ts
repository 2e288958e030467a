import { messageOf } from '../../basics/errors';
import type { EpsPath } from '../../core/company/eps-path';
import type { CustomValues } from '../../interchange/mspdi/custom-fields';
import { projectStore } from '../../state/project-store';
import { notShownNotes, parseScheduleBytes, pickScheduleFile } from '../files/read-schedule-file';
import { mayLeaveProject, mayReplace, replaceProject } from '../files/replace-project';
import { saveProjectToBackend } from '../files/save-to-backend';
import { announceWork } from '../long-work';

/**
 * Lets the user choose a schedule file, and opens its project as a new one that is stored under a node of the enterprise
 * structure; false when none is chosen. What cannot be read leaves the open project as it is.
 */
export async function importToDatabase(eps: EpsPath): Promise<boolean> {
  const file = await pickScheduleFile();
  const before = projectStore.getState();
  if (!file || !(await mayLeaveProject(`Import ${file.name}`))) return false;
  const { setStatus } = before;
  let isOpen = false;
  let notShown: string[] = [];
  await announceWork(`Reading ${file.name}…`, async (run) => {
    try {
      const custom: CustomValues = new Map();
      const schedule = await parseScheduleBytes(file.name, file.bytes, { run, purpose: 'import', custom });
      isOpen = schedule !== null && (await mayReplace(before, file.name));
      if (schedule && isOpen) {
        replaceProject({ ...schedule, eps: [...eps] });
        notShown = notShownNotes(schedule, custom);
      } else setStatus('');
    } catch (error) {
      setStatus(`Schedule import failed: ${messageOf(error)}`);
      throw error;
    }
  });
  if (!isOpen) return false;
  await saveProjectToBackend(true);
  setStatus([projectStore.getState().status, ...notShown].join(' '));
  return true;
}
