import { dayMs, monthStart, type Time } from '../../basics/time';
import { type TimescaleSetting, timescaleSettings } from '../../core/layouts/layout';
import {
  dayTier,
  years as everyYear,
  halfYears,
  monthsWithYear,
  monthTier,
  quarters,
  shortMonthNames,
  type Tiers,
  weeks,
  yearsWithRoom,
} from '../../panes/gantt/tiers';
import { type Timescale, timescaleOver } from '../../panes/gantt/timescale';

type Unit = Exclude<TimescaleSetting, 'auto'>;

/** Before the zoom. */
const timescalePxPerDay: Record<Unit, number> = { day: 22, week: 5, month: 1.6, quarter: 0.55, year: 0.2 };

/** A chart of half a century or more is wider than its pane, so that its bars can be told apart. */
const leastPxPerDay = 0.05;

/** Days after the last date of a chart. */
const daysAfter = 45;

/** The scale of a chart over a range of dates, with some room before and after it, also for a label behind the last bar. */
export function chartScale(
  range: { start: Time; finish: Time },
  setting: TimescaleSetting,
  zoom: number,
  paneWidth: number,
  hasLabels = false,
): Timescale {
  const origin = beginningFor(range.start);
  const days = Math.ceil((range.finish - origin) / dayMs) + daysAfter;
  const width = paneWidth - 8;
  const labelWidth = hasLabels ? Math.min(200, width / 4) : 0;
  const fitting = Math.min(width / days, (width - labelWidth) / (days - daysAfter));
  const pxPerDay = setting === 'auto' ? Math.max(leastPxPerDay, fitting) : timescalePxPerDay[setting];
  return timescaleOver(origin, days, pxPerDay * zoom, paneWidth);
}

/** Where a chart begins that is to show a time, with some room before it. */
export function beginningFor(time: Time): Time {
  return monthStart(time - 7 * dayMs);
}

/** The two rows of the chart's head. */
export function p6Timescale(setting: TimescaleSetting, pxPerDay: number): Tiers {
  const years = yearsWithRoom(pxPerDay);
  const months = pxPerDay * 28 >= monthWidth ? monthsWithYear : years;
  switch (setting === 'auto' ? finestUnit(pxPerDay) : setting) {
    case 'day':
      return { top: months, bottom: dayTier((date) => (pxPerDay >= 18 ? [String(date.getUTCDate())] : [])) };
    case 'week':
      return { top: months, bottom: weeks };
    case 'month':
      return { top: years, bottom: monthTier(1, (date) => shortMonthNames(date).slice(pxPerDay < 1 ? 1 : 0)) };
    case 'quarter':
      return { top: years, bottom: quarters };
    case 'year':
      return { top: years, bottom: years === everyYear ? halfYears : yearsWithRoom(pxPerDay * 5) };
  }
}

/** Of the label of a month with its year, in pixels. */
const monthWidth = 56;

/** The setting where its cells have room at a scale; otherwise the shortest that has. */
export function roomyTimescale(setting: TimescaleSetting, pxPerDay: number): TimescaleSetting {
  const units = timescaleSettings.slice(1);
  return units.indexOf(setting) < units.indexOf(finestUnit(pxPerDay)) ? 'auto' : setting;
}

/** The shortest unit whose cells have room. */
function finestUnit(pxPerDay: number): Unit {
  if (pxPerDay >= 16) return 'day';
  if (pxPerDay * 7 >= 30) return 'week';
  if (pxPerDay * 30 >= 22) return 'month';
  return pxPerDay * 91 >= 26 ? 'quarter' : 'year';
}
