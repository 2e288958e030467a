import { each } from '../../basics/grouping';
import { type Time, wallClockNow } from '../../basics/time';
import { sameItems } from '../../basics/unchanged';
import { closedLinks, memberCode, projectsOfLink } from '../merged-projects/members';
import type { Activity, Relationship } from '../schedule/activity';
import { findActivity } from '../schedule/lookups';
import { memberKeyOf } from '../schedule/member-ids';
import { percentByDuration } from '../schedule/percent-complete';
import { withoutMarks } from '../schedule/run-marks';
import type { Schedule } from '../schedule/schedule';
import { latestFinish } from '../schedule/span';
import { computeFloats, type Floats } from './floats';
import { buildNetwork, hasOpenEnd, type Network } from './network';
import { computeDates, type Dates, shownFinish } from './passes';
import { spanSummaries } from './summaries';

export interface ScheduleResult {
  schedule: Schedule;
  /** As it is told of the project everywhere; without any dates, the data date. */
  projectFinish: Time;
  /** Ids of the critical activities by early start. */
  criticalPath: string[];
  /** What the planner should look at; each begins with the Activity ID it is about. */
  warnings: string[];
}

/**
 * Schedules a project by the critical path method. The given schedule stays as it is; what a run does not change is
 * shared with the result. Fails with a `LogicLoopError` or a `CalendarError`.
 */
export function scheduleProject(schedule: Schedule, now: Time = wallClockNow()): ScheduleResult {
  const warnings: string[] = [];
  const network = buildNetwork(schedule, now);
  const dates = computeDates(network, warnings);
  const floats = computeFloats(network, dates);
  const relationships = writeRelationships(schedule.relationships, network, floats);
  const written = writeActivities(schedule.activities, network, dates, floats);
  // The network has all but summaries and what is inactive.
  if (network.activities.length < written.length) spanSummaries(written, network.schedule, warnings);
  const activities = sameItems(schedule.activities, written);
  warnOfOpenEnds(network, warnings);
  warnOfClosedProjects(schedule, network, warnings);
  const { schedule: dated } = network;
  const isUnchanged = activities === dated.activities && relationships === dated.relationships;
  return {
    schedule: isUnchanged ? dated : { ...dated, activities, relationships },
    projectFinish: latestFinish(activities) ?? dates.projectFinish,
    criticalPath: criticalPath(network, dates, floats),
    warnings,
  };
}

function writeActivities(activities: readonly Activity[], network: Network, dates: Dates, floats: Floats): Activity[] {
  const scheduled = network.activities;
  let a = 0;
  return activities.map((activity) => {
    if (activity !== scheduled[a]) return activity.inactive ? withoutMarks(activity) : activity;
    const written = writeActivity(activity, a, network, dates, floats);
    a++;
    return written;
  });
}

function writeActivity(activity: Activity, a: number, network: Network, dates: Dates, floats: Floats): Activity {
  const fixed = network.fixed[a] === 1;
  const start = dates.earlyStart[a];
  const finish = shownFinish(network, dates.earlyFinish, a);
  const lateStart = fixed ? null : dates.lateStart[a];
  const lateFinish = fixed ? null : dates.lateFinish[a];
  const totalFloatHours = fixed ? null : floats.total[a];
  const freeFloatHours = fixed ? null : floats.free[a];
  const critical = floats.critical[a] === 1;
  const longestPath = floats.longestPath[a] === 1;
  const floatPath = floats.path[a] || null;
  const expected = dates.remainingFromDates.get(a);
  if (
    activity.start === start &&
    activity.finish === finish &&
    activity.lateStart === lateStart &&
    activity.lateFinish === lateFinish &&
    activity.totalFloatHours === totalFloatHours &&
    activity.freeFloatHours === freeFloatHours &&
    activity.critical === critical &&
    activity.longestPath === longestPath &&
    (activity.floatPath ?? null) === floatPath &&
    (floatPath === null || activity.floatPathOrder === floats.pathOrder[a]) &&
    activity.leveledDelayHours == null &&
    (expected === undefined || activity.remainingDurationHours === expected)
  ) {
    return activity;
  }
  const written = { ...activity };
  written.start = start;
  written.finish = finish;
  written.lateStart = lateStart;
  written.lateFinish = lateFinish;
  written.totalFloatHours = totalFloatHours;
  written.freeFloatHours = freeFloatHours;
  written.critical = critical;
  written.longestPath = longestPath;
  if (expected !== undefined) {
    written.remainingDurationHours = expected;
    written.percentComplete = percentByDuration(written);
  }
  // A run without levelling takes the delays of the last one back.
  if (activity.leveledDelayHours != null) written.leveledDelayHours = null;
  if (floatPath !== null || activity.floatPath != null) {
    written.floatPath = floatPath;
    written.floatPathOrder = floats.pathOrder[a] || null;
  }
  return written;
}

