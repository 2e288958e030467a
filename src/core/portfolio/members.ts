import type { Activity } from '../schedule/activity';
import { wbsTree } from '../schedule/lookups';
import { remembered } from '../schedule/remembered';
import type { ProjectMember, Schedule, WbsNode } from '../schedule/schedule';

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

/** The WBS node that stands for a whole member project. */
export function memberRootId(key: string): string {
  return memberId(key, '__root');
}

export function isMultiProject({ projects }: Schedule): boolean {
  return projects !== undefined && projects.length > 1;
}

/** The key of the member that each WBS node belongs to: that of the nearest node upwards whose id has one. */
const wbsMembers = remembered((projects: readonly ProjectMember[]) =>
  remembered((wbs: readonly WbsNode[]): ReadonlyMap<string, string> => {
    const keys = new Set(projects.map(({ key }) => key));
    const { topDown, parentOf } = wbsTree(wbs);
    const members = new Map<string, string>();
    for (const { id } of topDown) {
      const own = memberKeyOf(id);
      const above = members.get(parentOf.get(id)?.id ?? '') ?? projects[0].key;
      members.set(id, own !== null && keys.has(own) ? own : above);
    }
    return members;
  }),
);

/** The key of the member that a WBS node belongs to; null for the project itself and for a node that is not there. */
export function wbsMember({ projects, wbs }: Schedule, wbsId: string | null): string | null {
  return (projects?.length && wbsId !== null && wbsMembers(projects)(wbs).get(wbsId)) || null;
}

/** The key of the member that an activity belongs to: the band it stands in decides before what it came with. */
export function activityMember(schedule: Schedule, activity: Activity): string | null {
  return wbsMember(schedule, activity.wbsId) ?? activity.projectId ?? null;
}

/** The Project ID of the project that an activity belongs to. */
export function activityProjectCode(schedule: Schedule, activity: Activity): string {
  const key = activityMember(schedule, activity);
  if (!schedule.projects || key === null) return schedule.projectCode;
  return schedule.projects.find((member) => member.key === key)?.code ?? '';
}

/** What a stored baseline keeps an activity's dates under: its Activity ID, which members may share. */
export function baselineKey(schedule: Schedule, activity: Activity): string {
  const key = schedule.projects && activityMember(schedule, activity);
  return key ? memberId(key, activity.code) : activity.code;
}
