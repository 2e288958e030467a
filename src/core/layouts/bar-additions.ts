import { makeId } from '../../basics/ids';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import type { Schedule } from '../schedule/schedule';
import type { Curtain, CustomBar, TextAttachment } from './layout';

/** A custom bar to start from: the second baseline along the bottom of every row. */
export function newCustomBar(): CustomBar {
  const look = { color: '#8b5cf6', row: 'bottom' } as const;
  return { id: makeId('bar'), name: 'Baseline 2', show: true, timescale: 'bl2', filter: '', ...look };
}

/** A curtain over the week from the data date, or from today when there is none. */
export function newCurtain(schedule: Schedule | null, now: Time): Curtain {
  const start = baseDay(schedule, now);
  return { id: makeId('curtain'), start, finish: start + 7 * dayMs, color: '#d4a017', label: '', show: true };
}

/** A note at the data date, or at today when there is none. It belongs to the open project. */
export function newNote(schedule: Schedule | null, activityId: string | null, now: Time): TextAttachment {
  const date = baseDay(schedule, now);
  return { id: makeId('text'), date, ...pinnedTo(schedule, activityId), text: 'Note', color: '#0b2545', show: true };
}

/** What puts a note on the row of an activity, whose id means something only within its project. */
export function pinnedTo(
  schedule: Schedule | null,
  activityId: string | null,
): Pick<TextAttachment, 'activityId' | 'projectId'> {
  return schedule ? { activityId, projectId: ownerId(schedule) } : { activityId: null };
}

/** The notes that were written in a project, and those that belong to none. */
export function notesOf(schedule: Schedule | null, notes: readonly TextAttachment[] = []): TextAttachment[] {
  const owner = schedule && ownerId(schedule);
  return notes.filter(({ projectId }) => projectId === undefined || projectId === owner);
}

/** Projects that are open together have one id whichever they are, so their own ids tell them apart. */
function ownerId({ projectId, projects }: Schedule): string {
  return projects?.map(({ rest }) => rest.projectId).join('+') ?? projectId;
}

function baseDay(schedule: Schedule | null, now: Time): Time {
  return utcDayStart(schedule?.dataDate ?? now);
}
