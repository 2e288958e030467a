/*
 * Turns pasted text into one edit of the open project and sums up the outcome in the status line.
 * Text with a column of Activity IDs is matched by titles and codes, at once or in steps when it
 * is long; other text is laid over the visible rows and columns from the focused cell. Both ways
 * compute a new schedule first, commit it only if some cell changes, and then build one message
 * from the same helpers. The schedule from before the edit stays at hand, because moved starts are
 * found by comparing the two.
 */
import { countedBy } from '../../basics/grouping';
import { resultOf } from '../../basics/steps';
import { counted, fewOf } from '../../basics/texts';
import { pastedBlock, rowsWithIds, type TitledRows } from '../../core/fields/cell-edits';
import type { ColumnDef } from '../../core/fields/column';
import { columnsById, columnsFor } from '../../core/fields/columns';
import {
  type ActivityImportResult,
  importActivityRowsInSteps,
  type PasteResult,
  pasteCellBlock,
} from '../../core/fields/import-cells';
import { isTitleOfP6, unitUnder } from '../../core/fields/sheet-titles';
import type { Schedule } from '../../core/schedule/schedule';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { visibleColumns, visibleRows } from '../../state/table-rows';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { announceWork } from '../long-work';
import { movedStarts } from './moved-starts';

/**
 * Writes cells from a spreadsheet into the activities and columns that their titles and Activity IDs name. Without these, they
 * go into the table from the focused cell to the right and down.
 */
export function pasteCells(text: string): void | Promise<void> {
  const { schedule, selectedActivity } = projectStore.getState();
  if (!schedule) return;
  const named = rowsWithIds(text, columnsById(schedule).get('code')!.label);
  if (named) return pasteNamedRows(schedule, named);
  const rows = visibleRows();
  // The index is -1 both when no activity has the focus and when the focused one is not among the
  // visible rows, so either case ends in the hint below.
  const firstRow = selectedActivity === null ? -1 : rows.indexOf(selectedActivity);
  if (firstRow < 0) {
    setStatusText('Click the cell where the pasted block should start.');
    return;
  }
  const columns = visibleColumns();
  const { focusField } = p6UiStore.getState();
  // A focus field that is not among the visible columns gives -1, which is raised to 0, so the
  // block then starts in the first column.
  const firstColumn = Math.max(
    0,
    columns.findIndex(({ id }) => id === focusField),
  );
  const block = pastedBlock(text, columns, firstColumn, (title, column) => unitUnder(title, column) !== null);
  // The slice ends with the table, so a block of five rows pasted on the second last row has only
  // two target activities.
  const targets = rows.slice(firstRow, firstRow + block.rows.length);
  const into = columns.slice(firstColumn);
  const ofP6 = into.filter((column, place) => isTitleOfP6(column, block.titles[place]));
  // A column that is passed over keeps its place in the list instead of being filtered out.
  // Without that, the cells to its right would each land one column too far left.
  const columnIds = into.map((column) => (ofP6.includes(column) ? '' : column.id));
  const result = pasteCellBlock(schedule, targets, columnIds, block.rows, block.titles);
  // The commit is tried only if something changes. When it returns false, the function ends
  // without a message that would claim a paste.
  if (result.changes > 0 && !commitSchedule(() => result.schedule, `Paste ${counted(result.changes, 'cell')}`, targets))
    return;
  const moved = movedStarts(schedule, result.schedule);
  setStatusText(pasteOutcome(result, moved) + cellsNotTaken(result.unreadable) + passedOver(ofP6));
}

/** So many rows are read before anybody notices. */
const quickRows = 1000;

/**
 * Reads rows that name their activities. Up to 1000 rows are worked through at once, so the
 * function returns with the paste done; from 1001 on, the same steps run as announced work and a
 * promise is returned.
 */
