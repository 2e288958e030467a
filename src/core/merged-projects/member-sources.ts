import { type Settings, withSettings } from '../../basics/unchanged';
import { type ChosenProjects, datesOfAll } from '../schedule/own-project';
import type { ProjectMember, Schedule } from '../schedule/schedule';
import { type FileTables, fileTablesOf } from '../schedule/xer-source';

/**
 * The tables of the members that are open, by what else was set aside of them. They would otherwise be copied with every save
 * of the page's state.
 */
export const memberTables = new WeakMap<ProjectMember['rest'], FileTables>();

/** A member with some of what was set aside of it changed. Its tables go with it. */
export function withRest(member: ProjectMember, change: Settings<Schedule>): ProjectMember {
  const rest = withSettings<ProjectMember['rest']>(member.rest, change);
  if (rest === member.rest) return member;
  memberTables.set(rest, memberTables.get(member.rest) ?? {});
  return { ...member, rest };
}

/** A project as another window has edited it, with the tables of files that only this one has. */
export function withTablesOf(own: Schedule, edited: Schedule): Schedule {
  const known = new Map(own.projects?.map(({ key, rest }) => [key, memberTables.get(rest) ?? {}]));
  for (const { key, rest } of edited.projects ?? []) memberTables.set(rest, known.get(key) ?? {});
  return { ...edited, ...fileTablesOf(own) };
}

/** What is set for a project: the same for each, or by what it has and the key that it is open under. */
type OwnSettings = Settings<Schedule> | ((project: Partial<Schedule>, key: string | null) => Settings<Schedule>);

/** Sets what belongs to single projects. One that is open alone gets it in any case. */
export function withOwn(schedule: Schedule, chosen: ChosenProjects, settings: OwnSettings): Schedule {
  const settingsFor = typeof settings === 'function' ? settings : () => settings;
  const { projects } = schedule;
  if (!projects?.length) return withSettings(schedule, settingsFor(schedule, null));
  const members = projects.map((member) =>
    chosen && !chosen.has(member.key) ? member : withRest(member, settingsFor(member.rest, member.key)),
  );
  if (members.every((member, place) => member === projects[place])) return schedule;
  return withSettings({ ...schedule, projects: members }, datesOfAll(members));
}
