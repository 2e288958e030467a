import { FileInput } from 'lucide-react';
import { formatDay } from '../../basics/dates';
import { messageOf } from '../../basics/errors';
import { counted, lossOf, withCapital } from '../../basics/texts';
import { formatDayShift } from '../../basics/time';
import { isMultiProject } from '../../core/merged-projects/members';
import { dedupeLinks } from '../../core/model/linking/element-links';
import { countedSchedule } from '../../core/schedule/counted';
import { type Counterparts, counterparts, isIssueOf, movedLinks } from '../../core/schedule/counterparts';
import { findActivity } from '../../core/schedule/lookups';
import { hasIdOf, isCalledLike } from '../../core/schedule/names-in-files';
import { statusDateOf } from '../../core/schedule/own-project';
import { projectTitle } from '../../core/schedule/project-title';
import type { Schedule } from '../../core/schedule/schedule';
import type { CustomValues } from '../../interchange/mspdi/custom-fields';
import type { ProjectParts } from '../../interchange/project-file';
import type { ProjectUpdate } from '../../interchange/update/carry-over';
import { summarizeScheduleUpdate } from '../../interchange/update/summary';
import { freshProject, projectStore } from '../../state/project-store';
import { words } from '../../state/terms';
import { unsavedWork } from '../../state/unsaved-work';
import { askBeforeLoss, askToConfirm } from '../../ui/dialogs/questions';
import type { Command } from '../command';
import { announceWork, showProgress } from '../long-work';
import { marksOfUpdate, type UpdateMarks, updateFrom } from './copied-and-updated';
import { expectActivities, notShownNotes, parseScheduleBytes, pickScheduleFile } from './read-schedule-file';
import { mayLeaveProject, mayReplace, replaceProject } from './replace-project';

export const importSchedule: Command = {
  label: 'Import schedule (XER / XML)…',
  icon: FileInput,
  action: 'Schedule import',
  run: async () => {
    const file = await pickScheduleFile();
    if (file) await importScheduleBytes(file.name, file.bytes);
  },
};

/** Makes a new project of a file, also where that is much like the open one. */
export const newFromSchedule: Command = {
  ...importSchedule,
  label: 'New from an existing schedule…',
  run: async () => {
    const file = await pickScheduleFile();
    const before = projectStore.getState();
    if (file && (await mayLeaveProject(`Open ${file.name}`)))
      await readFrom(file, before, async (...read) => openAsNew(...read));
  },
};

/** Asks before an import that either takes the place of the open project or updates it, which keeps all but the schedule. */
export async function mayImport(name: string): Promise<boolean> {
  if (!hasUnsavedEdits()) return true;
  const { schedule } = projectStore.getState();
  // Several that are open as one are never updated.
  const mayBeUpdate = schedule !== null && !isMultiProject(schedule);
  return mayLeaveProject(
    `Import ${name}`,
    mayBeUpdate ? '; if this updates the open project, only those to its schedule' : '',
  );
}

/** Reads a schedule file into the open project or as a new one. Whatever goes wrong, the open project stays. */
export async function importScheduleBytes(name: string, bytes: Uint8Array): Promise<void> {
  const before = projectStore.getState();
  if (await mayImport(name)) await readFrom({ name, bytes }, before, applyImportedSchedule);
}

/** Hands on what a file holds, unless the open project has changed since the user was asked, and is to stay. */
async function readFrom(
  { name, bytes }: { name: string; bytes: Uint8Array },
  before: ProjectParts,
  take: (schedule: Schedule, custom: CustomValues) => Promise<unknown>,
): Promise<void> {
  const { setStatus } = projectStore.getState();
  return announceWork(`Reading ${name}…`, async (run) => {
    try {
      const custom: CustomValues = new Map();
      const schedule = await parseScheduleBytes(name, bytes, { run, purpose: 'import', custom });
      if (schedule && (await mayReplace(before, name))) await take(schedule, custom);
      else setStatus('Import cancelled.');
    } catch (error) {
      setStatus(`Schedule import failed: ${messageOf(error)}`);
    }
  });
}

/**
 * Opens a schedule as a new project, or, if it shares activities with the open one and the user agrees, updates that.
 * False when the user keeps what is open.
 */
export async function applyImportedSchedule(imported: Schedule, custom: CustomValues = new Map()): Promise<boolean> {
  const { opened: askedIn, schedule: asked, setStatus } = projectStore.getState();
  const isUpdate = await confirmUpdate(imported);
  const updateTo =
    isUpdate && asked
      ? await updateFrom(asked, imported, undefined, showProgress(`Updating ${asked.projectCode}…`))
      : null;
  if (!(await (updateTo ? mayDropLinks(askedIn, updateTo) : mayDropExport(imported)))) {
    setStatus('Import cancelled.');
    return false;
  }
  const marks = updateTo && asked ? await marksOfUpdate(asked, imported) : {};
  // Asked for only now: an automatic scheduling run may have come between.
  const { schedule: open, opened } = projectStore.getState();
  if (!updateTo || !open) openAsNew(imported, custom);
  // A stored project may have arrived under the question. The yes was not meant for that one.
  else if (opened !== askedIn) return applyImportedSchedule(imported, custom);
  else updateProject(open, imported, updateTo(open), marks, custom);
  return true;
}

/** `mayImport` has left alone what was exported last, in case that this file is the answer. */
async function mayDropExport({ projectCode }: Schedule): Promise<boolean> {
  return hasUnsavedEdits() || mayLeaveProject(`Import ${projectCode}`);
}

