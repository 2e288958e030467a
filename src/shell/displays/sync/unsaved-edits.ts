import { withDifference } from '../../../core/schedule/difference';
import type { Schedule } from '../../../core/schedule/schedule';
import type { UnsavedEdits } from './messages';

const kept: UnsavedEdits[] = [];

/** Keeps what a display window still knows of a session that ended before all of it had been autosaved. */
export function keepUnsavedEdits(unsaved: UnsavedEdits): void {
  kept.push(unsaved);
}

/** The project of the last session, as it was at the very end. */
export function withUnsavedEdits(schedule: Schedule): Schedule {
  const edits = kept.flatMap(({ projectId, edits }) => (projectId === schedule.projectId ? edits : []));
  return edits.reduce(withDifference, schedule);
}
