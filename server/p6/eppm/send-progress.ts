import { roundTo } from '../../../src/basics/numbers';
import { counted } from '../../../src/basics/texts';
import { type Time, toDateTimeInput } from '../../../src/basics/time';
import { sameJson } from '../../../src/basics/unchanged';
import type { P6Connection, SentProgress } from '../../../src/interchange/team/connections';
import { settledWhole } from '../../../src/interchange/update/settle';
import type { Progress } from '../../../src/interchange/xer/imported-progress';
import { parseXerDate } from '../../../src/interchange/xer/rows';
import { P6Failure } from '../failure';
import { patience } from '../reach';
import { type P6Record, readRecords } from './read-records';
import { signIn } from './session';

/** What P6 is told about the progress of one activity. Null takes a date away there. */
export interface ProgressRow extends Progress {
  /** The activity's `ObjectId`, if it came from P6. */
  id?: string;
  /** The Activity ID. */
  code: string;
  /** What P6 had at the import. Without it, the row goes out whatever P6 has by now. */
  known?: Progress;
}

/** What P6 has been told of an activity since the import. */
export interface Told {
  progress: Progress;
  /** By the planner whose progress goes out now. */
  isOwn: boolean;
}

interface Telling {
  /** By `ObjectId`, the latest last. */
  told: ReadonlyMap<string, Told[]>;
  /** Hears, part by part, what P6 has taken. */
  note: (taken: ReadonlyMap<string, Progress>) => Promise<void>;
}

const firstTelling: Telling = { told: new Map(), note: async () => {} };

const batchLength = 100;

const fields =
  'Id,Type,ActualStartDate,ActualFinishDate,RemainingDuration,PhysicalPercentComplete,PercentCompleteType'.split(',');

/**
 * Tells P6 the progress of a project's activities, but for those that somebody has changed there since. Only what differs
 * in P6 is sent.
 */
export async function sendProgress(
  connection: P6Connection,
  projectObjectId: string,
  rows: readonly ProgressRow[],
  { told, note } = firstTelling,
): Promise<SentProgress> {
  const p6 = await signIn(connection);
  try {
    const { projectMs: patienceMs } = patience;
    const filter = `ProjectObjectId:eq:${projectObjectId}`;
    const activities = await readRecords(p6, 'activity', fields, { filter, patienceMs });
    const { changes, taken, skipped, changedInP6 } = compared(rows, activities, told);
    await note(taken);
    for (let sent = 0; sent < changes.length; sent += batchLength) {
      const batch = changes.slice(sent, sent + batchLength);
      const json = batch.map(({ change }) => change);
      await p6.ask('take progress', '/activity', { method: 'PUT', json, patienceMs }).catch((error) => {
        if (!(error instanceof P6Failure) || sent === 0) throw error;
        const arrived = `P6 has taken the progress of ${sent} of ${counted(changes.length, 'activity')}.`;
        throw new P6Failure(`${arrived} ${error.sentence}`, error.hint);
      });
      await note(new Map(batch.map(({ id, progress }) => [id, progress])));
    }
    return { updated: changes.length, skipped, ...(changedInP6.length > 0 && { changedInP6 }) };
  } finally {
    await p6.signOut();
  }
}

/** Sorts the rows by what is to be done about each. */
function compared(rows: readonly ProgressRow[], activities: readonly P6Record[], told: Telling['told']) {
  const activityOf = finderOf(rows, activities);
  const whole = wholePercentage(activities);
  const changes: { id: string; progress: Progress; change: P6Record }[] = [];
  /** What P6 has already, though the planner did not know. */
  const taken = new Map<string, Progress>();
  const skipped: string[] = [];
  const changedInP6: string[] = [];
  for (const row of rows) {
    const activity = activityOf(row);
    if (!activity) {
      skipped.push(row.code);
      continue;
    }
    const { id: _, code, known, ...progress } = row;
    const id = String(activity.ObjectId);
    // Nothing is new about most.
    if (!told.has(id) && sameJson(progress, known)) continue;
    const inP6 = progressInP6(activity, whole);
    const fieldsOf = (one: Progress) => p6Fields(activity, one, inP6, whole);
    const [now, wanted] = [fieldsOf(inP6), fieldsOf(progress)];
    const since = (known && told.get(id)) ?? [];
    const before = [{ progress: known ?? inP6, isOwn: false }, ...since];
    const states = before.map((one) => ({ state: fieldsOf(one.progress), isOwn: one.isOwn }));
    const fate = fateOf(wanted, now, states);
    if (fate === 'taken') taken.set(id, progress);
    if (fate === 'left out') changedInP6.push(code);
    if (fate === 'sent') {
      const news = Object.entries(wanted).filter(([field, value]) => value !== now[field]);
      changes.push({ id, progress, change: { ObjectId: Number(id), ...Object.fromEntries(news) } });
    }
  }
  return { changes, taken, skipped, changedInP6 };
}

