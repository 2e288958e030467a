/*
 * Builds the table of resources, with a row for each entry of resourceTotals.
 */
import { formatMoney, formatWholeNumber } from '../../core/fields/display';
import { resourceTypeLabels } from '../../core/fields/labels';
import { type ResourceTotals, resourceTotals } from '../../core/reports/analysis/resource-profile';
import type { Schedule } from '../../core/schedule/schedule';
import type { Markup } from '../html';
import { type PageColumn, table } from './tables';

/**
 * `columns` is declared further down, so this may be called only once the module has loaded.
 */
export function resources(schedule: Schedule): Markup {
  return table(columns, resourceTotals(schedule));
}

/**
 * One list serves all schedules, because a cell needs nothing but its own row.
 */
const columns: PageColumn<ResourceTotals>[] = [
  { head: 'Resource ID', cell: ({ resource }) => resource.code },
  { head: 'Resource Name', cell: ({ resource }) => resource.name },
  { head: 'Type', cell: ({ resource }) => resourceTypeLabels[resource.type] },
  { head: 'Assignments', className: 'num', cell: ({ assignments }) => assignments },
  {
    head: 'Budgeted Units',
    className: 'num',
    // Units differ from one resource to the next, so they stand beside the number and not in the
    // head.
    cell: ({ resource, budgetQty }) => `${formatWholeNumber(budgetQty)} ${resource.unit}`,
  },
  { head: 'Budgeted Cost', className: 'num', cell: ({ budgetCost }) => formatMoney(budgetCost) },
  { head: 'Actual Cost', className: 'num', cell: ({ actualCost }) => formatMoney(actualCost) },
];
