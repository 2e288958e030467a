import type { DateSpan } from '../../basics/date-span';
import { formatDay } from '../../basics/dates';
import { entryOf } from '../../basics/grouping';
import { firstIndex, sum } from '../../basics/numbers';
import { compareNatural } from '../../basics/texts';
import { type Time, wallClockNow } from '../../basics/time';
import { firstRecordId } from '../merged-projects/same-resource';
import { chartRange } from '../schedule/bar-dates';
import { countedActivities } from '../schedule/counted';
import { byId } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import { calendarPeriods, type Period, periodsByStart } from './financial-periods';
import { overTime } from './over-time';
import { type Removed, removedOverTime } from './removed-work';
import { addParts, summedOver, type Use } from './uses';

export interface UsageOptions {
  by: 'resource' | 'activity';
  step: 'month' | 'week' | 'financial';
  measure: 'units' | 'cost';
  /** Absent: all activities. */
  activityIds?: ReadonlySet<string>;
  /** How many rows are made; absent: all. */
  mostRows?: number;
  /** How the day is written by which a financial period without a name is called. */
  dateForm?: string;
}

/** Figures by period: a row for each resource or activity, and the sums of all of them. */
export interface UsageSheet {
  periods: Period[];
  /** Whether the periods leave out some of the time in which anything is used, as financial periods may. */
  isPartial: boolean;
  rows: UsageRow[];
  /** How many rows there are, made or not. */
  rowCount: number;
  totals: number[];
}

interface UsageRow {
  id: string;
  label: string;
  sub: string;
  values: number[];
  total: number;
}

/** What was and will be used or spent in each period. */
export function usageByPeriod(schedule: Schedule, options: UsageOptions, now: Time = wallClockNow()): UsageSheet {
  const dates = chartRange(schedule, false) ?? { start: now, finish: now + 1 };
  const { periods, from, to, totals, rows } = summedOver(dates, (span, seen) =>
    usageWithin(schedule, options, span, seen, now),
  );
  const first = firstIndex(periods, ({ end }) => end > from);
  const end = firstIndex(periods, ({ start }) => start >= to);
  const describe = rowDescriber(schedule, options);
  const shown = [...rows.keys()]
    .map((id) => ({ id, ...describe(id) }))
    .sort((a, b) => compareNatural(a.label, b.label))
    .slice(0, options.mostRows);
  const valuesOf = options.by === 'resource' ? rows : activityValues(schedule, options, periods, shown, now);
  const used = periods.slice(first, end);
  return {
    periods: used,
    isPartial: !cover(used, from, to),
    rows: shown.map((row) => {
      const values = valuesOf.get(row.id)!.slice(first, end);
      return { ...row, values, total: sum(values) };
    }),
    rowCount: rows.size,
    totals: totals.slice(first, end),
  };
}

/** Sums what is used in a span of time. Activities, which may be many, have no sums of their own yet. */
function usageWithin(
  schedule: Schedule,
  options: UsageOptions,
  { start, finish }: DateSpan,
  seen: (use: Use) => void,
  now: Time,
) {
  const periods = usagePeriods(schedule, options, start, finish);
  const totals = periods.map(() => 0);
  const rows = new Map<string, number[]>();
  let [from, to] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY];
  const { by, measure } = options;
  eachUse(schedule, options, now, (key, use) => {
    seen(use);
    from = Math.min(from, use.from);
    to = Math.max(to, use.to);
    const row = by === 'resource' ? firstRecordId(schedule, key) : key;
    const sums = entryOf(rows, row, () => (by === 'resource' ? periods.map(() => 0) : totals));
    addParts(sums, use, periods);
  });
  for (const [key, values] of by === 'resource' ? rows : []) {
    // Cubic metres and the like add up with nothing.
    if (measure === 'units' && isMaterial(schedule, key)) continue;
    for (const [place, value] of values.entries()) totals[place] += value;
  }
  return { periods, totals, rows, from, to };
}

/** What some activities use in each period. */
function activityValues(
  schedule: Schedule,
  options: UsageOptions,
  periods: readonly Period[],
  rows: readonly { id: string }[],
  now: Time,
): ReadonlyMap<string, number[]> {
  const values = new Map(rows.map(({ id }) => [id, periods.map(() => 0)]));
  eachUse(schedule, { ...options, activityIds: new Set(values.keys()) }, now, (id, use) =>
    addParts(values.get(id)!, use, periods),
  );
  return values;
}

/** What is used from one month to another; the end is that of the last one. */
export interface MonthlyUnits {
  start: Time;
  end: Time;
  units: number[];
}

/**
 * The same units as in the rows by resource and month, each only from its own first month to its last. A date that is
 * centuries away thus costs nothing but where it belongs.
 */
