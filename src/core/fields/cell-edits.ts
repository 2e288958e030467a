import { parseTabText, textRows } from '../../basics/tab-text';
import { withPatch } from '../edits/change-activities';
import type { Activity } from '../schedule/activity';
import type { Schedule } from '../schedule/schedule';
import type { ColumnDef } from './column';
import { columnContext } from './column-context';

/** The schedule with a value typed into one cell. Fails with a sentence for the planner when the activity cannot take it. */
export function withCellValue(schedule: Schedule, activity: Activity, column: ColumnDef, value: unknown): Schedule {
  const { activities } = schedule;
  const context = columnContext(schedule);
  const patch = column.set?.(activity, value, context);
  if (!patch) {
    const reason = column.refusal?.(activity, context);
    throw new Error(reason ?? `${column.label} cannot be set that way for ${activity.code}.`);
  }
  const changed = withPatch(activity, patch);
  if (changed === activity) return schedule;
  if (changed.code !== activity.code && activities.some(({ code }) => code === changed.code)) {
    throw new Error(codeInUse(changed.code));
  }
  return { ...schedule, activities: activities.with(activities.indexOf(activity), changed) };
}

/** Why an activity cannot have an Activity ID. */
export function codeInUse(code: string): string {
  return `Activity ID ${code} is already used.`;
}

/** Rows from a spreadsheet under the titles of their columns. */
export interface TitledRows {
  titles: string[];
  rows: string[][];
}

/**
 * The rows of a pasted text whose titles include that of an id: they say themselves which records they are for. Null for any
 * other text, also for a single column, which has nothing to say of them.
 */
export function rowsWithIds(text: string, idTitle: string): TitledRows | null {
  const lines = textRows(text, '\t');
  // P6 writes the names of its fields above the titles, and others a caption.
  for (let above = 0; above <= 2; above++) {
    const titles = (lines.next().value?.[0] ?? []).map((title) => title.trim());
    if (titles.length < 2 || !titles.some((title) => title.toLowerCase() === idTitle.toLowerCase())) continue;
    const rows = Array.from(lines, ([row]) => row);
    return rows.length > 0 ? { titles, rows } : null;
  }
  return null;
}

/** The rows of a text that is pasted into a table from one of its columns on, and the titles above them, if it has any. */
export function pastedBlock<Column extends { label: string }>(
  text: string,
  columns: readonly Column[],
  firstColumn: number,
  isTitleOf = (title: string, { label }: Column) => title === label,
): TitledRows {
  const rows = parseTabText(text.replace(/\r?\n$/, ''));
  const [titles = [], ...others] = rows;
  // In a single column, "Start" may well be the name of an activity.
  const titled = rows.every((row) => row.length === 1) ? columns.slice(firstColumn, firstColumn + 1) : columns;
  const cells = titles.slice(0, columns.length).filter((cell) => cell !== '');
  const isHeader =
    others.length > 0 && cells.length > 0 && cells.every((cell) => titled.some((column) => isTitleOf(cell, column)));
  return isHeader ? { titles, rows: others } : { titles: [], rows };
}
