import { entryOf } from '../basics/grouping';
import { remembered } from '../basics/remembered';
import { resultOf, type Steps } from '../basics/steps';
import { takingTurns } from '../basics/turns';
import type { Schedule } from '../core/schedule/schedule';
import { withoutFileTables } from '../core/schedule/xer-source';
import { openStoredScheduleInSteps } from '../interchange/stored-schedule';
import type { ProjectListEntry } from '../interchange/team/project-list';
import { runInSteps } from '../ui/timing';
import type { StorageBackend } from './backend';

/*
 * Windows that look at all stored projects have to read each of them. Whichever window asks first, the reading gives what
 * all of them show. It is kept by the version that it came from, so that only what others have saved since is read again.
 */

type Place = Pick<StorageBackend, 'place' | 'getProject' | 'getSchedule'>;

/** A stored project in one of its versions. */
type ListedProject = Pick<ProjectListEntry, 'id' | 'version'>;

/** The schedule of a stored project, for figures alone; null when there is none. */
export async function readSchedule(place: Omit<Place, 'place'>, id: string): Promise<Schedule | null> {
  const stored = place.getSchedule ? await place.getSchedule(id) : (await place.getProject(id))?.project.schedule;
  return stored ? opened(stored) : null;
}

async function opened(stored: Schedule): Promise<Schedule> {
  // The tables of its files are most of a project, and no figure comes from them.
  return withoutFileTables(await runInSteps(openStoredScheduleInSteps(stored)));
}

/** What is known of a project in one of its versions. */
interface Reading {
  version: number;
  coming?: Promise<Schedule | null | undefined> | undefined;
  /** It stays in memory only as long as something shows it: there may be hundreds of large ones. */
  schedule?: WeakRef<Schedule>;
  /** What this page has stored, as long as it is open. */
  saved?: WeakRef<Schedule>;
  /** By what worked them out. */
  figures: Map<object, unknown>;
  /** Those of the version before, which stand in for them until this one has been read. */
  before: ReadonlyMap<object, unknown>;
}

/** By place and project. */
const readings = new Map<string, Reading>();

const keyOf = ({ place }: Pick<Place, 'place'>, { id }: ListedProject) => `${place} ${id}`;

function readingOf(place: Place, project: ListedProject): Reading {
  const { version } = project;
  const known = readings.get(keyOf(place, project));
  if (known?.version === version) return known;
  const before = new Map(known && [...known.before, ...known.figures]);
  const reading: Reading = { version, figures: new Map(), before };
  readings.set(keyOf(place, project), reading);
  return reading;
}

/** The schedule of a stored project; null when there is none, undefined when it cannot be read. */
export async function storedSchedule(
  place: Place,
  { id, version }: { id: string; version: number | undefined },
): Promise<Schedule | null | undefined> {
  const read = () => readSchedule(place, id).catch(() => undefined);
  // One that is not listed may have changed, or be gone.
  if (version === undefined) return read();
  const reading = readingOf(place, { id, version });
  const known = reading.schedule?.deref();
  if (known) return known;
  const saved = reading.saved?.deref();
  reading.coming ??= saved ? opened(saved).catch(() => undefined) : read();
  const schedule = await reading.coming;
  reading.coming = undefined;
  if (schedule) reading.schedule = new WeakRef(schedule);
  return schedule;
}

/** What one kind of window works out of a project. */
export type ProjectFigures<Figures> = (schedule: Schedule, id: string) => Figures;

/** All that a reading gives. */
const kinds: ProjectFigures<unknown>[] = [];
/** Those of them that take no time. */
const quickKinds: ProjectFigures<unknown>[] = [];

/**
 * The same, worked out once for each schedule, and from now on whenever one is read. It is made once for a window, as what
 * is known is kept by it.
 */
export function projectFigures<Figures>(workOut: ProjectFigures<Figures>): ProjectFigures<Figures> {
  const byId = remembered((_: Schedule) => new Map<string, Figures>());
  const kind: ProjectFigures<Figures> = (schedule, id) => entryOf(byId(schedule), id, () => workOut(schedule, id));
  kinds.push(kind);
  return kind;
}

/** The same for what a schedule tells at once: it is known of a project as soon as this page has saved it. */
export function quickFigures<Figures>(tell: ProjectFigures<Figures>): ProjectFigures<Figures> {
  const kind = projectFigures(tell);
  quickKinds.push(kind);
  return kind;
}

/** The figures of some projects by their ids, as far as they have been read. */
export interface FiguresRead<Figures> {
  /** Null stands for a project without a schedule. Until a new version has been read, they are those of the one before. */
  figures: ReadonlyMap<string, Figures | null>;
  /** How many are still to be read. */
  left: number;
  /** How many could not be read, which is tried anew the next time. */
  failed: number;
}

