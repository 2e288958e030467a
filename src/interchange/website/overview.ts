import type { Time } from '../../basics/time';
import { projectEvMetrics } from '../../core/cost/earned-value';
import { formatDate, formatMoney } from '../../core/fields/display';
import type { Activity } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';
import { earliestStart, latestFinish } from '../../core/schedule/span';
import { isOpenCritical } from './activities';
import { html, type Markup } from './html';

export function overview(schedule: Schedule, description: string): Markup {
  const { activities } = schedule;
  const metrics = projectEvMetrics(schedule);
  const { bac, ac, spi, cpi } = metrics;
  const percent = (share: number) => (bac === 0 ? '–' : `${(share * 100).toFixed(1)}%`);
  const ratio = (value: number | null) => value?.toFixed(2) ?? '–';
  const count = (holds: (activity: Activity) => boolean) => activities.filter(holds).length;
  const figures: [label: string, value: string | number][] = [
    ['Start', formatDate(earliestStart(activities))],
    ['Finish', formatDate(latestFinish(activities))],
    ['Baseline finish', formatDate(latestBaselineFinish(activities)) || '–'],
    ['Performance % complete', percent(metrics.earnedPct)],
    ['Planned % complete', percent(metrics.plannedPct)],
    ['Budget at completion', formatMoney(bac)],
    ['Actual cost', formatMoney(ac)],
    ['SPI', ratio(spi)],
    ['CPI', ratio(cpi)],
    ['Activities', activities.length],
    ['Completed', count(({ status }) => status === 'complete')],
    ['Open critical activities', count(isOpenCritical)],
  ];
  const tile = ([label, value]: (typeof figures)[0]) =>
    html`<div class="kpi"><b>${value}</b><span>${label}</span></div>\n`;
  return html`${description === '' ? null : html`<p class="description">${description}</p>\n`}<div class="kpis">
${figures.map(tile)}</div>
<p class="muted">Figures as of the data date. Performance % is earned value over budget.</p>`;
}

function latestBaselineFinish(activities: readonly Activity[]): Time | null {
  return activities.reduce<Time | null>(
    (latest, { baselineFinish: finish }) => (finish !== null && (latest === null || finish > latest) ? finish : latest),
    null,
  );
}
