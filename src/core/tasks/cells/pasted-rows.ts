import { datesOfTable } from '../../../basics/dates';
import { messageOf } from '../../../basics/errors';
import { makeId } from '../../../basics/ids';
import { nameOrCode } from '../../../basics/texts';
import type { Time } from '../../../basics/time';
import { finishFirst } from '../../edits/progress';
import type { RowRef } from '../../edits/row-places';
import { withSettledProgress } from '../../edits/settled-progress';
import { changeWbsElement } from '../../edits/wbs';
import { formatNumber } from '../../fields/display';
import { byId, findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { withTypedTasks } from '../outline/new-task';
import { heldBy } from '../sheet/custom-filter';
import type { MspColumn } from '../sheet/records';
import { repeatsTaskText, withTasksEdited, withTaskText } from './task-texts';
import { isNoDate } from './typed-values';

/** So many tasks are edited at once: each is an edit of its own, which takes time in a large project. */
export const mostEdited = 1000;

/** A plan that begins with a list is no larger than that. */
const mostAtFirst = 5000;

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

type Columns = readonly (MspColumn | null)[];

/** A text that changes a cell of a task, as it is typed here, and the place of its row among the pasted ones. */
interface CellChange {
  place: number;
  id: string;
  column: MspColumn;
  text: string;
}

/**
 * What waits for all else, in this order. A finish is that of work from the start beside it. An actual one tells how long work
 * took, whatever duration stands beside it, and a percentage is one of that duration, as the lag of a link may be.
 */
const lastEdits: readonly MspColumn['edit'][] = ['finish', 'actualFinish', 'pct', 'remDuration', 'pred'];

const turnOf = (column: MspColumn | null) => lastEdits.indexOf(column?.edit);

/**
 * Puts texts from a spreadsheet into the columns of a sheet; those without a column, and empty ones, change nothing. Nor does
 * one that repeats what stood there before: it would undo what an edited cell beside it has changed. Throws a sentence that
 * names the row when a text cannot be taken.
 */
export function withPastedRows(
  schedule: Schedule,
  rows: readonly PastedRow[],
  columns: Columns,
  newRows: NewRows,
): Schedule {
  const { named, taskIds } = withPastedNames(schedule, rows, columns, newRows);
  const changes = cellChanges(schedule, named, rows, columns, taskIds);
  const most = schedule.activities.length === 0 ? mostAtFirst : mostEdited;
  if (new Set(changes.map(({ id }) => id)).size > most)
    throw new Error(`Nothing is pasted: at most ${formatNumber(most)} tasks can change at once.`);
  const started = new Set(changes.flatMap(({ id, column }) => (column.edit === 'actualStart' ? id : [])));
  let pasted = named;
  const inTurn = columns.toSorted((one, other) => turnOf(one) - turnOf(other));
  for (const column of new Set(inTurn)) {
    const ofColumn = changes.filter((change) => change.column === column);
    if (ofColumn.length === 0) continue;
    // Links are to the rows that had these numbers before a date moved one past another.
    const before = column?.edit === 'pred' ? named : pasted;
    const edited = withTasksEdited(pasted, new Set(ofColumn.map(({ id }) => id)), column?.edit, (project) =>
      ofColumn.reduce((schedule, change) => withCellChange(schedule, change, before, started), project),
    );
    // What is told to be done is a part of the work that the columns before it have left, and books that.
    pasted = withSettledProgress(pasted, edited);
  }
  return pasted;
}

/** The project with the new tasks and the new names of summary tasks, and the task that each row goes into. */
function withPastedNames(schedule: Schedule, rows: readonly PastedRow[], columns: Columns, { lastRow, now }: NewRows) {
  const nameAt = columns.findIndex((column) => column?.key === 'name');
  const added: { id: string; name: string }[] = [];
  const renamed: { id: string; name: string }[] = [];
  const taskIds = rows.map(({ texts, into }): string | null => {
    const name = texts[nameAt]?.trim() ?? '';
    if (into === null || (into === 'a new task' && name === '')) return null;
    if (into === 'a new task') {
      const id = makeId('t');
      added.push({ id, name });
      return id;
    }
    if (into.kind === 'activity') return into.id;
    if (name !== '' && name !== nameOrCode(byId(schedule.wbs).get(into.id)!)) renamed.push({ id: into.id, name });
    return null;
  });
  const named = renamed.reduce(
    (project, { id, name }) => changeWbsElement(project, id, { name }),
    withTypedTasks(schedule, lastRow, added, now),
  );
  return { named, taskIds };
}

function cellChanges(
  schedule: Schedule,
  named: Schedule,
  rows: readonly PastedRow[],
  columns: Columns,
  taskIds: readonly (string | null)[],
): CellChange[] {
  const isOfDates = columns.map((column) => column !== null && heldBy(column, schedule) === 'dates');
  const plainDate = datesOfTable(
    rows.map(({ texts }) => texts),
    isOfDates,
  );
  return rows.flatMap(({ texts, into }, place) => {
    const id = taskIds[place];
    if (id === null) return [];
    const task = findActivity(schedule.activities, id);
    return columns.flatMap((column, at): CellChange | [] => {
      const told = texts[at]?.trim();
      // A new task has no date to lose.
      if (!column || !told || (into === 'a new task' && isOfDates[at] && isNoDate(told))) return [];
      const text = isOfDates[at] ? plainDate(told, at) : told;
      return task && repeatsTaskText(named, task, column, told, text) ? [] : { place, id, column, text };
    });
  });
}

/** Takes one of the texts. Of the tasks that `started` names, the actual start has been told as well. */
function withCellChange(
  project: Schedule,
  { place, id, column, text }: CellChange,
  before: Schedule,
  started: ReadonlySet<string>,
): Schedule {
  try {
    const edited = withTaskText(project, id, column, text, before);
    if (column.edit === 'actualFinish' && started.has(id)) {
      // Typed alone, the finish of a milestone is its start too, and one before a start that lies ahead replaces that.
      const [start, startNow] = [project, edited].map(({ activities }) => findActivity(activities, id)?.actualStart);
      if (start && startNow !== start) throw new Error(finishFirst);
    }
    return edited;
  } catch (error) {
    throw new Error(`Nothing is pasted. Row ${place + 1}, ${column.label}: ${messageOf(error)}`);
  }
}
