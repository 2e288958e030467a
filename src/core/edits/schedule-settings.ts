import { isSameDay, sameHourOn, type Time } from '../../basics/time';
import { sameContent, withFields } from '../../basics/unchanged';
import { withOwn } from '../merged-projects/member-sources';
import { recordsOfResource } from '../merged-projects/same-resource';
import type { Activity } from '../schedule/activity';
import { finishBy, movedTo, startOn } from '../schedule/day-edges';
import { findActivity, followsMsProject, scheduleOptionsOf } from '../schedule/lookups';
import type { ScheduleOptions } from '../schedule/options';
import { projectAlone, type SingleProject } from '../schedule/project-alone';
import type { Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { changeRecord } from './change-records';
import { datedSettings, type TimeOfDay } from './data-date';
import { withMaxUnits } from './dated-rates';

/** The days that a planner has chosen for a scheduling run; null leaves the project's own. */
interface RunDays {
  dataDate: Time | null;
  forecastStart: Time | null;
}

const mostSuggestions = 300;

/** The project with the days of a run. Whenever one is given the result is a new value, so the run can be undone. */
export function withRunDays(schedule: Schedule, { dataDate, forecastStart }: RunDays): Schedule {
  // Leaving the day as it is shown gives no status date to a project that has none.
  const isAsShown = (project: SingleProject) => project.noStatusDate && isSameDay(project.dataDate, dataDate);
  const dated = dataDate === null ? schedule : { ...withDayOfEach(schedule, dataDate, dataDateOn, isAsShown) };
  if (forecastStart === null) return dated;
  const begun = (_: unknown, key: string | null) => ({
    plannedStart: startOn(projectAlone(schedule, key), forecastStart),
  });
  return { ...withOwn(dated, null, begun) };
}

/**
 * The project with a day that the Project layout was given as its status date. In a plan that could do without one, that is
 * the end of the day, as when it is updated through it.
 */
export function withStatusDay(schedule: Schedule, day: Time): Schedule {
  return withDayOfEach(schedule, day, (project) => (followsMsProject(project) ? finishBy : dataDateOn)(project, day));
}

/** The project with its data date, which is its status date too, on a day. */
export function withDataDay(schedule: Schedule, day: Time): Schedule {
  return withDayOfEach(schedule, day, dataDateOn);
}

/** A day as the data date of each open project. A plan begun here that starts then begins with it. */
function withDayOfEach(
  schedule: Schedule,
  day: Time,
  timeOf: TimeOfDay,
  lacksStatusDate: (project: SingleProject) => boolean | undefined = () => false,
): Schedule {
  return withOwn(schedule, null, (_, key) => {
    const project = projectAlone(schedule, key);
    const dataDate = timeOf(project, day);
    const { plannedStart = null } = project;
    const isLate = isBegunHere(project) && isSameDay(plannedStart, dataDate) && plannedStart! > dataDate;
    return {
      ...(lacksStatusDate(project) ? { dataDate } : datedSettings(schedule, key, dataDate)),
      ...(isLate && { plannedStart: dataDate }),
    };
  });
}

/**
 * The data date of a project on a day. Its hour stays: P6 mostly has it at midnight. In a plan that was begun here, it mostly
 * stands where the day begins.
 */
export function dataDateOn(project: SingleProject, day: Time): Time {
  const { dataDate } = project;
  return dataDate === null || isBegunHere(project)
    ? movedTo(startOn, project, day, dataDate)
    : sameHourOn(day, dataDate);
}

/** Whether a project has come from no other program. */
function isBegunHere({ sourceFormat }: Partial<Schedule>): boolean {
  return sourceFormat === undefined;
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
