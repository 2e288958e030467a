/*
 * Gives the open project the baseline dates of an earlier issue that the user picks as a file. The
 * command checks the store, has the file picked and parsed, matches it by code and commits the
 * result. Whatever comes of the parsing ends as one text in the status line.
 */
import { Milestone } from 'lucide-react';
import { formatDay } from '../../basics/dates';
import { counted } from '../../basics/texts';
import type { Schedule } from '../../core/schedule/schedule';
import { assignBaselineByCode } from '../../interchange/update/baseline-from-file';
import { isDisplayWindow } from '../../platform/address';
import { projectStore } from '../../state/project-store';
import { words } from '../../state/terms';
import type { Command } from '../command';
import { announceWork } from '../long-work';
import { parseScheduleBytes, pickScheduleFile } from './read-schedule-file';

export const assignBaseline: Command = {
  label: 'Assign baseline from file…',
  icon: Milestone,
  action: 'Baseline import',
  run: assignBaselineFromFile,
};

/** Takes the baseline dates of the open project from an earlier issue of it. */
async function assignBaselineFromFile(): Promise<void> {
  const { schedule: open, setStatus } = projectStore.getState();
  if (!open) return setStatus('Open the current schedule first, then assign its baseline.');
  if (isDisplayWindow()) return setStatus('Assign baselines from a file in the main window.');
  const file = await pickScheduleFile();
  // Picking no file ends the command without touching the status line.
  if (!file) return;
  const { name, bytes } = file;
  await announceWork(`Reading baseline ${name}…`, async (run) => {
    const other = await parseScheduleBytes(name, bytes, { run, purpose: 'use' });
    // The project is read again because it may have been edited, replaced or closed while the file
    // was parsed. Committing a result built on the earlier one would undo those edits.
    const { schedule } = projectStore.getState();
    setStatus(schedule && other ? takeBaseline(schedule, other, name) : 'Baseline not assigned.');
  });
}

/** The result is what the status line says of it. */
function takeBaseline(open: Schedule, other: Schedule, name: string): string {
  const { activity, activities, activityId, dataDate, save } = words();
  const { schedule, project, info, dropped } = assignBaselineByCode(open, other);
  const { matched, missing } = info;
  // This returns before the commit, so a file without a match leaves the project as it is.
  if (matched === 0) return `No ${activityId}s in ${name} match the open project; baseline not assigned.`;
  projectStore.getState().commit(schedule, `Assign baseline ${other.projectCode}`);
  // Counts of zero are left out: 3 matched, 1 missing and 0 dropped give two parts, joined by a
  // comma.
  const counts = [`${counted(matched, activity)} matched`];
  if (missing > 0)
    counts.push(
      `${counted(missing, 'added since the baseline has', 'added since the baseline have')} no baseline dates`,
    );
  if (dropped > 0)
    counts.push(counted(dropped, `baseline ${activity} no longer exists`, `baseline ${activities} no longer exist`));
  const source = `${other.projectCode} (${dataDate} ${formatDay(other.dataDate)})`;
  // The target is named only where the open schedule holds several projects.
  const target = open.projects ? ` to ${project.projectCode}` : '';
  return `Baseline assigned${target} from ${source}: ${counts.join(', ')}. ${save} to keep it.`;
}
