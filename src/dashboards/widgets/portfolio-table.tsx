import { useMemo } from 'react';
import { portfolioTableContent } from '../../core/reports/widgets/portfolio-table';
import { TableView } from '../tables/table-view';
import type { FreeWidgetProps } from './widget-props';

/** Every stored project in one line. */
export function PortfolioWidget({ portfolio }: FreeWidgetProps) {
  const table = useMemo(() => portfolio && portfolioTableContent(portfolio), [portfolio]);
  return table ? <TableView label="Projects" table={table} /> : <p className="muted">Loading projects…</p>;
}
