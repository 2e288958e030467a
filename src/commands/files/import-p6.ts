import { DatabaseZap } from 'lucide-react';
import type { Schedule } from '../../core/schedule/schedule';
import { openStoredScheduleInSteps } from '../../interchange/stored-schedule';
import type { P6Connection, P6ProjectRow } from '../../interchange/team/connections';
import { overlayStore } from '../../state/overlay-store';
import { projectStore } from '../../state/project-store';
import type { StorageBackend } from '../../storage/backend';
import { afterNextPaint, runInSteps } from '../../ui/timing';
import type { Command } from '../command';
import { applyImportedSchedule } from './import-schedule';
import { mayReplace } from './replace-project';

export const importP6: Command = {
  label: 'Import from P6…',
  icon: DatabaseZap,
  action: 'Opening the P6 import',
  run: () => overlayStore.setState({ projectListTab: 'p6' }),
};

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
  const pulled = await runInSteps(openStoredScheduleInSteps(await backend.p6Import(connection.id, objectId)));
  await afterNextPaint();
  if (!isWanted() || !(await mayReplace(before, code))) return false;
  await applyP6Import(pulled, connection);
  return true;
}

/** Treats a schedule out of P6 as one from a file, and says where it came from. */
export async function applyP6Import(pulled: Schedule, connection: P6Connection): Promise<void> {
  await applyImportedSchedule(pulled);
  const { status, setStatus } = projectStore.getState();
  setStatus(`${status} Pulled from ${connection.name}.`);
}
