import { stages } from '../../basics/steps';
import { counted } from '../../basics/texts';
import type { Schedule } from '../../core/schedule/schedule';
import { type CustomValues, customFieldsNote } from '../../interchange/mspdi/custom-fields';
import {
  listXerProjects,
  openXerFileInSteps,
  proposedXerProject,
  readXerScheduleInSteps,
  type XerProjectEntry,
} from '../../interchange/xer/read-schedule';
import { unreadRecordsNote } from '../../interchange/xer/unread-records';
import type { DeliveredFile } from '../../platform/desktop';
import { pickFile } from '../../platform/files';
import { words } from '../../state/terms';
import { askForText } from '../../ui/dialogs/questions';
import { afterNextPaint } from '../../ui/timing';
import type { RunSteps } from '../long-work';

/** Lets the user choose a schedule file; null when none is chosen. */
export async function pickScheduleFile(): Promise<DeliveredFile | null> {
  const file = await pickFile('.xer,.xml');
  return file && { name: file.name, bytes: new Uint8Array(await file.arrayBuffer()) };
}

interface Reading {
  run: RunSteps;
  /** What a project of the file is chosen for. */
  purpose: 'import' | 'use';
  /** Counts what stands in custom fields. */
  custom?: CustomValues;
}

/** The schedule in a file of P6 or of Microsoft Project; null when the user chooses none of its projects. */
export async function parseScheduleBytes(name: string, bytes: Uint8Array, reading: Reading): Promise<Schedule | null> {
  const schedule = isXml(name, bytes)
    ? await reading.run(
        (await import('../../interchange/mspdi/read-schedule')).readMspXmlInSteps(bytes, reading.custom),
      )
    : await readXerBytes(bytes, reading);
  // Planning may begin with an empty project, but there is nothing to take from one.
  if (schedule && reading.purpose === 'use') expectActivities(schedule);
  // Taking the schedule in and drawing it is long enough for a stretch of its own.
  await afterNextPaint();
  return schedule;
}

/** Sentences on what the file of a schedule holds that has no place here. */
export function notShownNotes(schedule: Schedule, custom: CustomValues): string[] {
  return [...customFieldsNote(custom, words().activities), ...unreadRecordsNote(schedule)];
}

export function expectActivities({ activities, projectCode }: Schedule): void {
  if (activities.length === 0) throw new Error(`The file holds no ${words().activities} of ${projectCode}.`);
}

function isXml(name: string, bytes: Uint8Array): boolean {
  return /\.xml$/i.test(name) || new TextDecoder().decode(bytes.subarray(0, 400)).trimStart().startsWith('<');
}

async function readXerBytes(bytes: Uint8Array, { run, purpose }: Reading): Promise<Schedule | null> {
  const [opening, reading] = stages([2, 1]);
  const tables = await run(opening(openXerFileInSteps(bytes)));
  const projects = listXerProjects(tables);
  const project =
    projects.length > 1 ? await chooseProject(projects, proposedXerProject(tables), purpose) : projects[0];
  return project ? run(reading(readXerScheduleInSteps(tables, { projectId: project.id }))) : null;
}

async function chooseProject(
  projects: readonly XerProjectEntry[],
  proposed: number,
  purpose: string,
): Promise<XerProjectEntry | undefined> {
  const lines = projects.map(({ code, name }, index) => `${index + 1}. ${code} – ${name}`);
  const question = `This XER has ${counted(projects.length, 'project')}. Enter the number to ${purpose}:`;
  const answer = await askForText([question, ...lines].join('\n'), String(proposed + 1));
  if (answer === null) return undefined;
  const chosen = projects[Number(answer) - 1];
  if (!chosen)
    throw new Error(`"${answer}" is no project of the file: they are numbered from 1 to ${projects.length}.`);
  return chosen;
}