export function unitsByMonth(schedule: Schedule): Map<string, MonthlyUnits> {
  const uses = new Map<string, Use[]>();
  eachUse(schedule, { by: 'resource', measure: 'units' }, wallClockNow(), (key, use) => {
    if (key !== removedKey) entryOf(uses, key, () => []).push(use);
  });
  const found = new Map<string, MonthlyUnits>();
  for (const [key, own] of uses) {
    const months = calendarPeriods('month', ...extentOf(own));
    const units = months.map(() => 0);
    for (const use of own) addParts(units, use, months);
    found.set(key, { start: months[0].start, end: months[months.length - 1].end, units });
  }
  return found;
}

function extentOf(uses: readonly Use[]): [from: Time, to: Time] {
  let from = Number.POSITIVE_INFINITY;
  let to = Number.NEGATIVE_INFINITY;
  for (const use of uses) {
    from = Math.min(from, use.from);
    to = Math.max(to, use.to);
  }
  return [from, to];
}

/** Hands out what is used of each resource, or for each activity. Units of a material are no part of the work on an activity. */
function eachUse(
  schedule: Schedule,
  { by, measure, activityIds }: Pick<UsageOptions, 'by' | 'measure' | 'activityIds'>,
  now: Time,
  take: (key: string, use: Use) => void,
): void {
  const activities = byId(countedActivities(schedule.activities));
  const add = (item: Assignment | RegisterRow, ownKey: string) => {
    const activity = activities.get(item.activityId ?? '');
    if (!activity || (activityIds && !activityIds.has(activity.id))) return;
    const key = by === 'activity' ? activity.id : ownKey;
    const { done, left } = overTime(schedule, activity, item, measure, now);
    for (const use of done) take(key, use);
    for (const use of left) take(key, use);
  };
  if (!activityIds || activityIds.has(removedKey)) {
    const parts: readonly Removed[] = measure === 'cost' ? ['cost'] : ['labor', 'equipment'];
    for (const part of parts) for (const use of removedOverTime(schedule, part, now)) take(removedKey, use);
  }
  for (const assignment of schedule.assignments) {
    const { resourceId, roleId } = assignment;
    if (by === 'activity' && measure === 'units' && isMaterial(schedule, resourceId)) continue;
    add(assignment, resourceId || `role:${roleId ?? ''}`);
  }
  if (measure === 'cost') for (const expense of schedule.registers?.expenses ?? []) add(expense, expensesKey);
}

/** The row of all expenses beside those of resources. */
const expensesKey = 'expenses:';
/** The row of what is gone by now, which belongs to nothing else that is chosen. */
const removedKey = 'removed:';

function isMaterial({ resources }: Schedule, id: string): boolean {
  return byId(resources).get(id)?.type === 'material';
}

function usagePeriods(
  { financialPeriods }: Schedule,
  { step, dateForm }: UsageOptions,
  from: Time,
  to: Time,
): Period[] {
  if (step !== 'financial') return calendarPeriods(step, from, to);
  if (!financialPeriods?.length) return calendarPeriods('month', from, to);
  return periodsByStart(financialPeriods)
    .filter(({ start, finish }) => finish > from && start < to)
    .map(({ start, finish, name }) => ({ start, end: finish, label: name || formatDay(start, dateForm) }));
}

/** Whether periods, in their order, fill a stretch of time without a gap. */
function cover(periods: readonly Period[], from: Time, to: Time): boolean {
  let reached = from;
  for (const { start, end } of periods) if (start <= reached) reached = end;
  return reached >= to;
}

function rowDescriber(
  schedule: Schedule,
  { by, measure }: UsageOptions,
): (id: string) => Pick<UsageRow, 'label' | 'sub'> {
  const isCost = measure === 'cost';
  const removed = { label: 'Removed work', sub: isCost ? '(cost)' : '(h)' };
  if (by === 'activity') {
    const activities = byId(schedule.activities);
    return (id) => (id === removedKey ? removed : { label: activities.get(id)!.code, sub: activities.get(id)!.name });
  }
  const resources = byId(schedule.resources);
  const roles = byId(schedule.roles ?? []);
  return (id) => {
    if (id === expensesKey) return { label: 'Expenses', sub: '(cost)' };
    if (id === removedKey) return removed;
    const role = id.startsWith('role:') ? roles.get(id.slice('role:'.length)) : undefined;
    if (role) return { label: role.code, sub: `${role.name} (unstaffed role${isCost ? ', cost' : ''})` };
    const resource = resources.get(id);
    if (!resource) return { label: id, sub: '' };
    return { label: resource.code, sub: `${resource.name} (${isCost ? 'cost' : resource.unit})` };
  };
}
