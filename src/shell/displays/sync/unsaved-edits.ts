import { withDifference } from '../../../core/schedule/difference';
import type { Schedule } from '../../../core/schedule/schedule';
import { autosaveStore } from '../../../state/autosave-store';
import type { Session } from '../../../storage/session-record';
import type { UnsavedEdits } from './messages';

const kept: UnsavedEdits[] = [];

/** Keeps what a display window still knows of a session that ended before all of it had been autosaved. */
export function keepUnsavedEdits(unsaved: UnsavedEdits): void {
  kept.push(unsaved);
  // Its session may be offered already.
  autosaveStore.setState(({ offer }) => ({ offer: offer && withMarkOfEdits(offer) }));
}

/** A session that has been left. It holds unsaved work also where only a display window knows of that. */
export function withMarkOfEdits<Left extends Session>(left: Left): Left {
  const isMarked = left.isUnsaved || !kept.some(({ session }) => session === left.page);
  return isMarked ? left : { ...left, isUnsaved: true };
}

/** The project of a session, as it was at the very end. */
export function withUnsavedEdits(schedule: Schedule, session: string): Schedule {
  // Two tabs may have had the same project open.
  const isMeant = (unsaved: UnsavedEdits) =>
    unsaved.projectId === schedule.projectId && (unsaved.session ?? session) === session;
  const edits = kept.flatMap((unsaved) => (isMeant(unsaved) ? unsaved.edits : []));
  return edits.reduce(withDifference, schedule);
}
