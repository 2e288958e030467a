import { messageOf } from '../../basics/errors';
import { withRest } from '../../core/portfolio/merge';
import type { Schedule } from '../../core/schedule/schedule';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { storedCopy } from '../../state/stored-copy';
import type { StorageBackend } from '../../storage/backend';
import { amendProject, followVersion, inTurnAt } from '../files/save-to-backend';

/** What is changed of a project without opening it: how it is filed, and how much it counts against others. */
export type Filing = Pick<Schedule, 'eps' | 'strategicPriority'>;

interface Update {
  /** The new values for a project; null when it stays as it is. */
  change: (schedule: Schedule, id: string) => Filing | null;
  onProgress?: (share: number) => void;
}

/**
 * Changes stored projects one after the other, and tells the codes of those that it has saved. Nobody's newer version is
 * overwritten. A project that is open takes the change too, which undo leaves alone. When one fails, the message says
 * which were changed before it; doing the same again goes on with the others.
 */
export async function updateStoredProjects(ids: readonly string[], { change, onProgress }: Update): Promise<string[]> {
  const { backend } = configStore.getState();
  const changed: string[] = [];
  for (const [place, id] of ids.entries()) {
    onProgress?.(place / ids.length);
    try {
      const code = await inTurnAt(backend, () => updateOne(backend, id, change));
      if (code !== null) changed.push(code);
    } catch (error) {
      const others = changed.length > 0 ? ` Changed before it: ${changed.join(', ')}.` : '';
      throw new Error(messageOf(error) + others, { cause: error });
    }
  }
  return changed;
}

async function updateOne(backend: StorageBackend, id: string, change: Update['change']): Promise<string | null> {
  const stored = await backend.getProject(id);
  const schedule = stored?.project.schedule;
  const filing = schedule && change(schedule, id);
  if (!filing) return null;
  const code = schedule.projectCode;
  const file = { ...stored.project, schedule: { ...schedule, ...filing } };
  let version: number;
  try {
    version = await backend.saveProject(id, file, stored.version);
  } catch (error) {
    throw new Error(`${code}: ${messageOf(error)}`, { cause: error });
  }
  fileOpenProject(backend, id, filing, [stored.version, version]);
  return code;
}

/** Takes the change into the open project, or into the one of several that it concerns. */
function fileOpenProject(backend: StorageBackend, id: string, filing: Filing, [from, to]: [number, number]): void {
  const project = projectStore.getState();
  if (storedCopy(project, backend)?.id === id) {
    amendProject(project.session, (schedule) => ({ ...schedule, ...filing }));
  } else if (project.schedule?.projects?.some(({ dbId, place }) => dbId === id && place === backend.place)) {
    amendProject(project.session, (schedule) => withFiling(schedule, backend.place, id, filing, [from, to]));
  }
  // Only who had the version that was changed has all that is in the next one.
  followVersion(backend, id, from, to);
}

function withFiling(
  schedule: Schedule,
  place: string,
  id: string,
  filing: Filing,
  [from, to]: [number, number],
): Schedule {
  const projects = schedule.projects?.map((member) => {
    if (member.dbId !== id || member.place !== place) return member;
    return { ...withRest(member, filing), version: member.version === from ? to : member.version };
  });
  return projects ? { ...schedule, projects } : schedule;
}
