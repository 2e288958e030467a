import { messageOf } from '../../basics/errors';
import { makeId } from '../../basics/ids';
import { asOneProject } from '../../core/edits/one-project';
import type { StoredCopy } from '../../core/schedule/schedule';
import { makeProjectFile, type ProjectParts, projectParts } from '../../interchange/project-file';
import { isSameWork } from '../../state/amendments';
import { autosaveStore } from '../../state/autosave-store';
import { configStore } from '../../state/config-store';
import { failureAdvice, failureStatus, forgetFailedSave, keepFailedSave } from '../../state/failed-saves';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { copiesToKeep, storedCopy, withCopy } from '../../state/stored-copy';
import { markAsKept, unsavedWork } from '../../state/unsaved-work';
import { mayOnlyRead } from '../../storage/administration';
import type { StorageBackend } from '../../storage/backend';
import { finishAutomaticRun } from '../automatic-scheduling';
import { showProgress } from '../long-work';
import { fewerDatesNotes, leftOutPeriodsNote, notWithThemNote, nowOneNote } from './one-project-notes';
import { addSave, amendProject, isEachToItsOwn, lastSaveAt, type Save, type SaveTarget } from './pending-saves';
import { storeWork } from './store-work';

/**
 * Stores the open project as the next version of its stored copy, or as a new project; several that are open as one go
 * each to its own. A failure is told in the status line and in a notice, and goes on to the caller.
 */
export async function saveProjectToBackend(asNew = false): Promise<void> {
  finishAutomaticRun();
  const project = projectStore.getState();
  const { schedule, session } = project;
  if (!schedule) return;
  const { backend } = configStore.getState();
  const parts = { ...projectParts(project), schedule };
  const followSave = autosaveStore.getState().followSave(session);

  const last = lastSaveAt(backend);
  const earlier = last?.session === session ? last : undefined;
  if (earlier && canStandIn(earlier, parts, asNew)) {
    if (!earlier.hasBegun) Object.assign(earlier, { parts, backend, followSave });
    return earlier.ended;
  }
  const target = earlier?.target ?? targetOf(project, backend);
  return addSave({ backend, session, parts, followSave, asNew, target }, write);
}

function targetOf(project: ProjectStoreState, backend: StorageBackend): SaveTarget {
  return {
    copy: storedCopy(project, backend),
    others: copiesToKeep(project.copies, backend),
    isEachToItsOwn: isEachToItsOwn(project, backend),
  };
}

/** Presses that pile up make one version, not a row of them. */
function canStandIn(earlier: Save, parts: ProjectParts, asNew: boolean): boolean {
  return (earlier.asNew || !asNew) && (!earlier.hasBegun || isSameWork(earlier.parts, parts));
}

async function write(save: Save): Promise<void> {
  const { backend, parts, target } = save;
  // The saves behind this one were asked of the copy: they leave the original alone even if this one fails.
  if (save.asNew) Object.assign(target, { copy: null, others: {}, isEachToItsOwn: false } satisfies SaveTarget);
  const onProgress = showProgress(`Saving ${nameOf(save)} to ${backend.label}…`);
  try {
    // The server would refuse it too, but only once all of the project has been sent.
    if (mayOnlyRead(backend)) {
      const reason = `Your account is a viewer's and cannot save to ${backend.label}.`;
      throw new Error(`${reason} "Save project file" keeps your changes, or ask an administrator.`);
    }
    if (target.isEachToItsOwn) {
      const { saveMergedProjects } = await import('./save-merged-projects');
      const saved = await saveMergedProjects(save, onProgress);
      await recordSuccess(save, saved);
      return;
    }
    const file = { ...makeProjectFile({ ...parts, schedule: asOneProject(parts.schedule) }), ...target.others };
    const before = target.copy;
    const copy = before ?? { place: backend.place, id: makeId('prj'), version: 0 };
    target.copy = copy;
    // If the answer is lost, the next save must find what this one has stored.
    if (!before && !save.asNew) recordCopy(save, copy);
    target.copy = await storeWork(backend, before ?? { id: copy.id }, file, onProgress);
    recordCopy(save, target.copy);
    if (parts.schedule.projects) amendProject(save.session, asOneProject);
    const saved = `Saved ${nameOf(save)} to ${backend.label} (version ${target.copy.version}).`;
    const { schedule } = parts;
    const notes = [
      ...nowOneNote(schedule),
      ...fewerDatesNotes(schedule, 'the new project'),
      ...leftOutPeriodsNote(schedule),
    ];
    await recordSuccess(save, [saved, ...notes].join(' '));
  } catch (error) {
    throw reportFailure(save, error);
  }
}

/** The project is from now on the stored one that it was saved as. What is stored as new leaves its original everywhere. */
function recordCopy({ session, asNew }: Save, copy: StoredCopy): void {
  const project = projectStore.getState();
  if (project.session === session) project.setCopies(asNew ? [copy] : withCopy(project.copies, copy));
}

async function recordSuccess({ session, parts, target, followSave }: Save, saved: string): Promise<void> {
  forgetFailedSave(session);
  const notes = [saved];
  if (projectStore.getState().session === session) {
    markAsKept(parts, target.isEachToItsOwn ? 'schedule' : 'all');
    notes.push(...notWithThemNote(unsavedWork(parts)));
  }
  // Whoever reads that all is saved may close the page.
  await followSave();
  const project = projectStore.getState();
  if (project.session === session && !isSameWork(parts, project))
    notes.push('Changes made meanwhile are not saved yet.');
  project.setStatus(notes.join(' '));
}

/** Tells of a failure; the result is what the caller gets. */
function reportFailure(save: Save, error: unknown): unknown {
  const { session, setStatus } = projectStore.getState();
  const failure = { session: save.session, parts: save.parts, error };
  const advice = failureAdvice(failure, session);
  keepFailedSave(failure);
  setStatus(failureStatus(failure));
  return advice ? new Error(messageOf(error) + advice, { cause: error }) : error;
}

function nameOf({ parts }: Save): string {
  return parts.schedule.projectCode || 'project';
}
