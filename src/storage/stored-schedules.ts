import { entryOf } from '../basics/grouping';
import { takingTurns } from '../basics/turns';
import type { Schedule } from '../core/schedule/schedule';
import { openStoredScheduleInSteps } from '../interchange/stored-schedule';
import type { ProjectListEntry } from '../interchange/team/project-list';
import { runInSteps } from '../ui/timing';
import type { StorageBackend } from './backend';

/*
 * Windows that look at all stored projects have to read each of them. What they work out is kept by the version that it
 * came from, so that only what has been saved since is read again.
 */

type Place = Pick<StorageBackend, 'place' | 'getProject'>;

/** A stored project in one of its versions. */
export type StoredVersion = Pick<ProjectListEntry, 'id'> & { version: number | undefined };

/** The schedule of a stored project, for figures alone; null when there is none. */
export async function readSchedule(place: Pick<Place, 'getProject'>, id: string): Promise<Schedule | null> {
  const stored = await place.getProject(id);
  if (!stored?.project.schedule) return null;
  // The tables of its file are most of a project, and no figure comes from them.
  const { sourceXer: _, ...schedule } = await runInSteps(openStoredScheduleInSteps(stored.project.schedule));
  return schedule;
}

/** What is known of a project in one of its versions. */
interface Reading {
  version: number | undefined;
  coming?: Promise<Schedule | null | undefined> | undefined;
  /** It stays in memory only as long as something shows it: there may be hundreds of large ones. */
  schedule?: WeakRef<Schedule>;
  /** By what worked them out. */
  figures: Map<object, unknown>;
}

/** By place and project. */
const readings = new Map<string, Reading>();

function readingOf({ place }: Place, { id, version }: StoredVersion): Reading {
  const key = `${place} ${id}`;
  const known = readings.get(key);
  // A project that is not listed may have changed, or be gone.
  if (known && known.version === version && (version !== undefined || known.coming)) return known;
  const reading: Reading = { version, figures: new Map() };
  readings.set(key, reading);
  return reading;
}

/** The schedule of a stored project; null when there is none, undefined when it cannot be read. */
export async function storedSchedule(place: Place, project: StoredVersion): Promise<Schedule | null | undefined> {
  const reading = readingOf(place, project);
  const known = reading.schedule?.deref();
  if (known) return known;
  reading.coming ??= readSchedule(place, project.id).catch(() => undefined);
  const schedule = await reading.coming;
  reading.coming = undefined;
  if (schedule) reading.schedule = new WeakRef(schedule);
  return schedule;
}

/** What one kind of window works out of each project. */
export interface ProjectFigures<Figures> {
  of: (schedule: Schedule, id: string) => Figures;
  /** The figures of a stored project as far as they are known without reading it. */
  known: (place: Place, project: StoredVersion) => Figures | null | undefined;
  /** Null when it has no schedule; undefined when it cannot be read, which is tried anew the next time. */
  read: (place: Place, project: StoredVersion) => Promise<Figures | null | undefined>;
}

export function projectFigures<Figures>(of: ProjectFigures<Figures>['of']): ProjectFigures<Figures> {
  const known: ProjectFigures<Figures>['known'] = (place, project) =>
    readingOf(place, project).figures.get(of) as Figures | null | undefined;
  return {
    of,
    known,
    read: async (place, project) => {
      const found = known(place, project);
      if (found !== undefined) return found;
      const { figures } = readingOf(place, project);
      const schedule = await storedSchedule(place, project);
      if (schedule === undefined) return undefined;
      return entryOf(figures, of, () => schedule && of(schedule, project.id)) as Figures | null;
    },
  };
}

/** The figures of some projects by their ids, as far as they have been read. */
export interface FiguresRead<Figures> {
  /** Null stands for a project without a schedule. */
  figures: ReadonlyMap<string, Figures | null>;
  /** How many are still to be read. */
  left: number;
  /** How many could not be read. */
  failed: number;
}

interface Listener<Figures> {
  /** False once something else is wanted: what is still to come then counts no more. */
  isLatest: () => boolean;
  show: (read: FiguresRead<Figures>) => void;
}

/** A project of 50,000 activities takes tens of megabytes while it is read. */
const readAtOnce = 3;
const showEveryMs = 100;

/** Shows what is known of some projects at once, and reads the others. */
export async function readFigures<Figures>(
  place: Place,
  projects: readonly StoredVersion[],
  kind: ProjectFigures<Figures>,
  { isLatest, show }: Listener<Figures>,
): Promise<void> {
  const figures = new Map<string, Figures | null>();
  const unknown: StoredVersion[] = [];
  for (const project of projects) {
    const known = kind.known(place, project);
    if (known === undefined) unknown.push(project);
    else figures.set(project.id, known);
  }
  let left = unknown.length;
  let failed = 0;
  let shownAt = performance.now();
  const showNow = () => {
    shownAt = performance.now();
    show({ figures: new Map(figures), left, failed });
  };
  showNow();
  const inTurn = takingTurns(readAtOnce);
  const readOne = async (project: StoredVersion) => {
    if (!isLatest()) return;
    const found = await kind.read(place, project);
    left--;
    if (found === undefined) failed++;
    else figures.set(project.id, found);
    if (isLatest() && (left === 0 || performance.now() - shownAt > showEveryMs)) showNow();
  };
  await Promise.all(unknown.map((project) => inTurn(() => readOne(project))));
}
