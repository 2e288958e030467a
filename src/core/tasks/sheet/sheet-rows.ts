import type { OutlineRow } from '../../schedule/outline';
import type { Schedule } from '../../schedule/schedule';
import type { MspRowOptions, MspSheetContext, MspSheetRow } from './records';

/** The rows of the task sheet, before anything is searched for. */
export function buildSheetRows(
  _schedule: Schedule,
  _outline: readonly OutlineRow[],
  _context: MspSheetContext,
  _options: MspRowOptions,
): MspSheetRow[] {
  return [];
}
