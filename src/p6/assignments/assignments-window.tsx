/*
 * Lists the project's assignments in a printable grid, narrowed by a search text. The typed text
 * filters the assignments, the result is cut to a limit for display, and the full result still
 * goes to the grid and the counter.
 */
import { useMemo, useState } from 'react';
import { counted } from '../../basics/texts';
import { searchAssignments } from '../../core/schedule/assignment-search';
import type { Schedule } from '../../core/schedule/schedule';
import { useFittedColumns } from '../../panes/fitted-columns';
import { PrintableGrid } from '../../panes/printing/printed-grid';
import { WindowPane } from '../../panes/window-pane';
import { noneYet } from '../../ui/controls/empty-list';
import { SearchInput } from '../../ui/controls/search-input';
import { assignmentColumns } from './assignment-columns';

/**
 * The note below the grid spells this number out, so change both together.
 */
const mostRows = 3000;

/** Who works on what in the open project, how much and for what price. */
export function AssignmentsWindow({ schedule }: { schedule: Schedule }) {
  const { assignments, activities, resources } = schedule;
  const [typed, setTyped] = useState('');
  const [current, setCurrent] = useState<string | null>(null);
  // Searches again only when the text or one of these three lists changes, not on other edits of
  // the schedule.
  const found = useMemo(
    () => searchAssignments({ assignments, activities, resources }, typed),
    [assignments, activities, resources, typed],
  );
  // With 3,200 found, 3,000 are rows, while the counter says 3,200 and the note appears.
  const rows = useMemo(() => found.slice(0, mostRows), [found]);
  // Given all assignments rather than the found ones, so typing a search does not change what the
  // columns are fitted to.
  const columns = useFittedColumns(assignmentColumns(schedule), assignments, schedule);
  const tools = (
    <>
      <SearchInput title="Find activity or resource" value={typed} onChange={setTyped} />
      <div className="spacer" />
      <span className="muted">{counted(found.length, 'assignment')}</span>
    </>
  );
  return (
    <WindowPane tools={tools}>
      <PrintableGrid
        label="Assignments"
        columns={columns}
        rows={rows}
        allRows={found}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === current}
        onSelect={({ id }) => setCurrent(id)}
        empty={
          assignments.length > 0
            ? 'No activity or resource has this in its code or name.'
            : noneYet('assignments', 'Select activities, and assign resources or roles to them.')
        }
        isLong
        staying={2}
      />
      {found.length > mostRows && <p className="muted">First 3,000 shown; use Find to narrow.</p>}
    </WindowPane>
  );
}
