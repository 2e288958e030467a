import type { Schedule } from '../../schedule/schedule';
import { reportDate } from '../../schedule/span';
import { cutoffDate } from '../progress/cutoff-date';
import { type GroupProgressOptions, groupProgress } from '../progress/group-progress';
import type { Widget } from '../widget';
import { widgetGrouping } from './widget-basis';

export function cutoffLabel(schedule: Schedule, { cutoff }: Pick<Widget, 'cutoff'>): string {
  const today = reportDate(schedule);
  const date = cutoffDate(today, cutoff);
  if (date === undefined) return 'at data date';
  return date > today ? 'to this month end' : 'to last month end';
}

/** By what a widget groups the work, and up to when it measures the whole baseline plan of each project. */
export function groupingAtCutoff(widget: Widget): GroupProgressOptions {
  return { ...widgetGrouping(widget), cutoff: widget.cutoff };
}

/** How much of the work the baseline has done by then, in per cent. */
export function baselinePlanAtCutoff(schedule: Schedule, widget: Widget): number {
  return groupProgress(schedule, groupingAtCutoff(widget)).total.plan * 100;
}
