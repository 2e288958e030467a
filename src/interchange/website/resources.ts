import { entryOf } from '../../basics/grouping';
import { formatMoney, formatNumber } from '../../core/fields/display';
import type { LabelTable } from '../../core/fields/labels';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import type { Markup } from './html';
import { type PageColumn, table } from './tables';

const resourceTypeLabels: LabelTable<Resource['type']> = {
  labor: 'Labor',
  equipment: 'Nonlabor',
  material: 'Material',
};

export function resources(schedule: Schedule): Markup {
  const totals = new Map<string, { count: number; units: number; budget: number; actual: number }>();
  const totalsOf = (resourceId: string) =>
    entryOf(totals, resourceId, () => ({ count: 0, units: 0, budget: 0, actual: 0 }));
  for (const { resourceId, budgetQty, budgetCost, actualCost } of schedule.assignments) {
    const total = totalsOf(resourceId);
    total.count++;
    total.units += budgetQty;
    total.budget += budgetCost;
    total.actual += actualCost;
  }
  const columns: PageColumn<Resource>[] = [
    { head: 'Resource ID', cell: ({ code }) => code },
    { head: 'Resource Name', cell: ({ name }) => name },
    { head: 'Type', cell: ({ type }) => resourceTypeLabels[type] },
    { head: 'Assignments', className: 'num', cell: ({ id }) => totalsOf(id).count },
    {
      head: 'Budgeted Units',
      className: 'num',
      cell: ({ id, unit }) => `${formatNumber(Math.round(totalsOf(id).units))} ${unit}`,
    },
    { head: 'Budgeted Cost', className: 'num', cell: ({ id }) => formatMoney(totalsOf(id).budget) },
    { head: 'Actual Cost', className: 'num', cell: ({ id }) => formatMoney(totalsOf(id).actual) },
  ];
  return table(columns, schedule.resources);
}
