import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { takingTurns } from '../../basics/turns';
import { sameItems } from '../../basics/unchanged';
import { withRest } from '../../core/merged-projects/member-sources';
import type { ProjectMember, Schedule } from '../../core/schedule/schedule';
import type { ProjectFile, ProjectParts } from '../../interchange/project-file';
import { type Amendment, amended } from '../../state/amendments';
import { projectStore } from '../../state/project-store';
import { memberCopy, type StoredCopy, storedCopy } from '../../state/stored-copy';
import { haveSameEdits, markAsKept } from '../../state/unsaved-work';
import type { OnProgress, StorageBackend } from '../../storage/backend';
import { keepSaved } from '../../storage/stored-schedules';

/*
 * Saves wait for each other while the user goes on, so a stored project can have several descendants in the page: the open
 * project, and what is still to be saved of it and of others that have been closed.
 */

type Place = Pick<StorageBackend, 'place'>;

/** A save holds all that it needs: by the time of its turn, another project may be open or another place in use. */
export interface Save {
  backend: StorageBackend;
  session: number;
  parts: ProjectParts & { schedule: Schedule };
  asNew: boolean;
  /** Shared by the saves of one project that wait for each other, so that each goes on from the one before. */
  target: SaveTarget;
  hasBegun: boolean;
  ended: Promise<void>;
}

export interface SaveTarget {
  copy: StoredCopy | null;
  /** Several projects that are open as one go each to its own copy, until they are to become one. */
  isEachToItsOwn: boolean;
}

/** The saves that have not ended, in the order of asking. */
const saves = new Set<Save>();

/** For each place, so that a silent server holds up nothing else. */
const turns = new Map<string, ReturnType<typeof takingTurns>>();

/** The newest versions that this page has stored, by place and id; 0 stands for a deleted project. */
const newestVersions = new Map<string, number>();

/** Writes to one place follow each other: each goes on from the versions that the one before has made. */
export function inTurnAt<Result>({ place }: Place, write: () => Promise<Result>): Promise<Result> {
  return entryOf(turns, place, takingTurns)(write);
}

/** Has a save done in its turn. */
export function addSave(save: Omit<Save, 'hasBegun' | 'ended'>, write: (save: Save) => Promise<void>): Promise<void> {
  const added: Save = { ...save, hasBegun: false, ended: Promise.resolve() };
  saves.add(added);
  added.ended = inTurnAt(save.backend, () => {
    added.hasBegun = true;
    return write(added);
  }).finally(() => saves.delete(added));
  return added.ended;
}

/** The save of a place that was asked for last, until it has ended. */
export function lastSaveAt({ place }: Place): Save | undefined {
  return [...saves].findLast(({ backend }) => backend.place === place);
}

/** Whether all edits of the open project are on their way to a place. If they don't arrive, a notice keeps them. */
export function isBeingSaved({ session, ...parts }: ProjectParts & { session: number }): boolean {
  return [...saves].some((save) => save.session === session && haveSameEdits(save.parts, parts));
}

/** Stores the next version of a project. Who is reading it learns of that, see `savesEnded`. */
export async function storeVersion(
  backend: StorageBackend,
  { id, version }: { id: string; version?: number | undefined },
  file: ProjectFile,
  onProgress?: OnProgress,
): Promise<StoredCopy> {
  const stored = { id, version: await backend.saveProject(id, file, version, onProgress) };
  newestVersions.set(`${backend.place} ${id}`, stored.version);
  if (file.schedule) keepSaved(backend, stored, file.schedule);
  return stored;
}

/**
 * Resolves when the saves that are on their way to a stored project have ended, well or not. What it gives tells later
 * whether the project has been stored anew or deleted since, so that what was read meanwhile is out of date.
 */
export async function savesEnded(place: Place, id: string): Promise<() => boolean> {
  await Promise.allSettled(savesTo(place, id).map(({ ended }) => ended));
  const key = `${place.place} ${id}`;
  const version = newestVersions.get(key);
  return () => savesTo(place, id).length > 0 || newestVersions.get(key) !== version;
}

