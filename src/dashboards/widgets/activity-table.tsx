import { useState } from 'react';
import { activityTableContent } from '../../core/reports/widgets/tables/activity-table';
import type { TableSort } from '../../core/reports/widgets/tables/report-table';
import { ActivitiesTable } from '../tables/activities-table';
import type { WidgetProps } from './widget-props';

/** The activities that a filter leaves, with the columns that the user has chosen. */
export function ActivityTableWidget({ widget, schedule }: WidgetProps) {
  /** By the head that was clicked. It is not kept, and gives way to another sort that the widget is told. */
  const [clicked, setClicked] = useState<{ sort: TableSort; before: TableSort | undefined }>();
  const sort = clicked && clicked.before === widget.sort ? clicked.sort : widget.sort;
  return (
    <ActivitiesTable
      label="Activities"
      schedule={schedule}
      table={activityTableContent(schedule, widget, sort)}
      sort={sort}
      onSort={(by) => setClicked({ sort: { by, desc: sort?.by === by && !sort.desc }, before: widget.sort })}
    />
  );
}
