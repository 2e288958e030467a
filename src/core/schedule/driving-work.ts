import { roundTo } from '../../basics/numbers';
import { type WorkCalendar, weeklyHours } from '../calendar/calendar';
import { type WorkClock, workClock } from '../calendar/work-clock';
import { inWholeMinutes } from '../calendar/work-time';
import type { Activity } from './activity';
import { crewOf } from './activity-records';
import { byId, hoursPerDay } from './lookups';
import type { Assignment } from './resources';
import type { Schedule } from './schedule';

/** An assignment that sets the dates of its activity, with the calendar of its resource. */
export interface Driver {
  assignment: Assignment;
  calendar: WorkCalendar;
}

/** What a driving resource has left to do, in working milliseconds of its own calendar. */
export interface DrivingWork {
  clock: WorkClock;
  duration: number;
}

const nobody: readonly Driver[] = [];

/** The assignments that set the dates of an activity; those of other types than resource-dependent have none. */
export function driversOf(schedule: Schedule, activity: Activity): readonly Driver[] {
  if (activity.type !== 'resource-dependent') return nobody;
  return crewOf(schedule, activity.id).flatMap((assignment) => {
    const calendar = drivingCalendar(schedule, activity, assignment);
    return calendar ? [{ assignment, calendar }] : [];
  });
}

/** The calendar of a resource that sets the dates of an activity; nothing for an assignment that sets none. */
export function drivingCalendar(
  { resources, calendars }: Schedule,
  { type }: Activity,
  { resourceId, drivesDates }: Assignment,
): WorkCalendar | undefined {
  if (type !== 'resource-dependent' || drivesDates === false) return undefined;
  const resource = byId(resources).get(resourceId);
  return resource && resource.type !== 'material' ? byId(calendars).get(resource.calendarId ?? '') : undefined;
}

/** The calendar of the driver that works least in a week. */
export function slowestCalendar(drivers: readonly Driver[]): WorkCalendar {
  return drivers.reduce(
    (slowest, { calendar }) => (weeklyHours(calendar) < weeklyHours(slowest) ? calendar : slowest),
    drivers[0].calendar,
  );
}

/**
 * What the drivers of an activity have left to do by the pace that the source gave them, the slowest first. Once another
 * duration was typed, or somebody without a pace has joined them, that duration holds instead, in days of the slowest.
 * Null where no pace was ever known.
 */
export function drivingWork(
  drivers: readonly Driver[],
  activityHours: number,
  ownCalendar: WorkCalendar,
): DrivingWork[] | null {
  if (activityHours <= 0 || !drivers.some(({ assignment }) => assignment.remainingPerHour !== undefined)) return null;
  const busy = drivers.filter(isBusy).sort((a, b) => weeklyHours(a.calendar) - weeklyHours(b.calendar));
  if (areAtPace(busy, activityHours)) {
    return busy.map(({ assignment, calendar }) => ({
      clock: workClock(calendar),
      duration: inWholeMinutes(hoursAtPace(assignment)),
    }));
  }
  const { calendar } = busy[0] ?? { calendar: slowestCalendar(drivers) };
  const duration = inWholeMinutes(hoursInDaysOf(calendar, activityHours, hoursPerDay(ownCalendar)));
  return [{ clock: workClock(calendar), duration }];
}

/** Each day of some hours becomes a day of another calendar, but for the last, which is as long as there is work in it. */
function hoursInDaysOf(calendar: WorkCalendar, hours: number, dayHours: number): number {
  const wholeDays = Math.ceil(roundTo(hours / dayHours, 6)) - 1;
  return wholeDays * hoursPerDay(calendar) + Math.min(hours - wholeDays * dayHours, hoursPerDay(calendar));
}

/** Whether a driver has anything left to do; who has not holds nobody up. */
export function isBusy({ assignment }: Driver): boolean {
  return assignment.remainingQty > 0;
}

/** A mistyped amount of units must not take a project decades away, where no calendar reaches. */
const longestWeeks = 20 * 52;

export function areAtPace(busy: readonly Driver[], activityHours: number): boolean {
  const isAtPace = ({ assignment, calendar }: Driver) =>
    isPaceInForce(assignment, activityHours) && hoursAtPace(assignment) < longestWeeks * weeklyHours(calendar);
  return busy.length > 0 && busy.every(isAtPace);
}

/** Whether an activity still has the remaining duration that the pace of an assignment came with. */
export function isPaceInForce({ remainingPerHour, pacedDurationHours }: Assignment, activityHours: number): boolean {
  if (!remainingPerHour) return false;
  return pacedDurationHours === undefined || inWholeMinutes(pacedDurationHours) === inWholeMinutes(activityHours);
}

export function hoursAtPace({ remainingQty, remainingPerHour }: Assignment): number {
  return Math.max(0, remainingQty) / remainingPerHour!;
}
