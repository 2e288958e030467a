import { freeId } from '../../basics/ids';
import { eachInSteps, resultOf, type Steps } from '../../basics/steps';
import { counted } from '../../basics/texts';
import { accountOf } from '../schedule/cost-accounts';
import { byId, defaultCalendar, findActivityByCode } from '../schedule/lookups';
import { joining, linkIdWithRow, memberId, memberRootId } from '../schedule/member-ids';
import { datesOfAll } from '../schedule/own-project';
import type {
  ExternalRelationship,
  ProjectMember,
  RegisterKind,
  RegisterRow,
  Schedule,
  StoredCopy,
  WbsNode,
} from '../schedule/schedule';
import { byCodeInFiles, fileTablesOf, withoutFileTables } from '../schedule/xer-source';
import { combineRecords } from './combine-records';
import { memberTables } from './member-sources';
import { projectsOfLink } from './members';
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
  const members = projects.map((project, index) => makeMember(project, `p${index + 1}`));
  const { lists, translators } = combineRecords(members);
  const { dataDate, noStatusDate } = datesOfAll(members);
  const merged: Schedule = {
    projectId: 'multi',
    projectCode: members.map(({ code }) => code).join(' + '),
    projectName: `${counted(members.length, 'project')}`,
    dataDate,
    ...(noStatusDate && { noStatusDate }),
    activities: [],
    wbs: [],
    relationships: [],
    assignments: [],
    resources: [],
    registers: {},
    ...lists,
    calendars: lists.calendars ?? [],
    defaultCalendarId: translators[0]('calendars', members[0].rest.defaultCalendarId!),
    projects: members,
  };
  const scheduleOptions = openedOptions(members);
  if (scheduleOptions) merged.scheduleOptions = scheduleOptions;
  const levelingOptions = openedLevelingOptions(members, merged.resources);
  if (levelingOptions) merged.levelingOptions = levelingOptions;
  const { currencyCode } = members[0].rest;
  if (currencyCode) merged.currencyCode = currencyCode;
  for (const [m, { schedule }] of projects.entries()) {
    yield* addMember(merged, schedule, members[m], m, translators[m]);
  }
  joinByLinks(merged, projects);
  return merged;
}

/** The options that all projects are scheduled with at first: those of the first one. */
export function openedOptions([{ key, rest }]: readonly ProjectMember[]): Schedule['scheduleOptions'] {
  const floatPaths = rest.scheduleOptions?.floatPaths;
  if (!floatPaths?.endActivityId) return rest.scheduleOptions;
  const endActivityId = memberId(key, floatPaths.endActivityId);
  return { ...rest.scheduleOptions, floatPaths: { ...floatPaths, endActivityId } };
}

/**
 * The options that all projects are levelled by at first: those of the first one. Of the resources that are there, those are
 * levelled that are so in one of the projects.
 */
export function openedLevelingOptions(
  members: readonly ProjectMember[],
  resources: Schedule['resources'],
): Schedule['levelingOptions'] {
  const { levelingOptions } = members[0].rest;
  if (!members.some(({ rest }) => rest.levelingOptions?.resourceIds)) return levelingOptions;
  const { translators } = combineRecords(members);
  const leveled = members.flatMap(({ rest }, m) => {
    const all = (rest.resources ?? []).map(({ id }) => id);
    const chosen = new Set(rest.levelingOptions?.resourceIds ?? all);
    return all.filter((id) => chosen.has(id)).map((id) => translators[m]('resources', id));
  });
  return { ...levelingOptions, resourceIds: [...new Set(leveled)].filter((id) => byId(resources).has(id)) };
}

function makeMember({ copies = [], schedule }: MemberSchedule, key: string): ProjectMember {
  const { activities, wbs, relationships, assignments, registers, externalRelationships, ...others } =
    withoutFileTables(schedule);
  // Named, as the project will have the calendars of the others too.
  const calendar = defaultCalendar(schedule);
  const calendars = schedule.calendars.length > 0 ? schedule.calendars : [calendar];
  // Of the tables, what tells how they were read stays with the project, whose codes are named by that.
  const howRead = schedule.sourceXer?.ERMHDR;
  const rest: ProjectMember['rest'] = {
    ...others,
    calendars,
    defaultCalendarId: calendar.id,
    sourceXer: howRead ? { ERMHDR: howRead } : null,
  };
  memberTables.set(rest, fileTablesOf(schedule));
  return { key, copies, code: schedule.projectCode, name: schedule.projectName, rest };
}

function* addMember(
  merged: Schedule,
  schedule: Schedule,
  { key, code, name }: ProjectMember,
  index: number,
  translate: Translate,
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
    merged.activities.push({
      ...withReferences('activities', activity, translate),
      id: own(activity.id),
      projectId: key,
      wbsId: activity.wbsId === null ? root : own(activity.wbsId),
    });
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

/** Makes the links between the projects links of the whole. Those that come from nothing open stay aside. */
function joinByLinks(merged: Schedule, projects: readonly MemberSchedule[]): void {
  const members = merged.projects!;
  const schedules = new Map(members.map((member, m) => [member, projects[m].schedule]));
  const used = new Set<string>();
  for (const [m, { schedule }] of projects.entries()) {
    const { key, rest } = members[m];
    const others = members.filter((member) => member.key !== key);
    const closed: ExternalRelationship[] = [];
    for (const link of schedule.externalRelationships ?? []) {
      const { predecessorProject, predecessorCode, predecessor: _known, ...own } = link;
      const predecessorId = predecessorOf(link, others, schedules);
      if (predecessorId === undefined) {
        closed.push(link);
        continue;
      }
      // The activity may have been deleted while its project was open alone.
      if (!byId(schedule.activities).has(link.successorId)) continue;
      const successorId = memberId(key, link.successorId);
      const ownId = link.id && linkIdWithRow(link.id, { predecessorId, successorId });
      const id = freeId(ownId || `${joining}${predecessorProject}.${predecessorCode}>${successorId}`, used);
      merged.relationships.push({ ...own, id, predecessorId, successorId });
    }
    if (closed.length > 0) rest.externalRelationships = closed;
  }
}

/**
 * The activity that a link starts from. A planner can give it another Activity ID, and an update another id; files go on
 * calling it as they did.
 */
function predecessorOf(
  link: ExternalRelationship,
  others: readonly ProjectMember[],
  schedules: ReadonlyMap<ProjectMember, Schedule>,
): string | undefined {
  const { predecessorCode, predecessor } = link;
  const { projects, areKnown } = projectsOfLink(link, others);
  const found = projects.flatMap((project) => {
    const schedule = schedules.get(project)!;
    const itself = areKnown
      ? byId(schedule.activities).get(predecessor!.activityId)
      : findActivityByCode(schedule.activities, predecessorCode);
    const activity = itself ?? byCodeInFiles(schedule).get(predecessor?.codeInFile ?? predecessorCode);
    return activity ? memberId(project.key, activity.id) : [];
  });
  return found.at(-1);
}
