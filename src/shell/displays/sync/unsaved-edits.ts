import { withDifference } from '../../../core/schedule/difference';
import type { Schedule } from '../../../core/schedule/schedule';
import type { UnsavedEdits } from './messages';

const kept: UnsavedEdits[] = [];

/** Keeps what a display window still knows of a session that ended before all of it had been autosaved. */
export function keepUnsavedEdits(unsaved: UnsavedEdits): void {
  kept.push(unsaved);
}

/** Whether a display window knows of work in a session that was not autosaved. */
export const hasUnsavedEdits = (session: string) => kept.some((unsaved) => unsaved.session === session);

/** The project of a session, as it was at the very end. */
export function withUnsavedEdits(schedule: Schedule, session: string): Schedule {
  // Two tabs may have had the same project open.
  const isMeant = (unsaved: UnsavedEdits) =>
    unsaved.projectId === schedule.projectId && (unsaved.session ?? session) === session;
  const edits = kept.flatMap((unsaved) => (isMeant(unsaved) ? unsaved.edits : []));
  return edits.reduce(withDifference, schedule);
}