/** Whether there is unsaved work beside the last export, which is there for its answer: the file may be that. */
function hasUnsavedEdits(): boolean {
  return unsavedWork(projectStore.getState()).some(({ kind }) => kind !== 'last export');
}

async function confirmUpdate(imported: Schedule): Promise<boolean> {
  const { schedule: open } = projectStore.getState();
  // A file is an issue of one project, never of several that are open as one.
  if (!open || isMultiProject(open)) return false;
  // An empty issue of the open project would leave nothing of it.
  if (hasIdOf(open, imported) && open.activities.length > 0) expectActivities(imported);
  if (!isIssueOf(open, imported)) return false;
  const matches = counterparts(open, imported).size;
  const { activity, activities } = words();
  const question = [
    `Update the open schedule (${open.projectCode}) with this file?`,
    `It holds ${projectTitle(imported)}. ${counted(matches, `${activity} matches`, `${activities} match`)}, and links will be kept.`,
    ...(open.sentBefore?.before?.isApart
      ? ['If it answers none of the last exports, check afterwards what you have entered since.']
      : []),
    'Cancel to load it as a new project instead.',
  ];
  // It may well be another project like this one, which no undo would bring back.
  return (isCalledLike(open, imported) ? askToConfirm : askBeforeLoss)(question.join('\n\n'));
}

/** Asks before an update takes links from the model, as no undo brings them back. */
async function mayDropLinks(askedIn: number, updateTo: (open: Schedule) => ProjectUpdate): Promise<boolean> {
  const { schedule: open, opened, links, paths } = projectStore.getState();
  // Another project that has arrived meanwhile is not the one to be updated.
  if (!open || opened !== askedIn || links.length + paths.length === 0) return true;
  const loss = lossOfLinks(open, { links, paths }, updateTo(open).successors);
  return loss === '' || askToConfirm(`The file ${loss}\n\nUpdate all the same? Cancel keeps the project as it is.`);
}

/** What is lost of the links to the model where a newer plan lacks their activities; empty when nothing is. */
export function lossOfLinks(
  { activities }: Schedule,
  { links, paths }: Pick<ProjectParts, 'links' | 'paths'>,
  successors: Counterparts,
): string {
  const lossAmong = (list: readonly { activityId: string }[], noun: string) => {
    // Those of activities that were deleted here are lost already.
    const working = list.filter(({ activityId }) => findActivity(activities, activityId));
    return [working.length, movedLinks(successors, working).links.length, noun] as const;
  };
  const loss = lossOf([lossAmong(links, 'link'), lossAmong(paths, 'equipment path')]);
  return loss && `lacks the ${words().activities} of ${loss}. This work would be lost, and cannot be brought back.`;
}

function updateProject(
  open: Schedule,
  imported: Schedule,
  { schedule, successors, wantsRun }: ProjectUpdate,
  marks: UpdateMarks,
  custom: CustomValues,
): void {
  const project = projectStore.getState();
  const updated = { ...schedule, ...marks };
  const summary = summarizeScheduleUpdate(open, updated, successors);
  const { links, dropped } = movedLinks(successors, project.links);
  projectStore.setState({
    ...freshProject(updated),
    scheduleDirty: wantsRun,
    session: project.session,
    links: dedupeLinks(links),
    paths: movedLinks(successors, project.paths).links,
    lastUpdate: { ...summary, keptLinks: links.length, droppedLinks: dropped.length, at: Date.now() },
    sideTab: 'check',
  });

  const { changed, added, removed, finishShiftDays } = summary;
  const counts = `${changed.length} changed, ${added.length} added, ${removed.length} removed`;
  const finish = finishShiftDays ? formatDayShift(finishShiftDays) : 'unchanged';
  const kept = `${counted(links.length, 'link')} kept${dropped.length > 0 ? `, ${dropped.length} dropped` : ''}`;
  const updatedTo = `Updated ${updated.projectCode}: ${counts}. Finish ${finish}. ${kept}.`;
  project.setStatus([updatedTo, ...notShownNotes(imported, custom)].join(' '));
}

const sourceNames = { xer: 'P6', mspdi: 'MS Project', 'p6-eppm': 'P6 EPPM', 'p6-db': 'P6 database' };

function openAsNew(schedule: Schedule, custom: CustomValues): void {
  replaceProject(schedule);
  const { projectCode, sourceFormat = 'xer', activities, relationships, resources } = countedSchedule(schedule);
  const { activity, relationship, dataDate } = words();
  const counts = `${counted(activities.length, activity)}, ${counted(relationships.length, relationship)}, ${counted(resources.length, 'resource')}`;
  const imported = `Imported ${projectCode} (${sourceNames[sourceFormat]}): ${counts}.`;
  const statusDate = statusDateOf(schedule);
  // A project out of Microsoft Project can have the one without the other.
  const missing = schedule.dataDate === null ? dataDate : 'status date';
  const date = statusDate === null ? `It has no ${missing}.` : `${withCapital(dataDate)} ${formatDay(statusDate)}.`;
  projectStore
    .getState()
    .setStatus([imported, date, ...whatIsMissing(schedule), ...notShownNotes(schedule, custom)].join(' '));
}

/** What a planner should know that the file did not hold. */
function whatIsMissing({ calendars, wbs, sourceXer }: Schedule): string[] {
  const missing: string[] = [];
  if (calendars.length === 0) missing.push('It has no calendars, so the standard five-day week applies.');
  if (wbs.length === 0 && sourceXer && !Object.hasOwn(sourceXer, 'PROJWBS')) missing.push('It has no WBS.');
  return missing;
}
