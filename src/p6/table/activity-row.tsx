/*
 * Draws one activity as a positioned row of cells, in an interactive form for the screen and a
 * plain one for print. Both take their text, indentation and classes from cellContent and
 * cellClass, so screen and paper agree. The screen row gets its data through props but reads
 * selection, focus, spotlight and editing from the stores. Mouse events go back through
 * look.actions, setFocusField and startEditing, and CellEditor replaces the text of the cell being
 * edited.
 */
import { memo, type PointerEvent, type ReactNode } from 'react';
import { type ColumnContext, type ColumnDef, cellText } from '../../core/fields/column';
import { kindOfInput } from '../../core/fields/typed-cell';
import type { TableActivityRow } from '../../core/layouts/activity-bands';
import type { Activity } from '../../core/schedule/activity';
import { inactiveNote, notedName } from '../../core/schedule/counted';
import { isInUpdatePeriod } from '../../core/schedule/update-period';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { showCutText } from '../../ui/controls/cut-text';
import { startEditing } from './cell-editing';
import { CellEditor } from './cell-editor';
import { type RowLook, rowElementId } from './row-view';

/**
 * The place counts rows from 0 and fixes the position: with a rowHeight of 20, place 3 lies 60
 * pixels down.
 */
interface ActivityRowProps {
  row: TableActivityRow;
  place: number;
  look: RowLook;
  isIndented: boolean;
}

/** The cells of an activity. It reads for itself whether it is selected or edited, so that other rows stay as they are. */
export const ActivityRow = memo(function ActivityRow({ row, place, look, isIndented }: ActivityRowProps) {
  const { id, depth, activity, dim } = row;
  const { columns, context, rowHeight, actions } = look;
  // The selector returns a boolean for this id, not the whole set, so selecting another activity
  // leaves the value as it was.
  const isSelected = projectStore.useValue(({ selectedActivities }) => selectedActivities.has(id));
  const hasFocus = projectStore.useValue(({ selectedActivity }) => selectedActivity === id);
  // An unselected row gets null, so moving the focused column changes nothing for it.
  const focusField = p6UiStore.useValue((state) => (isSelected ? state.focusField : null));
  const isSpotlit = p6UiStore.useValue(({ spotlight }) => spotlight && isInUpdatePeriod(context.s, activity));
  const editedField = p6UiStore.useValue(({ editing }) => (editing?.id === id ? editing.field : null));
  // A press in a cell first sets the focused field, then bubbles up to the row, which selects. The
  // click handler acts on clicks with detail 0, which come from the keyboard, assistive tools or
  // scripts; a mouse click was already handled at the press. The name cell has a title of its own,
  // so showCutCell is kept off it.
  return (
    <div
      id={rowElementId(id)}
      className={classNames(
        'p6t-row act gantt-row',
        isSelected && 'selected',
        hasFocus && 'focus',
        dim && 'dim',
        activity.inactive && 'inactive',
        isSpotlit && 'spot',
        editedField !== null && 'editing',
      )}
      style={{ top: place * rowHeight, height: rowHeight }}
      title={inactiveNote(activity)}
      role="row"
      aria-rowindex={place + 2}
      aria-level={depth + 1}
      aria-selected={isSelected}
      onMouseDown={(event) => actions.select(event, id)}
      onClick={(event) => event.detail === 0 && actions.select(event, id)}
      onContextMenu={(event) => actions.showMenu(event, id)}
    >
      {columns.map((column, index) => (
        <div
          key={column.id}
          className={classNames(
            cellClass(column, activity, context),
            column.set && 'editable',
            column.id === focusField && 'cellfocus',
            column.id === editedField && 'editing',
          )}
          style={{ width: column.width }}
          title={column.id === 'name' ? notedName(activity) : undefined}
          role="gridcell"
          onPointerEnter={column.id === 'name' || column.id === editedField ? undefined : showCutCell}
          onMouseDown={() => p6UiStore.getState().setFocusField(column.id)}
          onDoubleClick={() => startEditing(id, column.id)}
        >
          {column.id === editedField ? (
            <CellEditor activity={activity} column={column} place={place} look={look} />
          ) : (
            cellContent(column, row, context, index === 0 && isIndented)
          )}
        </div>
      ))}
    </div>
  );
});

/** The same cells on paper, where nothing is selected or edited. */
export function PrintedActivityRow({ row, place, look, isIndented }: ActivityRowProps) {
  const { activity, dim } = row;
  const { columns, context, rowHeight } = look;
  // The spotlight is the one store value the printed row still reads, so its marking appears on
  // paper too.
  const isSpotlit = p6UiStore.useValue(({ spotlight }) => spotlight && isInUpdatePeriod(context.s, activity));
  return (
    <div
      className={classNames('p6t-row act', dim && 'dim', activity.inactive && 'inactive', isSpotlit && 'spot')}
      style={{ top: place * rowHeight, height: rowHeight }}
    >
      {columns.map((column, index) => (
        <div key={column.id} className={cellClass(column, activity, context)} style={{ width: column.width }}>
          {cellContent(column, row, context, index === 0 && isIndented)}
        </div>
      ))}
    </div>
  );
}

function cellClass(column: ColumnDef, activity: Activity, context: ColumnContext): string {
  return classNames(
    'p6t-td',
    column.align,
    kindOfInput(column) !== 'text' && `figures ${column.type}`,
    isBehind(column, activity, context) && 'bad',
  );
}

/**
 * The indent is a spacer span before the text. The text must stay the last child, as showCutCell
 * finds it that way.
 */
function cellContent(column: ColumnDef, row: TableActivityRow, context: ColumnContext, isIndented: boolean): ReactNode {
  const text = cellText(column, row.activity, context);
  if (!isIndented) return text;
  return (
    <span className="p6t-indented">
      <span style={{ width: indentAt(row.depth) }} />
      <span>{text}</span>
    </span>
  );
}

/** Gives a cell whose text has no room a tooltip with all of it. */
function showCutCell({ currentTarget: cell }: PointerEvent<HTMLElement>): void {
  // In an indented cell the span with the text is passed on, without the spacer; any other cell is
  // passed itself.
  showCutText(cell.querySelector<HTMLElement>('.p6t-indented > :last-child') ?? cell);
}

export const cellPadding = 4;

/** How far the first cell of an activity is indented in a grouped table, beside its padding. */
export function indentAt(depth: number): number {
  // The padding is taken off because the cell adds it again: depth 0 gives 2 and depth 2 gives 26,
  // so the text starts at 6 and 30 pixels.
  return 6 + 12 * depth - cellPadding;
}

/** The columns in which a negative value is a warning. */
const slackColumns = new Set(['tf', 'ff', 'finishVar', 'startVar']);

/**
 * Number turns null into 0 and undefined into NaN, and neither is below 0, so a cell without a
 * value is not marked.
 */
function isBehind(column: ColumnDef, activity: Activity, context: ColumnContext): boolean {
  return slackColumns.has(column.id) && Number(column.get(activity, context)) < 0;
}
