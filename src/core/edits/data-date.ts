import { dateAt, timeWritten } from '../../basics/dates';
import { isSameDay, latest, sameHourOn, type Time, utcDayStart } from '../../basics/time';
import { withOwn } from '../merged-projects/member-sources';
import { endDayOrTime, isAtEdge, movedTo, startOn, statusOn } from '../schedule/day-edges';
import { followsMsProject } from '../schedule/lookups';
import { type ChosenProjects, statusDateOf } from '../schedule/own-project';
import { eachAlone, projectAlone, type SingleProject } from '../schedule/project-alone';
import type { Schedule } from '../schedule/schedule';
import { earlierPlanAt, recordedSoFar } from './earlier-plan';

/** The time that a day means for a project: by its own data date, or by its working hours. */
export type TimeOfDay = (project: SingleProject, day: Time) => Time;

interface Dating {
  /** Those that get the date; absent: all that are open. */
  chosen?: ChosenProjects;
  /** For a date that is a day. Absent: it is that very time, also at midnight. */
  timeOf?: TimeOfDay | undefined;
  /** Whether a project goes on without a status date. */
  lacksStatusDate?: (project: SingleProject) => boolean;
}

/**
 * The schedule with a data date, which is its status date too, so that unfinished work waits for it. A plan begun here that
 * starts later on that day then begins with it, unless that is when the day's work begins.
 */
export function withDataDate(
  schedule: Schedule,
  date: Time,
  { chosen = null, timeOf, lacksStatusDate = () => false }: Dating = {},
): Schedule {
  return withOwn(schedule, chosen, (_, key) => {
    const project = projectAlone(schedule, key);
    const { noStatusDate, plannedStart = null } = project;
    const dataDate = timeOf ? timeWritten(dateAt(date), (day) => timeOf(project, day)) : date;
    const isLater = isBegunHere(project) && isSameDay(plannedStart, dataDate) && plannedStart! > dataDate;
    const begun = isLater && plannedStart !== startOn(project, dataDate) && { plannedStart: dataDate };
    if (lacksStatusDate(project) || (project.dataDate === dataDate && !noStatusDate)) return { dataDate, ...begun };
    const earlierPlan = earlierPlanAt(schedule, key, dataDate);
    return { dataDate, ...(noStatusDate && { noStatusDate: false }), earlierPlan, ...begun };
  });
}

/** The schedule with a data date on a day, or at an hour of it. */
export function withDataDay(schedule: Schedule, date: Time): Schedule {
  return withDataDate(schedule, date, { timeOf: dataDateOn });
}

/**
 * The same with what the Project layout was given as the status date. In a plan that could do without one, a day is taken up to
 * its end, as when the plan is updated through it.
 */
export function withStatusDay(schedule: Schedule, date: Time): Schedule {
  return withDataDate(schedule, date, {
    timeOf: (project, day) => (followsMsProject(project) ? statusOn : dataDateOn)(project, day),
  });
}

/**
 * The latest data date of open projects as a field shows it: a day, but for an hour that somebody has set. Where not all have that,
 * it is the day alone, which leaves to each its own hour.
 */
export function shownDataDate(schedule: Schedule, chosen: ChosenProjects = null): Time | null {
  return commonDate(shownDataDates(schedule, chosen));
}

/** The same for each project. */
export function shownDataDates(schedule: Schedule, chosen: ChosenProjects = null): (Time | null)[] {
  const projects = chosen ? Array.from(chosen, (key) => projectAlone(schedule, key)) : eachAlone(schedule);
  return projects.map((project) => dayAtStart(project, shownAsStatus(project)));
}

/** The same as the Project layout has it, where the day of a status date is its end. Null where no project has one. */
export function shownStatusDate(schedule: Schedule): Time | null {
  return statusDateOf(schedule) && commonDate(eachAlone(schedule).map(shownAsStatus));
}

function shownAsStatus(project: SingleProject): Time | null {
  const { dataDate } = project;
  if (!takesStatusDays(project)) return dayAtStart(project, dataDate);
  return endDayOrTime(dataDate, (day) => statusOn(project, day));
}

/** Whether the day of a status date is its end. */
function takesStatusDays(project: SingleProject): boolean {
  return followsMsProject(project) && statusDateOf(project) !== null;
}

function dayAtStart(project: SingleProject, date: Time | null): Time | null {
  return date !== null && isAtEdge(startOn, project, date) ? utcDayStart(date) : date;
}

function commonDate(dates: readonly (Time | null)[]): Time | null {
  const last = latest(dates);
  return last === null || dates.every((date) => date === last) ? last : utcDayStart(last);
}

/**
 * The data date of a project on a day. Its hour stays: P6 mostly has it at midnight. In a plan that was begun here, it mostly
 * stands where the day begins; a status date that is the end of its day becomes that of the other.
 */
export function dataDateOn(project: SingleProject, day: Time): Time {
  const { dataDate } = project;
  if (dataDate !== null && takesStatusDays(project) && dataDate === statusOn(project, dataDate))
    return statusOn(project, day);
  return dataDate === null || isBegunHere(project)
    ? movedTo(startOn, project, day, dataDate)
    : sameHourOn(day, dataDate);
}

/** Whether a project has come from no other program. */
function isBegunHere({ sourceFormat }: SingleProject): boolean {
  return sourceFormat === undefined;
}

/**
 * The schedule without a status date, which only projects by the rules of Microsoft Project can do without: figures go on being
 * told for the data date that they have.
 */
export function withoutStatusDate(schedule: Schedule): Schedule {
  return withOwn(schedule, null, (project, key) => {
    if (!followsMsProject(project) || statusDateOf(project) === null) return {};
    return { noStatusDate: true, idleStatusDate: undefined, earlierPlan: recordedSoFar(schedule, key) };
  });
}
