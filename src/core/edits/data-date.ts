import { isSameDay, sameHourOn, type Time } from '../../basics/time';
import { withOwn } from '../merged-projects/member-sources';
import { finishBy, movedTo, startOn } from '../schedule/day-edges';
import { followsMsProject } from '../schedule/lookups';
import { type ChosenProjects, statusDateOf } from '../schedule/own-project';
import { projectAlone, type SingleProject } from '../schedule/project-alone';
import type { Schedule } from '../schedule/schedule';
import { earlierPlanAt, recordedSoFar } from './earlier-plan';

/** The time that a day means for a project: by its own data date, or by its working hours. */
export type TimeOfDay = (project: SingleProject, day: Time) => Time;

interface Dating {
  /** Those that get the date; absent: all that are open. */
  chosen?: ChosenProjects;
  /** Absent: the date is that very time. */
  timeOf?: TimeOfDay | undefined;
  /** Whether a project goes on without a status date. */
  lacksStatusDate?: (project: SingleProject) => boolean;
}

/**
 * The schedule with a data date, which is its status date too, so that unfinished work waits for it. A plan begun here that
 * starts on that day then begins with it.
 */
export function withDataDate(
  schedule: Schedule,
  day: Time,
  { chosen = null, timeOf = (_, time) => time, lacksStatusDate = () => false }: Dating = {},
): Schedule {
  return withOwn(schedule, chosen, (_, key) => {
    const project = projectAlone(schedule, key);
    const { noStatusDate, plannedStart = null } = project;
    const dataDate = timeOf(project, day);
    const isLate = isBegunHere(project) && isSameDay(plannedStart, dataDate) && plannedStart! > dataDate;
    const begun = isLate && { plannedStart: dataDate };
    if (lacksStatusDate(project) || (project.dataDate === dataDate && !noStatusDate)) return { dataDate, ...begun };
    const earlierPlan = earlierPlanAt(schedule, key, dataDate);
    return { dataDate, ...(noStatusDate && { noStatusDate: false }), earlierPlan, ...begun };
  });
}

/** The schedule with a data date on a day. */
export function withDataDay(schedule: Schedule, day: Time): Schedule {
  return withDataDate(schedule, day, { timeOf: dataDateOn });
}

/**
 * The same with a day that the Project layout was given as the status date. In a plan that could do without one, that is the end
 * of the day, as when it is updated through it.
 */
export function withStatusDay(schedule: Schedule, day: Time): Schedule {
  return withDataDate(schedule, day, {
    timeOf: (project) => (followsMsProject(project) ? finishBy : dataDateOn)(project, day),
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
