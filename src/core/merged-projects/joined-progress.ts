import { roundTo } from '../../basics/numbers';
import type { Activity } from '../schedule/activity';
import { percentByDuration } from '../schedule/percent-complete';
import { type Assignment, withoutBuckets } from '../schedule/resources';

/** A record as it was copied, as the project has it today, and as the copy has it. */
type States<Item> = Readonly<Record<'was' | 'now' | 'copy', Item>>;

/** What is to be minded of a record that both have changed, as some of its fields only fit together. */
interface JoinedWork {
  /** Whether the two need not be asked for the value of a field, as it follows from others. */
  isSettled: (field: string) => boolean;
  /** The joined record with values that fit together. */
  fitted: (joined: never) => object;
}

/** The same for a record of some list; null where its fields are each a thing of their own. */
export function joinedWork(list: string, states: States<unknown>): JoinedWork | null {
  if (list === 'activities') return joinedActivity(states as States<Activity>);
  return list === 'assignments' ? joinedAssignment(states as States<Assignment>) : null;
}

function joinedActivity(states: States<Activity>): JoinedWork {
  return {
    isSettled: (field) => isSettled(field, states),
    fitted: (joined: Activity) => withProgressOfOne(states, withFinishOfStart(states, joined)),
  };
}

/** Where one has done some of the work and the other has planned it anew, the same share of that is left. */
function joinedAssignment({ was, now, copy }: States<Assignment>): JoinedWork | null {
  const [isOfProject, isOfCopy] = [now, copy].map(({ actualQty }) => actualQty !== was.actualQty);
  if (isOfProject === isOfCopy) return null;
  const [done, planned] = isOfProject ? [now, copy] : [copy, now];
  const share = was.remainingQty ? done.remainingQty / was.remainingQty : 1;
  const left = (field: 'remainingQty' | 'remainingCost') =>
    planned[field] === was[field] ? done[field] : roundTo(planned[field] * share, 6);
  return {
    isSettled: (field) => field === 'remainingQty' || field === 'remainingCost',
    fitted: (joined: Assignment) => {
      const fitted = { ...joined, remainingQty: left('remainingQty'), remainingCost: left('remainingCost') };
      // The units of the periods are those that were left.
      return fitted.remainingQty === joined.remainingQty ? fitted : withoutBuckets(fitted);
    },
  };
}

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

function isSettled(field: string, states: States<Activity>): boolean {
  const { now, copy } = states;
  // Whoever plans by hand gives a start and a duration, or what comes to the same.
  if (field === 'finish' || (field === 'start' && copy.taskMode !== 'manual')) return true;
  if (field === 'remainingDurationHours' && [now, copy].every(isAllLeft)) return true;
  return (progressFields as readonly string[]).includes(field) && hasMovedOn(states);
}

const isAllLeft = ({ remainingDurationHours: left, originalDurationHours: hours }: Activity) => left === hours;

/** Whether the copy has left alone how far work is that has begun or ended in the project since. */
function hasMovedOn({ was, now, copy }: States<Activity>): boolean {
  return copy.status === was.status && now.status !== was.status;
}

/** An activity that has been moved in the project, with the finish that it has there. How long it lasts may still be another. */
function withFinishOfStart({ was, now, copy }: States<Activity>, joined: Activity): Activity {
  return now.start !== was.start && copy.start === was.start ? { ...joined, finish: now.finish } : joined;
}

/** An activity that both have changed, with the progress of the one that has begun or ended the work. */
function withProgressOfOne(states: States<Activity>, joined: Activity): Activity {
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
