import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { classNames } from './class-names';
import './grid.css';

export interface GridColumn<Row> {
  head: string;
  /** In pixels; columns without one share the rest. */
  width?: number;
  align?: 'right' | 'center';
  cell: (row: Row, place: number) => ReactNode;
}

interface GridProps<Row> {
  /** Names it for assistive technology. */
  label: string;
  columns: readonly GridColumn<Row>[];
  rows: readonly Row[];
  /** Without it, rows are told apart by their place. */
  keyOf?: (row: Row) => string;
  isSelected?: (row: Row, place: number) => boolean;
  /** Called on a click in a row, and when one of its controls gets the focus. */
  onSelect?: (row: Row, place: number) => void;
  /** Gives every row a button that removes it. */
  onRemove?: (row: Row, place: number) => void;
  /** Stands in the place of the rows while there are none, and says how to get some. */
  empty?: string;
  /** In pixels; more rows scroll under the head. */
  maxHeight?: number;
}

/** A table of records whose cells hold texts or fields. */
export function Grid<Row>(props: GridProps<Row>) {
  const { label, rows, keyOf, isSelected, onSelect, onRemove, empty, maxHeight } = props;
  const columns = onRemove ? [...props.columns, removalColumn(onRemove)] : props.columns;
  return (
    <div className="grid" style={{ maxHeight }}>
      <table aria-label={label}>
        <thead>
          <tr>
            {columns.map(({ head, width, align }) => (
              <th key={head} className={align} style={{ width }}>
                {head}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row, place) => (
            <tr
              key={keyOf?.(row) ?? place}
              data-i={place}
              className={classNames(isSelected?.(row, place) && 'selected')}
              onClick={() => onSelect?.(row, place)}
              onFocus={() => onSelect?.(row, place)}
            >
              {columns.map(({ head, align, cell }) => (
                <td key={head} className={align}>
                  {cell(row, place)}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
      {rows.length === 0 && empty && <p className="muted">{empty}</p>}
    </div>
  );
}

function removalColumn<Row>(onRemove: (row: Row, place: number) => void): GridColumn<Row> {
  return {
    head: '',
    width: 34,
    align: 'center',
    cell: (row, place) => (
      <button
        type="button"
        className="icon-btn"
        title="Delete row"
        aria-label={`Delete row ${place + 1}`}
        onClick={(event) => {
          // A row that goes is not selected by the same click.
          event.stopPropagation();
          onRemove(row, place);
        }}
      >
        <X size={14} aria-hidden />
      </button>
    ),
  };
}
