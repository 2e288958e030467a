import { messageOf } from '../../basics/errors';
import { applyProjectFile, checkedSchedule } from '../../commands/files/project-file';
import { mayLeaveProject, mayReplace } from '../../commands/files/replace-project';
import { expectArrived } from '../../commands/files/store-work';
import { announceWork, showProgress } from '../../commands/long-work';
import { onStoredElsewhere, readStoredText, writeStoredText } from '../../platform/local-storage';
import { whenGone } from '../../platform/presence';
import { autosaveStore } from '../../state/autosave-store';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { markAsKept } from '../../state/unsaved-work';
import { unpackProject } from '../../storage/packed-project';
import { type Autosave, hasUnsavedWork, type Session } from '../../storage/session-record';
import { discardSession, forgetSessions, loadSession, sessionsLeft, takeSession } from '../../storage/sessions';
import { delayMs } from '../../ui/timing';
import { withMarkOfEdits, withUnsavedEdits } from '../displays/sync/unsaved-edits';
import { type LeftWindow, lastLeft, ownSession } from '../session';
import { mayBeKept, signedInPlace } from './signed-out';
import { startAutosave } from './writer';

/** Tells other windows the id of the session that has been answered last. */
const answeredKey = 'vantrel.sessions.answered';

/** A page that is being left lets go of its name at once, and one that is opened starts as soon, on all but busy machines. */
const busyMs = 3000;

/** What is offered after the present offer has been answered. */
let waiting: Session[] = [];

/** Autosaves this session, and offers those that have been left. The result stops that. */
export function keepSessions(): () => void {
  const stopWriter = startAutosave((autosavedAt, schedule) =>
    autosaveStore.setState({ autosavedAt, autosaved: new WeakRef(schedule) }),
  );
  const stopListening = onStoredElsewhere(answeredKey, () => {
    if (autosaveStore.getState().offer?.id === readStoredText(answeredKey)) void offerNext();
  });
  let place = signedInPlace();
  // The configuration also changes when another window signs out.
  const stopWatching = configStore.subscribe(() => {
    if (signedInPlace() === place) return;
    place = signedInPlace();
    void forgetSignedOut();
  });
  let isStopped = false;
  void findSessions().then((sessions) => {
    if (isStopped) return;
    waiting = sessions;
    void offerNext();
  });
  return () => {
    isStopped = true;
    stopListening();
    stopWatching();
    stopWriter();
  };
}

/** Forgets what the browser must not keep any more, now that it is signed out of a server. */
async function forgetSignedOut(): Promise<void> {
  // Only a display window may know that one holds unsaved work.
  const mayStay = (session: Session) => mayBeKept(withMarkOfEdits(session));
  const { offer } = autosaveStore.getState();
  const isWithdrawn = offer !== null && !mayStay(offer);
  // At once: the database may be busy for seconds.
  if (isWithdrawn) autosaveStore.setState({ offer: null });
  waiting = waiting.filter(mayStay);
  await forgetSessions(mayStay).catch(() => {});
  if (isWithdrawn) await offerNext();
}

/** The sessions that were left before this page has started. Another tab may be loaded again at that very moment. */
async function findSessions(): Promise<Session[]> {
  const { before, held } = ownSession();
  // Somebody may have had to sign in first.
  const startedAt = Math.max(performance.timeOrigin, Date.now() - busyMs);
  const isLeftSince = ({ name, at }: LeftWindow) => name !== before && at > startedAt;
  const last = lastLeft();
  const leaving = [before, isLeftSince(last) ? undefined : last.name].filter((name) => name !== undefined);
  await held();
  await Promise.race([Promise.all(leaving.map(whenGone)), delayMs(busyMs)]);
  // The page may have been closed right after a sign-out.
  await forgetSignedOut();
  const sessions = await sessionsLeft();
  const lastNow = lastLeft();
  return isLeftSince(lastNow) ? sessions.filter(({ page }) => page !== lastNow.name) : sessions;
}

async function offerNext(): Promise<void> {
  let offer: Autosave | null = null;
  while (!offer && waiting.length > 0) offer = await loadSession(waiting.shift()!);
  autosaveStore.setState({ offer: offer && withMarkOfEdits(offer) });
}

function endOffer({ id }: Session): Promise<void> {
  writeStoredText(answeredKey, id);
  return offerNext();
}

/**
 * Opens a session that was offered. A project that was stored goes on from the same versions as before. If that fails, the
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
      const schedule = withUnsavedEdits(autosaved, offer.page);
      // It must not be lost before it has been autosaved here, nor be open in two windows.
      const owner = { page: ownSession().name, project: projectStore.getState().session + 1 };
      if (await takeSession(offer, owner)) {
        applyProjectFile(record, schedule);
        const { copies } = offer;
        projectStore.getState().setCopies(copies ?? []);
        for (const copy of copies ?? []) expectArrived(copy, record);
        if (hasUnsavedWork(offer) || !copies || schedule !== autosaved)
          markAsKept(null, offer.isModelKept ? 'schedule' : 'all');
        setStatus(copies ? 'Previous session restored.' : 'Restored as a new project.');
      } else setStatus('This session is open in another window, or has been discarded there.');
      await endOffer(offer);
    } catch (error) {
      keepOffer(`Restore failed: ${messageOf(error)}`);
    }
  });
}

/** Forgets a session that was offered. */
export async function forgetOffer(offer: Autosave): Promise<void> {
  autosaveStore.setState({ offer: null });
  await discardSession(offer).catch(() => {});
  await endOffer(offer);
}
