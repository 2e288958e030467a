import { rekeyed } from '../../basics/grouping';
import { paired } from '../../basics/pairs';
import type { Renames } from '../../core/merged-projects/repointed';
import type { Assignment } from '../../core/schedule/resources';
import type { PeriodActuals, RegisterRow, Schedule } from '../../core/schedule/schedule';

/**
 * An updated project with the closed periods of the open one. Each still says what had been done by whom, and what had been
 * paid for what; where the file lacks some of that, the sums of the activity are left.
 */
export function withClosedPeriods(updated: Schedule, open: Schedule, to: Renames): Schedule {
  if (!open.periods) return updated;
  const activityOf = (one: Assignment | RegisterRow) => to.activities(one.activityId) ?? '';
  const work = open.assignments.map((one) => {
    return { ...one, activityId: activityOf(one), resourceId: to.resources(one.resourceId) ?? '' };
  });
  const bills = (open.registers?.expenses ?? []).map((one) => ({ ...one, activityId: activityOf(one) }));
  const workIds = newIds(work, updated.assignments, ({ resourceId }) => resourceId);
  const billIds = newIds(bills, updated.registers?.expenses ?? [], ({ values }) => values['Expense Item']);
  const moved = (then: PeriodActuals): PeriodActuals => {
    const { assignments, expenses, ...sums } = then;
    if (!assignments || !expenses || !hasAll(workIds, assignments) || !hasAll(billIds, expenses)) return sums;
    return {
      ...then,
      assignments: rekeyed(assignments, (id) => workIds.get(id)),
      expenses: rekeyed(expenses, (id) => billIds.get(id)),
    };
  };
  const periods = open.periods.map((period) => {
    const actuals = Object.entries(rekeyed(period.actuals, to.activities));
    return { ...period, actuals: Object.fromEntries(actuals.map(([id, one]) => [id, moved(one)])) };
  });
  return { ...updated, periods };
}

const hasAll = (ids: ReadonlyMap<string, string>, amounts: object) => Object.keys(amounts).every((id) => ids.has(id));

/** In another database an id is that of another record: the same one is on the same activity, for the same thing. */
function newIds<Item extends Assignment | RegisterRow>(
  own: readonly Item[],
  updated: readonly Item[],
  nameOf: (record: Item) => string | undefined,
): ReadonlyMap<string, string> {
  const keyOf = (one: Item) => `${one.activityId}\t${nameOf(one) ?? ''}`;
  const pairs = paired(own, updated, [(one) => `${one.id}\t${keyOf(one)}`, keyOf]);
  return new Map([...pairs].map(([before, now]) => [before.id, now.id]));
}
