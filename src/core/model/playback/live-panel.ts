import { firstIndex } from '../../../basics/numbers';
import { keptWhile, rememberedLast } from '../../../basics/remembered';
import { dayMs, type Time } from '../../../basics/time';
import { haveSame } from '../../../basics/unchanged';
import type { Activity } from '../../schedule/activity';
import { datesWithoutBaseline } from '../../schedule/assigned-baseline';
import { countedActivities } from '../../schedule/counted';
import { findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { activityDates, type DateSource, scheduleSpan } from '../../schedule/span';
import type { ElementLink } from '../records';
import { activityPhaseAt } from './phases';
import { plannedEarnedAt } from './planned-earned';
import { activeActivitiesAt } from './under-way';

/** Where a project stands at a moment of its sequence, as the live panel shows it. */
export interface LivePanelRecord {
  date: Time;
  day: number;
  days: number;
  /** Shares of all work, 0 to 1. */
  planned: number;
  earned: number;
  /** Whether what is planned comes from a baseline. */
  hasBaseline: boolean;
  /** The first of the activities under way: critical ones, then those that are furthest. */
  active: readonly ActiveRow[];
  /** How many are under way in all. */
  activeCount: number;
  /** Of the linked elements, those whose activity is finished, and all. */
  placed: number;
  total: number;
  /** What leads the panel: the tour, or the name of the project. */
  mode: string;
}

interface ActiveRow {
  code: string;
  name: string;
  /** 0 to 1. */
  progress: number;
  critical: boolean;
}

export type TourState = 'off' | 'on' | 'paused';

/** How many of the activities under way the panel has room for. */
export const mostActiveRows = 4;

/**
 * Makes the function that says what the live panel shows at a time: nothing for a schedule without dates. It may be
 * asked at every frame, and goes through the links anew only after edits that change dates or progress.
 */
export function livePanelReader() {
  const countedWork = keptWhile<Activity[]>((kept, next) => haveSame(countedFields, kept, next));
  const placingTimes = rememberedLast(placingTimesOf);
  return (
    schedule: Schedule,
    links: readonly ElementLink[],
    time: Time,
    source: DateSource,
    tour: TourState,
  ): LivePanelRecord | null => {
    const span = scheduleSpan(schedule, source);
    if (!span) return null;
    const activities = countedWork(countedActivities(schedule.activities));
    const underWay = activeActivitiesAt(schedule, time, source);
    const placings = placingTimes(activities, links, source);
    return {
      date: time,
      day: dayNumber(span.start, time),
      days: dayNumber(span.start, span.finish),
      ...plannedEarnedAt(schedule, activities, time),
      hasBaseline: !datesWithoutBaseline(schedule),
      active: foremost(underWay, time, source),
      activeCount: underWay.length,
      placed: firstIndex(placings, (placing) => placing > time),
      total: placings.length,
      mode: tour === 'off' ? schedule.projectName : tour === 'on' ? 'Tour' : 'Tour paused · you have control',
    };
  };
}

const countedFields = [
  'id',
  'type',
  'start',
  'finish',
  'baselineStart',
  'baselineFinish',
  'originalDurationHours',
  'percentComplete',
  'calendarId',
  'elapsed',
  'splits',
] as const;

function dayNumber(start: Time, time: Time): number {
  return Math.max(1, Math.round((time - start) / dayMs) + 1);
}

/** The activities that the panel names. There may be thousands under way, so they are not sorted for it. */
function foremost(underWay: readonly Activity[], time: Time, source: DateSource): ActiveRow[] {
  const rows: ActiveRow[] = [];
  for (const activity of underWay) {
    const { progress } = activityPhaseAt(activity, time, source);
    const { code, name, critical } = activity;
    const place = rows.findIndex((row) => (row.critical === critical ? progress > row.progress : critical));
    if (place === -1 && rows.length === mostActiveRows) continue;
    rows.splice(place === -1 ? rows.length : place, 0, { code, name, progress, critical });
    if (rows.length > mostActiveRows) rows.pop();
  }
  return rows;
}

/** When the activity of each linked element is finished, earliest first. Of several links of an element, the last counts. */
function placingTimesOf(
  activities: readonly Activity[],
  links: readonly ElementLink[],
  source: DateSource,
): readonly Time[] {
  const placings = new Map<string, Time>();
  for (const { elementId, activityId } of links) {
    const activity = findActivity(activities, activityId);
    if (!activity) continue;
    const { start, finish } = activityDates(activity, source);
    placings.set(elementId, start === null || finish === null ? Infinity : Math.max(start, finish));
  }
  return [...placings.values()].sort((a, b) => a - b);
}
