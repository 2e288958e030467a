import { roundTo } from '../../../src/basics/numbers';
import { counted } from '../../../src/basics/texts';
import { type Time, toDateTimeInput } from '../../../src/basics/time';
import type { P6Connection, SentProgress } from '../../../src/interchange/team/connections';
import { settled } from '../../../src/interchange/update/settle';
import type { Progress } from '../../../src/interchange/xer/imported-progress';
import { parseXerDate } from '../../../src/interchange/xer/rows';
import { P6Failure } from '../failure';
import { patience } from '../reach';
import { type P6Record, readRecords } from './read-records';
import { signIn } from './session';

/** What P6 is told about the progress of one activity. Null takes a date away there. */
export interface ProgressRow extends Progress {
  /** The Activity ID. */
  code: string;
  /** What P6 had when the planner last knew. Without it, the row goes out whatever P6 has by now. */
  known?: Progress;
}

const batchLength = 100;

const fields =
  'Id,Type,ActualStartDate,ActualFinishDate,RemainingDuration,PhysicalPercentComplete,PercentCompleteType'.split(',');

/**
 * Tells P6 the progress of a project's activities, but for those that somebody has changed there since. Only what differs
 * in P6 is sent. `onTaken` hears, part by part, of the rows that P6 has by then.
 */
export async function sendProgress(
  connection: P6Connection,
  projectObjectId: string,
  rows: readonly ProgressRow[],
  onTaken: (rows: ProgressRow[]) => Promise<void> = async () => {},
): Promise<SentProgress> {
  const p6 = await signIn(connection);
  try {
    const { projectMs: patienceMs } = patience;
    const filter = `ProjectObjectId:eq:${projectObjectId}`;
    const activities = await readRecords(p6, 'activity', fields, { filter, patienceMs });
    const { changes, taken, skipped, changedInP6 } = compared(rows, activities);
    await onTaken(taken);
    for (let sent = 0; sent < changes.length; sent += batchLength) {
      const batch = changes.slice(sent, sent + batchLength);
      const json = batch.map(({ change }) => change);
      await p6.ask('take progress', '/activity', { method: 'PUT', json, patienceMs }).catch((error) => {
        if (!(error instanceof P6Failure) || sent === 0) throw error;
        const arrived = `P6 has taken the progress of ${sent} of ${counted(changes.length, 'activity')}.`;
        throw new P6Failure(`${arrived} ${error.sentence}`, error.hint);
      });
      await onTaken(batch.map(({ row }) => row));
    }
    return { updated: changes.length, skipped, ...(changedInP6.length > 0 && { changedInP6 }) };
  } finally {
    await p6.signOut();
  }
}

/** Sorts the rows by what is to be done about each. */
function compared(rows: readonly ProgressRow[], activities: readonly P6Record[]) {
  const byCode = new Map(activities.map((activity) => [String(activity.Id), activity]));
  const whole = wholePercentage(activities);
  const changes: { row: ProgressRow; change: P6Record }[] = [];
  /** Those that P6 has already, though the planner did not know. */
  const taken: ProgressRow[] = [];
  const skipped: string[] = [];
  const changedInP6: string[] = [];
  for (const row of rows) {
    const activity = byCode.get(row.code);
    if (!activity) {
      skipped.push(row.code);
      continue;
    }
    const inP6 = progressInP6(activity, whole);
    const [now, own, known] = [inP6, row, row.known ?? inP6].map((one) => toldOf(activity, one, inP6, whole));
    // They say something only together: of work that was begun here and finished there, no mixture would be true.
    const [older, newer, wanted] = [known, now, own].map((told) => JSON.stringify(told));
    const isNews = !row.known || older !== wanted;
    if (newer === wanted) {
      if (isNews) taken.push(row);
    } else if (settled(older, newer, wanted) === wanted) {
      const news = Object.entries(own).filter(([field, value]) => value !== now[field]);
      changes.push({ row, change: { ObjectId: Number(activity.ObjectId), ...Object.fromEntries(news) } });
    } else if (isNews) {
      changedInP6.push(row.code);
    }
  }
  return { changes, taken, skipped, changedInP6 };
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
function toldOf(activity: P6Record, progress: Progress, inP6: Progress, whole: 1 | 100): P6Record {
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
