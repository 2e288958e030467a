import { monthStartPlus, type Time } from '../../basics/time';
import type { Activity } from './activity';
import { type DatedProjects, ownDataDate } from './own-project';

/** What the next progress update will cover: from the data date to the end of its month. */
export function updatePeriod(dataDate: Time): { start: Time; finish: Time } {
  return { start: dataDate, finish: monthStartPlus(dataDate, 1) };
}

/** Whether some of an activity lies in that period of its project. */
export function isInUpdatePeriod(schedule: DatedProjects, activity: Activity): boolean {
  const { start, finish } = activity;
  const dataDate = ownDataDate(schedule, activity);
  if (dataDate === null || start === null || finish === null) return false;
  const period = updatePeriod(dataDate);
  return start < period.finish && finish > period.start;
}
