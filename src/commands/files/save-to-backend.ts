import { messageOf } from '../../basics/errors';
import { entryOf } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { takingTurns } from '../../basics/turns';
import { isMultiProject } from '../../core/portfolio/members';
import { asOneProject } from '../../core/portfolio/one-project';
import type { Schedule } from '../../core/schedule/schedule';
import { haveSameParts, makeProjectFile, type ProjectParts, projectParts } from '../../interchange/project-file';
import { configStore } from '../../state/config-store';
import { failureAdvice, failureStatus, forgetFailedSave, keepFailedSave } from '../../state/failed-saves';
import type { Amendment } from '../../state/history';
import { projectStore } from '../../state/project-store';
import { type StoredCopy, storedCopy } from '../../state/stored-copy';
import type { StorageBackend } from '../../storage/backend';
import { finishAutomaticRun } from '../automatic-scheduling';
import { saveMergedProjects } from '../database/save-merged-projects';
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

/** The saves that have not ended. */
const saves = new Set<Save>();

const turns = new Map<string, ReturnType<typeof takingTurns>>();

/** Writes to one place follow each other: each goes on from the versions that the one before has made. */
export function inTurnAt<Result>({ place }: StorageBackend, write: () => Promise<Result>): Promise<Result> {
  return entryOf(turns, place, takingTurns)(write);
}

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
  forgetFailedSave(session);

  const last = lastSaves.get(backend.place);
  const earlier = last?.save.session === session ? last.save : undefined;
  if (earlier && canStandIn(earlier, parts, asNew)) {
    if (!earlier.hasBegun) Object.assign(earlier, { parts, backend });
    return last?.ended;
  }
  const target = earlier?.target ?? { copy: storedCopy(project, backend) };
  const save: Save = { backend, session, parts, asNew, target, hasBegun: false };
  saves.add(save);
  const ended = inTurnAt(backend, () => write(save)).finally(() => {
    saves.delete(save);
    if (lastSaves.get(backend.place)?.save === save) lastSaves.delete(backend.place);
  });
  lastSaves.set(backend.place, { save, ended });
  return ended;
}

/** Resolves when the saves that are on their way to a stored project have ended, well or not. */
export async function savesEnded(backend: StorageBackend, id: string): Promise<void> {
  const isMeant = ({ target, parts }: Save) => target.copy?.id === id || hasMember(parts.schedule, backend, id);
  const isOnItsWay = [...saves].some((save) => save.backend.place === backend.place && isMeant(save));
  if (isOnItsWay) await inTurnAt(backend, async () => {});
}

/**
 * Takes into a project what has been stored of it by itself: into the open one, and into what is still to be saved of
 * it, which would take the change back.
 */
export function amendProject(session: number, change: Amendment): void {
  const project = projectStore.getState();
  const before = project.schedule;
  if (project.session === session) project.amend(change);
  const { schedule } = projectStore.getState();
  for (const save of saves) {
    if (save.session !== session) continue;
    // What is being saved is still the same as what is open.
    const amended = save.parts.schedule === before ? schedule! : change(save.parts.schedule);
    save.parts = { ...save.parts, schedule: amended };
  }
}

/** Follows a stored project to a new version, in which only what has been amended is another. */
export function followVersion({ place }: StorageBackend, id: string, from: number, to: number): void {
  const project = projectStore.getState();
  const isFollowed = (copy: StoredCopy | null) => copy?.id === id && copy.version === from;
  if (isFollowed(storedCopy(project, { place }))) project.setCurrentProject(id, to, place);
  for (const { backend, target } of saves) {
    if (backend.place === place && isFollowed(target.copy)) target.copy = { id, version: to };
  }
}

/** Cuts what is open, undone or still to be saved off from a stored project that is gone. A save would bring it back. */
export function forgetStored(backend: StorageBackend, id: string): void {
  const { place } = backend;
  const project = projectStore.getState();
  if (storedCopy(project, backend)?.id === id) project.setCurrentProject(null, null, null);
  const sessions = new Set([project.session]);
  for (const { backend: to, target, session } of saves) {
    if (to.place === place && target.copy?.id === id) target.copy = null;
    sessions.add(session);
  }
  const cutOff: Amendment = (schedule) => {
    if (!hasMember(schedule, backend, id)) return schedule;
    const projects = schedule.projects!.map((member) =>
      member.dbId === id && member.place === place ? { ...member, dbId: null, version: null } : member,
    );
    return { ...schedule, projects };
  };
  for (const session of sessions) amendProject(session, cutOff);
}

function hasMember({ projects = [] }: Schedule, { place }: StorageBackend, id: string): boolean {
  return projects.some((member) => member.dbId === id && member.place === place);
}

/** Presses that pile up make one version, not a row of them. */
function canStandIn(earlier: Save, parts: ProjectParts, asNew: boolean): boolean {
  return (earlier.asNew || !asNew) && (!earlier.hasBegun || haveSameParts(earlier.parts, parts));
}

async function write(save: Save): Promise<void> {
  save.hasBegun = true;
  const { backend, parts, target } = save;
  const isEachToItsOwn = isMultiProject(parts.schedule) && !save.asNew && !target.copy;
  const onProgress = showProgress(`Saving ${codeOf(save)} to ${backend.label}…`);
  try {
    if (isEachToItsOwn) {
      const saved = await saveMergedProjects(save, (change) => amendProject(save.session, change), onProgress);
      recordSuccess(save, saved);
      return;
    }
    // The saves behind this one were asked of the copy: they leave the original alone even if this one fails.
    if (save.asNew) target.copy = null;
    const base = target.copy;
    const id = base?.id ?? makeId('prj');
    const file = makeProjectFile({ ...parts, schedule: asOneProject(parts.schedule) });
    const version = await backend.saveProject(id, file, base?.version, onProgress);
    target.copy = { id, version };
    const isNowOne = parts.schedule.projects ? ' Its projects are now one, with no Activity ID twice.' : '';
    recordCopy(save, target.copy);
    recordSuccess(save, `Saved ${codeOf(save)} to ${backend.label} (version ${version}).${isNowOne}`);
    if (isNowOne) openAsOne(save.session);
  } catch (error) {
    throw reportFailure(save, error);
  }
}

/** The project is from now on the stored one that it was saved as. */
function recordCopy({ backend, session }: Save, { id, version }: StoredCopy): void {
  const project = projectStore.getState();
  if (project.session !== session) return;
  // A late answer from a place that has been left must not cut the project off from its copy in the present one.
  const present = configStore.getState().backend;
  if (present.place === backend.place || !storedCopy(project, present)) {
    project.setCurrentProject(id, version, backend.place);
  }
}

/** What was several projects goes on as the single one that it was saved as. */
function openAsOne(session: number): void {
  const { schedule, session: openSession } = projectStore.getState();
  if (openSession === session && schedule) projectStore.setState({ schedule: asOneProject(schedule) });
}

function recordSuccess({ session, parts }: Save, saved: string): void {
  const project = projectStore.getState();
  const hasChanged = project.session === session && !haveSameParts(parts, project);
  forgetFailedSave(session);
  project.setStatus(hasChanged ? `${saved} Changes made meanwhile are not saved yet.` : saved);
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
