import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import type { Activity } from './activity';
import { memberCalendar } from './lookups';
import { activityMember, type InProject, memberActivities } from './own-project';
import type { ProjectMember, Schedule } from './schedule';
import { mergedListFields } from './shared-lists';

/** A project that is not several which are open as one: what is said of it as a whole is true of it. */
export type SingleProject = Schedule & { projects?: undefined };

/**
 * One of the open projects as if it were open alone, with its own settings and default calendar. Its activities, and the lists
 * that all share, have their present ids. Without a key that is open, it is the first.
 */
export function projectAlone(schedule: Schedule, key: string | null): SingleProject {
  const { projects } = schedule;
  if (!projects?.length) return schedule as SingleProject;
  const member = projects.find((one) => one.key === key) ?? projects[0];
  return entryOf(projectsAlone(schedule), member, () => taken(schedule, member));
}

/** The same of the project that an activity belongs to. */
export function ownProjectAlone(schedule: Schedule, activity: InProject): SingleProject {
  return projectAlone(schedule, activityMember(schedule, activity));
}

/** All open projects, each as if it were open alone. */
export function eachAlone(schedule: Schedule): readonly SingleProject[] {
  return schedule.projects?.length
    ? schedule.projects.map(({ key }) => projectAlone(schedule, key))
    : [schedule as SingleProject];
}

/** What is worked out of a project, such as when its days begin, is remembered by its value. */
const projectsAlone = remembered((_: Schedule) => new Map<ProjectMember, SingleProject>());

const listsOfAll = ['wbs', 'relationships', 'assignments', 'registers', ...mergedListFields] as const;

function taken(schedule: Schedule, { key, code, name, rest }: ProjectMember): SingleProject {
  const lists = Object.fromEntries(listsOfAll.flatMap((list) => (schedule[list] ? [[list, schedule[list]]] : [])));
  return {
    ...rest,
    ...lists,
    projectCode: code,
    projectName: name,
    activities: memberActivities(schedule, key) as Activity[],
    defaultCalendarId: memberCalendar(schedule, key).id,
  } as SingleProject;
}
