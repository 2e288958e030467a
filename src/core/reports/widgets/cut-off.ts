import { monthStart, monthStartPlus, type Time } from '../../../basics/time';
import type { Schedule } from '../../schedule/schedule';
import { reportDate, reportedMonth } from '../../schedule/span';
import { type GroupProgressOptions, groupProgress } from '../progress/group-progress';
import type { Widget } from '../widget';
import { widgetGrouping } from './widget-basis';

type CutOff = Pick<Widget, 'cutoff'>;

/** Up to when a widget measures the whole baseline plan; nothing is chosen where that is the data date of each project. */
function cutoffDate(schedule: Schedule, { cutoff }: CutOff): Time | undefined {
  const date = reportDate(schedule);
  // At midnight between two months, the last one has ended.
  if (cutoff === 'monthstart') return monthStart(date);
  return cutoff === 'monthend' ? monthStartPlus(reportedMonth(date), 1) - 1 : undefined;
}

export function cutoffLabel(schedule: Schedule, widget: CutOff): string {
  const date = cutoffDate(schedule, widget);
  if (date === undefined) return 'at data date';
  return date > reportDate(schedule) ? 'to this month end' : 'to last month end';
}

/** By what a widget groups the work whose plan it measures up to then. */
export function groupingAtCutoff(schedule: Schedule, widget: Widget): GroupProgressOptions {
  return { ...widgetGrouping(widget), at: cutoffDate(schedule, widget) };
}

/** How much of the work the baseline has done by then, in per cent. */
export function baselinePlanAtCutoff(schedule: Schedule, widget: Widget): number {
  return groupProgress(schedule, groupingAtCutoff(schedule, widget)).total.plan * 100;
}
