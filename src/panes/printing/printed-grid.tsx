import type { ReactNode } from 'react';
import type { Steps } from '../../basics/steps';
import type { Schedule } from '../../core/schedule/schedule';
import { Grid, type GridColumn, type GridProps } from '../../ui/controls/grid';
import { OnPaper } from '../../ui/use-printing';
import { fittedGrid, gridFrame, PaperGrid, type PaperGridProps } from './fitted-grid';
import type { PageSetup } from './page-setup';
import { mostPrintedRows, noProject, noteOfCut, type PrintedPages, sheetsOf, usePrintedView } from './printed-view';
import { roomOnSheet } from './sheet';
import { planSheets } from './sheet-plan';

interface PrintableGridProps<Row> extends GridProps<Row> {
  /** All that is printed, where the screen shows only the first of them. */
  allRows?: readonly Row[];
  /** It tells of many projects, so its pages name none. */
  isOfCompany?: boolean;
  /** Tells below the table how it is to be read. */
  legend?: ReactNode;
}

/** The table of a window, which is printed with all of its rows for as long as it is shown. Its label is the title. */
export function PrintableGrid<Row>({ allRows, isOfCompany, legend, ...grid }: PrintableGridProps<Row>) {
  const { label, columns, rows, isHeading, staying } = grid;
  usePrintedView((schedule, setup) =>
    gridPages(
      { label, columns, rows: allRows ?? rows, isHeading, staying, legend },
      isOfCompany ? noProject : schedule,
      setup,
    ),
  );
  return (
    <>
      <Grid {...grid} isOfWindow />
      {legend && <p className="muted">{legend}</p>}
    </>
  );
}

type PrintedGrid<Row> = PaperGridProps<Row> & Pick<PrintableGridProps<Row>, 'legend'>;

/** A table as pages of whole rows. Its columns are as wide as their texts, and long texts take several lines. */
export function* gridPages<Row>(printed: PrintedGrid<Row>, schedule: Schedule, setup: PageSetup): Steps<PrintedPages> {
  const { legend, ...grid } = printed;
  const { label, isHeading } = grid;
  if (grid.rows.length === 0) return sheetsOf([], { setup, schedule });
  const rows = grid.rows.slice(0, mostPrintedRows);
  const note = noteOfCut(grid.rows.length - rows.length);
  const foot = legend && <OnPaper value>{<p className="paper-legend">{legend}</p>}</OnPaper>;
  const sheets = { setup, schedule, title: label, foot, note };
  const { width, height } = roomOnSheet(setup);
  const room = { width: width - gridFrame, height: legend ? height - legendHeight : height };
  const { columns, headHeight, rowHeight } = yield* fittedGrid({ ...grid, rows }, room.width);
  const { scale, pages } = planSheets(room, {
    rows: rows.map((row) => ({ depth: 0, isHeading: isHeading?.(row) ?? false })),
    isHeading: (row) => row.isHeading,
    rowHeight,
    headHeight,
    columns,
    hasChart: false,
  });
  const parts = pages.map(({ first, end, columns }) => {
    const shown = columns.map(
      (column): GridColumn<Row> => ({ ...column, cell: (row, place) => column.cell(row, first + place) }),
    );
    return (
      <div key={first} className="sheet-rows" style={{ width: 'max-content', scale }}>
        <PaperGrid {...grid} columns={shown} rows={rows.slice(first, end)} />
      </div>
    );
  });
  return sheetsOf(parts, sheets);
}

/** Two lines, in pixels. */
const legendHeight = 34;
