/*
 * Builds the content of the overview page: the description if there is one, tiles with key
 * figures, and a note on how to read them. Cost figures come from projectEvMetrics, dates and
 * counts straight from the activities.
 */
import { projectEvMetrics } from '../../core/cost/earned-value';
import { formatDate, formatMoney } from '../../core/fields/display';
import { formatDecimals } from '../../core/reports/texts';
import { type Activity, isOpenCritical } from '../../core/schedule/activity';
import { baselineWord, datesWithoutBaseline } from '../../core/schedule/assigned-baseline';
import type { Schedule } from '../../core/schedule/schedule';
import { earliestStart, latestBaselineFinish, latestFinish } from '../../core/schedule/span';
import { html, type Markup } from '../html';

export function overview(schedule: Schedule, description: string): Markup {
  const { activities } = schedule;
  const metrics = projectEvMetrics(schedule);
  // When this holds a text, the note at the end names these dates as what SPI is compared with.
  const dates = datesWithoutBaseline(schedule);
  const { bac, ac, spi, cpi } = metrics;
  // A share of no budget has no meaning, so it shows a dash instead of 0.0%. Otherwise 0.4567
  // becomes 45.7%.
  const percent = (share: number) => (bac === 0 ? '–' : `${(share * 100).toFixed(1)}%`);
  const count = (holds: (activity: Activity) => boolean) => activities.filter(holds).length;
  // The tiles appear in this order. A missing baseline finish gives an empty text, which the dash
  // replaces.
  const figures: [label: string, value: string | number][] = [
    ['Start', formatDate(earliestStart(activities))],
    ['Finish', formatDate(latestFinish(activities))],
    [`${baselineWord(schedule)} finish`, formatDate(latestBaselineFinish(activities)) || '–'],
    ['Performance % complete', percent(metrics.earnedPct)],
    ['Planned % complete', percent(metrics.plannedPct)],
    ['Budget at completion', formatMoney(bac)],
    ['Actual cost', formatMoney(ac)],
    ['SPI', formatDecimals(spi, 2)],
    ['CPI', formatDecimals(cpi, 2)],
    ['Activities', activities.length],
    ['Completed', count(({ status }) => status === 'complete')],
    ['Open critical activities', count(isOpenCritical)],
  ];
  const tile = ([label, value]: (typeof figures)[0]) =>
    html`<div class="kpi"><b>${value}</b><span>${label}</span></div>\n`;
  // Null leaves the paragraph out, so an empty description leaves no gap above the tiles.
  return html`${description === '' ? null : html`<p class="description">${description}</p>\n`}<div class="kpis">
${figures.map(tile)}</div>
<p class="muted">Figures as of the data date. Performance % is earned value over budget.${
    dates ? ` No baseline is assigned: SPI compares with ${dates.toLowerCase()}.` : ''
  }</p>`;
}
