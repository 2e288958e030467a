import { aText, listOf, recordOf } from '../../basics/shapes';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { readDashboard } from '../../core/reports/dashboard/read-dashboard';
import { readStored, writeStored } from '../../platform/local-storage';

/** A change that its place had not stored when the window was left. */
interface KeptChange {
  place: string;
  dashboard: Dashboard;
  /** ISO text of that moment. */
  at: string;
}

const key = 'vantrel.reports.unsaved.v1';
const someChanges = listOf(
  recordOf<KeptChange>({ place: aText, dashboard: readDashboard, at: aText }, ['place', 'dashboard', 'at']),
);

/** Keeps changes in this browser, where the next window finds them; tells whether it could. */
export function keepChanges(changes: readonly KeptChange[]): boolean {
  if (changes.length === 0) return true;
  const isReplaced = (old: KeptChange) =>
    changes.some(({ place, dashboard }) => place === old.place && dashboard.id === old.dashboard.id);
  return writeStored(key, [...readKept().filter((old) => !isReplaced(old)), ...changes]);
}

/** Takes out what was kept of the dashboards of a place, without what has been stored there since or deleted. */
export function takeKeptChanges(place: string, stored: readonly Dashboard[]): Dashboard[] {
  const kept = readKept();
  const own = kept.filter((change) => change.place === place);
  if (own.length === 0) return [];
  writeStored(
    key,
    kept.filter((change) => change.place !== place),
  );
  const times = new Map(stored.map(({ id, updatedAt }) => [id, updatedAt]));
  return own.filter(({ dashboard, at }) => (times.get(dashboard.id) ?? at) < at).map(({ dashboard }) => dashboard);
}

function readKept(): KeptChange[] {
  return someChanges(readStored<unknown>(key, [])) ?? [];
}
