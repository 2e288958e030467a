import { useMemo } from 'react';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { resourceUsageRows } from '../../core/tasks/usage/resource-usage';
import { loadedSpan } from '../../core/tasks/usage/usage-loading';
import { mspUiStore } from '../../state/msp-ui-store';
import { UsageGrid } from './usage-grid';

/** When each resource has how much to do, and on which tasks. */
export function ResourceUsageView({ schedule }: { schedule: Schedule }) {
  const rows = useMemo(() => resourceUsageRows(schedule), [schedule]);
  const span = useMemo(() => {
    const known = byId(schedule.resources);
    return loadedSpan(
      schedule,
      schedule.assignments.filter(({ resourceId }) => known.has(resourceId)),
    );
  }, [schedule]);
  if (rows.length === 0) return <NoResources />;
  return <UsageGrid schedule={schedule} rows={rows} span={span} title="Resource Name" selectable="assignment" />;
}

function NoResources() {
  return (
    <p className="msp-usage-none">
      No resources yet. Add them in the{' '}
      <button type="button" className="link" onClick={() => mspUiStore.setState({ view: 'resource-sheet' })}>
        Resource Sheet
      </button>
      .
    </p>
  );
}
