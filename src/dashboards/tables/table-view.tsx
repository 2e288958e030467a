import { type PointerEvent, type ReactNode, useRef } from 'react';
import { andMore } from '../../basics/texts';
import { toneColors } from '../../core/reports/chart-colors';
import {
  isHeading,
  longestCells,
  type ReportCell,
  type ReportColumn,
  type ReportHeading,
  type ReportTable,
  type TableSort,
} from '../../core/reports/widgets/tables/report-table';
import { inkOf } from '../../panes/charts/chart-figure';
import { classNames } from '../../ui/class-names';
import { showCutText } from '../../ui/controls/cut-text';
import { RoomOfRows } from '../../ui/rows/room-of-rows';
import { useRowKeys } from '../../ui/rows/use-row-keys';
import { useRowWindow } from '../../ui/rows/use-row-window';
import { usePrinting } from '../../ui/use-printing';
import { watchSize } from '../../ui/watch-size';
import './table-view.css';

interface TableViewProps<Row extends object> {
  /** Names it for assistive technology. */
  label: string;
  table: ReportTable<Row>;
  /** Makes rows that can be pressed, but for the total; they are one stop for Tab, and the arrows move through them. */
  onPress?: ((row: Row) => void) | undefined;
  /** The tooltip of such a row. */
  pressHint?: string;
  isChosen?: (row: Row) => boolean;
  /** Makes heads that can be pressed; it gets the id of the column. */
  onSort?: ((column: string) => void) | undefined;
  sort?: TableSort | undefined;
}

/** The table of every card and list of the reports. It grows with its rows; with very many it scrolls in its card. */
export function TableView<Row extends object>(props: TableViewProps<Row>) {
  const { label, table, onPress, pressHint, isChosen, onSort, sort } = props;
  const { columns, rows, leftOut = 0, total, missing, keyOf } = table;
  const frame = useRef<HTMLDivElement>(null);
  const isLong = rows.length > mostShown;
  // On paper, the heads come again on every sheet, but not with buttons in them.
  const isPrinting = usePrinting();
  const { first, end, above, below, reveal } = useRowWindow(isLong && !isPrinting ? frame : null, rows.length);
  const widest = isLong ? longestCells(table) : [];
  const { handlers } = useRowKeys({
    box: frame,
    count: rows.length,
    isPassed: (place) => isHeading(rows[place]),
    reveal,
  });
  if (missing) return <p className="muted">{missing}</p>;

  const mainName = columns.find(({ holds }) => holds === 'name');
  const classOf = (column: ReportColumn<Row>) => classNames(column.holds, column === mainName && 'main-name');
  const drawnRow = (row: Row, place: number) => {
    const chosen = isChosen?.(row);
    return (
      <tr
        key={keyOf(row)}
        aria-rowindex={isLong ? place + 2 : undefined}
        title={onPress && pressHint}
        className={classNames(onPress && 'pressable', chosen && 'chosen')}
        onClick={onPress && (() => onPress(row))}
      >
        {columns.map((column, index) => {
          const content = column.cell(row);
          const isName = column.holds === 'name';
          return (
            <td key={column.id} className={classNames(classOf(column), content.tone)}>
              {onPress && index === 0 ? (
                // Its click is that of the row.
                <button type="button" data-i={place} aria-pressed={chosen}>
                  <CellContent cell={content} isName={isName} />
                </button>
              ) : (
                <CellContent cell={content} isName={isName} />
              )}
            </td>
          );
        })}
      </tr>
    );
  };
  return (
    <div ref={frame} className={classNames('report-table', isLong && 'set-height')}>
      <table
        className={classNames(columns.length > 6 && 'many-columns')}
        ref={fitIntoPlace}
        aria-label={label}
        aria-rowcount={isLong ? rows.length + 1 : undefined}
      >
        <thead>
          <tr>
            {columns.map((column) => (
              <ColumnHead
                key={column.id}
                column={column}
                className={classOf(column)}
                sort={sort}
                onSort={isPrinting ? undefined : onSort}
              />
            ))}
          </tr>
          {isLong && (
            <tr aria-hidden className="widest">
              {columns.map((column, place) => (
                <td key={column.id} className={classOf(column)}>
                  <CellContent cell={widest[place]} />
                </td>
              ))}
            </tr>
          )}
        </thead>
        <tbody {...handlers} onPointerOver={showCutCell}>
          {above > 0 && <RoomOfRows height={above} />}
          {rows
            .slice(first, end)
            .map((row, index) =>
              isHeading(row) ? (
                <HeadingRow key={row.heading} row={row} columns={columns.length} />
              ) : (
                drawnRow(row, first + index)
              ),
            )}
          {below > 0 && <RoomOfRows height={below} />}
        </tbody>
        {total && (
          <tfoot>
            <tr>
              {columns.map((column) => (
                <td key={column.id} className={classOf(column)}>
                  <CellContent cell={column.cell(total)} />
                </td>
              ))}
            </tr>
          </tfoot>
        )}
      </table>
      {leftOut > 0 && <p className="muted">{andMore(leftOut)}</p>}
    </div>
  );
}