/** What is known of some projects without reading any. */
export function knownFigures<Figures>(
  place: Pick<Place, 'place'>,
  projects: readonly ListedProject[],
  kind: ProjectFigures<Figures>,
): FiguresRead<Figures> {
  const figures = new Map<string, Figures | null>();
  let left = 0;
  for (const project of projects) {
    const reading = readings.get(keyOf(place, project));
    const known = [reading?.figures, reading?.before].find((all) => all?.has(kind));
    if (known) figures.set(project.id, known.get(kind) as Figures | null);
    if (!isRead(place, project, kind)) left++;
  }
  return { figures, left, failed: 0 };
}

/** Whether the figures of this very version are known. */
function isRead(place: Pick<Place, 'place'>, project: ListedProject, kind: object): boolean {
  const reading = readings.get(keyOf(place, project));
  return reading?.version === project.version && reading.figures.has(kind);
}

/**
 * Takes in what this page has just saved of a project, so that it need not be read again. Most figures wait until a window
 * asks for them: of a large project they take seconds, in which the planner is at work again.
 */
export function keepSaved(place: Place, project: ListedProject, saved: Schedule): void {
  const reading = readingOf(place, project);
  reading.saved = new WeakRef(saved);
  resultOf(workOutFigures(quickKinds, saved, project.id, reading.figures));
}

interface Listener<Figures> {
  /** False once something else is wanted: what is still to come then counts no more. */
  isLatest: () => boolean;
  /** Hears what is known at once, then from time to time how far the reading is, and in any case when it ends. */
  show?: (read: FiguresRead<Figures>) => void;
}

/** A project of 50,000 activities takes tens of megabytes while it is read. */
const readAtOnce = 3;
/** For each place, so that a silent server holds up nothing else. */
const turns = new Map<string, ReturnType<typeof takingTurns>>();
/** Drawing hundreds of rows anew takes time from the reading. */
const showEveryMs = 250;

/** Shows what is known of some projects at once, and reads the others. */
export async function readFigures<Figures>(
  place: Place,
  projects: readonly ListedProject[],
  kind: ProjectFigures<Figures>,
  { isLatest, show }: Listener<Figures>,
): Promise<FiguresRead<Figures>> {
  const known = knownFigures(place, projects, kind);
  show?.(known);
  const figures = new Map(known.figures);
  let { left, failed } = known;
  let shownAt = Number.NEGATIVE_INFINITY;
  const readOne = async (project: ListedProject) => {
    if (!isLatest()) return;
    const found = await figuresOf(place, project, kind).catch(() => undefined);
    left--;
    if (found === undefined) failed++;
    else figures.set(project.id, found);
    if (!isLatest() || (left > 0 && performance.now() - shownAt < showEveryMs)) return;
    show?.({ figures: new Map(figures), left, failed });
    shownAt = performance.now();
  };
  // Each window asks for a few at a time, so that one which is opened later need not wait for all of another.
  const inTurn = entryOf(turns, place.place, () => takingTurns(readAtOnce));
  const unread = projects.filter((project) => !isRead(place, project, kind)).values();
  const readOn = async () => {
    for (const project of unread) await inTurn(() => readOne(project));
  };
  await Promise.all(Array.from({ length: readAtOnce }, readOn));
  return { figures, left, failed };
}

async function figuresOf<Figures>(
  place: Place,
  project: ListedProject,
  kind: ProjectFigures<Figures>,
): Promise<Figures | null | undefined> {
  const { figures } = readingOf(place, project);
  // Another window may have had it read meanwhile.
  if (!figures.has(kind)) await readAllFigures(place, project);
  return figures.get(kind) as Figures | null | undefined;
}

/** Works out the figures of every kind while the schedule is at hand: reading it again would take far longer. */
async function readAllFigures(place: Place, project: ListedProject): Promise<void> {
  const { figures } = readingOf(place, project);
  const schedule = await storedSchedule(place, project);
  if (schedule !== undefined) await runInSteps(workOutFigures(kinds, schedule, project.id, figures));
}

function* workOutFigures(
  wanted: readonly ProjectFigures<unknown>[],
  schedule: Schedule | null,
  id: string,
  figures: Map<object, unknown>,
): Steps {
  for (const [place, kind] of wanted.entries()) {
    try {
      if (!figures.has(kind)) figures.set(kind, schedule && kind(schedule, id));
    } catch {
      // Whoever asks for these is told that they could not be read.
    }
    yield place / wanted.length;
  }
}
