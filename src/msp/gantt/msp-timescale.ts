import { remembered } from '../../basics/remembered';
import { dayMs, monthAbbrev, type Time, utcDayStart, wallClockNow, weekdayNames } from '../../basics/time';
import type { WorkCalendar } from '../../core/calendar/calendar';
import type { Activity } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';
import { weekLabel } from '../../core/tasks/usage/usage-buckets';
import {
  dayTier,
  monthsWithYear,
  monthTier,
  quarters,
  type Tiers,
  weeks,
  weekTier,
  years,
} from '../../panes/gantt/tiers';
import type { Stretch, Timescale } from '../../panes/gantt/timescale';

/** The times at both edges of the chart. */
interface GanttRange {
  origin: Time;
  end: Time;
}

/** All dates of the project, whatever is shown of it, with some weeks around them. The chart begins on a Monday. */
export function ganttRange({ activities, dataDate }: Pick<Schedule, 'activities' | 'dataDate'>): GanttRange {
  const extremes = extremesOf(activities);
  const earliest = extremes.earliest ?? dataDate ?? utcDayStart(wallClockNow());
  const latest = extremes.latest ?? earliest + 60 * dayMs;
  const day = utcDayStart(earliest);
  const sinceMonday = (new Date(day).getUTCDay() + 6) % 7;
  return { origin: day - (sinceMonday + 7) * dayMs, end: latest + 45 * dayMs };
}

const extremesOf = remembered((activities: readonly Activity[]) => {
  let earliest = Infinity;
  let latest = -Infinity;
  for (const { start, baselineStart, actualStart, finish, baselineFinish, lateFinish, deadline } of activities) {
    earliest = Math.min(earliest, start ?? Infinity, baselineStart ?? Infinity, actualStart ?? Infinity);
    latest = Math.max(latest, finish ?? -Infinity, baselineFinish ?? -Infinity);
    latest = Math.max(latest, lateFinish ?? -Infinity, deadline ?? -Infinity);
  }
  return { earliest: earliest === Infinity ? null : earliest, latest: latest === -Infinity ? null : latest };
});

const weeksWithDate = weekTier(weekLabel);
const days = dayTier((date) => weekdayNames[date.getUTCDay()][0]);
const months = monthTier(1, monthAbbrev);
const quartersWithYear = monthTier(3, (date) => `Qtr ${date.getUTCMonth() / 3 + 1}, ${date.getUTCFullYear()}`);

/** The two rows of dates that can be read at a zoom. */
export function timescaleTiers(pxPerDay: number): Tiers {
  if (pxPerDay >= 14) return { top: weeksWithDate, bottom: days };
  if (pxPerDay >= 3) return { top: monthsWithYear, bottom: weeks };
  return pxPerDay >= 1 ? { top: quartersWithYear, bottom: months } : { top: years, bottom: quarters };
}

/** The days off of a calendar's week, each run of them as one band. None where days are too narrow to tell apart. */
export function nonWorkingBands({ week }: WorkCalendar, scale: Timescale, { left, width }: Stretch): Stretch[] {
  const { origin, pxPerDay } = scale;
  const bands: Stretch[] = [];
  if (pxPerDay < 3) return bands;
  const isOff = (day: number) => week[new Date(origin + day * dayMs).getUTCDay()].length === 0;
  const end = Math.ceil(Math.min(scale.width, left + width) / pxPerDay);
  for (let day = Math.max(0, Math.floor(left / pxPerDay)); day < end; day++) {
    if (!isOff(day)) continue;
    const from = Math.round(day * pxPerDay);
    while (day < end && isOff(day)) day++;
    bands.push({ left: from, width: Math.round(day * pxPerDay) - from });
  }
  return bands;
}
