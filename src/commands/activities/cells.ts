/*
 * Sets values of activities in the columns of the table, by filling down a selection or by typing
 * into one cell, and tells the outcome in the status line. Typed text is first turned into a
 * value; editCell then finds column and activity by their ids, so it also suits callers that
 * already hold a value. Both ways compare the schedule before and after, because a changed start
 * may mean a move that needs rescheduling.
 */
import { ArrowDownToLine } from 'lucide-react';
import { counted } from '../../basics/texts';
import { codeInUse, withCellValue } from '../../core/fields/cell-edits';
import type { ColumnContext, ColumnDef } from '../../core/fields/column';
import { columnsById } from '../../core/fields/columns';
import { fillDownValues } from '../../core/fields/global-change';
import { kindOfInput, typedCellValue } from '../../core/fields/typed-cell';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import type { Command } from '../command';
import { commitSchedule, commitTyping, setStatusText } from '../commit-schedule';
import { movedStarts } from './moved-starts';
import { onTwoOrMore } from './selection';

export const fillDown: Command = {
  label: 'Fill Down',
  icon: ArrowDownToLine,
  keys: ['Ctrl+E'],
  action: 'Fill down',
  ...onTwoOrMore("Select a range of activities first; the top one's value is copied down.", (schedule, ids) => {
    const { focusField } = p6UiStore.getState();
    if (focusField === null) return setStatusText('Click a cell in the column to fill down first.');
    const column = columnsById(schedule).get(focusField);
    if (!column?.set) return setStatusText(`${column?.label ?? focusField} cannot be edited.`);
    // Activity IDs must differ, so copying the top one's is refused at once, with the message for
    // a code in use.
    if (column.id === 'code') return setStatusText(codeInUse(findActivity(schedule.activities, ids[0])!.code));
    const { schedule: filled, changed } = fillDownValues(schedule, ids, column.id);
    if (!commitSchedule(() => filled, `Fill down ${column.label}`)) return;
    // The top row is the source and does not count: of 4 rows with 2 changed, 4 - 1 - 2 leaves 1
    // that refused.
    const refused = ids.length - 1 - changed;
    const remark = refused > 0 ? ` ${counted(refused, 'activity')} cannot take that value.` : '';
    const moved = movedStarts(schedule, filled);
    const next = moved && ` ${moved} Press F9 to reschedule.`;
    setStatusText(`Filled ${column.label} down to ${counted(changed, 'activity')}.${remark}${next}`);
  }),
};

/** Writes a typed value into a cell; tells whether it was taken. Of a refusal, the status line says why. */
export function editCell(activityId: string, columnId: string, value: unknown): boolean {
  const { schedule } = projectStore.getState();
  if (!schedule) return false;
  const column = columnsById(schedule).get(columnId);
  const activity = findActivity(schedule.activities, activityId);
  if (!column?.set || !activity) return false;
  const label = `Edit ${column.label} of ${activity.code}`;
  const change = () => withCellValue(schedule, activity, column, value);
  if (!commitTyping(change, label, `Edit ${column.label.toLowerCase()} of ${activityId}`)) return false;
  // The commit has replaced the schedule in the store, while the constant above still holds the
  // one before it.
  const moved = movedStarts(schedule, projectStore.getState().schedule!);
  if (moved) setStatusText(`${moved} Press F9 to reschedule.`);
  return true;
}

/** The same for a text that was typed over the value of an activity. */
export function typeIntoCell(activity: Activity, column: ColumnDef, typed: string, context: ColumnContext): boolean {
  const value = typedCellValue(column, activity, typed, context);
  // Undefined alone means a text that could not be read; null, 0 and an empty text would go on to
  // editCell as values.
  if (value !== undefined) return editCell(activity.id, column.id, value);
  setStatusText(`${column.label} of ${activity.code} is unchanged: "${typed}" is not a valid ${kindOfInput(column)}.`);
  return false;
}
