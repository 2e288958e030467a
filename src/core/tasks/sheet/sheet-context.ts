import { projectHoursPerDay } from '../../schedule/lookups';
import type { OutlineRow } from '../../schedule/outline';
import type { Schedule } from '../../schedule/schedule';
import type { MspSheetContext } from './records';

/** What the texts of cells need of a project; the currency is for one without a symbol of its own. */
export function buildSheetContext(
  schedule: Schedule,
  _outline: readonly OutlineRow[],
  defaultCurrency: string,
): MspSheetContext {
  return {
    s: schedule,
    hpd: projectHoursPerDay(schedule),
    rowNo: () => undefined,
    outline: () => undefined,
    preds: () => [],
    succs: () => [],
    resNames: () => '',
    cur: schedule.projectSettings?.currency ?? defaultCurrency,
    calName: () => undefined,
  };
}
