/*
 * Draws the line at the foot of the window: access mode, data date, baseline, user and database.
 * User and place come from the configuration store, the baseline from the open schedule. The
 * visible baseline text is short, and its tooltip spells out the details for each open project.
 */
import { formatDay, formatLocalDateTime } from '../../basics/dates';
import { counted } from '../../basics/texts';
import { ownBaselineName, projectBaselineName } from '../../core/edits/baselines';
import { memberCode } from '../../core/merged-projects/members';
import { commonBaseline } from '../../core/schedule/assigned-baseline';
import { memberProject } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { DataDateControl } from '../../panes/data-date-control';
import { StatusMessage } from '../../panes/status-message';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { mayOnlyRead } from '../../storage/administration';

export function StatusBar() {
  // `||` rather than `??` lets an empty name fall through to the email, and an empty email to
  // 'Local user'.
  const user = configStore.useValue(({ backend: { user } }) => user?.name || user?.email || 'Local user');
  const place = configStore.useValue(({ backend }) => backend.label);
  const isReadOnly = configStore.useValue(({ backend }) => mayOnlyRead(backend));
  return (
    <footer className="cl-statusbar p6-status">
      <span className="p6-fixed">Portfolio: All Projects</span>
      {isReadOnly ? <span>Access Mode: Read only</span> : <span className="p6-fixed">Access Mode: Shared</span>}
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
  const schedule = projectStore.useValue((state) => state.schedule);
  // The data date is added only when there is a common baseline to take it from; otherwise the
  // name stands alone and the tooltip gives the dates.
  const common = schedule && commonBaseline(schedule);
  return (
    <span className="p6-baseline" title={schedule ? baselineTitle(schedule) : undefined}>
      <span>Baseline: {schedule ? projectBaselineName(schedule) : 'none'}</span>
      {common && ` (DD ${formatDay(common.dataDate) || '—'})`}
    </span>
  );
}

/** Where several projects are open, each with its line. */
function baselineTitle(schedule: Schedule): string {
  const { projects } = schedule;
  // Without `projects` the schedule is a single project, which the helpers address by the key
  // null.
  if (!projects) return `Baseline: ${ownBaselineText(schedule, null)}`;
  const lines = projects.map(({ key }) => `${memberCode(schedule, key)}: ${ownBaselineText(schedule, key)}`);
  return ['Baselines', ...lines].join('\n');
}

/**
 * Without `baselineInfo` the name is the whole text. Otherwise a second line tells when the
 * baseline was assigned and how many activities matched, so a project can take two lines of the
 * tooltip.
 */
function ownBaselineText(schedule: Schedule, key: string | null): string {
  const name = ownBaselineName(schedule, key);
  const { baselineInfo: info } = memberProject(schedule, key);
  if (!info) return name;
  const assigned = `Assigned ${formatLocalDateTime(info.assignedAt)}: ${counted(info.matched, 'activity')} matched`;
  // An empty result of `formatDay` becomes a dash, so the brackets are never left with a bare
  // 'DD'.
  return `${name} (DD ${formatDay(info.dataDate) || '—'})\n${assigned}`;
}
