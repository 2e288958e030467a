import { messageOf } from '../../basics/errors';
import { groupedBy } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { eachInSteps, type Steps } from '../../basics/steps';
import { counted } from '../../basics/texts';
import { sameContentInSteps } from '../../basics/unchanged';
import { splitProjectsInSteps } from '../../core/merged-projects/split';
import type { ProjectMember, Schedule, StoredCopy } from '../../core/schedule/schedule';
import { fileTablesOf, withoutFileTables } from '../../core/schedule/xer-source';
import {
  makeProjectFile,
  type ProjectFile,
  projectFileFormat,
  projectFileOf,
  projectParts,
} from '../../interchange/project-file';
import type { Amendment } from '../../state/amendments';
import { copiesToKeep, copyRead, isSameVersion, storedCopy, withCopy } from '../../state/stored-copy';
import { type OnSaving, type StorageBackend, VersionConflictError } from '../../storage/backend';
import { runInSteps } from '../../ui/timing';
import { partOf } from '../long-work';
import { amendProject, changeOfMembers, type Save } from './pending-saves';
import { followFiling, storeWork } from './store-work';

/**
 * Saves each of several projects that are open as one as the next version of its own stored project, and tells what was
 * saved. One that has not changed gets no new version, and one that cannot be saved holds up no other. Each new version is
 * recorded as it arrives: the next save goes on from there.
 */
export async function saveMergedProjects(save: Save, onProgress: OnSaving): Promise<string> {
  const { backend, session } = save;
  for (const member of save.parts.schedule.projects!) {
    // Links know the projects by their copies in this place, also those that are on their way there for the first time.
    if (member.copies[0]?.place === backend.place) continue;
    const copy = storedCopy(member, backend) ?? { place: backend.place, id: makeId('prj'), version: 0 };
    amendProject(session, storedAs(copy, member));
  }
  const { parts } = save;
  const members = parts.schedule.projects!;
  const own = await runInSteps(splitProjectsInSteps(parts.schedule));
  const stored: Stored[] = [];
  const failures: Failure[] = [];
  for (const [place, member] of members.entries()) {
    const { schedule } = own[place];
    const code = schedule.projectCode;
    try {
      const onMember = partOf(onProgress, place / members.length, (place + 1) / members.length);
      const saved = await saveMember(backend, member, schedule, onMember);
      if (typeof saved === 'object') amendProject(session, storedAs(saved, member));
      if (saved !== 'outdated') noteAsStored(parts.schedule, backend, [member]);
      stored.push({ code, saved });
    } catch (error) {
      // It may have been stored all the same, if only the answer was lost.
      if (!(error instanceof VersionConflictError)) lastStored.get(member.rest)?.delete(backend.place);
      failures.push({ code, error });
    }
  }
  if (failures.length > 0) throw failureOf(failures, stored);
  return savedStatus(stored);
}

/**
 * The project as it was when each member was opened from a place or last stored there from here, by what is set aside of
 * the member.
 */
const lastStored = new WeakMap<ProjectMember['rest'], Map<string, Schedule>>();

/** Tells that members of a project are stored in a place as they are in it. */
export function noteAsStored(
  schedule: Schedule,
  { place }: StorageBackend,
  members: readonly ProjectMember[] = schedule.projects ?? [],
): void {
  for (const { rest } of members) lastStored.set(rest, new Map(lastStored.get(rest)).set(place, schedule));
}

/** The new version; or that none is needed, as the stored one is the same, or newer than one that nobody has changed here. */
type Saved = StoredCopy | 'unchanged' | 'outdated';

/** Of the work on a project that is stored already. */
const readingShare = 0.3;

async function saveMember(
  backend: StorageBackend,
  member: ProjectMember,
  schedule: Schedule,
  onProgress: OnSaving,
): Promise<Saved> {
  const opened = storedCopy(member, backend)!;
  const others = copiesToKeep(member.copies, backend);
  const stored = await backend.getProject(opened.id, partOf(onProgress, 0, readingShare));
  const { copy, filing } = (stored && followFiling(opened, stored)) ?? { copy: opened, filing: {} };
  const file = { ...fileOfMember({ ...schedule, ...filing }, member, stored?.project), ...others };
  if (stored && isSameVersion(copyRead(backend, copy.id, stored), copy)) {
    if (await runInSteps(haveSameWork(file.schedule, stored.project.schedule))) return 'unchanged';
  } else if (copy.version > 0 && (await isAsLastStored(member, backend, schedule))) return 'outdated';
  return storeWork(backend, copy, file, partOf(onProgress, readingShare, 1));
}

