import { groupedBy } from '../../basics/grouping';
import { remembered, rememberedTogether } from '../../basics/remembered';
import { latest, type Time } from '../../basics/time';
import { makeTree } from '../../basics/tree';
import { changedFields } from '../../basics/unchanged';
import type { Activity } from './activity';
import { memberKeyOf, memberRootId } from './member-ids';
import type { BaselineInfo, ProjectMember, Schedule, WbsNode } from './schedule';

/*
 * What holds for an activity is told by its own project, also while that is open as one with others: the whole has what is
 * true of all of them, such as the latest data date.
 */

/** An activity as far as it matters to which project it belongs. */
export type InProject = { [Field in 'id' | 'wbsId' | 'projectId']?: Activity[Field] | undefined };

/** What tells to which project an activity belongs. */
export interface OpenProjects {
  projects?: Schedule['projects'];
  wbs?: Schedule['wbs'] | undefined;
}

/** The projects that something is done for, by the keys that they are open under; null is all that are open. */
export type ChosenProjects = ReadonlySet<string | null> | null;

const membersByKey = remembered((projects: readonly ProjectMember[]) => new Map(projects.map((one) => [one.key, one])));

/** The key of the member that each WBS node belongs to: that of the band it stands in. */
const wbsMembers = remembered((projects: readonly ProjectMember[]) =>
  remembered((wbs: readonly WbsNode[]): ReadonlyMap<string, string> => {
    const keys = membersByKey(projects);
    const { topDown, parentOf } = makeTree(wbs, () => 0);
    const members = new Map<string, string>();
    for (const { id } of topDown) {
      const own = memberKeyOf(id);
      const above = members.get(parentOf.get(id)?.id ?? '');
      const decides = own !== null && keys.has(own) && (above === undefined || id === memberRootId(own));
      members.set(id, decides ? own : (above ?? projects[0].key));
    }
    return members;
  }),
);

/** The key of the member that a WBS node belongs to; null for the project itself and for a node that is not there. */
export function wbsMember({ projects, wbs }: OpenProjects, wbsId: string | null | undefined): string | null {
  return (projects?.length && wbs && wbsId && wbsMembers(projects)(wbs).get(wbsId)) || null;
}

/**
 * The key of the member that an activity belongs to: the band it stands in decides before what it came with, and one
 * without either belongs to the first member. Null when one project is open.
 */
export function activityMember(schedule: OpenProjects, { wbsId, projectId, id = '' }: InProject): string | null {
  const { projects } = schedule;
  if (!projects?.length) return projectId ?? null;
  const known = (key: string | null | undefined) => (key != null && membersByKey(projects).has(key) ? key : undefined);
  return wbsMember(schedule, wbsId) ?? known(projectId) ?? known(memberKeyOf(id)) ?? projects[0].key;
}

/** The keys of the projects that some activities belong to. */
export function membersOf(schedule: Schedule, activityIds: Iterable<string>): ReadonlySet<string | null> {
  const ids = new Set(activityIds);
  const some = schedule.activities.filter(({ id }) => ids.has(id));
  return new Set(some.map((activity) => activityMember(schedule, activity)));
}

/** The key of the project by whose days some activities together are counted: theirs, or the first among theirs. */
export function firstMember(schedule: OpenProjects, activities: Iterable<InProject>): string | undefined {
  const { projects } = schedule;
  if (!projects?.length) return undefined;
  const members = new Set(Array.from(activities, (activity) => activityMember(schedule, activity)));
  return projects.find(({ key }) => members.has(key))?.key;
}

/** The activities of the project that a key names. */
export function memberActivities(schedule: Schedule, key: string | null): readonly Activity[] {
  const { activities, projects, wbs } = schedule;
  return projects?.length ? (activitiesByMember(activities, projects, wbs).get(key) ?? []) : activities;
}

const activitiesByMember = rememberedTogether(
  (activities: readonly Activity[], projects: ProjectMember[], wbs: WbsNode[]) =>
    groupedBy(activities, (activity) => activityMember({ projects, wbs }, activity)),
);

/** The fields of the project that a key names; where one project is open, its own. */
export function memberProject<Project extends OpenProjects>(
  schedule: Project,
  key: string | null | undefined,
): Project | ProjectMember['rest'] {
  return (key && schedule.projects && membersByKey(schedule.projects).get(key)?.rest) || schedule;
}

/** The fields of the projects that are open, each as it has them for itself. */
export function openProjects(schedule: Schedule, chosen: ChosenProjects = null): Partial<Schedule>[] {
  const { projects } = schedule;
  if (!projects?.length) return [schedule];
  return projects.flatMap(({ key, rest }) => (!chosen || chosen.has(key) ? rest : []));
}

/** The fields of the project that an activity belongs to. */
export function ownProject<Project extends OpenProjects>(
  schedule: Project,
  activity: InProject,
): Project | ProjectMember['rest'] {
  return schedule.projects?.length ? memberProject(schedule, activityMember(schedule, activity)) : schedule;
}

/** Whether the same projects are open, and what they have for themselves differs in nothing but some fields. */
export function projectsDifferOnlyIn(
  fields: ReadonlySet<keyof Schedule>,
  { projects: before = [] }: Schedule,
  { projects: after = [] }: Schedule,
): boolean {
  const isSame = ({ key, code, rest }: ProjectMember, place: number) =>
    key === after[place].key &&
    code === after[place].code &&
    (rest === after[place].rest || changedFields(rest, after[place].rest).every((field) => fields.has(field)));
  return before === after || (before.length === after.length && before.every(isSame));
}

/** What says by which dates the work of a project goes. */
export type DatedProjects = OpenProjects & Pick<Schedule, 'dataDate' | 'noStatusDate' | 'idleStatusDate'>;

/** The data date that an activity goes by. */
export function ownDataDate(schedule: DatedProjects, activity: InProject): Time | null {
  return ownProject(schedule, activity).dataDate ?? null;
}

/** Whether the unfinished work on an activity waits for its data date. */
export function waitsForDataDate(schedule: DatedProjects, activity: InProject): boolean {
  return !ownProject(schedule, activity).noStatusDate;
}

/** The baseline that an activity is held against, where somebody has assigned one. */
export function ownBaseline(schedule: Partial<Schedule>, activity: InProject): BaselineInfo | undefined {
  return ownProject(schedule, activity).baselineInfo;
}

/** By which dates several projects go that are open as one: the latest data date, and a status date if any has one. */
export function datesOfAll(members: readonly ProjectMember[]) {
  return {
    dataDate: latest(members.map(({ rest: { dataDate = null } }) => dataDate)),
    noStatusDate: members.every(({ rest }) => rest.noStatusDate) || undefined,
  };
}

/** The status date of a project, which mostly is its data date; null where it has none. */
export function statusDateOf({ dataDate = null, noStatusDate, idleStatusDate }: Partial<DatedProjects>): Time | null {
  return noStatusDate && !idleStatusDate ? null : dataDate;
}

/** Whether projects that are open as one go by several data dates, or status dates. */
export function datesDiffer(
  { projects = [] }: OpenProjects,
  dateOf = ({ dataDate = null }: Partial<Schedule>) => dataDate,
): boolean {
  return new Set(projects.map(({ rest }) => dateOf(rest))).size > 1;
}
