import { makeId } from '../../basics/ids';
import type { Time } from '../../basics/time';
import { sameJson } from '../../basics/unchanged';
import { byId } from '../schedule/lookups';
import type { Schedule, StoredPeriod } from '../schedule/schedule';

type PeriodActuals = StoredPeriod['actuals'][string];

/** Keeps what has been done on every activity by the data date. */
export function storePeriodPerformance(schedule: Schedule, now: Time = Date.now()): Schedule {
  const date = schedule.dataDate ?? now;
  const actuals = new Map(
    schedule.activities.map(({ id, percentComplete: pct }) => [id, { pct, actualCost: 0, actualUnits: 0 }]),
  );
  const resources = byId(schedule.resources);
  for (const { activityId, resourceId, actualCost, actualQty } of schedule.assignments) {
    const own = actuals.get(activityId);
    if (!own) continue;
    own.actualCost += actualCost;
    if (resources.get(resourceId)?.type === 'labor') own.actualUnits += actualQty;
  }
  const financial = schedule.financialPeriods?.find(({ start, finish }) => start <= date && date < finish);
  const name = financial?.name ?? new Date(date).toISOString().slice(0, 10);
  const period: StoredPeriod = { id: makeId('per'), date, name, actuals: Object.fromEntries(actuals) };
  return { ...schedule, periods: [...(schedule.periods ?? []).filter((one) => one.date !== date), period] };
}

/** Corrects what a stored period says of one activity. */
export function editPeriodActuals(
  schedule: Schedule,
  periodId: string,
  activityId: string,
  change: Partial<PeriodActuals>,
): Schedule {
  const period = schedule.periods?.find(({ id }) => id === periodId);
  if (!period) return schedule;
  const known = Object.hasOwn(period.actuals, activityId) ? period.actuals[activityId] : undefined;
  const entry = { pct: 0, actualCost: 0, actualUnits: 0, ...known, ...change };
  if (sameJson(known, entry)) return schedule;
  const corrected = { ...period, actuals: { ...period.actuals, [activityId]: entry } };
  return { ...schedule, periods: schedule.periods!.map((one) => (one === period ? corrected : one)) };
}
