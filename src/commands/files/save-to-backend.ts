import { messageOf } from '../../basics/errors';
import { makeId } from '../../basics/ids';
import { asOneProject } from '../../core/portfolio/one-project';
import type { Schedule } from '../../core/schedule/schedule';
import { haveSameParts, makeProjectFile, type ProjectParts, projectParts } from '../../interchange/project-file';
import { configStore } from '../../state/config-store';
import { failureAdvice, failureStatus, forgetFailedSave, keepFailedSave } from '../../state/failed-saves';
import { projectStore } from '../../state/project-store';
import { type StoredCopy, storedCopy } from '../../state/stored-copy';
import type { StorageBackend } from '../../storage/backend';
import { finishAutomaticRun } from '../automatic-scheduling';
import { showProgress } from '../long-work';

/** A save holds all that it needs: by the time of its turn, another project may be open or another place in use. */
interface Save {
  backend: StorageBackend;
  session: number;
  parts: ProjectParts & { schedule: Schedule };
  asNew: boolean;
  /** Shared by the saves of one project that wait for each other, so that each goes on from the one before. */
  target: { copy: StoredCopy | null };
  hasBegun: boolean;
}

/** For each place, the save that was asked for last, until it has ended. A silent server holds up nothing else. */
const lastSaves = new Map<string, { save: Save; ended: Promise<void> }>();

/**
 * Stores the open project as the next version of its stored copy, or as a new project. A failure is told in the status
 * line and in a notice, and goes on to the caller.
 */
export async function saveProjectToBackend(asNew = false): Promise<void> {
  finishAutomaticRun();
  const project = projectStore.getState();
  const { schedule, session } = project;
  if (!schedule) return;
  const { backend } = configStore.getState();
  const parts = { ...projectParts(project), schedule };
  forgetFailedSave(session);

  const last = lastSaves.get(backend.place);
  const earlier = last?.save.session === session ? last.save : undefined;
  if (earlier && canStandIn(earlier, parts, asNew)) {
    if (!earlier.hasBegun) Object.assign(earlier, { parts, backend });
    return last?.ended;
  }
  const target = earlier?.target ?? { copy: storedCopy(project, backend) };
  const save: Save = { backend, session, parts, asNew, target, hasBegun: false };
  const ended = (last ? last.ended.catch(() => {}).then(() => write(save)) : write(save)).finally(() => {
    if (lastSaves.get(backend.place)?.save === save) lastSaves.delete(backend.place);
  });
  lastSaves.set(backend.place, { save, ended });
  return ended;
}

/** Resolves when the saves that are on their way to a stored project have ended, well or not. */
export async function savesEnded({ place }: StorageBackend, id: string): Promise<void> {
  const last = lastSaves.get(place);
  if (last?.save.target.copy?.id === id) await last.ended.catch(() => {});
}

/** Presses that pile up make one version, not a row of them. */
function canStandIn(earlier: Save, parts: ProjectParts, asNew: boolean): boolean {
  return (earlier.asNew || !asNew) && (!earlier.hasBegun || haveSameParts(earlier.parts, parts));
}

async function write(save: Save): Promise<void> {
  save.hasBegun = true;
  const { backend, parts, target } = save;
  const onProgress = showProgress(`Saving ${codeOf(save)} to ${backend.label}…`);
  // The saves behind this one were asked of the copy: they leave the original alone even if this one fails.
  if (save.asNew) target.copy = null;
  const base = target.copy;
  const id = base?.id ?? makeId('prj');
  try {
    const file = makeProjectFile({ ...parts, schedule: asOneProject(parts.schedule) });
    target.copy = { id, version: await backend.saveProject(id, file, base?.version, onProgress) };
  } catch (error) {
    throw reportFailure(save, error);
  }
  recordSuccess(save, target.copy);
}

function recordSuccess(save: Save, { id, version }: StoredCopy): void {
  const { backend, session, parts } = save;
  const project = projectStore.getState();
  const sentences = [`Saved ${codeOf(save)} to ${backend.label} (version ${version}).`];
  if (parts.schedule.projects) sentences.push('Its projects are now one, with no Activity ID twice.');
  if (project.session === session) {
    if (!haveSameParts(parts, project)) sentences.push('Changes made meanwhile are not saved yet.');
    if (project.schedule?.projects) projectStore.setState({ schedule: asOneProject(project.schedule) });
    // A late answer from a place that has been left must not cut the project off from its copy in the present one.
    const present = configStore.getState().backend;
    if (present.place === backend.place || !storedCopy(project, present)) {
      project.setCurrentProject(id, version, backend.place);
    }
  }
  forgetFailedSave(session);
  project.setStatus(sentences.join(' '));
}

/** Tells of a failure; the result is what the caller gets. */
function reportFailure(save: Save, error: unknown): unknown {
  const { session, setStatus } = projectStore.getState();
  const failure = { session: save.session, parts: save.parts, error, isSeen: false };
  const advice = failureAdvice(failure, session);
  keepFailedSave(failure);
  setStatus(failureStatus(failure));
  return advice ? new Error(messageOf(error) + advice, { cause: error }) : error;
}

function codeOf({ parts }: Save): string {
  return parts.schedule.projectCode || 'project';
}
