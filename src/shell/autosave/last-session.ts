import { messageOf } from '../../basics/errors';
import { applyProjectFile, checkedSchedule } from '../../commands/files/project-file';
import { mayLeaveProject, mayReplace } from '../../commands/files/replace-project';
import { expectArrived } from '../../commands/files/store-work';
import { announceWork, showProgress } from '../../commands/long-work';
import { autosaveStore } from '../../state/autosave-store';
import { projectStore } from '../../state/project-store';
import { markAsKept } from '../../state/unsaved-work';
import { type Autosave, clearAutosave, loadAutosave } from '../../storage/autosave-record';
import { unpackProject } from '../../storage/packed-project';
import { withUnsavedEdits } from '../displays/sync/unsaved-edits';
import { startAutosave } from './writer';

/** Offers the last session, and only then starts to autosave this one, which overwrites it. The result stops that. */
export function keepSessions(): () => void {
  let isStopped = false;
  let stopWriter: (() => void) | undefined;
  void loadAutosave().then((offer) => {
    if (isStopped) return;
    autosaveStore.setState({ offer });
    stopWriter = startAutosave((autosavedAt, schedule) =>
      autosaveStore.setState({ autosavedAt, autosaved: new WeakRef(schedule) }),
    );
  });
  return () => {
    isStopped = true;
    stopWriter?.();
  };
}

/**
 * Opens the session that was offered. A project that was stored goes on from the same version as before. If that fails, the
 * offer stands.
 */
export async function restoreSession(offer: Autosave): Promise<void> {
  const before = projectStore.getState();
  if (!(await mayLeaveProject('Restore the last session'))) return;
  const { setStatus } = before;
  const keepOffer = (status: string) => {
    autosaveStore.setState({ offer });
    setStatus(status);
  };
  autosaveStore.setState({ offer: null });
  await announceWork('Restoring…', async () => {
    try {
      const record = await unpackProject(offer.packed, showProgress('Restoring…'));
      const autosaved = await checkedSchedule(record);
      if (!(await mayReplace(before, 'the last session'))) return keepOffer('Session not restored.');
      const schedule = withUnsavedEdits(autosaved);
      applyProjectFile(record, schedule);
      const { copies = [], isUnsaved = true } = offer;
      projectStore.getState().setCopies(copies);
      for (const copy of copies) expectArrived(copy, record);
      if (isUnsaved || schedule !== autosaved) markAsKept(null);
      setStatus('Previous session restored.');
    } catch (error) {
      keepOffer(`Restore failed: ${messageOf(error)}`);
    }
  });
}

/** Forgets the session that was offered. Work that has been autosaved since stays. */
export function discardSession(offer: Autosave): Promise<void> {
  autosaveStore.setState({ offer: null });
  return clearAutosave(offer);
}
