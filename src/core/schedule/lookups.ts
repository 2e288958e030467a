import { entryOf, groupedBy } from '../../basics/grouping';
import { roundTo } from '../../basics/numbers';
import { remembered, rememberedTogether } from '../../basics/remembered';
import { compareText } from '../../basics/texts';
import { makeTree, treePaths } from '../../basics/tree';
import { groupKeeper } from '../../basics/unchanged';
import {
  standardCalendar,
  twentyFourHourCalendar,
  type WorkCalendar,
  workAlike,
  workingTimeText,
} from '../calendar/calendar';
import { joinedCalendar } from '../calendar/joined-calendar';
import type { Activity } from './activity';
import { memberId, originOf } from './member-ids';
import { defaultScheduleOptions, type ScheduleOptions } from './options';
import { activityMember, type InProject, type OpenProjects, ownProject } from './own-project';
import { type Assignment, hasLeft, type Resource, type Role } from './resources';
import type { ProjectMember, Schedule, WbsNode } from './schedule';

/**
 * Finds records in lists that change with every key press. Edits leave most records where they were, so the
 * places found last are tried first, and a list is only gone through when one does not fit any more, once for as long as
 * it lives: edits look into the project before and after them in turn. Records without a key are never found.
 */
export function placeFinder<Item extends object>(keyOf: (item: Item) => string | null) {
  const placesIn = remembered(
    (list: readonly Item[]): ReadonlyMap<string | null, number> =>
      new Map(list.map((item, index) => [keyOf(item), index])),
  );
  let places: ReturnType<typeof placesIn> = new Map();
  return (list: readonly Item[], key: string): number | undefined => {
    const place = places.get(key);
    if (place !== undefined && place < list.length && keyOf(list[place]) === key) return place;
    places = placesIn(list);
    return places.get(key);
  };
}

function finder<Item>(placeOf: (list: readonly Item[], key: string) => number | undefined) {
  return (list: readonly Item[], key: string): Item | undefined => {
    const place = placeOf(list, key);
    return place === undefined ? undefined : list[place];
  };
}

/** The place in the list of the activity with an internal id. */
export const placeOfActivity = placeFinder<Activity>((activity) => activity.id);

/** One activity by its internal id. */
export const findActivity = finder(placeOfActivity);

/** The place in the list of the assignment with an id. */
export const placeOfAssignment = placeFinder<Assignment>((assignment) => assignment.id);

/** One assignment by its id. */
export const findAssignment = finder(placeOfAssignment);

/** Finds what the records of a list were in an earlier one. Those that an edit has moved mostly still follow each other. */
export function stateFinder<Item extends { id: string }>(
  earlier: readonly Item[],
  placeOf: (list: readonly Item[], id: string) => number | undefined,
): (now: Item) => Item | undefined {
  let next = 0;
  return (now) => {
    const isNext = earlier[next] === now || earlier[next]?.id === now.id;
    const place = isNext ? next : placeOf(earlier, now.id);
    if (place === undefined) return undefined;
    next = place + 1;
    return earlier[place];
  };
}

/** One activity by the Activity ID that planners see. */
export const findActivityByCode = finder(placeFinder<Activity>((activity) => activity.code));

const mapById = remembered((records: readonly { id: string }[]) => {
  const map = new Map<string, { id: string }>();
  for (const record of records) map.set(record.id, record);
  return map;
});

/** The records of a list by their id. */
export const byId = mapById as <Item extends { id: string }>(records: readonly Item[]) => ReadonlyMap<string, Item>;

const keptByResource = groupKeeper<string, Assignment>();

/** The assignments of each resource. Those of one that an edit has left alone stay the very same list. */
export const assignmentsByResource = remembered((assignments: readonly Assignment[]) =>
  keptByResource(groupedBy(assignments, (assignment) => assignment.resourceId)),
);

/** Whoever can be assigned. */
export interface Assignees {
  resources: readonly Resource[];
  roles?: readonly Role[] | undefined;
}

/** What planners call whoever an assignment is for: its resource, or its role while that has nobody yet. */
export function assigneeOf({ resources, roles = [] }: Assignees, { resourceId, roleId }: Assignment) {
  const assignee = resourceId ? byId(resources).get(resourceId) : byId(roles).get(roleId ?? '');
  return assignee
    ? { code: assignee.code || assignee.name, name: assignee.name }
    : { code: resourceId || roleId || '?', name: '' };
}

/** The kind of whoever an assignment is for. A role that has nobody yet is labour. */
export function assigneeType(
  resources: readonly Resource[],
  { resourceId, roleId }: Pick<Assignment, 'resourceId' | 'roleId'>,
): Resource['type'] | undefined {
  return byId(resources).get(resourceId)?.type ?? (roleId ? 'labor' : undefined);
}

const standard = standardCalendar();

