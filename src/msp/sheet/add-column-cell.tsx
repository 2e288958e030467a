/*
 * Draws the header button that offers more columns and, while isAddingColumn is set in the sheet
 * store, the list of them. Choosing an entry shows the column, moves the active cell there and
 * returns the focus to the sheet.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { compareText } from '../../basics/texts';
import { runCommand } from '../../commands/command';
import { allUserFields } from '../../core/edits/user-fields';
import { fieldToday } from '../../core/schedule/field-names';
import { mspColumns, udfColumn } from '../../core/tasks/sheet/columns';
import type { MspColumn } from '../../core/tasks/sheet/records';
import { projectStore } from '../../state/project-store';
import { sheetColumns } from '../../state/task-sheet';
import { below, type MenuItem, MenuList, type Point, useDismissal } from '../../ui/menus/menu-list';
import { insertColumn, showColumn } from './column-commands';
import { sheetStore } from './sheet-store';
import { taskCursor } from './task-cursor';

/** The last header, with the list of all columns that the current table does not show. */
export function AddColumnCell({ backToSheet }: { backToSheet: () => void }) {
  const isOpen = sheetStore.useValue(({ isAddingColumn }) => isAddingColumn);
  useDismissal(isOpen, '.msp-add-column, .msp-column-list', close);
  return (
    <>
      {/* biome-ignore lint/a11y/useSemanticElements: the sheet is no table element */}
      <button
        type="button"
        className="msp-th msp-add-column"
        role="columnheader"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => (isOpen ? close() : void runCommand(insertColumn))}
      >
        Add New Column ▾
      </button>
      {isOpen && <ColumnList backToSheet={backToSheet} />}
    </>
  );
}

function ColumnList({ backToSheet }: { backToSheet: () => void }) {
  // An empty place marker right after the button, which lets the list find that button as its
  // previous sibling. Nothing may be put between the two.
  const anchor = useRef<HTMLSpanElement>(null);
  const [at, setAt] = useState<Point | null>(null);
  // Worked out once per opening, as the list is mounted anew each time, so the entries do not
  // change while it is open.
  const [columns] = useState(missingColumns);
  // The first pass draws only the span. The button is then scrolled into view before its place is
  // measured, as scrolling would move it, and the menu follows before the browser paints.
  useLayoutEffect(() => {
    const cell = anchor.current!.previousElementSibling!;
    // The table may be wider than its pane.
    cell.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    setAt(below(cell));
  }, []);
  const entryOf = ({ key, label }: ListedColumn): MenuItem => ({
    label,
    // The column is shown first, so that it exists when the active cell moves to it.
    onClick: () => {
      showColumn(key);
      // Whoever adds a column wants to see it, and mostly to fill it.
      taskCursor.moveToColumn(key);
      backToSheet();
    },
  });
  return (
    <span ref={anchor} onPointerLeave={close}>
      {at && (
        <MenuList
          label="Columns"
          items={columns.map(entryOf)}
          at={at}
          isHanging
          byKey
          className="msp-column-list"
          onDone={close}
        />
      )}
    </span>
  );
}

type ListedColumn = Pick<MspColumn, 'key' | 'label'>;

function missingColumns(): ListedColumn[] {
  const { schedule } = projectStore.getState();
  // The keys of the shown columns go through fieldToday, so that they are compared in the form it
  // gives them.
  const shown = new Set(sheetColumns().map(({ key }) => fieldToday(schedule, key)));
  const custom = (schedule ? allUserFields(schedule) : []).map(({ name }) => ({
    key: udfColumn(name).key,
    label: `${name} (custom)`,
  }));
  // The column 'ind' is never offered, even when it is not shown. Sorting works on the new array
  // from filter, so mspColumns keeps its order, and custom fields mix with the others by label.
  return [...mspColumns, ...custom]
    .filter(({ key }) => !shown.has(key) && key !== 'ind')
    .sort((a, b) => compareText(a.label, b.label));
}

function close(): void {
  sheetStore.setState({ isAddingColumn: false });
}
