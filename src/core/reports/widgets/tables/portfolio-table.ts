/*
 * Shows one line for each project from rows that are already worked out, so no schedule is needed
 * here. The columns only format these figures and choose which of them stand out.
 */
import { type PortfolioRow, varianceText } from '../../metrics/portfolio-row';
import { formatDecimals, formatPercent } from '../../texts';
import { indexTone } from '../../tones';
import type { ReportColumn, ReportTable } from './report-table';
import { delayColumn, figureColumn, reportCodeColumn, reportDateColumn, reportNameColumn } from './table-columns';

/** What the portfolio table shows: each of the stored projects as a whole. */
export function portfolioTableContent(rows: readonly PortfolioRow[]): ReportTable<PortfolioRow> {
  return {
    missing: rows.length === 0 ? 'No projects in the database.' : undefined,
    columns,
    rows,
    // By the project's id, not by the code shown in the first column.
    keyOf: ({ projectId }) => projectId,
  };
}

/**
 * For the variance, `varianceText` gives only the wording, such as "3 (planned)"; whether it is
 * bad is judged from `varianceDays`.
 */
const columns: readonly ReportColumn<PortfolioRow>[] = [
  reportCodeColumn('Project'),
  reportNameColumn('name', 'Name', ({ name }) => name),
  reportDateColumn('dataDate', 'Data date', ({ dataDate }) => dataDate),
  reportDateColumn('finish', 'Finish', ({ finish }) => finish),
  delayColumn('variance', 'Var (d)', ({ varianceDays }) => varianceDays, varianceText),
  figureColumn('percent', '% complete', ({ percent }) => formatPercent(percent, 1)),
  { id: 'basis', head: 'Weighed', holds: 'text', cell: ({ basis }) => ({ text: basis }) },
  indexColumn('spi', 'SPI', ({ spi }) => spi),
  indexColumn('cpi', 'CPI', ({ cpi }) => cpi),
  { ...figureColumn<PortfolioRow>('late', 'Late', ({ late }) => String(late)), headNote: 'open' },
];

/** In a list of projects, only the bad ones are to stand out. */
function indexColumn(id: string, head: string, read: (row: PortfolioRow) => number | null): ReportColumn<PortfolioRow> {
  const text = (row: PortfolioRow) => formatDecimals(read(row), 2);
  // `indexTone` may give other tones too; all but bad are dropped here. Text and tone both come
  // from `read`, so they cannot speak of different figures.
  return figureColumn(id, head, text, (row) => (indexTone(read(row)) === 'bad' ? 'bad' : undefined));
}
