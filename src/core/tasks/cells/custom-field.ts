import { timeToDateInput } from '../../../basics/time';
import { withCellValue } from '../../fields/cell-edits';
import { cellText } from '../../fields/column';
import { columnContext } from '../../fields/column-context';
import { columnsById } from '../../fields/columns';
import { findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { writtenDateIn } from './typed-values';

/**
 * What a text typed into a custom field of a task makes of the project. Fields keep what is typed, but those for dates,
 * which keep "2026-03-09". An empty text takes the value away.
 */
export function applyTaskField(schedule: Schedule, taskId: string, field: string, text: string): Schedule {
  const task = findActivity(schedule.activities, taskId);
  const column = columnsById(schedule).get(`user:${field}`);
  if (!task || !column || text === cellText(column, task, columnContext(schedule))) return schedule;
  const isDate = schedule.udfDefs?.some(({ name, type }) => name === field && type === 'date');
  const value = isDate && text.trim() !== '' ? timeToDateInput(writtenDateIn(text).day) : text.trim();
  return withCellValue(schedule, task, column, value);
}
