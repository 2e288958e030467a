import type { Time } from '../../basics/time';
import { withOwn } from '../merged-projects/member-sources';
import { followsMsProject } from '../schedule/lookups';
import { type ChosenProjects, statusDateOf } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';
import { earlierPlanAt, recordedSoFar } from './earlier-plan';

/** The schedule with a data date that was set for it, or for some of the projects in it, so that unfinished work waits for it. */
export function withDataDate(schedule: Schedule, dataDate: Time, chosen: ChosenProjects = null): Schedule {
  return withOwn(schedule, chosen, (project, key) => {
    const { noStatusDate } = project;
    if (project.dataDate === dataDate && !noStatusDate) return {};
    const earlierPlan = earlierPlanAt(schedule, key, dataDate);
    return { dataDate, ...(noStatusDate && { noStatusDate: false }), earlierPlan };
  });
}

/** The schedule without a status date, which only Microsoft Project can do without: figures go on being told for the data date that it has. */
export function withoutStatusDate(schedule: Schedule): Schedule {
  if (!followsMsProject(schedule) || statusDateOf(schedule) === null) return schedule;
  return withOwn(schedule, null, (_, key) => {
    return { noStatusDate: true, idleStatusDate: undefined, earlierPlan: recordedSoFar(schedule, key) };
  });
}
