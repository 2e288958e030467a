import type { Activity, Relationship } from '../schedule/activity';
import { defaultCalendar } from '../schedule/lookups';
import type { ProjectMember, RegisterKind, RegisterRow, Schedule, WbsNode, XerTables } from '../schedule/schedule';
import type { Time } from '../schedule/time';
import { memberId, memberRootId } from './members';
import { combineRecords, type Translate, withReferences } from './shared-records';

/** A project to be opened together with others, or taken out again, with its place in the storage. */
export interface MemberSchedule {
  dbId: string | null;
  version: number | null;
  schedule: Schedule;
}

/**
 * The imported tables of the members that are open, by what else was set aside of them. They are as large as the
 * projects themselves and would otherwise be copied with every save of the page's state.
 */
export const memberSourceCache = new WeakMap<ProjectMember['rest'], XerTables>();

/** Several projects as one: each is a band of the WBS, and links between them are links like any other. */
export function mergeProjects(projects: readonly MemberSchedule[]): Schedule {
  if (projects.length === 0) throw new Error('No projects to open.');
  const ids = activityIdsByCode(projects);
  const members = projects.map((project, index) => makeMember(project, `p${index + 1}`, ids));
  const { lists, translators } = combineRecords(members);
  const calendars = lists.calendars ?? [];
  const defaultCalendarId =
    members
      .map(({ rest }, m) => rest.defaultCalendarId && translators[m]('calendars', rest.defaultCalendarId))
      .find(Boolean) || null;
  const merged: Schedule = {
    projectId: 'multi',
    projectCode: members.map(({ code }) => code).join(' + '),
    projectName: `${members.length} projects`,
    dataDate: latestDataDate(members),
    activities: [],
    wbs: [],
    relationships: [],
    assignments: [],
    resources: [],
    registers: {},
    ...lists,
    calendars,
    defaultCalendarId,
    projects: members,
  };
  const { scheduleOptions } = members[0].rest;
  if (scheduleOptions) merged.scheduleOptions = scheduleOptions;
  const usualCalendar = defaultCalendar(merged).id;
  for (const [m, { schedule }] of projects.entries()) {
    addMember(merged, schedule, members[m], m, translators[m], usualCalendar);
  }
  addExternalLinks(merged, projects, ids);
  return merged;
}

export function latestDataDate(members: readonly ProjectMember[]): Time | null {
  return members.reduce<Time | null>((latest, { rest: { dataDate = null } }) => {
    return dataDate !== null && (latest === null || dataDate > latest) ? dataDate : latest;
  }, null);
}

const codeKey = (projectCode: string, activityCode: string) => `${projectCode}|${activityCode}`;

/** Where links from other projects find their predecessors: the new ids by Project ID and Activity ID. */
function activityIdsByCode(projects: readonly MemberSchedule[]): ReadonlyMap<string, string> {
  const ids = new Map<string, string>();
  projects.forEach(({ schedule: { projectCode, activities } }, m) => {
    for (const { code, id } of activities) ids.set(codeKey(projectCode, code), memberId(`p${m + 1}`, id));
  });
  return ids;
}

function makeMember(
  { dbId, version, schedule }: MemberSchedule,
  key: string,
  ids: ReadonlyMap<string, string>,
): ProjectMember {
  const { activities, wbs, relationships, assignments, registers, sourceXer, externalRelationships, ...others } =
    schedule;
  const rest: ProjectMember['rest'] = { ...others, sourceXer: null };
  // The links that lead to nothing open stay aside; the others become links of the merged schedule.
  const closed = externalRelationships?.filter(
    (link) => !ids.has(codeKey(link.predecessorProject, link.predecessorCode)),
  );
  if (closed) rest.externalRelationships = closed;
  if (sourceXer) memberSourceCache.set(rest, sourceXer);
  return { key, dbId, version, code: schedule.projectCode, name: schedule.projectName, rest };
}

function addMember(
  merged: Schedule,
  schedule: Schedule,
  { key, code, name }: ProjectMember,
  index: number,
  translate: Translate,
  usualCalendar: string,
): void {
  const root = memberRootId(key);
  const own = (id: string) => memberId(key, id);
  const band: WbsNode = { id: root, parentId: null, code, name, seq: index, obsId: schedule.obsId ?? null };
  if (schedule.originalBudget !== undefined) band.originalBudget = schedule.originalBudget;
  merged.wbs.push(withReferences('wbs', band, translate));
  for (const node of schedule.wbs) {
    const parentId = node.parentId === null ? root : own(node.parentId);
    merged.wbs.push({ ...withReferences('wbs', node, translate), id: own(node.id), parentId });
  }

  // Activities on the project's default calendar stay on it when another one is the default of all.
  const ownDefault = translate('calendars', defaultCalendar(schedule).id);
  const unnamedCalendar = schedule.calendars.length === 0 || ownDefault === usualCalendar ? null : ownDefault;
  for (const activity of schedule.activities) {
    const placed: Activity = {
      ...withReferences('activities', activity, translate),
      id: own(activity.id),
      projectId: key,
      wbsId: activity.wbsId === null ? root : own(activity.wbsId),
    };
    placed.calendarId ??= unnamedCalendar;
    merged.activities.push(placed);
  }
  for (const link of schedule.relationships) {
    const { id, predecessorId, successorId } = link;
    merged.relationships.push({
      ...link,
      id: own(id),
      predecessorId: own(predecessorId),
      successorId: own(successorId),
    });
  }
  for (const assignment of schedule.assignments) {
    const { id, activityId } = assignment;
    merged.assignments.push({
      ...withReferences('assignments', assignment, translate),
      id: own(id),
      activityId: own(activityId),
    });
  }
  for (const [kind, rows] of Object.entries(schedule.registers ?? {}) as [RegisterKind, RegisterRow[]][]) {
    const placed = rows.map((row) => ({ ...withRowIds(row, own, own, own), values: { ...row.values, Project: code } }));
    merged.registers![kind] = [...(merged.registers![kind] ?? []), ...placed];
  }
}

/** Gives the id that a record has on the other side. */
type Rename = (id: string) => string;

/** A row of a register with other ids for itself and for the activities and WBS nodes that it names. */
export function withRowIds(row: RegisterRow, id: Rename, activityId: Rename, wbsId: Rename): RegisterRow {
  const renamed = { ...row, id: id(row.id), activityId: row.activityId && activityId(row.activityId) };
  if (!row.links) return renamed;
  const { activities, wbs } = row.links;
  const links = { ...(activities && { activities: activities.map(activityId) }), ...(wbs && { wbs: wbs.map(wbsId) }) };
  return { ...renamed, links };
}

function addExternalLinks(
  merged: Schedule,
  projects: readonly MemberSchedule[],
  ids: ReadonlyMap<string, string>,
): void {
  const used = new Set<string>();
  projects.forEach(({ schedule }, m) => {
    for (const link of schedule.externalRelationships ?? []) {
      const { predecessorProject, predecessorCode, type, lagHours } = link;
      const predecessorId = ids.get(codeKey(predecessorProject, predecessorCode));
      if (predecessorId === undefined) continue;
      const successorId = memberId(`p${m + 1}`, link.successorId);
      const id = freeId(`x~${predecessorProject}.${predecessorCode}>${successorId}`, used);
      merged.relationships.push({ id, predecessorId, successorId, type, lagHours } satisfies Relationship);
    }
  });
}

/** An id, with a number behind it when it is used already, which it then is. */
export function freeId(wanted: string, used: Set<string>): string {
  let id = wanted;
  for (let number = 2; used.has(id); number++) id = `${wanted}-${number}`;
  used.add(id);
  return id;
}