function pasteNamedRows(schedule: Schedule, { titles, rows }: TitledRows): void | Promise<void> {
  const steps = importActivityRowsInSteps(schedule, titles, rows, { addNew: false });
  if (rows.length <= quickRows) return takeNamedRows(schedule, titles, resultOf(steps));
  return announceWork('Pasting…', async (run) => {
    const result = await run(steps);
    // The result was computed from the schedule at the start. If the store holds another object by
    // now, committing the result would undo whatever was changed in between, so it is dropped.
    if (projectStore.getState().schedule === schedule) takeNamedRows(schedule, titles, result);
    else setStatusText('Nothing was pasted: the project has been changed meanwhile.');
  });
}

/**
 * Commits the imported rows and explains what was left out. The codes that were skipped and the
 * titles that were not recognised are each split into two groups, so that the planner reads the
 * reason that applies.
 */
function takeNamedRows(before: Schedule, titles: readonly string[], result: ActivityImportResult): void {
  const { schedule, changes, updated, skipped, unknownColumns, unreadable } = result;
  if (changes > 0 && !commitSchedule(() => schedule, `Paste ${counted(changes, 'cell')}`)) return;
  const outcome =
    changes > 0
      ? pastedText(changes, updated, movedStarts(before, schedule))
      : 'Nothing pasted: no cell that can be edited says anything new.';
  // Counts how many activities bear each code, since projects that are open together can use the
  // same one.
  const bearers = countedBy(before.activities, ({ code }) => code);
  const isToldApart = titles.some(
    (title) => title.toLowerCase() === columnsById(before).get('project')?.label.toLowerCase(),
  );
  // A skipped code is unclear only if two or more activities bear it and no title names the
  // project column. A code that nobody bears has no count above 1 and is therefore listed as not
  // in the project.
  const isShared = (code: string) => !isToldApart && bearers.get(code)! > 1;
  // Titles that the import did not recognise but that belong to P6 get a remark of their own from
  // passedOver, so the next line takes them out of the unknown ones.
  const ofP6 = columnsFor(before).filter((column) => unknownColumns.some((title) => isTitleOfP6(column, title)));
  const unknown = unknownColumns.filter((title) => !ofP6.some((column) => isTitleOfP6(column, title)));
  const missing = skipped.filter((code) => !isShared(code));
  const remarks = [
    listed('Not in the project', missing),
    listed('Unclear without a column Project ID', skipped.filter(isShared)),
    listed('No column of activities', unknown),
  ];
  setStatusText(outcome + remarks.join('') + cellsNotTaken(unreadable) + passedOver(ofP6));
}

function listed(title: string, names: readonly string[]): string {
  return names.length > 0 ? ` ${title}: ${fewOf(names)}.` : '';
}

function passedOver(ofP6: readonly ColumnDef[]): string {
  return ofP6.map(({ label }) => ` ${label} is left out: in P6, it is what should be done by now.`).join('');
}

/**
 * Words the result of a paste by position. Without read-only columns the joined labels are an
 * empty text, which drops the remark about them in either case.
 */
function pasteOutcome({ changes, updated, readOnly }: PasteResult, moved: string): string {
  const labels = readOnly.join(', ');
  if (changes === 0) return labels ? `Nothing pasted: ${labels} cannot be edited.` : 'Nothing pasted.';
  return pastedText(changes, updated, moved, labels && ` (read-only skipped: ${labels})`);
}

function pastedText(cells: number, activities: number, moved: string, skipped = ''): string {
  const what = `Pasted ${counted(cells, 'cell')} into ${counted(activities, 'activity')}.`;
  return `${what} ${moved && `${moved} `}Press F9 to reschedule${skipped}.`;
}

/** The status line has room for this many. */
const namedCells = 3;

/**
 * Names the first three cells and counts the rest: with five, the text ends in "and 2 more"; with
 * three, nothing is added.
 */
function cellsNotTaken(cells: readonly string[]): string {
  if (cells.length === 0) return '';
  const more = cells.length > namedCells ? ` and ${cells.length - namedCells} more` : '';
  return ` Not taken: ${cells.slice(0, namedCells).join('; ')}${more}.`;
}
