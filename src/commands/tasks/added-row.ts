import type { RowRef } from '../../core/edits/row-places';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { sheetRowsOf } from '../../state/task-sheet';
import { openBands } from '../activities/bands';

/**
 * Takes off what would hide a row that is about to be added to the task sheet, given the project that will have it. The
 * sheet goes to it as it is selected, for its name to be typed next; if it could not, that would land in another row.
 */
export function uncoverAddedRow(schedule: Schedule, { kind, id }: RowRef): void {
  const isListed = () =>
    sheetRowsOf(schedule).some((row) => row.id === id && row.kind === (kind === 'wbs' ? 'wbs' : 'task'));
  if (isListed()) return;
  openBands(schedule, kind === 'wbs' ? id : findActivity(schedule.activities, id)!.wbsId);
  if (isListed()) return;
  const { set, setFormat } = mspUiStore.getState();
  projectStore.getState().setGanttFilter({ text: '' });
  set({ filter: 'all', customFilter: null });
  if (kind === 'wbs') {
    set({ group: 'none' });
    setFormat({ summaryTasks: true });
  }
}
