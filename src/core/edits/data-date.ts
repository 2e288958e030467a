import type { Time } from '../../basics/time';
import { withSettings } from '../../basics/unchanged';
import { withRest } from '../merged-projects/member-sources';
import { followsMsProject } from '../schedule/lookups';
import { statusDateOf } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';
import { earlierPlanAt } from './earlier-plan';

/**
 * The schedule with a data date that was set for it, so that unfinished work waits for it. Projects that are open as one
 * each get it too, as each is saved with its own.
 */
export function withDataDate(schedule: Schedule, dataDate: Time): Schedule {
  const { projects } = schedule;
  const isKnownTo = (project: Partial<Schedule>) => project.dataDate === dataDate && !project.noStatusDate;
  if (isKnownTo(schedule) && (projects ?? []).every(({ rest }) => isKnownTo(rest))) return schedule;
  const setIn = ({ noStatusDate }: Partial<Schedule>) => ({ dataDate, ...(noStatusDate && { noStatusDate: false }) });
  const dated = { ...schedule, ...setIn(schedule) };
  if (!projects?.length) return withSettings(dated, { earlierPlan: earlierPlanAt(schedule, null, dataDate) });
  const members = projects.map((member) =>
    withRest(member, { ...setIn(member.rest), earlierPlan: earlierPlanAt(schedule, member.key, dataDate) }),
  );
  return { ...dated, projects: members };
}

/** The schedule without a status date, which only Microsoft Project can do without: figures go on being told for the data date that it has. */
export function withoutStatusDate(schedule: Schedule): Schedule {
  if (!followsMsProject(schedule) || statusDateOf(schedule) === null) return schedule;
  const cleared = { noStatusDate: true, idleStatusDate: undefined, earlierPlan: undefined };
  const dateless = withSettings(schedule, cleared);
  const { projects } = schedule;
  return projects ? { ...dateless, projects: projects.map((member) => withRest(member, cleared)) } : dateless;
}
