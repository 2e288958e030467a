import { type Settings, withSettings } from '../../basics/unchanged';
import type { ProjectMember, Schedule, XerTables } from '../schedule/schedule';

/**
 * The imported tables of the members that are open, by what else was set aside of them. They are as large as the
 * projects themselves and would otherwise be copied with every save of the page's state.
 */
export const memberSourceCache = new WeakMap<ProjectMember['rest'], XerTables>();

/** A member with some of what was set aside of it changed. Its imported tables go with it. */
export function withRest(member: ProjectMember, change: Settings<Schedule>): ProjectMember {
  const rest = withSettings<ProjectMember['rest']>(member.rest, change);
  if (rest === member.rest) return member;
  const sourceXer = memberSourceCache.get(member.rest);
  if (sourceXer) memberSourceCache.set(rest, sourceXer);
  return { ...member, rest };
}
