import { makeId } from '../../basics/ids';
import { counted } from '../../basics/texts';
import { riskMatrixOf } from '../../core/checks/risk';
import { withManualFinishes } from '../../core/edits/manual-finishes';
import { asOneProject } from '../../core/edits/one-project';
import { withLevelsNamedBy } from '../../core/edits/risk-matrix';
import { wantsNoRun } from '../../core/engine/run-inputs';
import {
  type MergedReflection,
  makeReflection,
  mergeReflectionInSteps,
  type ReflectionDiff,
} from '../../core/merged-projects/reflection';
import { dedupeLinks } from '../../core/model/linking/element-links';
import { movedLinks } from '../../core/schedule/counterparts';
import type { Schedule, StoredCopy } from '../../core/schedule/schedule';
import { makeProjectFile, type ProjectFile, projectParts } from '../../interchange/project-file';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { isSameVersion, storedCopy } from '../../state/stored-copy';
import { type OnProgress, VersionConflictError } from '../../storage/backend';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { afterNextPaint, runInSteps } from '../../ui/timing';
import { finishAutomaticRun } from '../automatic-scheduling';
import { copiedAndUpdated } from '../files/copied-and-updated';
import { lossOfLinks } from '../files/import-schedule';
import { packSource, unpackSource } from '../files/kept-source';
import { amendProject, inTurnAt, storeVersion } from '../files/pending-saves';
import { readStoredProject } from '../files/read-stored-project';
import { maySaveFirst } from '../files/save-first';
import { storeWork } from '../files/store-work';
import { partOf, tellOutcome } from '../long-work';
import { failureText, scheduledByOptionsInSteps } from '../run-schedule';
import { updateStoredProjects } from './update-stored-projects';

/** Stores a working copy of a stored project, and tells what it is for; empty when the user calls it off. */
export async function createReflection(id: string): Promise<string> {
  if (!(await maySaveFirst([id], 'The reflection'))) return '';
  const { backend } = configStore.getState();
  return tellOutcome('Creating a reflection…', async (onProgress) => {
    const source = await readStoredProject(backend, id, partOf(onProgress, 0, 0.4));
    if (!source) throw new Error('Project not found.');
    const asCopied = await packSource(source.schedule, partOf(onProgress, 0.4, 0.6));
    const reflection = await inTurnAt(backend, async () => {
      const codes = (await backend.listProjects()).map(({ code }) => code);
      const made = makeReflection(source.schedule, { dbId: id, asCopied }, codes);
      const file = withSchedule(source.project, made);
      await storeVersion(backend, { id: makeId('prj') }, file, partOf(onProgress, 0.6, 1));
      return made;
    });
    const use = `Open it, make your changes, then Merge Reflection brings them back to ${source.schedule.projectCode}.`;
    return `Created reflection ${reflection.projectCode}. ${use}`;
  });
}

/**
 * Makes in the source what has been changed in the open reflection, and tells what that was; empty when the user says no. The
 * source is written only as the version that the user was asked about.
 */
export async function mergeOpenReflection(): Promise<string> {
  finishAutomaticRun();
  const project = projectStore.getState();
  const { schedule, session } = project;
  if (!schedule?.reflectionOf) throw new Error('Open a reflection first.');
  const { dbId, code: sourceCode } = schedule.reflectionOf;
  const { backend } = configStore.getState();
  const copy = storedCopy(project, backend);
  return tellOutcome(`Merging into ${sourceCode}…`, async (onProgress) => {
    const source = await readStoredProject(backend, dbId, partOf(onProgress, 0, 0.3));
    if (!source) throw new Error(`The source project ${sourceCode} is no longer in the database.`);
    const reflection = asOneProject(schedule);
    const copied = await unpackSource(schedule, 'asCopied', partOf(onProgress, 0.3, 0.4));
    const before = copied && (await copiedAndUpdated({ source: source.schedule, copy: reflection, copied }));
    // Either side may have given the levels of risks other names. Until all are one, they have those that were copied.
    const levels = before ? riskMatrixOf(before) : undefined;
    const [now, changed] = [source.schedule, reflection].map((side) => withLevelsNamedBy(side, levels));
    const merging = mergeReflectionInSteps(now, changed, before);
    const merged = await runInSteps(merging, partOf(onProgress, 0.4, 0.6));
    merged.schedule = withLevelsNamedBy(merged.schedule, riskMatrixOf(merged.schedule), levels);
    const plan = await withFittingDates(merged);
    const code = source.schedule.projectCode;
    const summary = summaryOf(merged.report, plan.told !== '');
    const loss = lossOfLinks(source.schedule, source.project, merged.successors);
    const question = [
      `Merge the reflection into ${code}?`,
      `${summary}.`,
      fateOfSource(code, merged.conflicts),
      ...(loss ? [`The merged plan ${loss}`] : []),
    ];
    if (!(await askBeforeLoss(question.join('\n\n')))) return '';
    const file = makeProjectFile({
      ...projectParts(source.project),
      schedule: plan.schedule,
      links: dedupeLinks(movedLinks(merged.successors, source.project.links).links),
      paths: movedLinks(merged.successors, source.project.paths).links,
    });
    const save = () => storeWork(backend, source.copy, file, partOf(onProgress, 0.6, 0.8));
    await inTurnAt(backend, save).catch((error) => {
      if (!(error instanceof VersionConflictError)) throw error;
      const reason = `${code} has been saved by someone else meanwhile, so nothing was merged.`;
      throw new VersionConflictError(`${reason} Merge again to compare with what is stored now.`, error.version);
    });
    if (copy) await markStoredAsMerged(copy, partOf(onProgress, 0.8, 0.9));
    const kept = await asMerged(reflection, partOf(onProgress, 0.9, 1));
    amendProject(session, (open) => (open.reflectionOf ? { ...open, ...kept } : open));
    return `Merged into ${code}: ${summary}.${plan.told}`;
  });
}

