import { remembered } from '../../basics/remembered';
import { linksInto } from '../schedule/activity-records';
import type { Schedule } from '../schedule/schedule';
import { scheduleProject } from './schedule-project';

/** The links that set the dates of an activity, in the order of the project. */
export function drivingLinksInto(schedule: Schedule, activityId: string) {
  return linksInto(withDrivingMarks(schedule), activityId).filter(({ driving }) => driving);
}

/** Files hold no such marks: until the project is scheduled, they are those that a run would write. */
const withDrivingMarks = remembered((schedule: Schedule): Schedule => {
  if (schedule.relationships.some(({ driving }) => driving !== undefined)) return schedule;
  try {
    return { ...schedule, relationships: scheduleProject(schedule).schedule.relationships };
  } catch {
    // A loop in the logic or a calendar without work; a run of the planner's own will say so.
    return schedule;
  }
});
