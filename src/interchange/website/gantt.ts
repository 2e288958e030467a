/*
 * Draws a bar chart as a table with a small SVG for each activity, in front of one background
 * image with the month lines and the data date. The timescale is worked out once, and labels,
 * lines and bars all take their positions from it, which keeps them aligned. The image goes into a
 * style variable on a div around the table, so the div is closed only after writeOutline has
 * written the last row.
 */
import type { Steps } from '../../basics/steps';
import { dayMs, monthStart, monthStartPlus, type Time } from '../../basics/time';
import { formatDate } from '../../core/fields/display';
import { type Activity, isMilestone } from '../../core/schedule/activity';
import { hasOnlyPlannedDates } from '../../core/schedule/assigned-baseline';
import { baselineBar, chartRange } from '../../core/schedule/bar-dates';
import type { Schedule } from '../../core/schedule/schedule';
import { actualOrPlannedDates } from '../../core/schedule/span';
import { html, type Markup, type WriteMarkup } from '../html';
import { type PageColumn, writeOutline } from './tables';

/** In pixels, as in the style sheet. */
const drawingWidth = 900;
/**
 * The dashes of the data date repeat after 4 + 2 = 6 pixels, which fits three times into 18.
 * Another height should be a multiple of 6 too.
 */
const rowHeight = 18;

/** Every activity has a drawing of its own in its row, so the two stay side by side on screen and on paper. */
export function* writeGantt(schedule: Schedule, write: WriteMarkup): Steps {
  const scale = timescale(schedule);
  const columns: PageColumn<Activity>[] = [
    { head: 'Activity ID', cell: ({ code }) => code },
    { head: 'Activity Name', className: 'name', cell: ({ name }) => name },
    { head: monthLabels(scale), className: 'chart', cell: (activity) => activityBars(activity, scale) },
  ];
  // Encoding removes the double quotes, "#" and "<" that would end the attribute or spoil the
  // address. It leaves single quotes as they are, so the drawing must contain none: one would end
  // the url('…').
  const image = encodeURIComponent(lines(scale, schedule.dataDate));
  write(html`<div style="--lines:url('data:image/svg+xml,${image}')">`);
  yield* writeOutline(schedule, { className: 'gantt', columns }, write);
  write(html`</div>
<p class="muted">Blue: remaining work; red: critical; grey: complete; yellow line: ${
    hasOnlyPlannedDates(schedule) ? 'planned dates' : 'baseline'
  }; dashed red line: data date.</p>`);
}

interface Timescale {
  start: Time;
  finish: Time;
  xOf: (time: Time) => number;
  /** The first days of months, as many as leave so many pixels between two. */
  months: (room: number) => Time[];
}

function timescale(schedule: Schedule): Timescale {
  // Without a range, the chart shows one day from time 0.
  const { start, finish } = chartRange(schedule) ?? { start: 0, finish: dayMs };
  // Pixels per millisecond. Counting at least one day avoids a division by zero when start and
  // finish coincide.
  const pixels = drawingWidth / Math.max(dayMs, finish - start);
  const months = (room: number) => {
    // The smallest step that is wide enough, with 30 days to a month. At 1 pixel a day and a room
    // of 48, one month has only 30 pixels but three have 90, so labels come by quarter.
    const step = [1, 3, 6, 12, 24, 60].find((count) => count * 30 * dayMs * pixels >= room) ?? 120;
    const firsts: Time[] = [];
    for (let month = monthStart(start); month <= finish; month = monthStartPlus(month, 1)) {
      const date = new Date(month);
      // The first month may begin before the chart and is then dropped. Counting months from year
      // 0 ties the steps to the calendar: with a step of 3 they fall on January, April, July and
      // October.
      if (month >= start && (date.getUTCFullYear() * 12 + date.getUTCMonth()) % step === 0) firsts.push(month);
    }
    return firsts;
  };
  return { start, finish, xOf: (time) => Math.round((time - start) * pixels), months };
}

const labelWidth = 48;

/** The month in which the chart begins, then quarters, or what else there is room for. */
function monthLabels({ start, xOf, months }: Timescale): Markup {
  // The label of the start stands at 0, so months closer than one label's width would overlap it
  // or repeat it.
  const later = months(labelWidth).filter((month) => xOf(month) >= labelWidth);
  const label = (time: Time) => html`<text x="${xOf(time)}" y="13">${new Date(time).toISOString().slice(0, 7)}</text>`;
  return html`<svg>${[start, ...later].map(label)}</svg>`;
}

/** What stands behind the bars of every row, as an image. The dashes go into a row's height, so they show no seams. */
function lines({ xOf, months }: Timescale, dataDate: Time | null): string {
  // The half pixel puts a line of width 1 onto one column of pixels instead of across two.
  const line = (time: Time) => `M${xOf(time) + 0.5} 0V${rowHeight}`;
  const now = dataDate === null ? '' : `<path d="${line(dataDate)}" stroke="#c4321f" stroke-dasharray="4 2"/>`;
  const grid = `<path d="${months(6).map(line).join('')}" stroke="#e3e7ec"/>`;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${drawingWidth}" height="${rowHeight}">${grid}${now}</svg>`;
}

function activityBars(activity: Activity, { xOf }: Timescale): Markup {
  const { code, name, status, critical } = activity;
  const { start: from, finish: to } = actualOrPlannedDates(activity);
  // The width is taken between rounded ends, so bars that meet in time also meet on screen.
  // `least` keeps very short ones visible.
  const bar = (start: Time, finish: Time, least: number) =>
    html`x="${xOf(start)}" width="${Math.max(least, xOf(finish) - xOf(start))}"`;
  // A baseline without length becomes a diamond, whatever the type of the activity.
  const plan = baselineBar(activity);
  const baseline =
    plan &&
    (plan.start === plan.finish
      ? html`<path class="baseline" d="M${xOf(plan.start)} 8l4 4-4 4-4-4z"/>`
      : html`<rect class="baseline" ${bar(plan.start, plan.finish, 1)} y="11" height="3"/>`);
  if (from === null || to === null) return html`<svg>${baseline}</svg>`;
  // Complete comes before critical, so a finished critical activity is grey.
  const look = status === 'complete' ? 'complete' : critical ? 'critical' : 'remaining';
  const tip = html`<title>${code} ${name}: ${formatDate(from)} – ${formatDate(to)}</title>`;
  const current = isMilestone(activity)
    ? html`<path class="${look}" d="M${xOf(from)} 2l5 5-5 5-5-5z">${tip}</path>`
    : html`<rect class="${look}" ${bar(from, to, 2)} y="3" height="8">${tip}</rect>`;
  return html`<svg>${baseline}${current}</svg>`;
}
