import { counted } from '../../../src/basics/texts';
import { type Time, toDateTimeInput } from '../../../src/basics/time';
import type { P6Connection } from '../../../src/interchange/team/connections';
import { parseXerDate } from '../../../src/interchange/xer/rows';
import { P6Failure } from '../failure';
import { patience } from '../reach';
import { type P6Record, readRecords } from './read-records';
import { signIn } from './session';

/** What P6 is told about the progress of one activity. Null takes a date away there. */
export interface ProgressRow {
  /** The Activity ID. */
  code: string;
  actualStart: Time | null;
  actualFinish: Time | null;
  /** Working hours; null when nothing is known of them. */
  remainingHours: number | null;
  /** 0 to 100. */
  percent: number;
}

const batchLength = 100;

const fields =
  'Id,Type,ActualStartDate,ActualFinishDate,RemainingDuration,PhysicalPercentComplete,PercentCompleteType'.split(',');

/**
 * Tells P6 the progress of a project's activities. Only what differs there is sent, and `updated` counts these
 * activities; `skipped` are the Activity IDs that P6 does not know.
 */
export async function sendProgress(
  connection: P6Connection,
  projectObjectId: string,
  rows: readonly ProgressRow[],
): Promise<{ updated: number; skipped: string[] }> {
  const p6 = await signIn(connection);
  try {
    const { projectMs: patienceMs } = patience;
    const filter = `ProjectObjectId:eq:${projectObjectId}`;
    const activities = await readRecords(p6, 'activity', fields, { filter, patienceMs });
    const known = new Map(activities.map((activity) => [String(activity.Id), activity]));
    const whole = wholePercentage(activities);
    const skipped = rows.filter(({ code }) => !known.has(code)).map(({ code }) => code);
    const changes = rows.flatMap((row) => {
      const activity = known.get(row.code);
      return (activity && changeOf(row, activity, whole)) ?? [];
    });
    for (let sent = 0; sent < changes.length; sent += batchLength) {
      const json = changes.slice(sent, sent + batchLength);
      await p6.ask('take progress', '/activity', { method: 'PUT', json, patienceMs }).catch((error) => {
        if (!(error instanceof P6Failure) || sent === 0) throw error;
        const taken = `P6 has taken the progress of ${sent} of ${counted(changes.length, 'activity')}.`;
        throw new P6Failure(`${taken} ${error.sentence}`, error.hint);
      });
    }
    return { updated: changes.length, skipped };
  } finally {
    await p6.signOut();
  }
}

/** What stands for 100%. P6 counts percentages from 0 to 1; should one be larger, they go to 100. */
function wholePercentage(activities: readonly P6Record[]): 1 | 100 {
  return activities.some(({ PhysicalPercentComplete }) => Number(PhysicalPercentComplete) > 1) ? 100 : 1;
}

/** What P6 is to change of an activity; nothing when it has all of this progress. */
function changeOf(row: ProgressRow, activity: P6Record, whole: 1 | 100): P6Record | undefined {
  // P6 works them out from other activities.
  if (activity.Type === 'Level of Effort' || activity.Type === 'WBS Summary') return undefined;
  const changes: P6Record = {};
  const putDate = (field: string, time: Time | null) => {
    if (parseXerDate(String(activity[field] ?? '')) !== time) changes[field] = time === null ? null : p6Date(time);
  };
  const putNumber = (field: string, value: number, leastDifference: number) => {
    const old = activity[field] ?? Number.NaN;
    if (!(Math.abs(Number(old) - value) < leastDifference)) changes[field] = value;
  };
  // Of a milestone, planners tell P6 a single date; it sets the rest by itself.
  if (activity.Type !== 'Finish Milestone') putDate('ActualStartDate', row.actualStart);
  if (activity.Type !== 'Start Milestone') putDate('ActualFinishDate', row.actualFinish);
  if (row.remainingHours !== null) putNumber('RemainingDuration', row.remainingHours, 0.01);
  const isMilestone = activity.Type === 'Start Milestone' || activity.Type === 'Finish Milestone';
  // P6 works out the other kinds of percentage.
  if (!isMilestone && activity.PercentCompleteType === 'Physical') {
    putNumber('PhysicalPercentComplete', (row.percent / 100) * whole, 0.0001 * whole);
  }
  return Object.keys(changes).length > 0 ? { ObjectId: Number(activity.ObjectId), ...changes } : undefined;
}

function p6Date(time: Time): string {
  return `${toDateTimeInput(time)}:00`;
}
