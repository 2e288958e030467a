/*
 * Shows the usage of tasks: it derives rows and span from the schedule and leaves the drawing to
 * UsageGrid.
 */
import { useMemo } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import { isWork } from '../../core/schedule/work-units';
import { taskUsageRows } from '../../core/tasks/usage/task-usage';
import { loadedSpan } from '../../core/tasks/usage/usage-loading';
import { projectStore } from '../../state/project-store';
import { UsageGrid } from './usage-grid';

/** When there is how much work on each task, and whose it is. */
export function TaskUsageView({ schedule }: { schedule: Schedule }) {
  const collapsed = projectStore.useValue(({ collapsedWbs }) => collapsedWbs);
  const rows = useMemo(() => taskUsageRows(schedule, collapsed), [schedule, collapsed]);
  // The collapsed branches change the rows but not the span, so folding a branch does not shift
  // the columns. Only assignments that isWork accepts count for it.
  const span = useMemo(
    () =>
      loadedSpan(
        schedule,
        schedule.assignments.filter((assignment) => isWork(schedule, assignment)),
      ),
    [schedule],
  );
  return <UsageGrid schedule={schedule} rows={rows} span={span} title="Task Name" selectable="task" />;
}
