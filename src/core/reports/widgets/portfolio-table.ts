/*
 * Describes the portfolio as a table with one row for each project it is given, in the order
 * given. The rows arrive with their figures already worked out, so the columns only format them
 * and pick tones, and no schedule is needed here.
 */
import type { PortfolioRow } from '../metrics/portfolio-row';
import { formatDay, formatDecimals, formatPercent } from '../texts';
import { indexTone } from '../tones';
import { daysCell } from './activity-table';
import type { ReportCell, ReportColumn, ReportTable } from './report-table';

/** What the portfolio table shows: each of the stored projects as a whole. */
export function portfolioTable(rows: readonly PortfolioRow[]): ReportTable<PortfolioRow> {
  // Rows are keyed by `projectId`, not by the code that is shown, so two projects with the same
  // code stay apart.
  return { columns, rows, empty: 'No projects in the database.', keyOf: ({ projectId }) => projectId };
}

const columns: readonly ReportColumn<PortfolioRow>[] = [
  { id: 'code', head: 'Project', holds: 'text', cell: ({ code }) => ({ code, text: '' }) },
  { id: 'name', head: 'Name', holds: 'name', cell: ({ name }) => ({ text: name }) },
  { id: 'dataDate', head: 'Data date', holds: 'date', cell: ({ dataDate }) => ({ text: formatDay(dataDate) }) },
  { id: 'finish', head: 'Finish', holds: 'date', cell: ({ finish }) => ({ text: formatDay(finish) }) },
  {
    id: 'variance',
    head: 'Var (d)',
    holds: 'figure',
    // Only a variance above zero meets the test: 1 does, while 0 and -4 do not.
    cell: ({ varianceDays }) => daysCell(varianceDays, (days) => days > 0),
  },
  {
    id: 'percent',
    head: '% complete',
    holds: 'figure',
    cell: ({ percent }) => ({ text: formatPercent(percent, 1) }),
  },
  { id: 'spi', head: 'SPI', holds: 'figure', cell: ({ spi }) => indexCell(spi) },
  { id: 'cpi', head: 'CPI', holds: 'figure', cell: ({ cpi }) => indexCell(cpi) },
  { id: 'late', head: 'Late', holds: 'figure', cell: ({ late }) => ({ text: String(late) }) },
];

/**
 * Only the bad tone is passed on; with any other the cell has none. The tone is judged from the
 * full index, not from the two decimals shown.
 */
function indexCell(index: number | null): ReportCell {
  return { text: formatDecimals(index, 2), tone: indexTone(index) === 'bad' ? 'bad' : undefined };
}
