/*
 * Copies baseline dates into the open project from a schedule file that the user picks. The file
 * is read and parsed first, then its activities are matched with the open ones by code, and the
 * store is changed only if at least one matches. Each way out except a cancelled file choice
 * leaves a status message.
 */
import { Milestone } from 'lucide-react';
import { formatShortDate } from '../basics/time';
import { assignBaselineByCode } from '../interchange/update/baseline-from-file';
import { projectStore } from '../state/project-store';
import type { Command } from './command';
import { parseScheduleBytes, pickScheduleFile } from './read-schedule-file';

export const assignBaseline: Command = {
  label: 'Assign baseline from file…',
  icon: Milestone,
  action: 'Baseline import',
  run: assignBaselineFromFile,
};

/** Takes the baseline dates of the open project from an earlier issue of it. This is no undo step. */
async function assignBaselineFromFile(): Promise<void> {
  const { schedule: open, setSchedule, setStatus } = projectStore.getState();
  if (!open) return setStatus('Open the current schedule first, then assign its baseline.');
  const file = await pickScheduleFile();
  if (!file) return;
  const { name, bytes } = file;
  const other = await parseScheduleBytes(name, bytes, { reading: `Reading baseline ${name}…`, purpose: 'use' });
  if (!other) return setStatus('Baseline not assigned.');

  // Picking and parsing take time, so the schedule is read from the store again to keep edits made
  // meanwhile. The one from the start serves only if none is open any more.
  const { schedule, matched, missing, dropped } = assignBaselineByCode(projectStore.getState().schedule ?? open, other);
  if (matched === 0) return setStatus(`No Activity IDs in ${name} match the open project; baseline not assigned.`);
  setSchedule(schedule, { keepTime: true });
  // The matches are named in any case, and the other two counts only when they are above zero.
  const counts = [`${matched} activities matched`];
  if (missing.length > 0) counts.push(`${missing.length} added since the baseline have no baseline dates`);
  if (dropped.length > 0) counts.push(`${dropped.length} baseline activities no longer exist`);
  const source = `${other.projectCode} (data date ${formatShortDate(other.dataDate)})`;
  setStatus(`Baseline assigned from ${source}: ${counts.join(', ')}. Commit to keep it.`);
}
