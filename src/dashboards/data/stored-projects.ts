import { type PortfolioRow, portfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { Schedule } from '../../core/schedule/schedule';
import { openStoredScheduleInSteps } from '../../interchange/stored-schedule';
import type { StorageBackend } from '../../storage/backend';
import { runInSteps } from '../../ui/timing';

type Backend = Pick<StorageBackend, 'place' | 'listProjects' | 'getProject'>;

/** What dashboards show of the projects of a place, as far as it has been read. */
export interface StoredProjects {
  /** The schedules of some, by the project's id; null for one that is gone or cannot be read. */
  schedules: ReadonlyMap<string, Schedule | null>;
  /** A line for every project by its id, null for one without; null as a whole until each has been read. */
  rows: ReadonlyMap<string, PortfolioRow | null> | null;
}

export const nothingRead: StoredProjects = { schedules: new Map(), rows: null };

interface Wanted {
  /** The projects whose schedules are shown. */
  ids: readonly string[];
  /** A line for every project of the place too. */
  withRows: boolean;
  /** The open project, which is at hand. */
  openId: string | null;
}

interface Listener {
  /** False once something else is wanted: what is still to come then counts no more. */
  isLatest: () => boolean;
  show: (projects: StoredProjects) => void;
}

/**
 * Reads projects one after the other and shows each schedule as it arrives, the lines of all when they are complete.
 * Only what has been saved since it was last read is read again. While the place does not answer, what is shown stays.
 */
export async function readProjects(
  backend: Backend,
  { ids, withRows, openId }: Wanted,
  before: StoredProjects,
  { isLatest, show }: Listener,
): Promise<void> {
  const entries = await backend.listProjects().catch(() => null);
  const versions = new Map(entries?.map(({ id, version }) => [id, version]));
  const wanted = new Set(ids);
  let schedules = new Map([...before.schedules].filter(([id]) => wanted.has(id)));
  for (const id of wanted) {
    if (!isLatest()) return;
    const held = schedules.get(id);
    if (held && !entries) continue;
    const read = await storedSchedule(backend, id, versions.get(id));
    if (!isLatest()) return;
    const schedule = read === undefined ? (held ?? null) : read;
    if (schedule === held) continue;
    schedules = new Map(schedules).set(id, schedule);
    show({ schedules, rows: before.rows });
  }
  if (!withRows || (before.rows && !entries)) return;

  const rows = new Map<string, PortfolioRow | null>();
  for (const [id, version] of versions) {
    if (!isLatest()) return;
    rows.set(id, id === openId ? null : await storedRow(backend, id, version));
  }
  if (isLatest()) show({ schedules, rows });
}

/** The schedule of a stored project, for figures alone; null when there is none. */
export async function readSchedule(backend: Pick<Backend, 'getProject'>, id: string): Promise<Schedule | null> {
  const stored = await backend.getProject(id);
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
  row?: PortfolioRow | null;
}

/** By place and project. */
const readings = new Map<string, Reading>();

function readingOf({ place }: Backend, id: string, version: number | undefined): Reading {
  const key = `${place} ${id}`;
  const known = readings.get(key);
  // A project that is not listed may have changed, or be gone.
  if (known && known.version === version && (version !== undefined || known.coming)) return known;
  const reading: Reading = { version };
  readings.set(key, reading);
  return reading;
}

async function storedRow(backend: Backend, id: string, version: number): Promise<PortfolioRow | null> {
  const reading = readingOf(backend, id, version);
  if (reading.row === undefined) {
    const schedule = await storedSchedule(backend, id, version);
    if (schedule === undefined) return null;
    reading.row = schedule && portfolioRow(id, schedule);
  }
  return reading.row;
}

/** The schedule of a stored project; null when there is none, undefined when the place fails. */
async function storedSchedule(backend: Backend, id: string, version: number | undefined) {
  const reading = readingOf(backend, id, version);
  const known = reading.schedule?.deref();
  if (known) return known;
  reading.coming ??= readSchedule(backend, id).catch(() => undefined);
  const schedule = await reading.coming;
  reading.coming = undefined;
  if (schedule) reading.schedule = new WeakRef(schedule);
  return schedule;
}
