import { entryOf } from '../../basics/grouping';
import { dayMs, hourMs } from '../../basics/time';
import { withoutDaysOff } from '../calendar/calendar';
import { type WorkClock, workBetween } from '../calendar/work-clock';
import { overTime } from '../cost/over-time';
import { type Supply, supplyOf } from '../cost/rates';
import { eachDay } from '../cost/uses';
import { calendarOfResource, distinctResources, recordsOfResource } from '../merged-projects/same-resource';
import type { Activity } from '../schedule/activity';
import { byId } from '../schedule/lookups';
import type { Assignment, Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';

/** Differences that come from rounding are no overload, nor do those of a percentage that was typed with two decimals. */
export const unitTolerance = 0.01;

/** Numbers by day since 1970, each worked out when it is first asked for. */
export class DayFigures {
  private readonly figures = new Map<number, number>();
  private readonly compute: (day: number) => number;

  constructor(compute: (day: number) => number) {
    this.compute = compute;
  }

  at(day: number): number {
    return entryOf(this.figures, day, () => this.compute(day));
  }

  add(day: number, amount: number): void {
    this.figures.set(day, (this.figures.get(day) ?? this.compute(day)) + amount);
  }

  entries(): Iterable<[day: number, figure: number]> {
    return this.figures;
  }
}

/** Adds the units that are done on an assignment, or still to be done, each on its day. */
export function addWork(
  part: 'done' | 'left',
  figures: DayFigures,
  schedule: Schedule,
  activity: Activity,
  assignment: Assignment,
): void {
  const uses = overTime(schedule, activity, assignment, 'units')[part];
  for (const use of uses) eachDay(use, (day, units) => figures.add(day / dayMs, units));
}

/** What a resource can deliver each day, and what has been asked of it. */
export interface ResourceDays {
  capacity: DayFigures;
  booked: DayFigures;
}

/** The resources that levelling keeps within their limits, by id. Records that are one resource have the same days. */
export function leveledResources(schedule: Schedule): Map<string, ResourceDays> {
  const leveled = new Map<string, ResourceDays>();
  for (const resource of distinctResources(schedule)) {
    const limited = limitingRecord(schedule, resource);
    if (!takesPartInLeveling(schedule, limited)) continue;
    const supply = supplyAtWork(schedule, limited);
    const capacity = new DayFigures((day) => supply(day * dayMs, (day + 1) * dayMs));
    const days = { capacity, booked: new DayFigures(() => 0) };
    for (const { id } of recordsOfResource(schedule, resource.id)) leveled.set(id, days);
  }
  return leveled;
}

/** Of the records that are one resource, that whose limit and calendar hold: the first one with a limit to keep, if any has one. */
export function limitingRecord(schedule: Schedule, resource: Resource): Resource {
  const records = recordsOfResource(schedule, resource.id);
  return records.find((one) => takesPartInLeveling(schedule, one)) ?? records.at(0) ?? resource;
}

/**
 * What a resource can give where there is work for it. Work that does not go by its calendar has it there on its days off and
 * holidays too, and would find no place, or one years later, where it has none.
 */
export function supplyAtWork(schedule: Schedule, resource: Resource): Supply {
  return supplyOf(schedule, resource, withoutDaysOff(calendarOfResource(schedule, resource)));
}

/** Whether levelling heeds how much of a resource there is. */
export function takesPartInLeveling(schedule: Pick<Schedule, 'shifts'>, resource: Resource): boolean {
  return !resource.notLeveled && hasLimit(schedule, resource);
}

/** Whether it is known how much of a resource there is. */
export function hasLimit({ shifts = [] }: Pick<Schedule, 'shifts'>, resource: Resource): boolean {
  const { type, shiftId, maxUnitsPerHour = 0, rates = [] } = resource;
  if (type === 'material') return false;
  const hasShift = byId(shifts).has(shiftId ?? '');
  return hasShift || maxUnitsPerHour > 0 || rates.some((rate) => (rate.maxUnitsPerHour ?? 0) > 0);
}

/** The working hours of whole days on a clock. */
export function hoursByDay(clock: WorkClock): DayFigures {
  return new DayFigures((day) => workBetween(clock, day * dayMs, (day + 1) * dayMs) / hourMs);
}