/** Only links in force between open activities have marks; the others lose those of an earlier run. */
function writeRelationships(
  relationships: Relationship[],
  { links, fixed }: Network,
  { driving, link }: Floats,
): Relationship[] {
  let l = 0;
  const written = relationships.map((relationship, r) => {
    const isLink = l < links.count && links.relationship[l] === r;
    const own = isLink ? l++ : -1;
    if (own < 0 || fixed[links.from[own]] || fixed[links.to[own]] || links.overridden[own]) {
      const isClean = !relationship.driving && relationship.freeFloatHours == null;
      return isClean ? relationship : marked(relationship, false, null);
    }
    const isDriving = driving[own] === 1;
    const freeFloatHours = link[own];
    return relationship.driving === isDriving && relationship.freeFloatHours === freeFloatHours
      ? relationship
      : marked(relationship, isDriving, freeFloatHours);
  });
  return sameItems(relationships, written);
}

/** Whether a field is one that few links have. All stand here, so that the compiler asks about a new one. */
const isRare: Record<keyof Relationship, boolean> = {
  ...each(false, 'id', 'predecessorId', 'successorId', 'type', 'lagHours', 'driving', 'freeFloatHours'),
  elapsedLag: true,
};

const rareFields = (Object.keys(isRare) as (keyof Relationship)[]).filter((field) => isRare[field]);

/** A copy of a link with its marks. Naming the usual fields makes it several times faster than spreading the record. */
function marked(relationship: Relationship, driving: boolean, freeFloatHours: number | null): Relationship {
  for (const field of rareFields) {
    if (relationship[field] !== undefined) return { ...relationship, driving, freeFloatHours };
  }
  const { id, predecessorId, successorId, type, lagHours } = relationship;
  return { id, predecessorId, successorId, type, lagHours, driving, freeFloatHours };
}

function warnOfOpenEnds({ activities, fixed, links }: Network, warnings: string[]): void {
  for (let a = 0; a < activities.length; a++) {
    if (fixed[a] || !hasOpenEnd(links, a)) continue;
    const { code, type, constraint } = activities[a];
    const hasPredecessor = links.firstIncoming[a] < links.firstIncoming[a + 1];
    const hasSuccessor = links.firstOutgoing[a] < links.firstOutgoing[a + 1];
    if (!hasPredecessor && constraint?.date == null && type !== 'milestone') warnings.push(`${code}: no predecessor`);
    if (!hasSuccessor && type !== 'finish-milestone') warnings.push(`${code}: no successor`);
  }
}

/** What is not open holds nothing back, so the planner should know why work has moved. */
function warnOfClosedProjects(schedule: Schedule, { options }: Network, warnings: string[]): void {
  if (options.ignoreExternal) return;
  const { projects = [] } = schedule;
  for (const link of closedLinks(schedule)) {
    const successor = findActivity(schedule.activities, link.successorId);
    if (!successor || successor.status === 'complete' || successor.inactive) continue;
    const others = projects.filter(({ key }) => key !== memberKeyOf(link.successorId));
    const [open] = projectsOfLink(link, others).projects;
    const predecessor = `${link.predecessorCode} of ${open ? memberCode(schedule, open.key) : link.predecessorProject}`;
    const reason = open ? 'has been deleted' : 'is not open';
    warnings.push(`${successor.code}: does not wait for its predecessor ${predecessor}, which ${reason}`);
  }
}

function criticalPath({ activities }: Network, { earlyStart, earlyFinish }: Dates, { critical }: Floats): string[] {
  const places: number[] = [];
  for (let a = 0; a < critical.length; a++) if (critical[a]) places.push(a);
  return places
    .sort((a, b) => earlyStart[a] - earlyStart[b] || earlyFinish[a] - earlyFinish[b])
    .map((a) => activities[a].id);
}
