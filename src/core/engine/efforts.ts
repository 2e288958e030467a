import { earliest, latest, type Time } from '../../basics/time';
import { nextWorkTime } from '../calendar/work-time';
import type { Activity, Relationship } from '../schedule/activity';
import { activityCalendar } from '../schedule/lookups';
import { ownProject } from '../schedule/own-project';
import { remainingStart, restEnd } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';
import { startWithoutLinks } from './network';

/** From when to when something is worked on, as far as that is known. */
export type Dates = Pick<Activity, 'start' | 'finish'>;

/** A date of an activity at the other end of a link. */
interface LinkedDate {
  of: Readonly<Dates>;
  date: keyof Dates;
}

/** A level of effort with its dates so far, and those by which it begins and ends. */
interface Effort {
  activity: Activity;
  dates: Dates;
  begins: LinkedDate[];
  ends: LinkedDate[];
}

/** Which date of a level of effort follows from a link, and from which one of the activity at its other end. */
export function followsFrom(
  { predecessorId, type }: Relationship,
  effortId: string,
): Record<'own' | 'other', keyof Dates> {
  if (predecessorId === effortId) return { own: 'finish', other: type === 'FS' ? 'start' : 'finish' };
  return { own: type[1] === 'S' ? 'start' : 'finish', other: type[0] === 'S' ? 'start' : 'finish' };
}

/**
 * Finds the dates of the levels of effort among some activities, which have those of the run. What has no links is not found.
 * Returns the ids of those that no link lets begin, or end.
 */
export function spanEfforts(
  activities: readonly Activity[],
  schedule: Schedule,
  found: Map<string, Dates>,
): ReadonlySet<string> {
  const efforts = linkedEfforts(activities, schedule.relationships, found);
  const nextLost = () => settle(efforts, schedule) ?? firstLost(efforts);
  for (let lost = nextLost(); lost; lost = nextLost()) {
    if (lost.dates.start === null || lost.ends.length === 0) lost.begins = [];
    else lost.ends = [];
  }
  for (const { activity, dates } of efforts) found.set(activity.id, dates);
  const openEnded = efforts.filter(({ begins, ends }) => begins.length === 0 || ends.length === 0);
  return new Set(openEnded.map(({ activity }) => activity.id));
}

function linkedEfforts(
  activities: readonly Activity[],
  relationships: readonly Relationship[],
  found: ReadonlyMap<string, Dates>,
): Effort[] {
  const efforts = new Map<string, Effort>();
  for (const activity of activities) {
    if (activity.type !== 'loe') continue;
    efforts.set(activity.id, { activity, dates: { start: null, finish: null }, begins: [], ends: [] });
  }
  if (efforts.size === 0) return [];
  const byId = new Map(activities.map((activity) => [activity.id, activity]));
  const follow = (effort: Effort | undefined, link: Relationship, otherId: string) => {
    if (!effort) return;
    const other = efforts.get(otherId)?.dates ?? found.get(otherId) ?? byId.get(otherId);
    if (!other || (!efforts.has(otherId) && (other.start === null || other.finish === null))) return;
    const { own, other: date } = followsFrom(link, effort.activity.id);
    (own === 'start' ? effort.begins : effort.ends).push({ of: other, date });
  };
  for (const link of relationships) {
    follow(efforts.get(link.predecessorId), link, link.successorId);
    follow(efforts.get(link.successorId), link, link.predecessorId);
  }
  return [...efforts.values()].filter(({ begins, ends }) => begins.length > 0 || ends.length > 0);
}

/**
 * The first effort whose links say nothing after all: it waits for others that wait for it, where one that has begun leads them
 * on, or it would end before it begins.
 */
function firstLost(efforts: readonly Effort[]): Effort | undefined {
  return (
    efforts.find(({ dates: { start, finish } }) => start !== null && finish === null) ??
    efforts.find(({ dates: { start } }) => start === null) ??
    efforts.find(({ dates: { start, finish }, ends }) => ends.length > 0 && finish! < start!)
  );
}

/**
 * Levels of effort may hang on one another, so their dates are worked out until they hold. Returns one that goes on moving, where
 * some put each other off without an end.
 */
function settle(efforts: readonly Effort[], schedule: Schedule): Effort | undefined {
  for (const { dates } of efforts) dates.start = dates.finish = null;
  let moving: Effort | undefined;
  for (let round = 0; round <= 2 * efforts.length; round++) {
    moving = undefined;
    for (const effort of efforts) {
      const { dates } = effort;
      const start = startOf(effort, schedule);
      const finish = finishOf(effort, start, schedule);
      if (start !== dates.start || finish !== dates.finish) moving = effort;
      dates.start = start;
      dates.finish = finish;
    }
    if (!moving) break;
  }
  return moving;
}

const timesOf = (linked: readonly LinkedDate[]) => linked.map(({ of, date }) => of[date]);

function startOf({ activity, begins }: Effort, schedule: Schedule): Time | null {
  if (activity.actualStart !== null) return activity.actualStart;
  if (begins.length > 0) return earliest(timesOf(begins));
  const calendar = activityCalendar(schedule, activity);
  return nextWorkTime(calendar, startWithoutLinks(ownProject(schedule, activity), activity));
}

function finishOf({ activity, ends }: Effort, start: Time | null, schedule: Schedule): Time | null {
  if (activity.actualFinish !== null) return activity.actualFinish;
  if (ends.length > 0 || start === null) return latest(timesOf(ends));
  // Its duration has the pauses in it that it may have had as a task.
  const { splits: _, ...whole } = { ...activity, start };
  return restEnd(schedule, whole, remainingStart(schedule, whole, start));
}
