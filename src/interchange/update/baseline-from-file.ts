import { withBaseline, withInForceStored } from '../../core/edits/baselines';
import type { Activity } from '../../core/schedule/activity';
import { type Agreed, agreementOn } from '../../core/schedule/baselines';
import { counterparts, lastingNumber } from '../../core/schedule/counterparts';
import { memberActivities, memberProject } from '../../core/schedule/own-project';
import type { BaselineInfo, Schedule } from '../../core/schedule/schedule';
import { projectOfIssue } from './project-of-issue';

interface FileBaseline {
  schedule: Schedule;
  /** The project that is held against it now, on its own. */
  project: Schedule;
  info: BaselineInfo;
  /** How many activities only the file has. */
  dropped: number;
}

/** Has a project held against the dates of another issue of it. Others that are open with it keep their own baselines. */
export function assignBaselineByCode(open: Schedule, other: Schedule): FileBaseline {
  const { key, schedule: current } = projectOfIssue(open, other);
  const matches = counterparts(current, other);
  const stillThere = counterparts(other, current);
  const dropped = other.activities.filter(({ id, type }) => !stillThere.has(id) && type !== 'wbs-summary');
  const idOf = ({ id }: Activity) => (lastingNumber(current, other) === 'id' ? id : null);
  const info = {
    name: `${other.projectCode} – ${other.projectName}`,
    dataDate: other.dataDate,
    leftOver: agreementOn(dropped.map((one) => ({ id: idOf(one), code: one.code, ...datesOf(one) }))),
  };
  // Taken out of the whole, its activities stay in their order, under ids of their own.
  const agreed = new Map(
    memberActivities(open, key).map(({ id }, place) => [id, matches.get(current.activities[place].id)]),
  );
  const datesFor = ({ id }: Activity) => {
    const match = agreed.get(id);
    return match ? datesOf(match) : null;
  };
  const concerned = new Set([key]);
  const schedule = withBaseline(withInForceStored(open, concerned), info, datesFor, concerned);
  const assigned = memberProject(schedule, key).baselineInfo!;
  return { schedule, project: current, info: assigned, dropped: dropped.length };
}

function datesOf(activity: Activity): Agreed {
  const { actualStart, start, baselineStart, actualFinish, finish, baselineFinish } = activity;
  return { start: actualStart ?? start ?? baselineStart, finish: actualFinish ?? finish ?? baselineFinish };
}
