import { entryOf } from '../../basics/grouping';
import { freeId } from '../../basics/ids';
import { eachInSteps, resultOf, type Steps } from '../../basics/steps';
import { counted } from '../../basics/texts';
import type { Activity } from '../schedule/activity';
import { accountOf } from '../schedule/cost-accounts';
import { latestDataDate } from '../schedule/data-dates';
import { activityCalendar, byId, defaultCalendar } from '../schedule/lookups';
import type {
  ExternalRelationship,
  ProjectMember,
  RegisterKind,
  RegisterRow,
  Schedule,
  StoredCopy,
  WbsNode,
} from '../schedule/schedule';
import { combineRecords } from './combine-records';
import { memberSourceCache } from './member-sources';
import { linkIdWithRow, memberId, memberKeyOf, memberRootId } from './members';
import { type Translate, withReferences } from './shared-records';

/** A project to be opened together with others, or taken out again, with what is stored of it. */
export interface MemberSchedule {
  copies?: readonly StoredCopy[];
  schedule: Schedule;
}

/** Several projects as one: each is a band of the WBS, and links between them are links like any other. */
export function mergeProjects(projects: readonly MemberSchedule[]): Schedule {
  return resultOf(mergeProjectsInSteps(projects));
}

/** The same in short steps, whose shares are those of one list after the other. */
export function* mergeProjectsInSteps(projects: readonly MemberSchedule[]): Steps<Schedule> {
  if (projects.length === 0) throw new Error('No projects to open.');
  const ids = activityIdsByCode(projects);
  const members = projects.map((project, index) => makeMember(project, `p${index + 1}`, ids));
  const { lists, translators } = combineRecords(members);
  const defaultCalendars = members.map(({ rest }, m) => translators[m]('calendars', rest.defaultCalendarId!));
  const merged: Schedule = {
    projectId: 'multi',
    projectCode: members.map(({ code }) => code).join(' + '),
    projectName: `${counted(members.length, 'project')}`,
    dataDate: latestDataDate(members),
    ...(members.every(({ rest }) => rest.noStatusDate) && { noStatusDate: true }),
    activities: [],
    wbs: [],
    relationships: [],
    assignments: [],
    resources: [],
    registers: {},
    ...lists,
    calendars: lists.calendars ?? [],
    defaultCalendarId: defaultCalendars[0],
    projects: members,
  };
  const scheduleOptions = openedOptions(members);
  if (scheduleOptions) merged.scheduleOptions = scheduleOptions;
  const { currencyCode } = members[0].rest;
  if (currencyCode) merged.currencyCode = currencyCode;
  for (const [m, { schedule }] of projects.entries()) {
    // Activities on the project's default calendar stay on it when another one is the default of all.
    const unnamedCalendar = defaultCalendars[m] === merged.defaultCalendarId ? null : defaultCalendars[m];
    yield* addMember(merged, schedule, members[m], m, translators[m], unnamedCalendar);
  }
  addExternalLinks(merged, projects, ids);
  return merged;
}

/** The options that all projects are scheduled with at first: those of the first one. */
export function openedOptions([{ key, rest }]: readonly ProjectMember[]): Schedule['scheduleOptions'] {
  const floatPaths = rest.scheduleOptions?.floatPaths;
  if (!floatPaths?.endActivityId) return rest.scheduleOptions;
  const endActivityId = memberId(key, floatPaths.endActivityId);
  return { ...rest.scheduleOptions, floatPaths: { ...floatPaths, endActivityId } };
}

const codeKey = (projectCode: string, activityCode: string) => `${projectCode}|${activityCode}`;

type ActivityIdsByCode = ReadonlyMap<string, readonly string[]>;

/** Where links from other projects find their predecessors: the new ids by Project ID and Activity ID. */
function activityIdsByCode(projects: readonly MemberSchedule[]): ActivityIdsByCode {
  const links = projects.flatMap(({ schedule }) => schedule.externalRelationships ?? []);
  const wanted = new Set(links.map((link) => codeKey(link.predecessorProject, link.predecessorCode)));
  const ids = new Map<string, string[]>();
  if (wanted.size === 0) return ids;
  projects.forEach(({ schedule: { projectCode, activities } }, m) => {
    for (const { code, id } of activities) {
      const key = codeKey(projectCode, code);
      if (wanted.has(key)) entryOf(ids, key, () => []).push(memberId(`p${m + 1}`, id));
    }
  });
  return ids;
}

/** The activity that a link into a member starts from. A copy of a project has the same Project ID as the project. */
function predecessorOf(link: ExternalRelationship, key: string, ids: ActivityIdsByCode): string | undefined {
  const found = ids.get(codeKey(link.predecessorProject, link.predecessorCode));
  return found?.findLast((id) => memberKeyOf(id) !== key);
}

