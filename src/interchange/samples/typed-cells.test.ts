/*
 * Checks on each sample that schedule data survives being shown and read back. One test types the
 * text of each editable cell into that cell again, the other sends the schedule through Microsoft
 * Project XML and compares the crews.
 */
import { expect, test } from 'vitest';
import type { Schedule } from '../../core/schedule/schedule';
import { applyTaskCellEdit } from '../../core/tasks/cells/cell-edits';
import { mspColumns } from '../../core/tasks/sheet/columns';
import { buildSheetContext } from '../../core/tasks/sheet/sheet-context';
import { sheetOptions } from '../../core/tasks/sheet/sheet-options.fixture';
import { buildSheetRows } from '../../core/tasks/sheet/sheet-rows';
import { readMspXml } from '../mspdi/read-schedule';
import { writeMspXml } from '../mspdi/write-schedule';
import { buildSampleProject, sampleOrder } from './registry';

test.each(sampleOrder)('%s: what a cell of the task sheet shows, typed back, changes nothing', (key) => {
  const schedule = buildSampleProject(key).schedule!;
  const sheet = buildSheetContext(schedule);
  for (const row of buildSheetRows(sheet, sheetOptions)) {
    // Rows without an activity have nothing to edit.
    if (!row.a) continue;
    for (const { edit, label, text } of mspColumns) {
      if (!edit) continue;
      const typed = applyTaskCellEdit(schedule, row.a.id, edit, text(row, sheet));
      // Identity is compared, so even an equal copy would fail.
      expect(typed, `${label} of ${row.a.code}`).toBe(schedule);
    }
  }
});

test.each(sampleOrder)('%s: crews are as large in Microsoft Project as in the task sheet', (key) => {
  const schedule = buildSampleProject(key).schedule!;
  const crews = (project: Schedule) => {
    const { resNames } = buildSheetContext(project);
    // Names stand in for ids, and sorting removes the order, so neither has to survive the round
    // trip.
    return project.activities.map(({ id, name }) => `${name}: ${resNames(id)}`).sort();
  };
  // Makes sure that some crew shows at least 100%, so that the comparison below covers large
  // units.
  expect(crews(schedule).join()).toMatch(/\[\d{3,}%\]/);
  expect(crews(readMspXml(writeMspXml(schedule)))).toEqual(crews(schedule));
});
