import { aText, listOf, orNull, recordOf } from '../../basics/shapes';
import { sameContent } from '../../basics/unchanged';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { readDashboard } from '../../core/reports/dashboard/read-dashboard';
import { readStored, writeStored } from '../../platform/local-storage';
import type { StorageBackend } from '../../storage/backend';
import { type DashboardChange, stateMark } from './save-queue';

/** A change that its place had not stored when the window was left. */
interface KeptChange {
  place: string;
  /** The e-mail address of who made it, where people sign in. Earlier builds did not keep it. */
  by?: string | null;
  dashboard: Dashboard;
  /** Earlier builds kept the moment at which the window was left. */
  at: string;
  /** Marks of states. Earlier builds did not keep them. */
  over?: string[];
}

/** Whose changes they are: those of a place and of a person there. */
type Owner = Pick<StorageBackend, 'place' | 'user'>;

const key = 'vantrel.reports.unsaved.v1';
const someChanges = listOf(
  recordOf<KeptChange>({ place: aText, by: orNull(aText), dashboard: readDashboard, at: aText, over: listOf(aText) }, [
    'place',
    'dashboard',
    'at',
  ]),
);

/** Keeps changes in this browser, where the next window finds them; tells whether it could. */
export function keepChanges(changes: readonly (DashboardChange & { owner: Owner })[]): boolean {
  if (changes.length === 0) return true;
  const next = changes.map(({ owner, dashboard, at, over }): KeptChange => {
    return { place: owner.place, by: personOf(owner), dashboard, at, over: over.map(stateMark) };
  });
  const isReplaced = (old: KeptChange) =>
    next.some(({ place, by, dashboard }) => place === old.place && by === old.by && dashboard.id === old.dashboard.id);
  return writeStored(key, [...readKept().filter((old) => !isReplaced(old)), ...next]);
}

/** Forgets changes that were kept, as their window has stayed after all. */
export function forgetChanges(changes: readonly DashboardChange[]): void {
  const kept = readKept();
  const left = kept.filter((old) => !changes.some((one) => one.at === old.at && one.dashboard.id === old.dashboard.id));
  if (left.length < kept.length) writeStored(key, left);
}

/** Takes out what was kept of a person's changes at a place, without what is stored there by now or has been deleted. */
export function takeKeptChanges(owner: Owner, stored: readonly Dashboard[]): DashboardChange[] {
  const kept = readKept();
  const isOwn = ({ place, by }: KeptChange) => place === owner.place && (by === undefined || by === personOf(owner));
  const own = kept.filter(isOwn);
  if (own.length === 0) return [];
  writeStored(
    key,
    kept.filter((change) => !isOwn(change)),
  );
  const byId = new Map(stored.map((dashboard) => [dashboard.id, dashboard]));
  return own.flatMap(({ dashboard, at, over }) => {
    const now = byId.get(dashboard.id);
    if (!now) return over?.length === 0 ? { dashboard, at, over } : [];
    if (stateMark(now) === stateMark(dashboard) && sameContent(now.slices, dashboard.slices)) return [];
    // Without marks, the clocks have to tell whether others have stored it since the change, which may be long before `at`.
    return { dashboard, at, over: over ?? (now.updatedAt < dashboard.updatedAt ? [now] : ['']) };
  });
}

/** Tells the people apart who sign in at one place. */
export function personOf({ user }: Owner): string | null {
  return user?.email ?? null;
}

function readKept(): KeptChange[] {
  return someChanges(readStored<unknown>(key, [])) ?? [];
}
