/*
 * Picks an XER file, reads one project out of it and puts that in place of the open one. The bytes
 * go through readScheduleBytes, which asks for a project when the file has several, and then
 * applyImportedSchedule, which replaces the project and sums up the result in the status line.
 * Reading and checking come before replacing, so a failure or a cancelled choice there leaves the
 * store's schedule untouched.
 */
import { FileInput } from 'lucide-react';
import type { Schedule } from '../core/schedule/schedule';
import { formatShortDate } from '../core/schedule/time';
import {
  listXerProjects,
  openXerFile,
  readXerSchedule,
  XerError,
  type XerProjectEntry,
} from '../interchange/xer/read-schedule';
import { pickFile } from '../platform/files';
import { projectStore } from '../state/project-store';
import { askForText } from '../ui/questions';
import { afterNextPaint } from '../ui/timing';
import { type Command, messageOf } from './command';
import { replaceProject } from './replace-project';

export const importSchedule: Command = {
  label: 'Import schedule (XER)…',
  icon: FileInput,
  action: 'Schedule import',
  run: async () => {
    const file = await pickFile('.xer');
    if (file) await importScheduleBytes(file.name, new Uint8Array(await file.arrayBuffer()));
  },
};

const sourceNames = { xer: 'P6', mspdi: 'MS Project', 'p6-eppm': 'P6 EPPM', 'p6-db': 'P6 database' };

/** Reads a schedule file and opens it as a new project. Whatever goes wrong, the open project stays. */
export async function importScheduleBytes(name: string, bytes: Uint8Array): Promise<void> {
  const { setStatus } = projectStore.getState();
  setStatus(`Reading ${name}…`, true);
  // openXerFile and the readers after it are called without a pause between them. Unless the
  // browser paints first, the status text could not be seen while they work.
  await afterNextPaint();
  try {
    const schedule = await readScheduleBytes(bytes);
    if (schedule) applyImportedSchedule(schedule);
    else setStatus('Import cancelled.');
  } catch (error) {
    setStatus(`Schedule import failed: ${messageOf(error)}`);
  }
}

/** The schedule of a file; null when the user chooses none of its projects. */
async function readScheduleBytes(bytes: Uint8Array): Promise<Schedule | null> {
  const tables = openXerFile(bytes);
  const projects = listXerProjects(tables);
  const project = projects.length > 1 ? await chooseProject(projects) : projects[0];
  if (!project) return null;
  const schedule = readXerSchedule(tables, { projectId: project.id });
  // Thrown before anything is replaced; importScheduleBytes turns it into the status text.
  if (schedule.activities.length === 0) throw new XerError(`The file holds no activities of ${project.code}.`);
  return schedule;
}

async function chooseProject(projects: readonly XerProjectEntry[]): Promise<XerProjectEntry | undefined> {
  const lines = projects.map(({ code, name }, index) => `${index + 1}. ${code} – ${name}`);
  const question = `This XER has ${projects.length} projects. Enter the number to import:`;
  const answer = await askForText([question, ...lines].join('\n'), '1');
  // The list counts from 1 and the array from 0, so "2" gives index 1. An empty answer gives index
  // -1 and a word gives NaN. Like a number beyond the list, both find undefined, which ends as a
  // cancelled import.
  return projects[Number(answer) - 1];
}

function applyImportedSchedule(schedule: Schedule): void {
  replaceProject(schedule);
  const { projectCode, sourceFormat = 'xer', activities, relationships, resources, dataDate } = schedule;
  const counts = `${activities.length} activities, ${relationships.length} relationships, ${resources.length} resources`;
  const imported = `Imported ${projectCode} (${sourceNames[sourceFormat]}): ${counts}.`;
  const date = `Data date ${formatShortDate(dataDate)}.`;
  projectStore.getState().setStatus([imported, date, ...whatIsMissing(schedule)].join(' '));
}

/** What a planner should know that the file did not hold. */
function whatIsMissing({ calendars, wbs, sourceXer }: Schedule): string[] {
  const missing: string[] = [];
  if (calendars.length === 0) missing.push('It has no calendars, so the standard five-day week applies.');
  // A source that has the PROJWBS table, even an empty one, gets no such remark, and neither does
  // a schedule without sourceXer.
  if (wbs.length === 0 && sourceXer && !Object.hasOwn(sourceXer, 'PROJWBS')) missing.push('It has no WBS.');
  return missing;
}
