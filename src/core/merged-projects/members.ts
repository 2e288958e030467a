import type { Activity } from '../schedule/activity';
import { byId, findActivity } from '../schedule/lookups';
import { localId, memberId, memberKeyOf, memberRootId } from '../schedule/member-ids';
import { hasIdOf } from '../schedule/names-in-files';
import { activityMember, type InProject } from '../schedule/own-project';
import type { ExternalRelationship, ProjectMember, RegisterRow, Schedule } from '../schedule/schedule';
import { memberTables } from './member-sources';

export function isMultiProject({ projects }: Schedule): boolean {
  return projects !== undefined && projects.length > 1;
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
 * those with the Project ID, which copies may share, else those whose files have it.
 */
export function projectsOfLink(
  { predecessor, predecessorProject }: ExternalRelationship,
  others: readonly ProjectMember[],
): { projects: readonly ProjectMember[]; areKnown: boolean } {
  const known = others.filter(({ copies }) => copies.some(({ id }) => id === predecessor?.projectId));
  if (known.length > 0) return { projects: known, areKnown: true };
  const named = others.filter(({ code }) => code === predecessorProject);
  const isCalledSoInFile = ({ code, name, rest }: ProjectMember) =>
    hasIdOf(
      { ...rest, ...memberTables.get(rest), projectCode: code, projectName: name },
      { projectCode: predecessorProject },
    );
  return { projects: named.length > 0 ? named : others.filter(isCalledSoInFile), areKnown: false };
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

/** A path of the WBS in small letters, without the Project ID, with which it begins while several projects are open. */
export function pathInProject(path: string, projectCode: string): string {
  const [whole, project] = [path, `${projectCode}.`].map((text) => text.toLowerCase());
  return `${whole}.`.startsWith(project) ? whole.slice(project.length) : whole;
}

/** What tells the project of an activity behind its ID, " (B)", beside one of another project; empty beside its own. */
export function projectNote(schedule: Schedule, activity: Activity, beside: InProject): string {
  const isOwn = activityMember(schedule, activity) === activityMember(schedule, beside);
  return isOwn ? '' : ` (${activityProjectCode(schedule, activity)})`;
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
