import { spanOfDates } from '../../basics/date-span';
import { entryOf } from '../../basics/grouping';
import { sum } from '../../basics/numbers';
import { compareNatural } from '../../basics/texts';
import { formatShortDate, type Time } from '../../basics/time';
import { countedActivities } from '../schedule/counted';
import { byId } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import { calendarPeriods, type Period, periodsByStart } from './financial-periods';
import { eachPart, overTime, type Use } from './over-time';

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

/** What was and will be used or spent in each period. */
export function usageByPeriod(schedule: Schedule, options: UsageOptions, now?: Time): UsageSheet {
  const uses = usesByRow(schedule, options, now);
  const span = spanOfDates((add) => {
    for (const { from, to } of [...uses.values()].flat()) {
      add(from);
      add(to);
    }
  });
  if (!span) return { periods: [], isPartial: false, rows: [], rowCount: 0, totals: [] };
  const { start: from, finish: to } = span;
  const periods = usagePeriods(schedule, options.step, from, to);
  const noValues = () => Array<number>(periods.length).fill(0);
  const describe = rowDescriber(schedule, options);
  const described = [...uses.keys()].map((id) => ({ id, ...describe(id) }));
  const rows = described
    .sort((a, b) => compareNatural(a.label, b.label))
    .slice(0, options.mostRows)
    .map((row) => ({ ...row, values: noValues(), total: 0 }));
  const valuesOf = new Map(rows.map(({ id, values }) => [id, values]));
  const totals = noValues();
  const isMaterial = materialRows(schedule, options);
  for (const [id, own] of uses) {
    const values = valuesOf.get(id);
    const isApart = isMaterial(id);
    for (const use of own) {
      eachPart(use, periods, (place, part) => {
        if (!isApart) totals[place] += part;
        if (values) values[place] += part;
      });
    }
  }
  for (const row of rows) row.total = sum(row.values);
  return { periods, isPartial: !cover(periods, from, to), rows, rowCount: uses.size, totals };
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
export function unitsByMonth(schedule: Schedule, now?: Time): Map<string, MonthlyUnits> {
  const found = new Map<string, MonthlyUnits>();
  for (const [key, uses] of usesByRow(schedule, { by: 'resource', measure: 'units' }, now)) {
    const months = calendarPeriods('month', ...extentOf(uses));
    const units = months.map(() => 0);
    for (const use of uses) {
      eachPart(use, months, (place, part) => {
        units[place] += part;
      });
    }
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

/** What is used of each resource, or for each activity. Units of a material are no part of the work on an activity. */
function usesByRow(
  schedule: Schedule,
  { by, measure, activityIds }: Pick<UsageOptions, 'by' | 'measure' | 'activityIds'>,
  now: Time | undefined,
): Map<string, Use[]> {
  const activities = byId(countedActivities(schedule.activities));
  const isMaterial = materialRows(schedule, { by: 'resource', measure });
  const rows = new Map<string, Use[]>();
  const add = (item: Assignment | RegisterRow, ownKey: string) => {
    const activity = activities.get(item.activityId ?? '');
    if (!activity || (activityIds && !activityIds.has(activity.id))) return;
    const { done, left } = overTime(schedule, activity, item, measure, now);
    if (done.length + left.length > 0)
      entryOf(rows, by === 'activity' ? activity.id : ownKey, () => []).push(...done, ...left);
  };
  for (const assignment of schedule.assignments) {
    const { resourceId, roleId } = assignment;
    if (by === 'resource' || !isMaterial(resourceId)) add(assignment, resourceId || `role:${roleId ?? ''}`);
  }
  if (measure === 'cost') for (const expense of schedule.registers?.expenses ?? []) add(expense, expensesKey);
  return rows;
}

/** The row of all expenses beside those of resources. */
const expensesKey = 'expenses:';

/** Tells which rows hold cubic metres and the like, which add up with nothing. */
function materialRows({ resources }: Schedule, { by, measure }: Pick<UsageOptions, 'by' | 'measure'>) {
  const known = byId(resources);
  return (id: string) => by === 'resource' && measure === 'units' && known.get(id)?.type === 'material';
}

function usagePeriods({ financialPeriods }: Schedule, step: UsageOptions['step'], from: Time, to: Time): Period[] {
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

function rowDescriber(
  schedule: Schedule,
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
