import { monthStart, monthStartPlus, type Time } from '../../../basics/time';
import { reportedMonth } from '../../schedule/span';
import type { Widget } from '../widget';

export type Cutoff = Widget['cutoff'] | undefined;

/** Up to when the plan of a project is measured that is told for a date; nothing is chosen where that is this very date. */
export function cutoffDate(date: Time, cutoff: Cutoff): Time | undefined {
  // At midnight between two months, the last one has ended.
  if (cutoff === 'monthstart') return monthStart(date);
  return cutoff === 'monthend' ? monthStartPlus(reportedMonth(date), 1) - 1 : undefined;
}