/** What becomes of progress, from what P6 has now and from all that it had before: at the import, and by what it was told. */
function fateOf(
  wanted: P6Record,
  now: P6Record,
  before: readonly { state: P6Record; isOwn: boolean }[],
): 'no news' | 'taken' | 'sent' | 'left out' {
  const last = before.at(-1)!.state;
  const knowsLast = before.length === 1 || before.some(({ state, isOwn }) => isOwn && sameJson(state, last));
  const isLast = sameJson(wanted, last);
  if (sameJson(wanted, now)) return isLast && knowsLast ? 'no news' : 'taken';
  if (isLast) return 'no news';
  // An earlier state was taken back here, or this copy of the project is older than what a colleague has told since.
  const mayBeOld = !knowsLast && before.some(({ state }) => sameJson(wanted, state));
  return !mayBeOld && settledWhole(last, now, wanted) === wanted ? 'sent' : 'left out';
}

/** Finds activities by what stays when they are renumbered, and by their Activity ID those that got to P6 in a file. */
function finderOf(rows: readonly ProgressRow[], activities: readonly P6Record[]) {
  const byId = new Map(activities.map((activity) => [String(activity.ObjectId), activity]));
  const ids = new Set(rows.map(({ id }) => id));
  const others = activities.filter(({ ObjectId }) => !ids.has(String(ObjectId)));
  const byCode = new Map(others.map((activity) => [String(activity.Id), activity]));
  return ({ id = '', code }: ProgressRow) => byId.get(id) ?? byCode.get(code);
}

/** What stands for 100%. P6 counts percentages from 0 to 1; should one be larger, they go to 100. */
function wholePercentage(activities: readonly P6Record[]): 1 | 100 {
  return activities.some(({ PhysicalPercentComplete }) => Number(PhysicalPercentComplete) > 1) ? 100 : 1;
}

function progressInP6(activity: P6Record, whole: 1 | 100): Progress {
  const dateIn = (field: string) => parseXerDate(String(activity[field] ?? ''));
  return {
    actualStart: dateIn('ActualStartDate'),
    actualFinish: dateIn('ActualFinishDate'),
    remainingHours: activity.RemainingDuration == null ? null : Number(activity.RemainingDuration),
    percent: (Number(activity.PhysicalPercentComplete ?? 0) / whole) * 100,
  };
}

/** What planners tell P6 of the progress of such an activity, as P6 writes it. */
function p6Fields(activity: P6Record, progress: Progress, inP6: Progress, whole: 1 | 100): P6Record {
  const { Type, PercentCompleteType } = activity;
  // P6 works them out from other activities.
  if (Type === 'Level of Effort' || Type === 'WBS Summary') return {};
  const isMilestone = Type === 'Start Milestone' || Type === 'Finish Milestone';
  const remaining = progress.remainingHours ?? inP6.remainingHours;
  return {
    // Of a milestone, planners tell P6 a single date; it sets the rest by itself.
    ...(Type !== 'Finish Milestone' && { ActualStartDate: p6Date(progress.actualStart) }),
    ...(Type !== 'Start Milestone' && { ActualFinishDate: p6Date(progress.actualFinish) }),
    RemainingDuration: remaining === null ? null : roundTo(remaining, 2),
    // P6 works out the other kinds of percentage.
    ...(!isMilestone &&
      PercentCompleteType === 'Physical' && {
        PhysicalPercentComplete: roundTo((progress.percent / 100) * whole, 4),
      }),
  };
}

function p6Date(time: Time | null): string | null {
  return time === null ? null : `${toDateTimeInput(time)}:00`;
}