function savesTo(place: Place, id: string): Save[] {
  const isMember = ({ projects = [] }: Schedule) => projects.some((member) => memberCopy(member, place)?.id === id);
  return [...saves].filter(({ backend, target, parts }) => {
    if (backend.place !== place.place) return false;
    return target.isEachToItsOwn ? isMember(parts.schedule) : target.copy?.id === id;
  });
}

/** Takes an amendment into the project of a session, and into what is still to be saved of it, which would undo it. */
export function amendProject(session: number, change: Amendment): void {
  const project = projectStore.getState();
  if (project.session === session) project.amend(change);
  for (const save of saves) if (save.session === session) amendSave(save, change);
}

function amendSave(save: Save, change: Amendment): void {
  save.parts = { ...save.parts, schedule: amended(save.parts.schedule, change) };
}

/**
 * Takes what has been changed of a stored project into all that descends from it. Only what came of the very version that
 * was changed has all that is in the next one, and follows to that.
 */
export function amendStored(place: Place, from: StoredCopy, change: Partial<Schedule>, newVersion: number): void {
  const follow = (copy: StoredCopy) => (copy.version === from.version ? { ...from, version: newVersion } : copy);
  changeDescendants(place, from.id, change, follow);
}

/** Cuts all that descends from a stored project off from it once it is deleted: a save would bring it back. */
export function forgetDeletedProject(place: Place, id: string): void {
  newestVersions.set(`${place.place} ${id}`, 0);
  const project = projectStore.getState();
  const members = project.schedule?.projects ?? [];
  const copies = [storedCopy(project, place), ...members.map((member) => memberCopy(member, place))];
  if (copies.some((copy) => copy?.id === id)) markAsKept(null);
  changeDescendants(place, id, {}, () => null);
}

/**
 * Has what is open of a stored project go on as its copy in another place. Only what came of the very version that was
 * copied goes on from the copy; anything else came of no version there, so that its save is refused.
 */
export function goOnAsCopy(from: Place, original: StoredCopy, to: Place, copyVersion: number): void {
  const project = projectStore.getState();
  const follow = ({ version }: StoredCopy) => (version === original.version ? copyVersion : 0);
  const open = storedCopy(project, from);
  if (open?.id === original.id) project.setCurrentProject(open.id, follow(open), to.place);
  const asMember = changeOfMembers((member) => {
    const copy = memberCopy(member, from);
    return copy?.id === original.id ? { ...member, version: follow(copy), place: to.place } : member;
  });
  amendProject(project.session, asMember);
}

function changeDescendants(
  place: Place,
  id: string,
  change: Partial<Schedule>,
  newCopy: (copy: StoredCopy) => StoredCopy | null,
): void {
  const itself: Amendment = (schedule) => ({ ...schedule, ...change });
  const asMember = changeOfMembers((member) => {
    const copy = memberCopy(member, place);
    if (copy?.id !== id) return member;
    const next = newCopy(copy);
    return { ...withRest(member, change), dbId: next?.id ?? null, version: next?.version ?? null };
  });

  const project = projectStore.getState();
  const open = storedCopy(project, place);
  const isOpen = open?.id === id;
  project.amend(isOpen ? itself : asMember);
  if (isOpen) {
    const next = newCopy(open);
    project.setCurrentProject(next?.id ?? null, next?.version ?? null, next && place.place);
  }
  for (const save of saves) {
    const { backend, target } = save;
    const isItself = backend.place === place.place && target.copy?.id === id;
    amendSave(save, isItself ? itself : asMember);
    if (isItself && target.copy) target.copy = newCopy(target.copy);
  }
}

/**
 * Changes members of several projects that are open as one, and nothing in any other. States of the project that had the
 * same members have the same again, so that going from one to the other asks for no scheduling run.
 */
export function changeOfMembers(change: (member: ProjectMember) => ProjectMember): Amendment {
  const changed = remembered((projects: ProjectMember[]) => sameItems(projects, projects.map(change)));
  return (schedule) => {
    const projects = schedule.projects && changed(schedule.projects);
    return projects === schedule.projects ? schedule : ({ ...schedule, projects } as Schedule);
  };
}
