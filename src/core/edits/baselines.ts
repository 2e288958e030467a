import { makeId } from '../../basics/ids';
import { baselineKey } from '../merged-projects/members';
import { datesWithoutBaseline, hasOnlyPlannedDates, plannedDatesName } from '../schedule/assigned-baseline';
import type { Schedule, StoredBaseline } from '../schedule/schedule';
import { actualOrPlannedDates } from '../schedule/span';
import { mapActivities, withPatch } from './change-activities';

/** The dates of all activities as they are, the actual ones where they exist. */
function datesNow(schedule: Schedule): StoredBaseline['dates'] {
  return Object.fromEntries(
    schedule.activities.map((activity) => {
      const { start, finish } = actualOrPlannedDates(activity);
      return [baselineKey(schedule, activity), [start, finish]];
    }),
  );
}

/** What the project's baseline is called: dates that came with a file have no name of their own. */
export function projectBaselineName(schedule: Schedule): string {
  const { baselineInfo } = schedule;
  if (baselineInfo) return baselineInfo.name;
  if (hasOnlyPlannedDates(schedule)) return plannedDatesName;
  return datesWithoutBaseline(schedule) ? 'none' : 'as imported';
}

export function createBaseline(schedule: Schedule, name: string): { schedule: Schedule; baseline: StoredBaseline } {
  const baseline: StoredBaseline = {
    id: makeId('bl'),
    name,
    createdAt: new Date().toISOString(),
    dataDate: schedule.dataDate,
    dates: datesNow(schedule),
  };
  return { schedule: { ...schedule, baselines: [...(schedule.baselines ?? []), baseline] }, baseline };
}

/** Takes the dates of a stored baseline anew. */
export function refreshBaseline(schedule: Schedule, baselineId: string): Schedule {
  const { dataDate } = schedule;
  return changeBaseline(schedule, baselineId, (baseline) => ({
    ...baseline,
    createdAt: new Date().toISOString(),
    dataDate,
    dates: datesNow(schedule),
  }));
}

export function renameBaseline(schedule: Schedule, baselineId: string, name: string): Schedule {
  return changeBaseline(schedule, baselineId, (baseline) =>
    baseline.name === name ? baseline : { ...baseline, name },
  );
}

/** Changes a stored baseline, if there is one with the id. */
export function changeBaseline(
  schedule: Schedule,
  id: string,
  change: (baseline: StoredBaseline) => StoredBaseline,
): Schedule {
  const baseline = schedule.baselines?.find((one) => one.id === id);
  const changed = baseline && change(baseline);
  if (!changed || changed === baseline) return schedule;
  return { ...schedule, baselines: schedule.baselines!.map((one) => (one === baseline ? changed : one)) };
}

/** Removes a stored baseline; the baseline dates of the activities stay. */
export function deleteBaseline(schedule: Schedule, baselineId: string): Schedule {
  const { baselines = [] } = schedule;
  const kept = baselines.filter(({ id }) => id !== baselineId);
  return kept.length === baselines.length ? schedule : { ...schedule, baselines: kept };
}

/** The activities with the dates of a stored baseline as their baseline dates, or none, and how many it knows. */
function withBaselineDates(schedule: Schedule, baseline: StoredBaseline): { schedule: Schedule; matched: number } {
  const dates = new Map(Object.entries(baseline.dates));
  let matched = 0;
  const dated = mapActivities(schedule, (activity) => {
    const own = dates.get(baselineKey(schedule, activity));
    if (own) matched++;
    const [baselineStart = null, baselineFinish = null] = own ?? [];
    return withPatch(activity, { baselineStart, baselineFinish });
  });
  return { schedule: dated, matched };
}

/** Makes a stored baseline the one that variances, bars and earned value compare with. */
export function assignBaseline(
  schedule: Schedule,
  baselineId: string,
): { schedule: Schedule; matched: number; missing: number } {
  const baseline = schedule.baselines?.find(({ id }) => id === baselineId);
  if (!baseline) return { schedule, matched: 0, missing: 0 };
  const { schedule: assigned, matched } = withBaselineDates(schedule, baseline);
  const missing = schedule.activities.length - matched;
  const { name, dataDate } = baseline;
  const baselineInfo = { name, dataDate, assignedAt: new Date().toISOString(), matched, missing };
  return { schedule: { ...assigned, baselineInfo }, matched, missing };
}
