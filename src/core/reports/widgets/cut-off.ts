import { monthStart, monthStartPlus, type Time } from '../../../basics/time';
import type { Schedule } from '../../schedule/schedule';
import { reportDate } from '../../schedule/span';
import { groupProgress } from '../progress/group-progress';
import type { Widget } from '../widget';
import { widgetGrouping } from './widget-basis';

type CutOff = Pick<Widget, 'cutoff'>;

/** Up to when a widget measures the baseline plan. */
export function cutoffDate(schedule: Schedule, { cutoff }: CutOff): Time {
  const date = reportDate(schedule);
  if (cutoff === 'monthstart') return monthStart(date);
  return cutoff === 'monthend' ? monthStartPlus(date, 1) - 1 : date;
}

export function cutoffLabel({ cutoff }: CutOff): string {
  if (cutoff === 'monthstart') return 'to last month end';
  return cutoff === 'monthend' ? 'to this month end' : 'at data date';
}

/** How much of the work the baseline has done by then, in per cent. */
export function baselinePlanAtCutoff(schedule: Schedule, widget: Widget): number {
  const at = cutoffDate(schedule, widget);
  return groupProgress(schedule, { ...widgetGrouping(widget), at }).total.plan * 100;
}
