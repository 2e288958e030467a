import { roundTo } from '../../basics/numbers';
import type { Activity } from '../schedule/activity';
import { fieldsWith } from '../schedule/activity-fields';
import { percentByDuration } from '../schedule/percent-complete';

/** An activity as it was copied, as the project has it today, and as the copy has it. */
type States = Readonly<Record<'was' | 'now' | 'copy', Activity>>;

/** How far work is. These only fit together. */
const progressFields = [
  'status',
  'percentComplete',
  'remainingDurationHours',
  'actualStart',
  'actualFinish',
  'suspendDate',
  'resumeDate',
] as const satisfies (keyof Activity)[];

const dates: ReadonlySet<string> = new Set(fieldsWith('dated'));

/** Whether the two need not be asked for the value of a field, as it follows from others. */
export function isSettled(field: string, states: States): boolean {
  const { now, copy } = states;
  if (dates.has(field)) return copy.taskMode !== 'manual';
  if (field === 'remainingDurationHours' && [now, copy].every(isAllLeft)) return true;
  return (progressFields as readonly string[]).includes(field) && hasMovedOn(states);
}

const isAllLeft = ({ remainingDurationHours: left, originalDurationHours: hours }: Activity) => left === hours;

/** Whether the copy has left alone how far work is that has begun or ended in the project since. */
function hasMovedOn({ was, now, copy }: States): boolean {
  return copy.status === was.status && now.status !== was.status;
}

/** An activity that both have changed, with the progress of the one that has begun or ended the work. */
export function withProgressOfOne(states: States, joined: Activity): Activity {
  const { was, now, copy } = states;
  const hasChanged = (side: Activity) =>
    [...progressFields, 'originalDurationHours' as const].some(
      (field) => (side[field] ?? null) !== (was[field] ?? null),
    );
  if (!hasChanged(now) || !hasChanged(copy)) return joined;
  const isOfProject = hasMovedOn(states);
  if (!isOfProject && copy.status === was.status) return { ...joined, percentComplete: percentByDuration(joined) };
  const { remainingDurationHours: left, originalDurationHours: hours, ...one } = isOfProject ? now : copy;
  const progress = Object.fromEntries(
    progressFields.map((field) => [field, (one as Partial<Activity>)[field] ?? null]),
  );
  // Of work that the other one has made longer, the same share is left.
  const rest = left && hours ? roundTo((left / hours) * (joined.originalDurationHours ?? hours), 6) : left;
  return { ...joined, ...progress, remainingDurationHours: rest };
}
