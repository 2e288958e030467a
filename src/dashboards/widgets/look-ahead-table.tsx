/*
 * Works out the table from the schedule and the widget's settings on each render, and leaves the
 * drawing to the shared activities table.
 */
import { lookAheadTableContent } from '../../core/reports/widgets/tables/look-ahead-table';
import { ActivitiesTable } from '../tables/activities-table';
import type { WidgetProps } from './widget-props';

/** The open work of the next weeks. */
export function LookaheadWidget({ widget, schedule }: WidgetProps) {
  return <ActivitiesTable label="Look-ahead" schedule={schedule} table={lookAheadTableContent(schedule, widget)} />;
}
