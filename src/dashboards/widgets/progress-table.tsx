import { progressTableContent } from '../../core/reports/widgets/tables/progress-table';
import { TableView } from '../tables/table-view';
import type { WidgetProps } from './widget-props';

/** The planned and the actual progress of each group of the work. */
export function ProgressTableWidget({ widget, schedule }: WidgetProps) {
  return <TableView label="Progress" table={progressTableContent(schedule, widget)} />;
}
