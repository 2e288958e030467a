import type { Time } from '../../basics/time';
import type { Settings } from '../../basics/unchanged';
import { withOwn } from '../merged-projects/member-sources';
import { followsMsProject } from '../schedule/lookups';
import { type ChosenProjects, memberProject, statusDateOf } from '../schedule/own-project';
import { projectAlone, type SingleProject } from '../schedule/project-alone';
import type { Schedule } from '../schedule/schedule';
import { earlierPlanAt, recordedSoFar } from './earlier-plan';

/** What a day means for a project: the time that goes by its own data date, or by its working hours. */
export type TimeOfDay = (project: SingleProject, day: Time) => Time;

/**
 * The schedule with a data date that was set for it, or for some of the projects in it, so that unfinished work waits for it. Of
 * a day, each makes its own time.
 */
export function withDataDate(
  schedule: Schedule,
  day: Time,
  chosen: ChosenProjects = null,
  timeOf: TimeOfDay = (_, time) => time,
): Schedule {
  return withOwn(schedule, chosen, (_, key) => datedSettings(schedule, key, timeOf(projectAlone(schedule, key), day)));
}

/** What is set for a project that goes by a data date from now on. */
export function datedSettings(schedule: Schedule, key: string | null, dataDate: Time): Settings<Schedule> {
  const project = memberProject(schedule, key);
  const { noStatusDate } = project;
  if (project.dataDate === dataDate && !noStatusDate) return {};
  const earlierPlan = earlierPlanAt(schedule, key, dataDate);
  return { dataDate, ...(noStatusDate && { noStatusDate: false }), earlierPlan };
}

/** The schedule without a status date, which only Microsoft Project can do without: figures go on being told for the data date that it has. */
export function withoutStatusDate(schedule: Schedule): Schedule {
  if (!followsMsProject(schedule) || statusDateOf(schedule) === null) return schedule;
  return withOwn(schedule, null, (_, key) => {
    return { noStatusDate: true, idleStatusDate: undefined, earlierPlan: recordedSoFar(schedule, key) };
  });
}
