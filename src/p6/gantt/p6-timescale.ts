import { dayMs, monthAbbrev, monthStart, type Time } from '../../basics/time';
import { type TimescaleSetting, timescaleSettings } from '../../core/layouts/layout';
import {
  dayTier,
  halfYears,
  monthsWithYear,
  monthTier,
  quarters,
  type Tiers,
  weeks,
  years,
} from '../../panes/gantt/tiers';
import { type Timescale, timescaleOver } from '../../panes/gantt/timescale';

type Unit = Exclude<TimescaleSetting, 'auto'>;

/** Before the zoom. */
const timescalePxPerDay: Record<Unit, number> = { day: 22, week: 5, month: 1.6, quarter: 0.55, year: 0.2 };

/** The scale of a chart over a range of dates, with some room before and after it. */
export function chartScale(
  range: { start: Time; finish: Time },
  setting: TimescaleSetting,
  zoom: number,
  paneWidth: number,
): Timescale {
  const origin = monthStart(range.start - 7 * dayMs);
  const days = Math.ceil((range.finish - origin) / dayMs) + 45;
  const pxPerDay =
    setting === 'auto' ? Math.max(0.05, ((paneWidth - 8) / days) * zoom) : timescalePxPerDay[setting] * zoom;
  return timescaleOver(origin, days, pxPerDay, paneWidth);
}

/** The two rows of the chart's head. */
export function p6Timescale(setting: TimescaleSetting, pxPerDay: number): Tiers {
  switch (setting === 'auto' ? finestUnit(pxPerDay) : setting) {
    case 'day':
      return { top: monthsWithYear, bottom: dayTier((date) => (pxPerDay >= 18 ? String(date.getUTCDate()) : '')) };
    case 'week':
      return { top: monthsWithYear, bottom: weeks };
    case 'month':
      return { top: years, bottom: monthTier(1, (date) => monthAbbrev(date).slice(0, pxPerDay < 1 ? 1 : 3)) };
    case 'quarter':
      return { top: years, bottom: quarters };
    case 'year':
      return { top: years, bottom: halfYears };
  }
}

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