/** With more rows, a table keeps the height that its card is set to. */
const mostShown = 500;

interface ColumnHeadProps extends Pick<TableViewProps<object>, 'sort' | 'onSort'> {
  column: Pick<ReportColumn<never>, 'id' | 'head' | 'headNote'>;
  className: string;
}

function ColumnHead({ column: { id, head, headNote }, className, sort, onSort }: ColumnHeadProps) {
  const way = sort?.by === id ? (sort.desc ? 'descending' : 'ascending') : undefined;
  return (
    <th className={classNames(className, head.length > 13 && 'long-head')} aria-sort={way}>
      {onSort ? (
        <button type="button" onClick={() => onSort(id)}>
          {head}
          {way && <span aria-hidden>{way === 'descending' ? ' ▾' : ' ▴'}</span>}
        </button>
      ) : (
        head
      )}
      {headNote && <small>{headNote}</small>}
    </th>
  );
}

function HeadingRow({ row: { heading, count }, columns }: { row: ReportHeading; columns: number }) {
  return (
    <tr className="heading">
      <th colSpan={columns} scope="colgroup">
        {heading} <span className="muted">({count})</span>
      </th>
    </tr>
  );
}

interface CellContentProps {
  cell: ReportCell;
  /** It is cut where it needs more than two lines. */
  isName?: boolean;
}

function CellContent({ cell: { code, text, state, isCritical }, isName }: CellContentProps): ReactNode {
  if (state) {
    return (
      <span className="state" style={inkOf(toneColors[state.tone])}>
        <span aria-hidden>{state.mark}</span> <span>{text}</span>
      </span>
    );
  }
  const content = (
    <>
      {isCritical && <span className="critical-dot" role="img" title="Critical" aria-label="Critical" />}
      {code && <b>{code}</b>}
      {code && text && ' '}
      {text}
    </>
  );
  return isName ? <span className="name-text">{content}</span> : content;
}

/**
 * Where a table is wider than its place, names stand in a line of their own, over the other columns. Where these have no
 * room either, the table scrolls; on paper it is made smaller. Any other must not be in a box that scrolls, or its heads
 * would stay in that and not on the page.
 */
function fitIntoPlace(table: HTMLTableElement) {
  const box = table.parentElement!;
  const isWide = () => table.offsetWidth > box.clientWidth;
  const widths = () => `${table.offsetWidth} ${box.clientWidth}`;
  let fitted = '';
  const fit = () => {
    // Rows that come into view change its height alone. Laid out anew, it would lose where it is scrolled to.
    if (widths() === fitted) return;
    delete box.dataset.stacked;
    delete box.dataset.scrolls;
    table.style.zoom = '';
    if (isWide()) box.dataset.stacked = '';
    if (isWide() && !box.closest('.on-paper')) box.dataset.scrolls = '';
    else if (isWide()) table.style.zoom = `${box.clientWidth / table.offsetWidth}`;
    fitted = widths();
  };
  const stops = [box, table].map((element) => watchSize(element, fit));
  return () => {
    for (const stop of stops) stop();
  };
}

function showCutCell({ target }: PointerEvent): void {
  const box = (target as Element).closest<HTMLElement>('.name-text');
  if (box) showCutText(box);
}
