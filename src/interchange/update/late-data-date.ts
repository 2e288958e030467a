import { roundTo, sum } from '../../basics/numbers';
import { type Settings, sameJson } from '../../basics/unchanged';
import { type Activity, hoursDone } from '../../core/schedule/activity';
import type { Rename } from '../../core/schedule/counterparts';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { progressIn } from '../xer/imported-progress';

interface Versions {
  /** The oldest state in which P6 can know the project. */
  lastIssue: Schedule | undefined;
  file: Schedule;
  own: Schedule;
  /** Finds the activities of the project in the file. */
  idNow: Rename;
}

/**
 * The data date that was set here with what belongs to it, where that of the file is out of date; else nothing. Progress that is
 * sent to P6 moves no data date there until somebody schedules, so the file still has the old one beside the new progress.
 */
export function dataDateOfHere({ lastIssue, file, own, idNow }: Versions): Settings<Schedule> {
  if (lastIssue?.dataDate !== file.dataDate || own.dataDate === file.dataDate) return {};
  const before = byId(lastIssue.activities);
  const inFile = byId(file.activities);
  const nowOf = ({ id }: Activity) => inFile.get(idNow(id) ?? '');
  // P6 gets no progress of what it does not have.
  const inP6 = own.activities.filter((one) => before.has(one.id) || nowOf(one));
  const recorded = inP6.filter((one) => one.status !== 'not-started' && !isAsFar(one, before.get(one.id)));
  const arrived = recorded.filter((one) => isAsFar(one, nowOf(one)));
  const hasArrived = recorded.length > 0 && arrived.length * 2 >= recorded.length;
  // The last issue may have had the old date already, beside progress that this one still has.
  const { date, hoursSince } = own.keptDataDate ?? { date: file.dataDate, hoursSince: 0 };
  const common = lastIssue.activities.filter(nowOf);
  const hoursNow = hoursSince + sum(common.map((one) => hoursDone(nowOf(one)!) - hoursDone(one)));
  const fitting = hasArrived ? own.dataDate : hoursNow * 2 >= hoursSince ? date : file.dataDate;
  if (fitting === file.dataDate) return {};
  const keptDataDate = { date: fitting, hoursSince: Math.max(0, hoursNow) };
  return { ...(fitting === own.dataDate ? dataDateOf(own) : { dataDate: fitting }), keptDataDate };
}

/** The data date of a project with what belongs to it. */
export function dataDateOf({ dataDate, noStatusDate, idleStatusDate, earlierPlan }: Schedule): Settings<Schedule> {
  return { dataDate, noStatusDate, idleStatusDate, earlierPlan };
}

/** Whether both are told to be equally far, to the decimals that P6 takes. It works out most percentages by itself. */
function isAsFar(one: Activity, other: Activity | undefined): boolean {
  const told = (activity: Activity) => {
    const { actualStart, actualFinish, remainingHours, percent } = progressIn(activity);
    const measured = one.pctType === 'physical' ? roundTo(percent, 2) : null;
    return [actualStart, actualFinish, roundTo(remainingHours ?? 0, 2), measured];
  };
  return other !== undefined && sameJson(told(one), told(other));
}
