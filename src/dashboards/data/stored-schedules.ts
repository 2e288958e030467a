import { sameJson } from '../../basics/unchanged';
import type { Schedule } from '../../core/schedule/schedule';
import { openStoredScheduleInSteps } from '../../interchange/stored-schedule';
import type { StorageBackend } from '../../storage/backend';
import { runInSteps } from '../../ui/timing';

type Place = Pick<StorageBackend, 'place' | 'listProjects' | 'getProject'>;

/** The schedules that some stored projects have, as far as they have been read. */
export interface StoredSchedules {
  /** By the project's id; null for one that is gone or cannot be read. */
  byId: ReadonlyMap<string, Schedule | null>;
  /** The ids of all projects of the place, once each has been read; null when they are not asked for. */
  all: readonly string[] | null;
}

export const noSchedules: StoredSchedules = { byId: new Map(), all: null };

interface Wanted {
  ids: readonly string[];
  /** All other projects of the place too. */
  withAll: boolean;
  /** The open one, whose schedule is at hand. */
  openId: string | null;
}

interface Listener {
  /** False once other projects are wanted: what is still to come then counts no more. */
  isLatest: () => boolean;
  show: (schedules: StoredSchedules) => void;
}

/**
 * Reads stored schedules one after the other and shows each as it arrives; those that are shown already stay meanwhile.
 * Only what has been saved since it was last read is read again.
 */
export async function readSchedules(
  place: Place,
  { ids, withAll, openId }: Wanted,
  before: StoredSchedules,
  { isLatest, show }: Listener,
): Promise<void> {
  const entries = await place.listProjects().catch(() => []);
  const versions = new Map(entries.map(({ id, version }) => [id, version]));
  const all = withAll ? [...versions.keys()] : null;
  const wanted = new Set([...ids, ...(all ?? [])]);
  if (openId !== null) wanted.delete(openId);

  const kept = [...before.byId].filter(([id]) => wanted.has(id));
  let byId = kept.length === before.byId.size ? before.byId : new Map(kept);
  for (const id of wanted) {
    if (!isLatest()) return;
    const schedule = await storedSchedule(place, id, versions.get(id));
    if (!isLatest()) return;
    if (byId.get(id) === schedule) continue;
    byId = new Map(byId).set(id, schedule);
    // The others are shown as a whole: for a hundred projects, the page need not be drawn a hundred times.
    if (ids.includes(id)) show({ byId, all: before.all });
  }
  if (isLatest()) show({ byId, all: sameJson(before.all, all) ? before.all : all });
}

interface Reading {
  version: number;
  schedule: Promise<Schedule | null>;
  /** How many activities it turned out to have. */
  size: number;
}

/** What was read last, by place and project, latest last. */
const readings = new Map<string, Reading>();

/** So many activities are kept in memory for the next time that they are asked for. */
const mostActivities = 150_000;

/** The schedule of a stored project; null when there is none. */
function storedSchedule(place: Place, id: string, version: number | undefined): Promise<Schedule | null> {
  if (version === undefined) return read(place, id);
  const key = `${place.place} ${id}`;
  const known = readings.get(key);
  const reading = known?.version === version ? known : { version, schedule: read(place, id), size: 0 };
  readings.delete(key);
  readings.set(key, reading);
  if (reading !== known) {
    void reading.schedule.then((schedule) => {
      reading.size = schedule?.activities.length ?? 0;
      // What could not be read is tried again.
      if (!schedule && readings.get(key) === reading) readings.delete(key);
      forgetOldest();
    });
  }
  return reading.schedule;
}

function forgetOldest(): void {
  let size = 0;
  for (const [key, reading] of [...readings].reverse()) {
    size += reading.size;
    if (size > mostActivities) readings.delete(key);
  }
}

async function read(place: Place, id: string): Promise<Schedule | null> {
  try {
    const stored = await place.getProject(id);
    if (!stored?.project.schedule) return null;
    // The tables of its file are most of a project, and no figure comes from them.
    const { sourceXer: _, ...schedule } = await runInSteps(openStoredScheduleInSteps(stored.project.schedule));
    return schedule;
  } catch {
    return null;
  }
}
