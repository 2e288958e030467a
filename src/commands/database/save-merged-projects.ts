import { messageOf } from '../../basics/errors';
import { makeId } from '../../basics/ids';
import { counted } from '../../basics/texts';
import { splitProjectsInSteps } from '../../core/portfolio/split';
import type { ProjectMember, Schedule } from '../../core/schedule/schedule';
import {
  makeProjectFile,
  type ProjectFile,
  projectFileFormat,
  projectFileOf,
  projectParts,
} from '../../interchange/project-file';
import type { Amendment } from '../../state/amendments';
import { configStore } from '../../state/config-store';
import { memberCopy, type StoredCopy } from '../../state/stored-copy';
import { type OnProgress, type StorageBackend, VersionConflictError } from '../../storage/backend';
import { runInSteps } from '../../ui/timing';
import { amendProject, changeOfMembers, type Save, storeVersion } from '../files/pending-saves';

/**
 * Saves each of several projects that are open as one as the next version of its own stored project, and tells what
 * was saved. Each new version is recorded as it arrives: when a later project fails, the next save goes on from there.
 */
export async function saveMergedProjects({ backend, session, parts }: Save, onProgress: OnProgress): Promise<string> {
  const members = parts.schedule.projects!;
  const own = await runInSteps(splitProjectsInSteps(parts.schedule));
  const codes = own.map(({ schedule }) => schedule.projectCode);
  for (const [place, member] of members.entries()) {
    try {
      const share = (done: number) => onProgress((place + done) / members.length);
      const copy = await saveMember(backend, member, own[place].schedule, share);
      amendProject(session, storedAs(copy, member, backend));
    } catch (error) {
      throw stoppedAt(place, codes, error);
    }
  }
  const saved = `Saved ${counted(members.length, 'project')} (${codes.join(', ')}).`;
  const { viewpoints, animations } = parts.presentation;
  const lost = [
    parts.links.length + parts.paths.length > 0 && '4D links and paths',
    viewpoints.length + animations.length > 0 && 'Viewpoints and animations',
  ].filter(Boolean);
  return [saved, ...lost.map((work) => `${work} made while several projects are open were not saved.`)].join(' ');
}

/** Of the work on a project that is stored already. */
const readingShare = 0.3;

async function saveMember(
  backend: StorageBackend,
  member: ProjectMember,
  schedule: Schedule,
  onProgress: OnProgress,
): Promise<StoredCopy> {
  const copy = memberCopy(member, backend);
  if (!copy) return storeVersion(backend, { id: makeId('prj') }, fileOfMember(schedule), onProgress);
  const stored = await backend.getProject(copy.id, (done) => onProgress(done * readingShare));
  return storeVersion(backend, copy, fileOfMember(schedule, stored?.project), (done) =>
    onProgress(readingShare + done * (1 - readingShare)),
  );
}

/** The project with its 4D parts as they are stored: no screen shows them while several projects are open. */
function fileOfMember(schedule: Schedule, stored = projectFileOf({ format: projectFileFormat })): ProjectFile {
  // Its XER tables are not kept with the session, so after a restart the stored ones stand in.
  const sourceXer = schedule.sourceXer ?? stored.schedule?.sourceXer;
  return makeProjectFile({ ...projectParts(stored), schedule: sourceXer ? { ...schedule, sourceXer } : schedule });
}

function storedAs({ id, version }: StoredCopy, { key }: ProjectMember, { place }: StorageBackend): Amendment {
  const present = configStore.getState().backend;
  return changeOfMembers((member) => {
    // A late answer from a place that has been left must not cut the project off from its copy in the present one.
    const isLate = present.place !== place && memberCopy(member, present) !== null;
    return member.key !== key || isLate ? member : { ...member, dbId: id, version, place };
  });
}

/** The failure of one project, with what has become of the others. */
function stoppedAt(place: number, codes: readonly string[], error: unknown): Error {
  const before = codes.slice(0, place);
  const after = codes.slice(place + 1);
  const message = [
    `${codes[place]}: ${messageOf(error)}`,
    before.length > 0 ? `Saved before it: ${before.join(', ')}.` : 'None of the projects was saved.',
    ...(before.length > 0 && after.length > 0 ? [`Not saved either: ${after.join(', ')}.`] : []),
  ].join(' ');
  return error instanceof VersionConflictError
    ? new VersionConflictError(message, error.version)
    : new Error(message, { cause: error });
}
