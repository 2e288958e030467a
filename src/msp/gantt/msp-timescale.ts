import { type DateSpan, widenedSpan } from '../../basics/date-span';
import { rememberedTogether } from '../../basics/remembered';
import {
  dayMs,
  monthAbbrev,
  type Time,
  twoDigits,
  utcDayStart,
  wallClockNow,
  weekdayNames,
  weekStart,
} from '../../basics/time';
import type { WorkCalendar } from '../../core/calendar/calendar';
import type { Activity } from '../../core/schedule/activity';
import { chartRange } from '../../core/schedule/bar-dates';
import type { Schedule } from '../../core/schedule/schedule';
import { weekLabel } from '../../core/tasks/usage/usage-buckets';
import {
  dayTier,
  months,
  monthsWithYear,
  monthTier,
  quarters,
  type Tiers,
  weeks,
  weekTier,
  yearsWithRoom,
} from '../../panes/gantt/tiers';
import type { Stretch, Timescale } from '../../panes/gantt/timescale';

/** The times at both edges of the chart. */
interface GanttRange {
  origin: Time;
  end: Time;
}

/**
 * All dates of the project, whatever tasks are shown, with some weeks around them; those of the baseline as long as they are
 * drawn. The chart begins on a Monday.
 */
export function ganttRange(
  { activities, dataDate }: Pick<Schedule, 'activities' | 'dataDate'>,
  isBaselineDrawn = true,
): GanttRange {
  const bars = chartRange({ activities, dataDate: null }, isBaselineDrawn);
  const start = bars?.start ?? dataDate ?? utcDayStart(wallClockNow());
  const finish = (bars && rangeWithSlips(activities, bars))?.finish ?? start + 60 * dayMs;
  return { origin: weekBefore(start), end: finish + 45 * dayMs };
}

/** Where a chart begins that is to show a time: on the Monday of the week before. */
export function weekBefore(time: Time): Time {
  return weekStart(time) - 7 * dayMs;
}

/** Goes on for as long as tasks may slip. */
const rangeWithSlips = rememberedTogether((activities: readonly Activity[], bars: DateSpan) =>
  widenedSpan(bars, (add) => {
    for (const { lateFinish, deadline } of activities) {
      add(lateFinish);
      add(deadline);
    }
  }),
);

const weeksWithDate = weekTier((monday) => {
  const day = twoDigits(monday.getUTCDate());
  return [weekLabel(monday), `${day} ${monthAbbrev(monday)}`, day];
});
const days = dayTier((date) => [weekdayNames[date.getUTCDay()][0]]);
const quartersWithYear = monthTier(3, (date) => {
  const quarter = date.getUTCMonth() / 3 + 1;
  return [`Qtr ${quarter}, ${date.getUTCFullYear()}`, `Qtr ${quarter}`, `Q${quarter}`];
});

/** The two rows of dates that can be read at a zoom. */
export function timescaleTiers(pxPerDay: number): Tiers {
  if (pxPerDay >= 14) return { top: weeksWithDate, bottom: days };
  if (pxPerDay >= 3) return { top: monthsWithYear, bottom: weeks };
  return pxPerDay >= 1 ? { top: quartersWithYear, bottom: months } : { top: yearsWithRoom(pxPerDay), bottom: quarters };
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
