import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { takingTurns } from '../../basics/turns';
import { sameItems, withFields } from '../../basics/unchanged';
import { withRest } from '../../core/merged-projects/member-sources';
import { isMultiProject } from '../../core/merged-projects/members';
import type { ProjectMember, Schedule, StoredCopy } from '../../core/schedule/schedule';
import type { ProjectFile, ProjectParts } from '../../interchange/project-file';
import { type Amendment, amended } from '../../state/amendments';
import { projectStore } from '../../state/project-store';
import { isSameVersion, storedCopy, withCopy } from '../../state/stored-copy';
import { haveSameEdits, markAsKept, type Unsaved } from '../../state/unsaved-work';
import type { OnSaving, StorageBackend } from '../../storage/backend';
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
  /** Has the autosave follow once the parts are stored. */
  followSave: () => Promise<void>;
  asNew: boolean;
  /** Shared by the saves of one project that wait for each other, so that each goes on from the one before. */
  target: SaveTarget;
  hasBegun: boolean;
  ended: Promise<void>;
}

export interface SaveTarget {
  copy: StoredCopy | null;
  /** What the place is to keep of the copies elsewhere. */
  others: Pick<ProjectFile, 'copies'>;
  /** Several projects that are open as one go each to its own copy, until they are to become one. */
  isEachToItsOwn: boolean;
}

/** Whether a save stores several projects that are open as one each in its own copy, which has its own 4D work. */
export function isEachToItsOwn(
  { copies, schedule }: Pick<ProjectParts, 'schedule'> & Pick<ProjectMember, 'copies'>,
  place: Place,
): boolean {
  return schedule !== null && isMultiProject(schedule) && !storedCopy({ copies }, place);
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

/** The sessions of the projects that are on their way to a place, open or not. */
export function sessionsBeingSaved(): ReadonlySet<number> {
  return new Set([...saves].map(({ session }) => session));
}

/** Whether work on the open project is on its way to a place, and all edits with it. If it does not arrive, a notice keeps it. */
export function isBeingSaved({ session, ...parts }: ProjectParts & { session: number }, { kind }: Unsaved): boolean {
  return [...saves].some(
    (save) =>
      save.session === session &&
      (kind !== '4D work' || save.asNew || !save.target.isEachToItsOwn) &&
      haveSameEdits(save.parts, parts),
  );
}

/** Stores the next version of a project. Who is reading it learns of that, see `savesEnded`. */
export async function storeVersion(
  backend: StorageBackend,
  { id, version: from, savedAt }: Pick<StoredCopy, 'id'> & Partial<StoredCopy>,
  file: ProjectFile,
  onProgress?: OnSaving,
): Promise<StoredCopy> {
  const { place } = backend;
  const version = await backend.saveProject(id, file, from, onProgress, savedAt || undefined);
  const stored = { place, id, version, savedAt: file.savedAt };
  newestVersions.set(`${place} ${id}`, version);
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
  const isMember = ({ projects = [] }: Schedule) => projects.some((member) => storedCopy(member, place)?.id === id);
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
export function amendStored(from: StoredCopy, change: Partial<Schedule>, next: StoredCopy): void {
  changeDescendants(from, change, (copy) => (isSameVersion(copy, from) ? next : copy));
}

/** Cuts all that descends from a stored project off from it once it is deleted: a save would bring it back. */
export function forgetDeletedProject({ place }: Place, id: string): void {
  newestVersions.set(`${place} ${id}`, 0);
  const project = projectStore.getState();
  const isDeleted = (stored: Descendant) => storedCopy(stored, { place })?.id === id;
  if ([project, ...(project.schedule?.projects ?? [])].some(isDeleted)) markAsKept(null);
  changeDescendants({ place, id }, {}, () => null);
}

/**
 * Has what is open of a stored project go on from its copy in another place too, unless it came from another project there.
 * Only what came of the very version that was copied goes on from the copy; anything else stays with the version there that
 * it came from, or came of none, so that its save is refused.
 */
export function goOnAsCopy(original: StoredCopy, copy: StoredCopy): void {
  const { place, id } = copy;
  const withOther = (copies: readonly StoredCopy[]) => {
    const own = storedCopy({ copies }, original);
    const known = storedCopy({ copies }, copy) ?? { place, id, version: 0 };
    if (own?.id !== original.id || known.id !== id) return copies;
    return withCopy(copies, isSameVersion(own, original) ? copy : known);
  };
  const project = projectStore.getState();
  project.setCopies(withOther(project.copies));
  const asMember = changeOfMembers((member) => withFields(member, { copies: withOther(member.copies) }));
  amendProject(project.session, asMember);
}

type Descendant = Pick<ProjectMember, 'copies'>;

function changeDescendants(
  from: Pick<StoredCopy, 'place' | 'id'>,
  change: Partial<Schedule>,
  newCopy: (copy: StoredCopy) => StoredCopy | null,
): void {
  const isMeant = (copy: StoredCopy | null) => copy?.place === from.place && copy.id === from.id;
  const changed = (copies: readonly StoredCopy[]) =>
    copies.flatMap((copy) => (isMeant(copy) ? (newCopy(copy) ?? []) : copy));
  const itself: Amendment = (schedule) => ({ ...schedule, ...change });
  const asMember = changeOfMembers((member) =>
    member.copies.some(isMeant) ? { ...withRest(member, change), copies: changed(member.copies) } : member,
  );

  const project = projectStore.getState();
  const isOpen = project.copies.some(isMeant);
  project.amend(isOpen ? itself : asMember);
  if (isOpen) project.setCopies(changed(project.copies));
  for (const save of saves) {
    const { target } = save;
    const isItself = isMeant(target.copy);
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