/** What says when work is done. Who is at work matters only where the rules are those of Microsoft Project. */
export type ScheduleCalendars = Pick<Schedule, 'calendars' | 'defaultCalendarId'> &
  Partial<Pick<Schedule, 'assignments' | 'resources' | 'sourceFormat' | 'noStatusDate'>> &
  OpenProjects;

/** The default calendar of the project; of several that are open as one, that of the first. */
export function defaultCalendar(schedule: ScheduleCalendars): WorkCalendar {
  const named = schedule.defaultCalendarId && byId(schedule.calendars).get(schedule.defaultCalendarId);
  return named || schedule.calendars[0] || standard;
}

/** An activity as far as it matters when it is worked on. */
export type OnCalendar = InProject & Pick<Activity, 'calendarId'> & Partial<Pick<Activity, 'elapsed'>>;

/**
 * The calendar on which an activity is worked on: the one that it names, else the default of its project. By the rules of
 * Microsoft Project, each of its workers may have one of his own.
 */
export function activityCalendar(schedule: ScheduleCalendars, activity: OnCalendar, worker?: Assignment): WorkCalendar {
  if (activity.elapsed) return aroundTheClock;
  const own = activity.calendarId && byId(schedule.calendars).get(activity.calendarId);
  return own || crewCalendar(schedule, activity, worker) || projectCalendar(schedule, activity);
}

/** The default calendar of the project that an activity belongs to. */
export function projectCalendar(schedule: ScheduleCalendars, activity: InProject): WorkCalendar {
  return schedule.projects?.length
    ? memberCalendar(schedule, activityMember(schedule, activity))
    : defaultCalendar(schedule);
}

/**
 * The calendar that an activity has to name where several projects become one: without any, it would change to the default
 * of the first.
 */
export function calendarIdAmongAll(schedule: Schedule, activity: Activity): string | null {
  const calendar = projectCalendar(schedule, activity);
  if (activity.calendarId !== null || calendar === defaultCalendar(schedule)) return activity.calendarId;
  // What its resources or the passing of time set the calendar of needs no other.
  return activityCalendar(schedule, activity) === calendar ? calendar.id : null;
}

const aroundTheClock = twentyFourHourCalendar();

/** In Microsoft Project, work without a calendar of its own goes on whenever one of its resources is at work. */
function crewCalendar(
  schedule: ScheduleCalendars,
  activity: OnCalendar,
  worker?: Assignment,
): WorkCalendar | undefined {
  const { id } = activity;
  const { assignments, resources, calendars } = schedule;
  if (id === undefined || !assignments || !resources || !followsMsProject(ownProject(schedule, activity))) return;
  const crew = worker
    ? resourceCalendars(resources, calendars).get(worker.resourceId)
    : crewCalendars(assignments, resources, calendars).get(id);
  // So that such work is told to be on the project's own calendar, and not on somebody's that is like it.
  return crew && !workAlike(crew, projectCalendar(schedule, activity)) ? crew : undefined;
}

const crewCalendars = rememberedTogether(
  (assignments: readonly Assignment[], resources: readonly Resource[], calendars: readonly WorkCalendar[]) => {
    const joined = joinedCalendars(calendars);
    const calendarOf = resourceCalendars(resources, calendars);
    // Work that all have left was done when they were at work.
    const manned = new Set(assignments.flatMap((one) => (hasLeft(one) ? [] : one.activityId)));
    const crews = new Map<string, WorkCalendar>();
    for (const assignment of assignments) {
      const { activityId, resourceId } = assignment;
      const calendar = calendarOf.get(resourceId);
      if (!calendar || (hasLeft(assignment) && manned.has(activityId))) continue;
      const crew = crews.get(activityId);
      if (crew === calendar) continue;
      crews.set(activityId, crew ? joined(crew, calendar) : calendar);
    }
    return crews;
  },
);

/** The calendar of each resource that has one; the very same for all that work alike, as most do. */
const resourceCalendars = rememberedTogether(
  (resources: readonly Resource[], calendars: readonly WorkCalendar[]): ReadonlyMap<string, WorkCalendar> => {
    const distinct = new Map<string, WorkCalendar>();
    return new Map(
      resources.flatMap(({ id, type, calendarId }) => {
        const calendar = type === 'material' ? undefined : byId(calendars).get(calendarId ?? '');
        return calendar ? [[id, entryOf(distinct, workingTimeText(calendar), () => calendar)]] : [];
      }),
    );
  },
);

/** Joins two calendars, only once for each pair: assignments change far more often than calendars. */
const joinedCalendars = remembered((_calendars: readonly WorkCalendar[]) => {
  const joined = new Map<string, WorkCalendar>();
  return (one: WorkCalendar, other: WorkCalendar) =>
    entryOf(joined, `${one.id}+${other.id}`, () => joinedCalendar(one, other));
});

