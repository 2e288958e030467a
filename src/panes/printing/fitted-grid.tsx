import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { clamp, sum } from '../../basics/numbers';
import { type Steps, stages } from '../../basics/steps';
import { Grid, type GridColumn, type GridProps } from '../../ui/controls/grid';
import { OnPaper } from '../../ui/use-printing';
import './printed-grid.css';
import { sharedWidths } from './sheet-plan';

export type PaperGridProps<Row> = Pick<GridProps<Row>, 'label' | 'columns' | 'rows' | 'isHeading' | 'staying'>;

/** The lines on both sides of a table, in pixels. */
export const gridFrame = 2;

/** Some rows of a table on paper. It is as wide as its columns, or while these have no widths as their texts. */
export function PaperGrid<Row>(grid: PaperGridProps<Row>) {
  const width = sum(grid.columns.map(({ width = 0 }) => width));
  return (
    <OnPaper value>
      <div className="paper-grid" style={{ width: width > 0 ? width + gridFrame : 'max-content' }}>
        <Grid {...grid} isLog />
      </div>
    </OnPaper>
  );
}

interface FittedGrid<Row> {
  columns: (GridColumn<Row> & { width: number })[];
  /** In pixels, as all that follow. */
  headHeight: number;
  rowHeight: number[];
}

/** Finds how wide the columns of a table have to be on pages of some width, and how high its rows are then. */
export function* fittedGrid<Row>(grid: PaperGridProps<Row>, pageWidth: number): Steps<FittedGrid<Row>> {
  const host = document.createElement('div');
  host.className = 'printed-sheets measured';
  document.body.append(host);
  const root = createRoot(host);
  /** Draws one batch of the rows after the other. */
  function* measure(
    columns: readonly GridColumn<Row>[],
    take: (table: HTMLTableElement, first: number) => void,
  ): Steps {
    for (let first = 0; first < grid.rows.length; first += batchLength) {
      const rows = grid.rows.slice(first, first + batchLength);
      flushSync(() => root.render(<PaperGrid {...grid} columns={columns} rows={rows} />));
      take(host.querySelector('table')!, first);
      yield Math.min(1, (first + batchLength) / grid.rows.length);
    }
  }
  try {
    const [texts, lines] = stages([4, 1]);
    const measured = grid.columns.map(({ width, ...column }) => ({ column, needed: 0, offers: 0 }));
    const rowHeight: number[] = [];
    let headHeight = 0;
    yield* texts(
      measure(
        measured.map(({ column }) => column),
        ({ tHead, tBodies }) => {
          headHeight = tHead!.getBoundingClientRect().height;
          for (const [place, { width }] of boxesOf(tHead!.rows[0].cells))
            measured[place].needed = Math.max(measured[place].needed, Math.ceil(width));
          for (const [, { height }] of boxesOf(tBodies[0].rows)) rowHeight.push(height);
          for (const { cells } of tBodies[0].rows)
            for (const [place, cell] of [...cells].entries())
              if (cell.textContent === cell.querySelector('.offer')?.textContent) measured[place].offers++;
        },
      ),
    );
    // A column in which there is only something to do has nothing to read.
    const shown = measured.filter(({ offers }) => offers < grid.rows.length);
    const neededWidths = shown.map(({ needed }) => needed);
    const widths = sharedWidths(neededWidths, pageWidth);
    // A table that ends before the edge of the paper looks unfinished, but a few short columns must not drift apart.
    const growth = clamp(pageWidth / sum(widths), 1, 2);
    const columns = shown.map(({ column }, place) => ({ ...column, width: Math.floor(widths[place] * growth) }));
    // Only what has less room than it needs takes several lines.
    const narrow = columns.filter(({ width }, place) => width < neededWidths[place]);
    host.classList.remove('measured');
    if (narrow.length > 0) {
      yield* lines(
        measure(narrow, ({ tBodies }, first) => {
          for (const [place, { height }] of boxesOf(tBodies[0].rows))
            rowHeight[first + place] = Math.max(rowHeight[first + place], height);
        }),
      );
    }
    return { columns, headHeight, rowHeight };
  } finally {
    root.unmount();
    host.remove();
  }
}

const batchLength = 100;

const boxesOf = (parts: Iterable<Element>) => Array.from(parts, (part) => part.getBoundingClientRect()).entries();
