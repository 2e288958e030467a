import { entryOf } from '../../basics/grouping';
import { eachInSteps, type Steps } from '../../basics/steps';
import { latest, type Time, utcDayStart } from '../../basics/time';
import { withPartIds } from '../merged-projects/period-ids';
import { memberId } from '../schedule/member-ids';
import type { FinancialPeriod, ProjectMember, Schedule, StoredPeriod } from '../schedule/schedule';

/**
 * The closed periods that all of some projects have, as those of a single one: where one has closed none on that day, all that it
 * had done would count as done later.
 */
export function* joinedPeriodsInSteps(projects: readonly ProjectMember[]): Steps<StoredPeriod[]> {
  const joined: StoredPeriod[] = [];
  for (const closed of closedPeriods(projects)) {
    if (closed.size < projects.length) continue;
    const actuals: StoredPeriod['actuals'] = {};
    for (const [key, period] of closed) {
      const inWhole = (id: string) => memberId(key, id);
      yield* eachInSteps(Object.entries(period.actuals), ([id, then]) => {
        actuals[inWhole(id)] = withPartIds(then, inWhole, inWhole);
      });
    }
    const [[key, { id, name }]] = closed;
    joined.push({ id: memberId(key, id), name, date: latest([...closed.values()].map(({ date }) => date))!, actuals });
  }
  return joined;
}

/** The closed periods that only some of the projects have. */
export function periodsOfSome(projects: readonly ProjectMember[]): StoredPeriod[] {
  return closedPeriods(projects).flatMap((closed) => (closed.size < projects.length ? [...closed.values()][0] : []));
}

/** What projects have closed on each day, by their keys. */
function closedPeriods(projects: readonly ProjectMember[]): Map<string, StoredPeriod>[] {
  const days = new Map<Time, Map<string, StoredPeriod>>();
  for (const { key, rest } of projects) {
    for (const period of (rest.periods ?? []).toSorted((a, b) => a.date - b.date)) {
      entryOf(days, utcDayStart(period.date), () => new Map()).set(key, period);
    }
  }
  return [...days].sort(([a], [b]) => a - b).map(([, closed]) => closed);
}

/** The financial periods of projects that become one, without those that overlap one of an earlier project. */
export function joinedFinancialPeriods(projects: readonly Partial<Schedule>[]): FinancialPeriod[] {
  const joined: FinancialPeriod[] = [];
  for (const { financialPeriods = [] } of projects) {
    const isFree = ({ start, finish }: FinancialPeriod) =>
      joined.every((one) => start >= one.finish || finish <= one.start);
    joined.push(...financialPeriods.filter(isFree));
  }
  return joined;
}
