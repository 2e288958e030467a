import type { MspColumn } from '../../core/tasks/sheet/records';
import { PageRows } from '../../panes/printing/sheet';
import { classNames } from '../../ui/class-names';
import { type CellLook, cellContent, cellStyle, columnClass, rowClass } from './sheet-cells';
import { Title } from './sheet-head';
import { positionTop, type SheetView, sheetRowHeight } from './sheet-view';

interface PrintedSheetPaneProps {
  view: SheetView;
  columns: readonly MspColumn[];
  width: number;
  hasOutlineNumbers: boolean;
}

/** The task sheet on paper, where nothing is selected or typed. */
export function PrintedSheetPane({ view, columns, width, hasOutlineNumbers }: PrintedSheetPaneProps) {
  const { context, rows, first, end } = view;
  const look: CellLook = { context, hasOutlineNumbers };
  return (
    <div className="msp-sheet-pane" style={{ width }}>
      <div className="msp-head">
        {columns.map((column) => (
          <div key={column.key} className={classNames('msp-th', columnClass(column))} style={{ width: column.width }}>
            <Title column={column} />
          </div>
        ))}
      </div>
      <PageRows first={first} end={end} rowHeight={sheetRowHeight}>
        <div className="msp-sheet-body" style={{ height: positionTop(rows.length) }}>
          {rows.slice(first, end).map((row, index) => (
            <div key={row.key} className={rowClass(row)} style={{ top: positionTop(first + index) }}>
              {columns.map((column) => (
                <div
                  key={column.key}
                  className={classNames('msp-td', columnClass(column))}
                  style={cellStyle(row, column)}
                >
                  {cellContent(row, column, look)}
                </div>
              ))}
            </div>
          ))}
        </div>
      </PageRows>
    </div>
  );
}
