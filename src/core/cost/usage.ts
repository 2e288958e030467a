import { spanOfDates } from '../../basics/date-span';
import { groupedBy } from '../../basics/grouping';
import { firstIndex, sum } from '../../basics/numbers';
import { compareNatural } from '../../basics/texts';
import { dayMs, formatShortDate, type Time, wallClockNow } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { actualUntil } from '../schedule/bar-dates';
import { countedActivities } from '../schedule/counted';
import { byId } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { spentSpan } from './activity-costs';
import { type Distribution, distributionById, linear, spreadInPeriod } from './curves';
import { expenseAmounts } from './expenses';
import { calendarPeriods, type Period, periodsByStart } from './financial-periods';

export interface UsageOptions {
  by: 'resource' | 'activity';
  step: 'month' | 'week' | 'financial';
  measure: 'units' | 'cost';
  /** Absent: all activities. */
  activityIds?: ReadonlySet<string>;
  /** How many rows are made; absent: all. */
  mostRows?: number;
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

/** A quantity that is spent from one time to another. */
interface UsageSpread {
  key: string;
  quantity: number;
  from: Time;
  to: Time;
  distribution: Distribution;
}

/** What of a project tells its usage. */
type UsageSource = Pick<Schedule, 'activities' | 'assignments' | 'resources' | 'dataDate'> &
  Partial<Pick<Schedule, 'roles' | 'curves' | 'registers' | 'financialPeriods' | 'projects' | 'noStatusDate'>>;

/** What was and will be used or spent in each period. */
export function usageByPeriod(schedule: UsageSource, options: UsageOptions, now: Time = wallClockNow()): UsageSheet {
  const spreads = collectSpreads(schedule, options, now);
  if (spreads.length === 0) return { periods: [], isPartial: false, rows: [], rowCount: 0, totals: [] };
  const { start: from, finish: to } = spanOfDates((add) => {
    for (const spread of spreads) {
      add(spread.from);
      add(spread.to);
    }
  })!;
  const periods = usagePeriods(schedule, options.step, from, to);
  const noValues = () => Array<number>(periods.length).fill(0);
  const describe = rowDescriber(schedule, options);
  const keys = new Set(spreads.map(({ key }) => key));
  const described = [...keys].map((id) => ({ id, ...describe(id) })).sort((a, b) => compareNatural(a.label, b.label));
  const rows = described.slice(0, options.mostRows).map((row) => ({ ...row, values: noValues(), total: 0 }));
  const valuesOf = new Map(rows.map(({ id, values }) => [id, values]));
  const totals = noValues();
  for (const spread of spreads) addSpread(totals, valuesOf.get(spread.key), periods, spread);
  for (const row of rows) row.total = sum(row.values);
  return { periods, isPartial: !cover(periods, from, to), rows, rowCount: keys.size, totals };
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
export function unitsByMonth(schedule: UsageSource, now: Time = wallClockNow()): Map<string, MonthlyUnits> {
  const spreads = collectSpreads(schedule, { by: 'resource', measure: 'units' }, now);
  const found = new Map<string, MonthlyUnits>();
  for (const [key, own] of groupedBy(spreads, (spread) => spread.key)) {
    const months = calendarPeriods('month', ...extentOf(own));
    const units = months.map(() => 0);
    for (const spread of own) addSpread(units, undefined, months, spread);
    found.set(key, { start: months[0].start, end: months[months.length - 1].end, units });
  }
  return found;
}

function extentOf(spreads: readonly UsageSpread[]): [from: Time, to: Time] {
  let from = Number.POSITIVE_INFINITY;
  let to = Number.NEGATIVE_INFINITY;
  for (const spread of spreads) {
    from = Math.min(from, spread.from);
    to = Math.max(to, spread.to);
  }
  return [from, to];
}

function collectSpreads(
  schedule: UsageSource,
  options: Pick<UsageOptions, 'by' | 'measure' | 'activityIds'>,
  now: Time,
): UsageSpread[] {
  const activities = byId(countedActivities(schedule.activities));
  const spreads: UsageSpread[] = [];
  const isCost = options.measure === 'cost';
  const add = (activityId: string | null, ownKey: string, use: Use) => {
    const activity = activities.get(activityId ?? '');
    if (!activity || (options.activityIds && !options.activityIds.has(activity.id))) return;
    const key = options.by === 'activity' ? activity.id : ownKey;
    const dataDate = actualUntil(schedule, activity) ?? now;
    const spread = (quantity: number, from: Time, to: Time, distribution = use.distribution) =>
      spreads.push({ key, quantity, from, to: Math.max(from + dayMs, to), distribution });

    if (use.actual !== 0) {
      const { from, to } = spentSpan(activity, dataDate);
      spread(use.actual, from, to);
    }
    const isBill = ownKey === expensesKey;
    if (activity.status !== 'complete' || isBill) spreadRemaining(activity, use, isCost, dataDate, spread);
  };
  for (const assignment of schedule.assignments) {
    const { activityId, resourceId, roleId, curveId, buckets } = assignment;
    const [actual, remaining] = isCost
      ? [assignment.actualCost, assignment.remainingCost]
      : [assignment.actualQty, assignment.remainingQty];
    const distribution = distributionById(schedule, curveId);
    add(activityId, resourceId || `role:${roleId ?? ''}`, { actual, remaining, buckets, distribution });
  }
  for (const expense of isCost ? (schedule.registers?.expenses ?? []) : []) {
    add(expense.activityId, expensesKey, { ...expenseAmounts(expense), distribution: linear });
  }
  return spreads;
}

/** The row of all expenses beside those of resources. */
const expensesKey = 'expenses:';

/** What one assignment or expense of an activity has used and is still to use. */
interface Use {
  actual: number;
  remaining: number;
  distribution: Distribution;
  buckets?: Assignment['buckets'] | undefined;
}

/** What is still to come: as planned by period, or else over what remains of the activity. */
function spreadRemaining(
  { status, start, finish }: Activity,
  { remaining, buckets }: Use,
  isCost: boolean,
  dataDate: Time,
  spread: (quantity: number, from: Time, to: Time, distribution?: Distribution) => void,
): void {
  if (buckets?.length) {
    const planned = sum(buckets.map(({ qty }) => qty));
    const share = isCost ? (planned === 0 ? 0 : remaining / planned) : 1;
    for (const { start: from, finish: to, qty } of buckets) if (qty > 0) spread(qty * share, from, to, linear);
    return;
  }
  // Work without dates needs nobody yet, but its money counts.
  if (remaining === 0 || (finish === null && !isCost)) return;
  const from = status === 'not-started' ? (start ?? dataDate) : Math.max(dataDate, start ?? dataDate);
  spread(remaining, from, finish ?? from);
}

function usagePeriods({ financialPeriods }: UsageSource, step: UsageOptions['step'], from: Time, to: Time): Period[] {
  if (step !== 'financial') return calendarPeriods(step, from, to);
  if (!financialPeriods?.length) return calendarPeriods('month', from, to);
  return periodsByStart(financialPeriods)
    .filter(({ start, finish }) => finish > from && start < to)
    .map(({ start, finish, name }) => ({ start, end: finish, label: name || formatShortDate(start) }));
}

/** Whether periods, in their order, fill a stretch of time without a gap. */
function cover(periods: readonly Period[], from: Time, to: Time): boolean {
  let reached = from;
  for (const { start, end } of periods) if (start <= reached) reached = end;
  return reached >= to;
}

/** Adds a spread to the periods that it overlaps, in the totals and in its row if that is made. */
function addSpread(
  totals: number[],
  values: number[] | undefined,
  periods: readonly Period[],
  { quantity, from, to, distribution }: UsageSpread,
): void {
  let index = firstIndex(periods, ({ end }) => end > from);
  for (; index < periods.length && periods[index].start < to; index++) {
    const { start, end } = periods[index];
    const part = spreadInPeriod(quantity, from, to, start, end, distribution);
    totals[index] += part;
    if (values) values[index] += part;
  }
}

function rowDescriber(
  schedule: UsageSource,
  { by, measure }: UsageOptions,
): (id: string) => Pick<UsageRow, 'label' | 'sub'> {
  const isCost = measure === 'cost';
  if (by === 'activity') {
    const activities = byId(schedule.activities);
    return (id) => ({ label: activities.get(id)!.code, sub: activities.get(id)!.name });
  }
  const resources = byId(schedule.resources);
  const roles = byId(schedule.roles ?? []);
  return (id) => {
    if (id === expensesKey) return { label: 'Expenses', sub: '(cost)' };
    const role = id.startsWith('role:') ? roles.get(id.slice('role:'.length)) : undefined;
    if (role) return { label: role.code, sub: `${role.name} (unstaffed role${isCost ? ', cost' : ''})` };
    const resource = resources.get(id);
    if (!resource) return { label: id, sub: '' };
    return { label: resource.code, sub: `${resource.name} (${isCost ? 'cost' : resource.unit})` };
  };
}
