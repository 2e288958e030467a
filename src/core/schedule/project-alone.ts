import { remembered } from '../../basics/remembered';
import type { Activity } from './activity';
import { memberCalendar } from './lookups';
import { activityMember, type InProject, memberActivities } from './own-project';
import type { ProjectMember, Schedule } from './schedule';
import { mergedListFields } from './shared-lists';

/** What is one project, and not several that are open as one: what is said of it as a whole is true of it. */
export type Single<Project> = Project & { projects?: undefined };

export type SingleProject = Single<Schedule>;

/**
 * One of the open projects as if it were open alone, with its own settings and default calendar. Its activities, and the lists
 * that all share, have their present ids; what its settings name has those of its own. Without a key that is open, it is the
 * first.
 */
export function projectAlone(schedule: Schedule, key: string | null): SingleProject {
  if (!schedule.projects?.length) return schedule as SingleProject;
  return projectsAlone(schedule).get(key ?? '') ?? eachAlone(schedule)[0];
}

/** The same of the project that an activity belongs to. */
export function ownProjectAlone(schedule: Schedule, activity: InProject): SingleProject {
  return projectAlone(schedule, activityMember(schedule, activity));
}

/** All open projects, each as if it were open alone. */
export function eachAlone(schedule: Schedule): readonly SingleProject[] {
  return schedule.projects?.length ? [...projectsAlone(schedule).values()] : [schedule as SingleProject];
}

/** By their keys. What is worked out of a project, such as when its days begin, is remembered by its value. */
const projectsAlone = remembered(
  (schedule: Schedule): ReadonlyMap<string, SingleProject> =>
    new Map(schedule.projects!.map((member) => [member.key, takenFrom(schedule, member)])),
);

const listsOfAll = ['wbs', 'relationships', 'assignments', 'registers', ...mergedListFields] as const;

function takenFrom(schedule: Schedule, { key, code, name, rest }: ProjectMember): SingleProject {
  const lists = Object.fromEntries(listsOfAll.flatMap((list) => (schedule[list] ? [[list, schedule[list]]] : [])));
  return {
    ...rest,
    ...lists,
    projectCode: code,
    projectName: name,
    dataDate: rest.dataDate ?? null,
    activities: memberActivities(schedule, key) as Activity[],
    defaultCalendarId: memberCalendar(schedule, key).id,
  } as SingleProject;
}
