import { milestoneTableContent } from '../../core/reports/widgets/tables/milestone-table';
import { ActivitiesTable } from '../tables/activities-table';
import type { WidgetProps } from './widget-props';

/** The milestones with their baseline, their forecast and how they stand. */
export function MilestonesWidget({ widget, schedule }: WidgetProps) {
  return <ActivitiesTable label="Milestones" schedule={schedule} table={milestoneTableContent(schedule, widget)} />;
}