/** What a reflection keeps once it has been merged: what comes next is a change of what the source has now. */
async function asMerged(reflection: Schedule, onProgress: OnProgress): Promise<Pick<Schedule, 'reflectionOf'>> {
  const { asUpdated: _before, ...reflectionOf } = reflection.reflectionOf!;
  return { reflectionOf: { ...reflectionOf, asCopied: await packSource(reflection, onProgress) } };
}

/** What is stored of a reflection has been merged too. It may be opened again before anybody saves it. */
async function markStoredAsMerged(copy: StoredCopy, onProgress: OnProgress): Promise<void> {
  const change = (stored: Schedule, read: StoredCopy) =>
    stored.reflectionOf && isSameVersion(copy, read) ? asMerged(stored, onProgress) : null;
  // If it cannot be written, the next merge tells of the same changes again. This one has been made.
  await updateStoredProjects([copy.id], { change }).catch(() => {});
}

/** The merged plan, scheduled if each side has changed what dates come from: then neither has the right ones. */
async function withFittingDates({ schedule: merged, sides }: MergedReflection): Promise<{
  schedule: Schedule;
  told: string;
}> {
  const schedule = sides.reduce((plan, side) => withManualFinishes(side, plan), merged);
  if (sides.some((side) => wantsNoRun(side, schedule))) return { schedule, told: '' };
  await afterNextPaint();
  try {
    const run = await runInSteps(scheduledByOptionsInSteps(schedule));
    return { schedule: run.schedule, told: ` Both had changed the plan, so it was scheduled anew.${run.lost}` };
  } catch (error) {
    const reason = `Nothing was merged, as the changes of both make no plan together. ${failureText(error)}`;
    throw new Error(`${reason.replace(/\.?$/, '.')} Change that in the reflection, and merge again.`, { cause: error });
  }
}

/** What becomes of the edits that have been made in the source since it was copied. */
function fateOfSource(code: string, conflicts: number | null): string {
  if (conflicts === null) {
    const reason = 'An earlier version has made this reflection, and did not keep what it had copied.';
    return `${reason} Edits that have been made in ${code} since to its activities, logic, WBS and resources are lost.`;
  }
  const kept = `Edits that have been made in ${code} since it was copied stay`;
  if (conflicts === 0) return `${kept}.`;
  return `${kept}, except in ${counted(conflicts, 'field')} that both have changed: there the reflection's value holds.`;
}

/** The stored project with another schedule. Its 4D parts stay. */
function withSchedule(project: ProjectFile, schedule: Schedule): ProjectFile {
  return makeProjectFile({ ...projectParts(project), schedule });
}

/** Dates that are worked out anew are no change that somebody has made. */
function summaryOf(diff: ReflectionDiff, isScheduledAnew: boolean): string {
  const { added, deleted, relationshipsAdded, relationshipsDeleted, relationshipsChanged } = diff;
  const changed = diff.changed.length + (isScheduledAnew ? 0 : diff.moved.length);
  const activities = `${added.length} added, ${deleted.length} deleted, ${counted(changed, 'changed activity')}`;
  const links = `${counted(relationshipsAdded, 'relationship added', 'relationships added')}, ${relationshipsDeleted} deleted, ${relationshipsChanged} changed`;
  const others = diff.othersChanged > 0 ? `; ${counted(diff.othersChanged, 'other change')}` : '';
  return `${activities}; ${links}; ${counted(diff.assignmentsChanged, 'assignment')} and ${counted(diff.wbsChanged, 'WBS element')} changed${others}`;
}
