import { Sheet } from 'lucide-react';
import { findActivity } from '../../core/schedule/lookups';
import { fileParts, saveBlob } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { visibleColumns, visibleRows } from '../../state/table-rows';
import { type Command, hasProject } from '../command';
import { announceWork, laterChangesNote } from '../long-work';

const workbookType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** Offers the activities that the table shows, in its columns, as a workbook that can be edited and imported again. */
export const exportLayoutToExcel: Command = {
  label: 'Export to Excel (.xlsx) – current layout',
  icon: Sheet,
  enabled: hasProject,
  action: 'Export',
  run: async () => {
    const { schedule, setStatus } = projectStore.getState();
    if (!schedule) return;
    const shown = visibleRows().flatMap((id) => findActivity(schedule.activities, id) ?? []);
    const activities = shown.length > 0 ? shown : schedule.activities;
    const shownColumns = visibleColumns();
    const name = `${schedule.projectCode || 'project'}-activities.xlsx`;
    await announceWork(`Writing ${name}…`, async (run) => {
      const { exportedColumns, writeActivityWorkbookInSteps } = await import(
        '../../interchange/sheets/activity-workbook'
      );
      const columns = exportedColumns(schedule, shownColumns);
      const file = fileParts();
      await run(writeActivityWorkbookInSteps(schedule, columns, activities, file.add));
      saveBlob(name, await file.blob(workbookType));
      const done = `Exported ${activities.length} activities with ${columns.length} columns to Excel.`;
      setStatus(projectStore.getState().schedule === schedule ? done : `${done} ${laterChangesNote}`);
    });
  },
};
