import { withDifference } from '../../../core/schedule/difference';
import type { Schedule } from '../../../core/schedule/schedule';
import { autosaveStore } from '../../../state/autosave-store';
import type { Autosave } from '../../../storage/session-record';
import type { UnsavedEdits } from './messages';

const kept: UnsavedEdits[] = [];

/** Keeps what a display window still knows of a session that ended before all of it had been autosaved. */
export function keepUnsavedEdits(unsaved: UnsavedEdits): void {
  kept.push(unsaved);
  // Its session may be offered already.
  autosaveStore.setState(({ offer }) => ({ offer: offer && withMarkOfEdits(offer) }));
}

/** A session that is offered. It holds unsaved work also where only a display window knows of that. */
export function withMarkOfEdits(offer: Autosave): Autosave {
  const isMarked = offer.isUnsaved || !kept.some(({ session }) => session === offer.page);
  return isMarked ? offer : { ...offer, isUnsaved: true };
}

/** The project of a session, as it was at the very end. */
export function withUnsavedEdits(schedule: Schedule, session: string): Schedule {
  // Two tabs may have had the same project open.
  const isMeant = (unsaved: UnsavedEdits) =>
    unsaved.projectId === schedule.projectId && (unsaved.session ?? session) === session;
  const edits = kept.flatMap((unsaved) => (isMeant(unsaved) ? unsaved.edits : []));
  return edits.reduce(withDifference, schedule);
}
