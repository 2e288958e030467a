import { type PortfolioRow, portfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { Schedule } from '../../core/schedule/schedule';
import type { StorageBackend } from '../../storage/backend';
import { projectFigures, readFigures, storedSchedule } from '../../storage/stored-schedules';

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
    const read = await storedSchedule(backend, { id, version: versions.get(id) });
    if (!isLatest()) return;
    const schedule = read === undefined ? (held ?? null) : read;
    if (schedule === held) continue;
    schedules = new Map(schedules).set(id, schedule);
    show({ schedules, rows: before.rows });
  }
  if (!withRows || (before.rows && !entries)) return;

  const others = entries?.filter(({ id }) => id !== openId) ?? [];
  const { figures } = await readFigures(backend, others, storedRows, { isLatest });
  const rows = new Map([...versions.keys()].map((id) => [id, figures.get(id) ?? null]));
  if (isLatest()) show({ schedules, rows });
}

const storedRows = projectFigures((schedule, id) => portfolioRow(id, schedule));
