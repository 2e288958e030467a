/*
 * Lists the projects in a table whose rows and heads can't be pressed. Until a portfolio is passed
 * in, a loading line takes its place.
 */
import { portfolioTableContent } from '../../core/reports/widgets/tables/portfolio-table';
import { TableView } from '../tables/table-view';
import type { FreeWidgetProps } from './widget-props';

/** Every stored project in one line. */
export function PortfolioWidget({ portfolio }: FreeWidgetProps) {
  if (!portfolio) return <p className="muted">Loading projects…</p>;
  return <TableView label="Projects" table={portfolioTableContent(portfolio)} />;
}
