/*
 * Offers a command that writes the activity rows and columns on show to an Excel workbook. Row ids
 * are first looked up in the schedule, then a generator writes the workbook in steps and returns
 * the text for the status line.
 */
import { Sheet } from 'lucide-react';
import type { AsyncSteps } from '../../basics/steps';
import { counted } from '../../basics/texts';
import type { ColumnDef } from '../../core/fields/column';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { visibleColumns, visibleRows } from '../../state/table-rows';
import { exportSchedule } from './export-schedule';

/** Offers the activities that the table shows, in its columns, as a workbook that can be edited and imported again. */
export const exportLayoutToExcel = exportSchedule({
  label: 'Export to Excel (.xlsx) – current layout',
  icon: Sheet,
  ending: '-activities.xlsx',
  type: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  write(schedule, onPart) {
    // An id without an activity yields an empty list, which flatMap drops.
    const shown = visibleRows().flatMap((id) => findActivity(schedule.activities, id) ?? []);
    // If no shown row is an activity, the whole schedule is written. Rows and columns are read at
    // this call, before the generator takes its first step.
    return writeWorkbook(schedule, shown.length > 0 ? shown : schedule.activities, visibleColumns(), onPart);
  },
});

async function* writeWorkbook(
  schedule: Schedule,
  activities: readonly Activity[],
  shownColumns: readonly ColumnDef[],
  onPart: (part: BlobPart) => void,
): AsyncSteps<string> {
  // The packing library is loaded with it.
  const { exportedColumns, writeActivityWorkbookInSteps } = await import('../../interchange/sheets/activity-workbook');
  const columns = exportedColumns(schedule, shownColumns);
  yield* writeActivityWorkbookInSteps(schedule, columns, activities, onPart);
  // Counts the columns that exportedColumns gave back, not those passed in.
  return `Exported ${counted(activities.length, 'activity')} with ${counted(columns.length, 'column')} to Excel.`;
}
