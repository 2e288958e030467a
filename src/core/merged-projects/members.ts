import { remembered } from '../../basics/remembered';
import type { WorkCalendar } from '../calendar/calendar';
import type { Activity, Relationship } from '../schedule/activity';
import { byId, defaultCalendar, findActivity, ownProject, wbsTree } from '../schedule/lookups';
import type { ExternalRelationship, ProjectMember, RegisterRow, Schedule, WbsNode } from '../schedule/schedule';

/*
 * While several projects are open as one, each has a key ("p1", "p2", …), and the ids of its records begin with the
 * key and "~". What is added meanwhile has an id without a key and belongs where it stands in the WBS.
 */

export function memberId(key: string, id: string): string {
  return `${key}~${id}`;
}

export function localId(key: string, id: string): string {
  return id.startsWith(`${key}~`) ? id.slice(key.length + 1) : id;
}

export function memberKeyOf(id: string): string | null {
  const end = id.indexOf('~');
  return end < 0 ? null : id.slice(0, end);
}

/** The id that a shared record, such as a calendar, has while the project that names it is open with others. */
export function sharedId(records: readonly { id: string }[], key: string, id: string): string {
  return byId(records).has(memberId(key, id)) ? memberId(key, id) : id;
}

/** The calendar that a project has as its default, also while it is open with others. */
export function memberCalendar(schedule: Schedule, key: string | null): WorkCalendar {
  const { defaultCalendarId } = ownProject(schedule, key);
  const own = key && defaultCalendarId && sharedId(schedule.calendars, key, defaultCalendarId);
  return (own && byId(schedule.calendars).get(own)) || defaultCalendar(schedule);
}

/** A link between two members that has a row in the file of the second tells it in its id, with the ends that the row has. */
export function linkIdWithRow(row: string, ends: LinkEnds): string {
  return joining + row + textOf(ends);
}

/** The row in the file of a member that a link into it still stands for; none for one that was given other ends. */
export function rowOfLink(key: string, { id, ...link }: Relationship): string | undefined {
  const ends = textOf(link);
  const hasRow = memberKeyOf(link.successorId) === key && id.startsWith(joining) && id.endsWith(ends);
  return hasRow ? id.slice(joining.length, -ends.length) : undefined;
}

type LinkEnds = Pick<Relationship, 'predecessorId' | 'successorId'>;

const joining = 'x~';
const textOf = ({ predecessorId, successorId }: LinkEnds) => `.${predecessorId}>${successorId}`;

/** The WBS node that stands for a whole member project. */
export function memberRootId(key: string): string {
  return memberId(key, '__root');
}

/** Whether a WBS node stands for a whole member project. */
export function isMemberRoot(wbsId: string): boolean {
  return wbsId === memberRootId(memberKeyOf(wbsId) ?? '');
}

export function isMultiProject({ projects }: Schedule): boolean {
  return projects !== undefined && projects.length > 1;
}

/** The key of the member that each WBS node belongs to: that of the band it stands in. */
const wbsMembers = remembered((projects: readonly ProjectMember[]) =>
  remembered((wbs: readonly WbsNode[]): ReadonlyMap<string, string> => {
    const keys = new Set(projects.map(({ key }) => key));
    const { topDown, parentOf } = wbsTree(wbs);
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
export function wbsMember({ projects, wbs }: Schedule, wbsId: string | null): string | null {
  return (projects?.length && wbsId !== null && wbsMembers(projects)(wbs).get(wbsId)) || null;
}

/**
 * The key of the member that an activity belongs to: the band it stands in decides before what it came with, and one
 * without either belongs to the first member. Null when one project is open.
 */
export function activityMember(schedule: Schedule, { wbsId, projectId, id }: Activity): string | null {
  const { projects } = schedule;
  if (!projects?.length) return projectId ?? null;
  const known = (key: string | null | undefined) => projects.find((member) => member.key === key)?.key;
  return wbsMember(schedule, wbsId) ?? known(projectId) ?? known(memberKeyOf(id)) ?? projects[0].key;
}

/**
 * The key of the member that a row of a register is saved with: that of its activity, else the one that it came from or
 * that it names. Null when one project is open.
 */
export function rowMember(schedule: Schedule, { id, activityId, values }: RegisterRow): string | null {
  const { projects, activities } = schedule;
  if (!projects?.length) return null;
  const activity = activityId ? findActivity(activities, activityId) : undefined;
  if (activity) return activityMember(schedule, activity);
  const member =
    projects.find(({ key }) => key === memberKeyOf(id)) ?? projects.find(({ code }) => code === values.Project);
  return (member ?? projects[0]).key;
}

/** The row with the name of its activity's project, in which it then stays when it is taken off the activity. */
export function withProjectOfActivity(schedule: Schedule, row: RegisterRow): RegisterRow {
  const key = rowMember(schedule, row);
  const member = schedule.projects?.find((one) => one.key === key);
  return member ? { ...row, values: { ...row.values, Project: member.code } } : row;
}

/**
 * The projects that a link into another one may come from: the stored one that it knows, however that is called by now, else
 * those with the Project ID. A copy of a project has the same one.
 */
export function projectsOfLink(
  { predecessor, predecessorProject }: ExternalRelationship,
  others: readonly ProjectMember[],
): { projects: readonly ProjectMember[]; areKnown: boolean } {
  const known = others.filter(({ copies }) => copies.some(({ id }) => id === predecessor?.projectId));
  const areKnown = known.length > 0;
  return { projects: areKnown ? known : others.filter(({ code }) => code === predecessorProject), areKnown };
}

/** The links whose predecessors are not open, to the activities as they are now. */
export function closedLinks({ projects, externalRelationships = [] }: Schedule): ExternalRelationship[] {
  if (!projects) return externalRelationships;
  return projects.flatMap(({ key, rest }) =>
    (rest.externalRelationships ?? []).map((link) => ({ ...link, successorId: memberId(key, link.successorId) })),
  );
}

/** The Project ID of a member, which its band can change; empty when there is no such member. */
export function memberCode({ projects = [], wbs }: Schedule, key: string | undefined): string {
  const member = projects.find((one) => one.key === key);
  return member ? byId(wbs).get(memberRootId(member.key))?.code || member.code : '';
}

/** The Project ID of the project that an activity belongs to. */
export function activityProjectCode(schedule: Schedule, activity: Activity): string {
  const key = activityMember(schedule, activity);
  return schedule.projects && key !== null ? memberCode(schedule, key) : schedule.projectCode;
}

/** What tells an activity from all others that are open: its Activity ID, with the key of its member, as these may share one. */
export function activityKey(schedule: Schedule, activity: Activity): string {
  const key = schedule.projects && activityMember(schedule, activity);
  return key ? memberId(key, activity.code) : activity.code;
}

/** The Activity ID in such a key. */
export function ownCode(key: string): string {
  return localId(memberKeyOf(key) ?? '', key);
}
