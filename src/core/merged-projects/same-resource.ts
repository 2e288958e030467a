import { entryOf } from '../../basics/grouping';
import { remembered, rememberedTogether } from '../../basics/remembered';
import type { WorkCalendar } from '../calendar/calendar';
import type { Activity } from '../schedule/activity';
import { assignmentsByResource, byId, defaultCalendar, followsMsProject, memberCalendar } from '../schedule/lookups';
import { activityMember, firstMember } from '../schedule/own-project';
import type { Assignment, Resource } from '../schedule/resources';
import type { ProjectMember, Schedule } from '../schedule/schedule';
import { combineRecords } from './combine-records';
import { memberCode } from './members';

/*
 * Projects that are open together share crews, of which each has a record of its own with its own prices. But nobody can be
 * in two places at once: work is held against what the one resource can give.
 */

/**
 * Whether two records are one resource: projects that are open together call it by the same ID and name, whatever its price,
 * limit or calendar.
 */
export function sameResource(schedule: Schedule, id: string, otherId: string): boolean {
  return firstRecordId(schedule, id) === firstRecordId(schedule, otherId);
}

/** The record that stands for the resource that a record belongs to: that of the first project which has it. */
export function firstRecordId(schedule: Schedule, id: string): string {
  return sharedBy(schedule).get(id)?.[0].id ?? id;
}

/** All records of the resource that one of them belongs to, the first one first; none where that is not there. */
export function recordsOfResource(schedule: Schedule, id: string): readonly Resource[] {
  const shared = sharedBy(schedule).get(id);
  if (shared) return shared;
  const only = byId(schedule.resources).get(id);
  return only ? [only] : [];
}

/** All that a resource is assigned to, in whatever project. */
export function assignmentsOfResource(schedule: Schedule, id: string): readonly Assignment[] {
  const assigned = assignmentsByResource(schedule.assignments);
  return joinedLists(...recordsOfResource(schedule, id).map((record) => assigned.get(record.id) ?? none));
}

/** The calendar that a resource works by: its own, or that of the project in which it has work. */
export function calendarOfResource(schedule: Schedule, { id, calendarId }: Resource): WorkCalendar {
  const own = byId(schedule.calendars).get(calendarId ?? '');
  if (own || !schedule.projects?.length) return own ?? defaultCalendar(schedule);
  const activities = byId(schedule.activities);
  const work = assignmentsOfResource(schedule, id).flatMap(({ activityId }) => activities.get(activityId) ?? []);
  return memberCalendar(schedule, firstMember(schedule, work) ?? null);
}

const none: readonly Assignment[] = [];

const joinedLists = rememberedTogether((...lists: (readonly Assignment[])[]) =>
  lists.length === 1 ? lists[0] : lists.flat(),
);

/** The resources by one record of each: that which work on an activity goes by, else the first. */
export function distinctResources(schedule: Schedule, activity?: Activity): readonly Resource[] {
  if (!hasSeveralRecords(schedule)) return schedule.resources;
  const { resources, projects } = schedule;
  const key = activity ? activityMember(schedule, activity)! : '';
  return entryOf(distinctRecords(resources, projects!), key, () => {
    const isOwn = isOwnOf(projects!, key);
    const standsFor = (records: readonly Resource[]) => records.find(isOwn) ?? records[0];
    return resources.filter((resource) => standsFor(recordsOfResource(schedule, resource.id)) === resource);
  });
}

/** The same for a choice of those who work there; whoever does already stays by the record that the work goes by. */
export function offeredResources(
  schedule: Schedule,
  activity: Activity,
  presentIds: readonly string[],
): readonly Resource[] {
  const usual = distinctResources(schedule, activity);
  const known = byId(schedule.resources);
  const others = presentIds.filter((id) => known.has(id) && !byId(usual).has(id));
  if (others.length === 0) return usual;
  return usual.map((one) => known.get(others.find((id) => sameResource(schedule, id, one.id)) ?? one.id)!);
}

