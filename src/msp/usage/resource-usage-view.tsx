/*
 * Shows the usage of resources: it derives the rows and the span of days with work from the
 * schedule and leaves the drawing to UsageGrid. Both are kept until the schedule changes.
 */
import { useMemo } from 'react';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { resourceUsageRows } from '../../core/tasks/usage/resource-usage';
import { loadedSpan } from '../../core/tasks/usage/usage-loading';
import { mspUiStore } from '../../state/msp-ui-store';
import { EmptyList } from '../../ui/controls/empty-list';
import { UsageGrid } from './usage-grid';

/** When each resource has how much to do, and on which tasks. */
export function ResourceUsageView({ schedule }: { schedule: Schedule }) {
  const rows = useMemo(() => resourceUsageRows(schedule), [schedule]);
  const span = useMemo(() => {
    // Assignments whose resource is not in the schedule are left out, so that they do not widen
    // the span.
    const known = byId(schedule.resources);
    return loadedSpan(
      schedule,
      schedule.assignments.filter(({ resourceId }) => known.has(resourceId)),
    );
  }, [schedule]);
  // This has to stay below the hooks, which must run in the same order at each drawing.
  if (rows.length === 0) return <NoResources />;
  return <UsageGrid schedule={schedule} rows={rows} span={span} title="Resource Name" selectable="assignment" />;
}

function NoResources() {
  return (
    <EmptyList of="resources" className="msp-usage-none">
      Add them in the{' '}
      <button type="button" className="link" onClick={() => mspUiStore.setState({ view: 'resource-sheet' })}>
        Resource Sheet
      </button>
      .
    </EmptyList>
  );
}
