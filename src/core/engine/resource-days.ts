import { entryOf } from '../../basics/grouping';
import { dayMs, hourMs, type Time } from '../../basics/time';
import type { WorkCalendar } from '../calendar/calendar';
import { type WorkClock, workBetween, workClock } from '../calendar/work-clock';
import { maxUnitsAt, shiftCapacity } from '../cost/rates';
import { byId, defaultCalendar } from '../schedule/lookups';
import type { Resource, WorkShift } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';

/** Differences that come from rounding are no overload. */
export const unitTolerance = 0.000001;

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
    this.figures.set(day, this.at(day) + amount);
  }

  entries(): Iterable<[day: number, figure: number]> {
    return this.figures;
  }
}

/** What a resource can deliver each day, and what has been asked of it. */
export interface ResourceDays {
  capacity: DayFigures;
  booked: DayFigures;
}

/** The resources with a limit, by id. */
export function limitedResources(schedule: Schedule): Map<string, ResourceDays> {
  const calendars = byId(schedule.calendars);
  const shifts = byId(schedule.shifts ?? []);
  const limited = new Map<string, ResourceDays>();
  for (const resource of schedule.resources) {
    const shift = resource.shiftId ? shifts.get(resource.shiftId) : undefined;
    if (resource.type === 'material' || !(shift || hasLimit(resource))) continue;
    const calendar = calendars.get(resource.calendarId ?? '') ?? defaultCalendar(schedule);
    const capacity = new DayFigures((day) => dayCapacity(resource, shift, calendar, day * dayMs));
    limited.set(resource.id, { capacity, booked: new DayFigures(() => 0) });
  }
  return limited;
}

function hasLimit({ maxUnitsPerHour = 0, rates = [] }: Resource): boolean {
  return maxUnitsPerHour > 0 || rates.some((rate) => (rate.maxUnitsPerHour ?? 0) > 0);
}

function dayCapacity(resource: Resource, shift: WorkShift | undefined, calendar: WorkCalendar, day: Time): number {
  if (shift) return shiftCapacity(shift, calendar, day);
  return ((maxUnitsAt(resource, day) ?? 0) * workBetween(workClock(calendar), day, day + dayMs)) / hourMs;
}

/** The working hours of whole days on a clock. */
export function hoursByDay(clock: WorkClock): DayFigures {
  return new DayFigures((day) => workBetween(clock, day * dayMs, (day + 1) * dayMs) / hourMs);
}
