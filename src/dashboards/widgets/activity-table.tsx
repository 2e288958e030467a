import { useState } from 'react';
import { activityTableContent } from '../../core/reports/widgets/activity-table';
import type { TableSort } from '../../core/reports/widgets/parts/report-table';
import { ActivitiesTable } from '../tables/activities-table';
import type { WidgetProps } from './widget-props';

/** The activities that a filter leaves, with the columns that the user has chosen. */
export function ActivityTableWidget({ widget, schedule }: WidgetProps) {
  /** By the head that was clicked; it is not kept. */
  const [clicked, setClicked] = useState<TableSort>();
  const sort = clicked ?? widget.sort;
  return (
    <ActivitiesTable
      label="Activities"
      schedule={schedule}
      table={activityTableContent(schedule, widget, sort)}
      sort={sort}
      onSort={(by) => setClicked({ by, desc: sort?.by === by && !sort.desc })}
    />
  );
}