function makeMember({ copies = [], schedule }: MemberSchedule, key: string, ids: ActivityIdsByCode): ProjectMember {
  const { activities, wbs, relationships, assignments, registers, sourceXer, externalRelationships, ...others } =
    schedule;
  // Named, as the project will have the calendars of the others too.
  const calendar = defaultCalendar(schedule);
  const calendars = schedule.calendars.length > 0 ? schedule.calendars : [calendar];
  // Of the tables, what tells how they were read stays with the project, whose codes are named by that.
  const howRead = sourceXer?.ERMHDR ? { ERMHDR: sourceXer.ERMHDR } : null;
  const rest: ProjectMember['rest'] = { ...others, calendars, defaultCalendarId: calendar.id, sourceXer: howRead };
  // The links that lead to nothing open stay aside; the others become links of the merged schedule.
  const closed = externalRelationships?.filter((link) => !predecessorOf(link, key, ids));
  if (closed) rest.externalRelationships = closed;
  if (sourceXer) memberSourceCache.set(rest, sourceXer);
  return { key, copies, code: schedule.projectCode, name: schedule.projectName, rest };
}

function* addMember(
  merged: Schedule,
  schedule: Schedule,
  { key, code, name }: ProjectMember,
  index: number,
  translate: Translate,
  unnamedCalendar: string | null,
): Steps {
  const root = memberRootId(key);
  const own = (id: string) => memberId(key, id);
  const band: WbsNode = { id: root, parentId: null, code, name, seq: index, obsId: schedule.obsId ?? null };
  if (schedule.originalBudget !== undefined) band.originalBudget = schedule.originalBudget;
  merged.wbs.push(withReferences('wbs', band, translate));
  for (const node of schedule.wbs) {
    const parentId = node.parentId === null ? root : own(node.parentId);
    merged.wbs.push({ ...withReferences('wbs', node, translate), id: own(node.id), parentId });
  }

  yield* eachInSteps(schedule.activities, (activity) => {
    const placed: Activity = {
      ...withReferences('activities', activity, translate),
      id: own(activity.id),
      projectId: key,
      wbsId: activity.wbsId === null ? root : own(activity.wbsId),
    };
    // What its resources or the passing of time set the calendar of needs no other.
    const isOnDefault = activityCalendar(schedule, activity) === defaultCalendar(schedule);
    if (unnamedCalendar && activity.calendarId === null && isOnDefault) {
      placed.calendarId = unnamedCalendar;
      placed.onProjectCalendar = true;
    }
    merged.activities.push(placed);
  });
  yield* eachInSteps(schedule.relationships, (link) => {
    const { id, predecessorId, successorId } = link;
    merged.relationships.push({
      ...link,
      id: own(id),
      predecessorId: own(predecessorId),
      successorId: own(successorId),
    });
  });
  yield* eachInSteps(schedule.assignments, (assignment) => {
    const { id, activityId } = assignment;
    merged.assignments.push({
      ...withReferences('assignments', assignment, translate),
      id: own(id),
      activityId: own(activityId),
    });
  });
  for (const [kind, rows] of Object.entries(schedule.registers ?? {}) as [RegisterKind, RegisterRow[]][]) {
    const placed = rows.map((row) => ({
      ...withRowIds(withAccount(merged, schedule, row, translate), own(row.id), own, own),
      values: { ...row.values, Project: code },
    }));
    merged.registers![kind] = [...(merged.registers![kind] ?? []), ...placed];
  }
}

/** A row with the account that it has in its own project, also where another project has one of that name. */
function withAccount(merged: Schedule, schedule: Schedule, row: RegisterRow, translate: Translate): RegisterRow {
  const account = accountOf(schedule, row);
  const placed = withReferences('registers', row, translate);
  const id = account && translate('costAccounts', account.id);
  return id === undefined || accountOf(merged, placed)?.id === id ? placed : { ...placed, costAccountId: id };
}

/** Gives the id that a record has on the other side; undefined when it is not there. */
type Rename = (id: string) => string | undefined;

/** A row of a register with other ids for the activities and WBS nodes that it names; those not there are let go. */
export function withRowIds(row: RegisterRow, id: string, activityId: Rename, wbsId: Rename): RegisterRow {
  const renamed = { ...row, id, activityId: (row.activityId && activityId(row.activityId)) || null };
  if (!row.links) return renamed;
  const { activities, wbs } = row.links;
  const all = (ids: readonly string[], rename: Rename) => ids.flatMap((one) => rename(one) ?? []);
  const links = {
    ...(activities && { activities: all(activities, activityId) }),
    ...(wbs && { wbs: all(wbs, wbsId) }),
  };
  return { ...renamed, links };
}

function addExternalLinks(merged: Schedule, projects: readonly MemberSchedule[], ids: ActivityIdsByCode): void {
  const used = new Set<string>();
  projects.forEach(({ schedule }, m) => {
    for (const link of schedule.externalRelationships ?? []) {
      const { predecessorProject, predecessorCode, ...own } = link;
      const predecessorId = predecessorOf(link, `p${m + 1}`, ids);
      // The activity may have been deleted while its project was open alone.
      if (predecessorId === undefined || !byId(schedule.activities).has(link.successorId)) continue;
      const successorId = memberId(`p${m + 1}`, link.successorId);
      const ownId = link.id && linkIdWithRow(link.id, { predecessorId, successorId });
      const id = freeId(ownId || `x~${predecessorProject}.${predecessorCode}>${successorId}`, used);
      merged.relationships.push({ ...own, id, predecessorId, successorId });
    }
  });
}