/** Whether open projects have records of their own of one resource. A list of records then has to tell whose each is. */
export function hasSeveralRecords(schedule: Schedule): boolean {
  return sharedBy(schedule).size > 0;
}

/** The Project IDs of the open projects that go by a record. */
export function projectsOfRecord(schedule: Schedule, { id }: Resource): string {
  const { projects = [] } = schedule;
  const keys = ownersIn(projects).get(id) ?? projects.map(({ key }) => key);
  return keys.map((key) => memberCode(schedule, key)).join(', ');
}

/** The record of a resource that work on an activity goes by: that of its own project, if this has one. */
export function ownRecordId(schedule: Schedule, activity: Activity, id: string): string {
  const shared = sharedBy(schedule).get(id);
  return shared?.find(isOwnOf(schedule.projects!, activityMember(schedule, activity)!))?.id ?? id;
}

/** The resources that the project of an activity has itself. */
export function ownResources(schedule: Schedule, activity: Activity): readonly Resource[] {
  const { resources, projects } = schedule;
  return projects?.length ? resources.filter(isOwnOf(projects, activityMember(schedule, activity)!)) : resources;
}

/** What was added while the projects are together belongs to all of them. */
function isOwnOf(projects: readonly ProjectMember[], key: string): (resource: Resource) => boolean {
  const owners = ownersIn(projects);
  return ({ id }) => owners.get(id)?.includes(key) ?? true;
}

/** The keys of the projects that brought a record, by its id in the common list. */
const ownersIn = remembered((projects: readonly ProjectMember[]): ReadonlyMap<string, readonly string[]> => {
  const owners = new Map<string, string[]>();
  const { translators } = combineRecords(projects);
  for (const [m, { key, rest }] of projects.entries()) {
    for (const { id } of rest.resources ?? []) {
      entryOf(owners, translators[m]('resources', id), () => []).push(key);
    }
  }
  return owners;
});

/** A resource as some of the projects know it. */
interface Known {
  code: string;
  name: string;
  /** In all of them, codes are the initials of whoever bears the name. */
  hasInitials: boolean;
  projects: readonly string[];
}

type Records = ReadonlyMap<string, readonly Resource[]>;

/** The records of resources that have several, by the id of each. */
const sharedRecords = rememberedTogether(
  (resources: readonly Resource[], projects: readonly ProjectMember[]): Records => {
    const owners = ownersIn(projects);
    const withInitials = new Set(projects.flatMap(({ key, rest }) => (followsMsProject(rest) ? key : [])));
    const found = new Map<string, (Known & { records: Resource[] })[]>();
    const shared = new Map<string, readonly Resource[]>();
    for (const resource of resources) {
      const { id, code, name } = resource;
      const own = owners.get(id);
      if (!own) continue;
      const known: Known = { code, name, hasInitials: own.every((key) => withInitials.has(key)), projects: own };
      const namesakes = entryOf(found, name || code, () => []);
      const same = namesakes.find((one) => isSame(one, known));
      if (!same) {
        namesakes.push({ ...known, records: [resource] });
        continue;
      }
      same.records.push(resource);
      same.projects = [...same.projects, ...own];
      for (const record of same.records) shared.set(record.id, same.records);
    }
    return shared;
  },
);

/** Two whom one project calls alike are two all the same. */
function isSame(one: Known, other: Known): boolean {
  const hasSameId = one.code === other.code || (one.hasInitials && other.hasInitials);
  return hasSameId && one.name === other.name && !one.projects.some((key) => other.projects.includes(key));
}

const noneShared: Records = new Map();

function sharedBy({ resources, projects }: Schedule): Records {
  return projects?.length ? sharedRecords(resources, projects) : noneShared;
}

/** By the key of the project whose records go first, if there is one. */
const distinctRecords = rememberedTogether(
  (_resources: readonly Resource[], _projects: readonly ProjectMember[]) => new Map<string, readonly Resource[]>(),
);
