import { datesOfTable } from '../../../basics/dates';
import { messageOf } from '../../../basics/errors';
import { makeId } from '../../../basics/ids';
import { inPlaceOf } from '../../../basics/lists';
import { nameOrCode } from '../../../basics/texts';
import type { Time } from '../../../basics/time';
import { finishFirst } from '../../edits/progress';
import type { RowRef } from '../../edits/row-places';
import { changeWbsElement } from '../../edits/wbs';
import type { Activity } from '../../schedule/activity';
import { byId, findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { withTypedTasks } from '../outline/new-task';
import { heldBy } from '../sheet/custom-filter';
import type { MspColumn } from '../sheet/records';
import { applyTaskCellEdit, repeatsTaskCell } from './cell-edits';
import { applyTaskField, repeatsTaskField } from './custom-field';

/** The texts of a row from a spreadsheet. */
export interface PastedRow {
  texts: readonly string[];
  /** The row of the sheet that they go into; null for one that takes none. */
  into: RowRef | 'a new task' | null;
}

/** What new tasks need: the row that they come below, and the time. */
interface NewRows {
  lastRow: RowRef | null;
  now: Time;
}

/** What a text in a cell of a task makes of the project, as `applyTaskCellEdit` does, also in that of a custom field. */
export function withTaskText(
  schedule: Schedule,
  taskId: string,
  { edit, udf }: MspColumn,
  text: string,
  before?: Schedule,
): Schedule {
  if (udf !== undefined) return applyTaskField(schedule, taskId, udf, text);
  return edit === undefined ? schedule : applyTaskCellEdit(schedule, taskId, edit, text, before);
}

/**
 * What waits for all else, in this order. A finish is that of work from the start beside it. An actual one tells how long work
 * took, whatever duration stands beside it, and a percentage is one of that duration, as the lag of a link may be.
 */
const lastEdits: readonly (string | undefined)[] = ['finish', 'actualFinish', 'pct', 'remDuration', 'pred'];

/**
 * Puts texts from a spreadsheet into the columns of a sheet; those without a column, and empty ones, change nothing. Nor does
 * one that repeats what stood there before: it would undo what an edited cell beside it has changed. Throws a sentence that
 * names the row when a text cannot be taken.
 */
export function withPastedRows(
  schedule: Schedule,
  rows: readonly PastedRow[],
  columns: readonly (MspColumn | null)[],
  { lastRow, now }: NewRows,
): Schedule {
  const nameAt = columns.findIndex((column) => column?.key === 'name');
  const nameOf = ({ texts }: PastedRow) => texts[nameAt]?.trim() ?? '';
  const added = rows.map((row) =>
    row.into === 'a new task' && nameOf(row) !== '' ? { id: makeId('t'), name: nameOf(row) } : null,
  );
  let pasted = withTypedTasks(
    schedule,
    lastRow,
    added.filter((task) => task !== null),
    now,
  );
  const tasks = rows.map((row, place): string | null => {
    const { into } = row;
    if (into === 'a new task' || into === null) return added[place]?.id ?? null;
    if (into.kind === 'activity') return into.id;
    const shown = nameOrCode(byId(schedule.wbs).get(into.id)!);
    if (!['', shown].includes(nameOf(row))) pasted = changeWbsElement(pasted, into.id, { name: nameOf(row) });
    return null;
  });
  const isOfDates = columns.map((column) => column !== null && heldBy(column, schedule) === 'dates');
  const plainDate = datesOfTable(
    rows.map(({ texts }) => texts),
    isOfDates,
  );
  /** The rows with their numbers, before a date moves one past another. */
  const numbered = pasted;
  /** The text of a cell as it is typed here; null for one that changes nothing. */
  const editIn = (place: number, at: number): string | null => {
    const column = columns[at];
    const text = rows[place].texts[at]?.trim();
    const id = tasks[place];
    if (id === null || !column || !text) return null;
    const told = isOfDates[at] ? plainDate(text, at) : text;
    const task = findActivity(schedule.activities, id);
    return task && repeatsText(numbered, task, column, text, told) ? null : told;
  };
  const startAt = columns.findIndex((column) => column?.edit === 'actualStart');
  const withTexts = (project: Schedule, turn: number, before: Schedule): Schedule => {
    let edited = project;
    const startOf = (id: string) => findActivity(edited.activities, id)?.actualStart;
    for (const [place, id] of tasks.entries()) {
      for (const [at, column] of columns.entries()) {
        if (id === null || !column || lastEdits.indexOf(column.edit) !== turn) continue;
        const told = editIn(place, at);
        if (told === null) continue;
        try {
          const start = startOf(id);
          edited = withTaskText(edited, id, column, told, before);
          // Typed alone, the finish of a milestone is its start too, and one before a start that lies ahead replaces that.
          const isStartTold = column.edit === 'actualFinish' && editIn(place, startAt) !== null;
          if (start && isStartTold && startOf(id) !== start) throw new Error(finishFirst);
        } catch (error) {
          throw new Error(`Nothing is pasted. Row ${place + 1}, ${column.label}: ${messageOf(error)}`);
        }
      }
    }
    return edited;
  };
  const ids = new Set(tasks);
  for (const turn of [-1, ...lastEdits.keys()]) {
    const key = lastEdits[turn];
    const before = key === 'pred' ? numbered : pasted;
    pasted = withTasksEdited(pasted, ids, key, (project) => withTexts(project, turn, before));
  }
  return pasted;
}

/**
 * What edits of the cells of some tasks make of a project. Each copies the list that it changes, which is long in a large
 * project, so they are given those tasks alone. Only lists of links need the others.
 */
export function withTasksEdited(
  schedule: Schedule,
  ids: ReadonlySet<string | null>,
  key: string | undefined,
  edit: (schedule: Schedule) => Schedule,
): Schedule {
  if (key === 'pred') return edit(schedule);
  const activities = schedule.activities.filter(({ id }) => ids.has(id));
  const assignments = schedule.assignments.filter(({ activityId }) => ids.has(activityId));
  const few = { ...schedule, activities, assignments };
  const edited = edit(few);
  if (edited === few) return schedule;
  return {
    ...edited,
    activities: inPlaceOf(schedule.activities, activities, edited.activities),
    assignments: inPlaceOf(schedule.assignments, assignments, edited.assignments),
  };
}

/** Whether a text only repeats what stands in the cell of a task. A date is also given as it is typed here. */
function repeatsText(before: Schedule, task: Activity, { edit, udf }: MspColumn, text: string, date: string): boolean {
  try {
    if (udf !== undefined) return repeatsTaskField(before, task, udf, date);
    return edit !== undefined && repeatsTaskCell(before, task, edit, text, date);
  } catch {
    return false;
  }
}
