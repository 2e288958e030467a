import { type Time, utcDayStart } from '../../basics/time';
import { sameContent, withFields } from '../../basics/unchanged';
import { recordsOfResource } from '../merged-projects/same-resource';
import type { Activity } from '../schedule/activity';
import { findActivity, scheduleOptionsOf } from '../schedule/lookups';
import type { ScheduleOptions } from '../schedule/options';
import type { SingleProject } from '../schedule/project-alone';
import type { Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { changeRecord } from './change-records';
import { dataDateOn, withDataDate } from './data-date';
import { withMaxUnits } from './dated-rates';
import { withProjectDay } from './project-details';

/** The days, or times, that a planner has chosen for a scheduling run; null leaves the project's own. */
interface RunDays {
  dataDate: Time | null;
  forecastStart: Time | null;
}

const mostSuggestions = 300;

/** The project with the days of a run. Whenever one is given the result is a new value, so the run can be undone. */
export function withRunDays(schedule: Schedule, { dataDate, forecastStart }: RunDays): Schedule {
  // Leaving the date as it is shown gives no status date to a project that has none.
  const lacksStatusDate = ({ noStatusDate, dataDate: present }: SingleProject) =>
    noStatusDate === true && present !== null && [present, utcDayStart(present)].includes(dataDate!);
  const dating = { timeOf: dataDateOn, lacksStatusDate };
  const dated = dataDate === null ? schedule : { ...withDataDate(schedule, dataDate, dating) };
  return forecastStart === null ? dated : withProjectDay({ ...dated }, 'plannedStart', forecastStart);
}

/**
 * The project with other scheduling options, whose float paths end with the activity that has a typed Activity ID.
 * Projects that are open together may share that ID, so the activity stays the same while its ID is not changed.
 */
export function withScheduleOptions(schedule: Schedule, options: ScheduleOptions, endCode: string): Schedule {
  const wanted = endCode.trim().toLowerCase();
  const isWanted = (activity: Activity) => activity.code.toLowerCase() === wanted;
  const present = floatPathEnd(schedule);
  const end = present && isWanted(present) ? present : schedule.activities.find(isWanted);
  const floatPaths = options.floatPaths && { ...options.floatPaths, endActivityId: end?.id ?? null };
  const wantedOptions = { ...options, floatPaths };
  if (sameContent(scheduleOptionsOf(schedule), wantedOptions)) return schedule;
  return { ...schedule, scheduleOptions: { ...schedule.scheduleOptions, ...wantedOptions } };
}

/**
 * The project with another limit of a resource in units per working hour, from the first day on; null is no limit. It is set
 * in each of the projects that share the resource.
 */
export function withResourceLimit(schedule: Schedule, resourceId: string, limit: number | null): Schedule {
  const records = recordsOfResource(schedule, resourceId);
  return records.reduce((changed, { id }) => changeRecord(changed, 'resources', id, limitedTo(limit)), schedule);
}

function limitedTo(limit: number | null) {
  return (resource: Resource): Resource => {
    const limited = withMaxUnits(resource, limit);
    // The limits of dated rates would hide this one.
    const rates = resource.rates?.map(({ maxUnitsPerHour: _dated, ...rate }) => rate);
    return rates ? withFields(limited, { rates }) : limited;
  };
}

/** The activity that the project's float paths end with. */
export function floatPathEnd({ activities, scheduleOptions }: Schedule): Activity | undefined {
  const id = scheduleOptions?.floatPaths?.endActivityId;
  return id ? findActivity(activities, id) : undefined;
}

/** The first activities that float paths are likely to end with: finish milestones and those on the longest path. */
export function floatPathEndSuggestions(activities: readonly Activity[]): Activity[] {
  const found: Activity[] = [];
  for (const activity of activities) {
    if (activity.type === 'finish-milestone' || activity.longestPath) found.push(activity);
    if (found.length === mostSuggestions) break;
  }
  return found;
}
