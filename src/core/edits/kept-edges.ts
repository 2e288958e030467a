import { isSameDay, type Time, timeOfDay } from '../../basics/time';
import { haveSame, withList } from '../../basics/unchanged';
import { withOwn } from '../merged-projects/member-sources';
import type { Activity, ActivityPatch } from '../schedule/activity';
import { constraintOn, finishBy, finishOn, startOn, statusOn } from '../schedule/day-edges';
import { activityCalendar, findActivity, followsMsProject, projectCalendar } from '../schedule/lookups';
import { openProjects } from '../schedule/own-project';
import { projectAlone, type SingleProject } from '../schedule/project-alone';
import type { Schedule } from '../schedule/schedule';
import { withPatch } from './change-activities';

/**
 * An edited project in which what stood at the edge of a day stands there still, where other working time or another calendar
 * has moved that. What has happened keeps its hour. Working time is typed key by key: the edges that count are those from
 * before the first key, as the ones on the way may pass over an hour that a planner has set.
 */
export function withKeptEdges(before: Schedule, after: Schedule, begun = before): Schedule {
  const hasOtherHours =
    before.calendars !== after.calendars ||
    before.defaultCalendarId !== after.defaultCalendarId ||
    (hasCrews(after) && !haveSameCrews(before, after));
  if (!hasOtherHours && before.activities === after.activities) return after;

  let isOtherSite = hasOtherHours || before.activities.length > after.activities.length;
  const activities = after.activities.map((now, place) => {
    // This runs with every key that is typed into a field.
    if (now === before.activities[place] && !hasOtherHours) return now;
    const was = findActivity(before.activities, now.id);
    // A new one on the project's own calendar gives it no other days.
    const calendar = was ? activityCalendar(before, was) : projectCalendar(after, now);
    if (calendar === activityCalendar(after, now)) return now;
    isOtherSite = true;
    if (!was) return now;
    const first = findActivity(begun.activities, now.id) ?? was;
    return withPatch(now, keptTimes({ first: [begun, first], was, now: [after, now] }));
  });
  if (!isOtherSite) return after;
  const kept = withList(after, 'activities', activities);
  return withOwn(kept, null, (_, key) => {
    const [was, now, first] = [before, kept, begun].map((project) => projectAlone(project, key));
    return keptDays(was, now, first);
  });
}

/** The same for the days that are set for a project itself. */
function keptDays(before: SingleProject, after: SingleProject, begun: SingleProject): Partial<Schedule> {
  // A run may have given the project its data date since the first key.
  const first = isSameDay(begun.dataDate, before.dataDate) ? begun : before;
  const edit: Edit<SingleProject> = { first: [first, first], was: before, now: [after, after] };
  const changes: Partial<Schedule> = {};
  for (const [field, edge] of projectDays) {
    const time = keptTime(edit, (project) => project[field], edge);
    // Midnight comes before all work of the day, whoever does it.
    if (time != null && time !== after[field] && timeOfDay(after[field]!) !== 0) changes[field] = time;
  }
  const { earlierPlan } = after;
  for (const edge of [dayStart, statusEnd]) {
    const dataDate = keptTime(edit, (project) => project.earlierPlan?.dataDate, edge);
    const isMoved = dataDate != null && dataDate !== earlierPlan?.dataDate;
    if (earlierPlan && isMoved) changes.earlierPlan = { ...earlierPlan, dataDate };
  }
  return changes;
}

const dayStart: Edge<SingleProject> = (_, day, project) => startOn(project, day);
const dayEnd: Edge<SingleProject> = (_, day, project) => finishBy(project, day);
const statusEnd: Edge<SingleProject> = (_, day, project) => statusOn(project, day);

const projectDays = [
  ['dataDate', dayStart],
  // A status date is mostly the end of its day.
  ['dataDate', statusEnd],
  ['plannedStart', dayStart],
  ['mustFinishBy', dayEnd],
] as const;

/** By the rules of Microsoft Project, who is at work may say when that is. */
function hasCrews(schedule: Schedule): boolean {
  return openProjects(schedule).some(followsMsProject);
}

function haveSameCrews(before: Schedule, after: Schedule): boolean {
  return (
    haveSame(['activityId', 'resourceId'], before.assignments, after.assignments) &&
    haveSame(['type', 'calendarId'], before.resources, after.resources)
  );
}

function keptTimes(edit: Edit<Activity>): ActivityPatch {
  const [, now] = edit.now;
  const patch: ActivityPatch = { deadline: keptTime(edit, ({ deadline }) => deadline, finishBy) };
  for (const field of ['constraint', 'secondaryConstraint'] as const) {
    const constraint = now[field];
    if (constraint?.date == null) continue;
    const edge: Edge<Activity> = (project, day, activity) => constraintOn(project, constraint.type, day, activity);
    patch[field] = { ...constraint, date: keptTime(edit, (activity) => activity[field]?.date, edge) ?? null };
  }
  if (now.status === 'not-started') {
    // Before the next run, they are what typed dates go by; and no run moves them where the work is scheduled by hand.
    const isPoint = now.start === now.finish;
    const start = keptTime(edit, (one) => one.start, now.type === 'finish-milestone' ? finishOn : startOn) ?? null;
    patch.start = start;
    patch.finish = isPoint ? start : (keptTime(edit, ({ finish }) => finish, finishOn) ?? null);
  }
  return patch;
}

/** What is edited: before the first key and now, each in its project, and before the last key. */
interface Edit<Owner> {
  first: [Schedule, Owner];
  was: Owner;
  now: [Schedule, Owner];
}

type Edge<Owner> = (project: Schedule, day: Time, owner: Owner) => Time;

function keptTime<Owner>(
  { first, was, now }: Edit<Owner>,
  timeOf: (owner: Owner) => Time | null | undefined,
  edge: Edge<Owner>,
): Time | null | undefined {
  const present = timeOf(now[1]);
  const time = present === timeOf(was) ? timeOf(first[1]) : present;
  return time != null && time === edge(first[0], time, first[1]) ? edge(now[0], time, now[1]) : present;
}
