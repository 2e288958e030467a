import { countedBy } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { firstFree } from '../../basics/texts';
import { withFields } from '../../basics/unchanged';
import type { Resource, ShiftPeriod, WorkShift } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { withLeveling } from './dated-rates';

const lastHour = 23;

/** How many resources work on each shift. */
export const resourcesPerShift = remembered((resources: readonly Resource[]) =>
  countedBy(resources, ({ shiftId }) => shiftId),
);

/** A day shift from 07:00 to 19:00 for one unit. */
export function newShift(shifts: readonly WorkShift[] = []): WorkShift {
  const names = shifts.map(({ name }) => name);
  return {
    id: makeId('shift'),
    name: firstFree('Shift ', shifts.length + 1, names),
    periods: [
      { start: 0, maxUnits: 0 },
      { start: 7, maxUnits: 1 },
      { start: 19, maxUnits: 0 },
    ],
  };
}

/** The periods with one more for a unit, four hours after the last one. */
export function withNextPeriod(periods: readonly ShiftPeriod[]): ShiftPeriod[] {
  return [...periods, { start: startHour((periods.at(-1)?.start ?? -4) + 4), maxUnits: 1 }];
}

/** The whole hour at which a period can start that comes nearest to a number. */
export function startHour(hour: number): number {
  return clamp(Math.round(hour), 0, lastHour);
}

/** A resource on another shift; without one, its own limits hold. */
export function withShift(resource: Resource, shiftId: string | null): Resource {
  return withFields(shiftId ? withLeveling(resource) : resource, { shiftId });
}

/** The schedule without a shift. Its resources go back to their own limits. */
export function deleteShift(schedule: Schedule, id: string): Schedule {
  if (!schedule.shifts?.some((shift) => shift.id === id)) return schedule;
  return {
    ...schedule,
    shifts: schedule.shifts.filter((shift) => shift.id !== id),
    resources: schedule.resources.map((resource) =>
      resource.shiftId === id ? { ...resource, shiftId: null } : resource,
    ),
  };
}