/** Whether a project came from Primavera P6, by a file or a connection. */
export function isFromP6({ sourceFormat }: Partial<Schedule>): boolean {
  return sourceFormat !== undefined && sourceFormat !== 'mspdi';
}

/** Whether it came in a file of Microsoft Project. */
export function isFromMsProject({ sourceFormat }: Partial<Schedule>): boolean {
  return sourceFormat === 'mspdi';
}

/** What tells where a project has come from. */
type ProjectOrigin = Partial<Pick<Schedule, 'sourceFormat' | 'noStatusDate'>> & Pick<OpenProjects, 'projects'>;

/**
 * Whether a project is scheduled by the rules of Microsoft Project: it came from there, or was begun here in the Project layout.
 * Those begun here say from the start whether they have a status date. Of several that are open together, all have to.
 */
export function followsMsProject({ sourceFormat, noStatusDate, projects }: ProjectOrigin): boolean {
  if (projects?.length) return projects.every(({ rest }) => followsMsProject(rest));
  return sourceFormat === 'mspdi' || (sourceFormat === undefined && noStatusDate !== undefined);
}

/** The options that a project is scheduled with. Microsoft Project counts lags on the calendar of the successor. */
export function scheduleOptionsOf(project: Partial<Schedule>): ScheduleOptions {
  const usual = followsMsProject(project) && { lagCalendar: 'successor' as const };
  return { ...defaultScheduleOptions, ...usual, ...project.scheduleOptions };
}

/** The hours that count as a day of a calendar. */
export function hoursPerDay(calendar: WorkCalendar): number {
  return calendar.hoursPerDay > 0 ? calendar.hoursPerDay : 8;
}

/** The hours that a day of work on an activity has. The Project layout alone counts by the day of the project. */
export function dayHours(schedule: ScheduleCalendars, activity: OnCalendar): number {
  return hoursPerDay(activityCalendar(schedule, activity));
}

/** The hours of a day in what is said of the whole project. */
export function projectHoursPerDay(schedule: Schedule): number {
  return hoursPerDay(defaultCalendar(schedule));
}

/** The hours of a day in the project that an activity belongs to, whatever calendar it is worked on. */
export function ownHoursPerDay(schedule: Schedule, activity: InProject): number {
  return hoursPerDay(projectCalendar(schedule, activity));
}

/** The id that a shared record, such as a calendar, has while the project that names it is open with others. */
export function sharedId(records: readonly { id: string }[], key: string, id: string): string {
  return byId(records).has(memberId(key, id)) ? memberId(key, id) : id;
}

/** The calendar that a project has as its default, also while it is open with others. */
export function memberCalendar(schedule: ScheduleCalendars, key: string | null): WorkCalendar {
  const { calendars, projects } = schedule;
  return (key && projects?.length && memberCalendars(projects, calendars).get(key)) || defaultCalendar(schedule);
}

/** Every activity without a calendar of its own asks for that of its project, and so does each duration in the task sheet. */
const memberCalendars = rememberedTogether((projects: ProjectMember[], calendars: WorkCalendar[]) => {
  const calendarOf = ({ key, rest: { defaultCalendarId: id } }: ProjectMember) =>
    id ? sharedCalendar({ calendars, projects }, key, id) : undefined;
  return new Map(projects.map((member) => [member.key, calendarOf(member)]));
});

function sharedCalendar(
  schedule: Pick<Schedule, 'calendars' | 'projects'>,
  key: string,
  id: string,
): WorkCalendar | undefined {
  const { calendars, projects } = schedule;
  const own = byId(calendars).get(sharedId(calendars, key, id));
  if (own) return own;
  // What once came along from another project is one with what that has, as long as both are open.
  const origin = originOf(id);
  const owner = projects?.find((member) => member.key !== key && member.code === origin?.code);
  return owner && sharedCalendar(schedule, owner.key, origin!.id);
}

/** Hours as days, rounded to some decimals; null stays null. */
export function hoursAsDays(hours: number | null | undefined, dayHours: number, decimals: number): number | null {
  return hours == null ? null : roundTo(hours / dayHours, decimals);
}

/** The WBS as a tree, siblings by sequence, then code. */
export const wbsTree = remembered((wbs: readonly WbsNode[]) =>
  makeTree(wbs, (a, b) => a.seq - b.seq || compareText(a.code, b.code)),
);

/** The codes from the top down to each WBS node, joined by dots. */
export const wbsPaths = remembered(
  (wbs: readonly WbsNode[]): ReadonlyMap<string, string> => treePaths(wbsTree(wbs), ({ code }) => code),
);

/** The same of the node that a record names; empty where it names none. */
export function wbsPathOf(wbs: readonly WbsNode[], wbsId: string | null | undefined): string {
  return wbsPaths(wbs).get(wbsId ?? '') ?? '';
}
