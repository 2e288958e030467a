/*
 * Shows one of a project's registers, such as its risks or expenses, as a printable grid with a
 * toolbar. The outer component reads the open schedule from the project store and hands it to the
 * inner one, which draws the rows of the given kind. Adding and removing go through commitSchedule
 * rather than through local state, so the grid changes only once a new schedule comes back from
 * the store.
 */
import { Gauge, Grid3x3, Plus } from 'lucide-react';
import { makeId } from '../../basics/ids';
import { counted } from '../../basics/texts';
import { focusedActivity } from '../../commands/activities/selection';
import { commitSchedule } from '../../commands/commit-schedule';
import { thresholdParameters } from '../../core/checks/thresholds';
import { addRegisterRow, removeRegisterRow } from '../../core/edits/registers';
import { registerKinds, registerRowName } from '../../core/schedule/registers';
import type { RegisterKind, RegisterRow, Schedule } from '../../core/schedule/schedule';
import { useFittedColumns } from '../../panes/fitted-columns';
import { PrintableGrid } from '../../panes/printing/printed-grid';
import { WindowPane } from '../../panes/window-pane';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { noneYet } from '../../ui/controls/empty-list';
import { ToolButton } from '../../ui/controls/tool-button';
import { useCurrentRecord } from '../../ui/use-current-record';
import { monitorThresholds } from './monitor-thresholds';
import { registerColumns } from './register-columns';

/** One of the lists that a project keeps beside its activities. */
export function RegisterWindow({ kind }: { kind: RegisterKind }) {
  const schedule = projectStore.useValue((state) => state.schedule);
  const opened = projectStore.useValue((state) => state.opened);
  if (!schedule) return <p className="muted">No project open.</p>;
  // A changed key makes React discard the old Register with the state it holds, so the row that
  // was current in one kind or one opened project is not carried over to the next.
  return <Register key={`${kind} ${opened}`} kind={kind} schedule={schedule} />;
}

function Register({ kind, schedule }: { kind: RegisterKind; schedule: Schedule }) {
  // A schedule may have no registers at all, or none of this kind; both cases give the empty list.
  const rows = schedule.registers?.[kind] ?? noRows;
  const title = registerKinds[kind].title;
  const selected = projectStore.useValue(focusedActivity);
  const { current, unnamed, select, selectNew } = useCurrentRecord();
  const columns = useFittedColumns(registerColumns({ schedule, kind, selected, unnamed }), rows, schedule);
  // The id is made before the commit, so that the same one goes into the row and to selectNew. A
  // row is selected only if the commit reports success, and without a selected activity it is
  // added with a null link.
  const add = () => {
    const id = makeId(kind);
    if (commitSchedule((project) => addRegisterRow(project, kind, id, selected?.id ?? null), `Add ${title}`))
      selectNew(id);
  };
  // The count at the end takes its noun from the kind without its last letter, so 'risks' gives
  // 'risk'. A new kind has to be a plural in plain -s for this to read well.
  const tools = (
    <>
      <ToolButton icon={Plus} label="Add" onClick={add} />
      {kind === 'risks' && (
        <ToolButton icon={Grid3x3} label="Risk Matrix…" onClick={() => p6UiStore.getState().open('riskMatrix')} />
      )}
      {kind === 'thresholds' && <ToolButton icon={Gauge} label="Monitor" onClick={monitorThresholds} />}
      <small className="muted">
        {kind === 'thresholds' ? parameterHint : 'New rows link to the selected activity.'}
        {kind === 'expenses' && ' Only what is linked counts in the costs of the project.'}
      </small>
      <div className="spacer" />
      <span className="muted">{counted(rows.length, kind.slice(0, -1))}</span>
    </>
  );
  return (
    <WindowPane tools={tools}>
      <PrintableGrid
        label={title}
        columns={columns}
        rows={rows}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === current}
        onSelect={({ id }) => select(id)}
        onRemove={({ id }) => commitSchedule((project) => removeRegisterRow(project, kind, id), `Delete ${title}`)}
        removeLabel={(row) => `Delete ${registerRowName(kind, row)}`.trim()}
        empty={noneYet(kind, 'Press Add for the first one.')}
        isLong
        staying={1}
      />
    </WindowPane>
  );
}

/**
 * One shared array keeps the same identity between renders, where a literal inside the component
 * would look like new rows each time.
 */
const noRows: readonly RegisterRow[] = [];

const parameterHint = `Parameters: ${[...thresholdParameters.keys()].join(', ')} (days or %; a variance below 0 is late).`;
