import { counted, nounFor } from '../../basics/texts';
import { hasIdOf } from '../../core/schedule/names-in-files';
import type { Schedule } from '../../core/schedule/schedule';
import { openStoredScheduleInSteps } from '../../interchange/stored-schedule';
import type { P6Connection, P6ProjectRow } from '../../interchange/team/connections';
import { summarizeScheduleUpdate } from '../../interchange/update/summary';
import { projectStore } from '../../state/project-store';
import { words } from '../../state/terms';
import type { StorageBackend } from '../../storage/backend';
import { askToConfirm } from '../../ui/dialogs/questions';
import { afterNextPaint, runInSteps } from '../../ui/timing';
import { applyImportedSchedule, mayImport } from './import-schedule';
import { mayReplace } from './replace-project';

/**
 * Takes a project of P6 into the open one or as a new one; false when the user keeps what is open. An answer that is no
 * longer wanted when it comes changes nothing.
 */
export async function pullFromP6(
  backend: StorageBackend,
  connection: P6Connection,
  { objectId, code }: P6ProjectRow,
  isWanted: () => boolean,
): Promise<boolean> {
  const before = projectStore.getState();
  if (!(await mayImport(code))) return false;
  const pulled = await runInSteps(openStoredScheduleInSteps(await backend.p6Import(connection.id, objectId)));
  await afterNextPaint();
  if (!isWanted() || !(await mayReplace(before, code)) || !(await mayLoseProgress(pulled))) return false;
  return applyP6Import(pulled, connection);
}

/** Progress that was recorded here and never sent would be lost, whether P6 updates the open project or replaces it. */
async function mayLoseProgress(pulled: Schedule): Promise<boolean> {
  const { schedule: open } = projectStore.getState();
  if (!open || !hasIdOf(open, pulled)) return true;
  const lost = summarizeScheduleUpdate(open, pulled).changed.filter(
    ({ statusFrom, statusTo }) => statusFrom !== statusTo && (statusFrom === 'complete' || statusTo === 'not-started'),
  );
  const { activity } = words();
  const question = `${counted(lost.length, activity)} ${nounFor(lost.length, 'has', 'have')} been started or finished here but not in P6. This progress would be lost.`;
  return lost.length === 0 || askToConfirm(`${question}\n\nGo on with it? Cancel keeps the project as it is now.`);
}

/** Treats a schedule out of P6 as one from a file, and says where it came from. */
async function applyP6Import(pulled: Schedule, connection: P6Connection): Promise<boolean> {
  if (!(await applyImportedSchedule(pulled))) return false;
  const { status, setStatus } = projectStore.getState();
  setStatus(`${status} Pulled from ${connection.name}.`);
  return true;
}
