import { messageOf } from '../../basics/errors';
import { makeId } from '../../basics/ids';
import { splitProjectsInSteps } from '../../core/portfolio/split';
import type { ProjectMember, Schedule } from '../../core/schedule/schedule';
import {
  makeProjectFile,
  type ProjectFile,
  type ProjectParts,
  projectFileFormat,
  projectFileOf,
  projectParts,
} from '../../interchange/project-file';
import type { Amendment } from '../../state/history';
import { type OnProgress, type StorageBackend, VersionConflictError } from '../../storage/backend';
import { runInSteps } from '../../ui/timing';

interface MergedSave {
  backend: StorageBackend;
  parts: ProjectParts & { schedule: Schedule };
}

/**
 * Saves each of several projects that are open as one as the next version of its own stored project, and tells what
 * was saved. Each new version is recorded as it arrives: when a later project fails, the next save goes on from there.
 */
export async function saveMergedProjects(
  { backend, parts }: MergedSave,
  record: (change: Amendment) => void,
  onProgress: OnProgress,
): Promise<string> {
  const members = parts.schedule.projects!;
  const own = (await runInSteps(splitProjectsInSteps(parts.schedule))).map(({ schedule }) => schedule);
  const codes = own.map(({ projectCode }) => projectCode);
  for (const [place, member] of members.entries()) {
    try {
      const share = (done: number) => onProgress((place + done) / members.length);
      const stored = await saveMember(backend, member, own[place], share);
      record((schedule) => withMember(schedule, member.key, stored));
    } catch (error) {
      throw stoppedAt(place, codes, error);
    }
  }
  const saved = `Saved ${members.length} projects (${codes.join(', ')}).`;
  const isModelWorkLost = parts.links.length > 0 || parts.paths.length > 0;
  return isModelWorkLost ? `${saved} 4D links and paths made while several projects are open were not saved.` : saved;
}

type Stored = Pick<ProjectMember, 'dbId' | 'version' | 'place'>;

async function saveMember(
  backend: StorageBackend,
  { dbId, version, place }: ProjectMember,
  schedule: Schedule,
  onProgress: OnProgress,
): Promise<Stored> {
  const id = place === backend.place ? dbId : null;
  const stored = id === null ? null : await backend.getProject(id);
  const newId = id ?? makeId('prj');
  const file = fileOfMember(schedule, stored?.project);
  const saved = await backend.saveProject(newId, file, (id !== null && version) || undefined, onProgress);
  return { dbId: newId, version: saved, place: backend.place };
}

/** The project with its 4D parts as they are stored: no screen shows them while several projects are open. */
function fileOfMember(schedule: Schedule, stored = projectFileOf({ format: projectFileFormat })): ProjectFile {
  // Its XER tables are not kept with the session, so after a restart the stored ones stand in.
  const sourceXer = schedule.sourceXer ?? stored.schedule?.sourceXer;
  return makeProjectFile({ ...projectParts(stored), schedule: sourceXer ? { ...schedule, sourceXer } : schedule });
}

function withMember(schedule: Schedule, key: string, stored: Stored): Schedule {
  const projects = schedule.projects?.map((member) => (member.key === key ? { ...member, ...stored } : member));
  return projects ? { ...schedule, projects } : schedule;
}

/** The failure of one project, with what has become of the others. */
function stoppedAt(place: number, codes: readonly string[], error: unknown): Error {
  const saved = codes.slice(0, place);
  const others = saved.length > 0 ? ` Saved before it: ${saved.join(', ')}.` : ' None of the projects was saved.';
  const message = `${codes[place]}: ${messageOf(error)}${others}`;
  return error instanceof VersionConflictError
    ? new VersionConflictError(message, error.version)
    : new Error(message, { cause: error });
}