async function isAsLastStored(
  { key, rest }: ProjectMember,
  { place }: StorageBackend,
  schedule: Schedule,
): Promise<boolean> {
  const before = lastStored.get(rest)?.get(place);
  if (!before) return false;
  const own = await runInSteps(splitProjectsInSteps(before));
  const index = before.projects!.findIndex((member) => member.key === key);
  return runInSteps(haveSameWork(schedule, own[index].schedule));
}

function* haveSameWork(one: Schedule | null, other: Schedule | null): Steps<boolean> {
  return yield* sameContentInSteps(yield* comparedWork(one), yield* comparedWork(other));
}

/**
 * What can differ between a project that is open and its stored copy. The tables of its file do not change meanwhile, and
 * its 4D parts are those that are stored. Scheduled together, only the project that ends last has a longest path.
 */
function* comparedWork(schedule: Schedule | null): Steps<object> {
  const activities: object[] = [];
  yield* eachInSteps(schedule?.activities ?? [], (activity) => activities.push({ ...activity, longestPath: null }));
  return { ...(schedule && withoutFileTables(schedule)), activities };
}

/** The project with its 4D parts as they are stored: no screen shows them while several projects are open. */
function fileOfMember(
  schedule: Schedule,
  { rest }: ProjectMember,
  stored = projectFileOf({ format: projectFileFormat }),
): ProjectFile {
  // Its XER tables are not kept with the session, so after a restart the stored ones stand in. An earlier build may have
  // stored these; the session knows by which rules its codes are named.
  const tables = fileTablesOf(stored.schedule ?? {});
  if (tables.sourceXer) tables.sourceXer = { ...tables.sourceXer, ...rest.sourceXer };
  const own = fileTablesOf(schedule);
  // What an earlier export differs in is told of the next one alone.
  if (own.sentXer) delete tables.sentBefore;
  return makeProjectFile({ ...projectParts(stored), schedule: { ...schedule, ...tables, ...own } });
}

function storedAs(copy: StoredCopy, { key }: ProjectMember): Amendment {
  return changeOfMembers((member) =>
    member.key === key ? { ...member, copies: withCopy(member.copies, copy) } : member,
  );
}

interface Stored {
  code: string;
  saved: Saved;
}

interface Failure {
  code: string;
  error: unknown;
}

const listOf = (projects: readonly { code: string }[]) => projects.map(({ code }) => code).join(', ');

function savedStatus(stored: readonly Stored[]): string {
  const saved = stored.filter((project) => typeof project.saved === 'object');
  const unchanged = stored.filter((project) => project.saved === 'unchanged');
  const outdated = stored.filter((project) => project.saved === 'outdated');
  return [
    ...(saved.length > 0 ? [`Saved ${counted(saved.length, 'project')} (${listOf(saved)}).`] : []),
    ...(unchanged.length > 0 ? [`Nothing has changed in ${listOf(unchanged)}.`] : []),
    ...(outdated.length > 0 ? [`Only others have changed ${listOf(outdated)}: reopen the projects to see that.`] : []),
  ].join(' ');
}

/** What has kept some projects from being saved, with what has become of the others. */
function failureOf(failures: readonly Failure[], stored: readonly Stored[]): Error {
  const byReason = groupedBy(failures, ({ error }) => messageOf(error));
  const asHere = stored.filter(({ saved }) => saved !== 'outdated');
  const message = [
    ...[...byReason].map(([reason, group]) => `${listOf(group)}: ${reason}`),
    asHere.length > 0 ? `Saved: ${listOf(asHere)}.` : 'None of the projects was saved.',
  ].join(' ');
  const errors = failures.map(({ error }) => error);
  const conflict = errors.find((error) => error instanceof VersionConflictError);
  return conflict ? new VersionConflictError(message, conflict.version) : new Error(message, { cause: errors[0] });
}
