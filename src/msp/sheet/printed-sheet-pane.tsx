/*
 * Draws one page of task rows on paper: the titles and a function for single rows are prepared
 * here and handed to `PrintedRows`, which calls that function for the positions from `first` up
 * to, but not including, `end`. Classes, widths and cell contents come from the same helpers as on
 * the screen, without handlers or selection.
 */
import type { MspColumn } from '../../core/tasks/sheet/records';
import { classNames } from '../../ui/class-names';
import { PrintedRows } from './printed-rows';
import { type CellLook, cellContent, cellStyle, columnClass, rowClass } from './sheet-cells';
import { Title } from './sheet-head';
import { positionTop, type SheetView } from './sheet-view';

interface PrintedSheetPaneProps {
  view: SheetView;
  columns: readonly MspColumn[];
  width: number;
  hasOutlineNumbers: boolean;
}

/** The task sheet on paper. */
export function PrintedSheetPane({ view, columns, width, hasOutlineNumbers }: PrintedSheetPaneProps) {
  const { context, rows, first, end } = view;
  const look: CellLook = { context, hasOutlineNumbers };
  const head = (
    <div className="msp-head">
      {columns.map((column) => (
        <div key={column.key} className={classNames('msp-th', columnClass(column))} style={{ width: column.width }}>
          <Title column={column} />
        </div>
      ))}
    </div>
  );
  // The row is read without a check, so the page must end within `rows`: a blank position would
  // fail at `row.key`. `top` counts from the start of the whole sheet, not of the page.
  const drawRow = (position: number) => {
    const row = rows[position];
    return (
      <div key={row.key} className={rowClass(row)} style={{ top: positionTop(position) }}>
        {columns.map((column) => (
          <div key={column.key} className={classNames('msp-td', columnClass(column))} style={cellStyle(row, column)}>
            {cellContent(row, column, look)}
          </div>
        ))}
      </div>
    );
  };
  return <PrintedRows width={width} head={head} first={first} end={end} drawRow={drawRow} />;
}
