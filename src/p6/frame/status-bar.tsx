import { formatDay, formatLocalDateTime } from '../../basics/dates';
import { counted } from '../../basics/texts';
import { projectBaselineName } from '../../core/edits/baselines';
import { DataDateControl } from '../../panes/data-date-control';
import { StatusMessage } from '../../panes/status-message';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { mayOnlyRead } from '../../storage/administration';

export function StatusBar() {
  const user = configStore.useValue(({ backend: { user } }) => user?.name || user?.email || 'Local user');
  const place = configStore.useValue(({ backend }) => backend.label);
  const access = configStore.useValue(({ backend }) => (mayOnlyRead(backend) ? 'Read only' : 'Shared'));
  return (
    <footer className="cl-statusbar p6-status">
      <span className="p6-fixed">Portfolio: All Projects</span>
      <span className="p6-fixed">Access Mode: {access}</span>
      <DataDateControl label="Data Date" />
      <Baseline />
      <span className="p6-fixed p6-place" title={user}>
        User: {user}
      </span>
      <span className="p6-place" title={place}>
        DB: {place}
      </span>
      <div className="spacer" />
      <StatusMessage />
    </footer>
  );
}

function Baseline() {
  const info = projectStore.useValue(({ schedule }) => schedule?.baselineInfo);
  const name = projectStore.useValue(({ schedule }) => (schedule ? projectBaselineName(schedule) : 'none'));
  const text = `Baseline: ${name}`;
  const dataDate = info ? ` (DD ${formatDay(info.dataDate) || '—'})` : '';
  const assigned =
    info && `\nAssigned ${formatLocalDateTime(info.assignedAt)}: ${counted(info.matched, 'activity')} matched`;
  return (
    <span className="p6-baseline" title={`${text}${dataDate}${assigned ?? ''}`}>
      <span>{text}</span>
      {dataDate}
    </span>
  );
}
