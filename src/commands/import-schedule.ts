import { FileInput } from 'lucide-react';
import type { Schedule, XerTables } from '../core/schedule/schedule';
import { formatShortDate } from '../core/schedule/time';
import { listXerProjects, readXerSchedule, XerError } from '../interchange/xer/read-schedule';
import { decodeXerBytes, hasXerEnd, parseXerTables } from '../interchange/xer/tables';
import { pickFile } from '../platform/files';
import { projectStore } from '../state/project-store';
import { askForText } from '../ui/questions';
import { afterNextPaint } from '../ui/timing';
import type { Command } from './command';
import { replaceProject } from './replace-project';

export const importSchedule: Command = {
  label: 'Import schedule (XER)…',
  icon: FileInput,
  action: 'Schedule import',
  run: async () => {
    const file = await pickFile('.xer');
    if (file) await importScheduleFile(file);
  },
};

const sourceNames = { xer: 'P6', mspdi: 'MS Project', 'p6-eppm': 'P6 EPPM', 'p6-db': 'P6 database' };

/** Reads a schedule file and opens it as a new project. Whatever goes wrong, the open project stays. */
async function importScheduleFile(file: File): Promise<void> {
  const { setStatus } = projectStore.getState();
  setStatus(`Reading ${file.name}…`, true);
  await afterNextPaint();
  const schedule = await readScheduleBytes(new Uint8Array(await file.arrayBuffer()));
  if (schedule) applyImportedSchedule(schedule);
  else setStatus('Import cancelled.');
}

/** The schedule of a file; null when the user chooses none of its projects. */
async function readScheduleBytes(bytes: Uint8Array): Promise<Schedule | null> {
  const text = decodeXerBytes(bytes);
  const tables = parseXerTables(text);
  const projects = listXerProjects(tables);
  if (projects.length > 0 && !hasXerEnd(text)) {
    throw new XerError('The file ends too early, so a part of it is missing. Export or copy it again.');
  }
  if (projects.length > 0 && !Object.hasOwn(tables, 'TASK')) {
    throw new XerError('The file holds no activities: its TASK table is missing.');
  }
  if (projects.length < 2) return readXerSchedule(tables);
  const projectId = await chooseProject(tables);
  return projectId === null ? null : readXerSchedule(tables, { projectId });
}

async function chooseProject(tables: XerTables): Promise<string | null> {
  const projects = listXerProjects(tables);
  const lines = projects.map(({ code, name }, index) => `${index + 1}. ${code} – ${name}`);
  const question = `This XER has ${projects.length} projects. Enter the number to import:`;
  const answer = await askForText([question, ...lines].join('\n'), '1');
  return projects[Number(answer) - 1]?.id ?? null;
}

function applyImportedSchedule(schedule: Schedule): void {
  replaceProject(schedule);
  const { projectCode, sourceFormat = 'xer', activities, relationships, resources, calendars, dataDate } = schedule;
  const counts = `${activities.length} activities, ${relationships.length} relationships, ${resources.length} resources`;
  const noCalendars = calendars.length === 0 ? ' It has no calendars, so the standard five-day week applies.' : '';
  projectStore
    .getState()
    .setStatus(
      `Imported ${projectCode} (${sourceNames[sourceFormat]}): ${counts}. Data date ${formatShortDate(dataDate)}.${noCalendars}`,
    );
}
