import { expect, test } from 'vitest';
import { scheduleCalendarContext } from '../../core/tasks/calendar-context';
import { applyTaskCellEdit } from '../../core/tasks/cells/cell-edits';
import { currentOutlineRows } from '../../core/tasks/outline/outline-rows';
import { mspColumns } from '../../core/tasks/sheet/columns';
import { sheetFigures } from '../../core/tasks/sheet/figures';
import { buildSheetContext } from '../../core/tasks/sheet/sheet-context';
import { buildSampleProject, sampleOrder } from './registry';

test.each(sampleOrder)('%s: what a cell of the task sheet shows, typed back, changes nothing', (key) => {
  const schedule = buildSampleProject(key).schedule!;
  const outline = currentOutlineRows(schedule);
  const sheet = buildSheetContext(schedule, outline, '');
  const context = scheduleCalendarContext(schedule, outline);
  const figures = sheetFigures(schedule, outline);
  for (const row of outline) {
    if (row.kind === 'wbs') continue;
    const { id, activity } = row;
    for (const { edit, label, text } of mspColumns) {
      if (!edit) continue;
      const shown = text({ kind: 'task', key: id, id, depth: 0, a: activity, fig: figures.task(activity) }, sheet);
      expect(applyTaskCellEdit(schedule, id, edit, shown, context), `${label} of ${activity.code}`).toBe(schedule);
    }
  }
});
