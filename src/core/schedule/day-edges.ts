import { givenTime } from '../../basics/dates';
import { remembered } from '../../basics/remembered';
import { earliest, hourMs, latest, sameHourOn, type Time, timeOfDay, utcDayStart } from '../../basics/time';
import { standardCalendar, type WorkCalendar } from '../calendar/calendar';
import { type DayOfWork, dayOfWork, worksDayAndNight } from '../calendar/shifts';
import { nextWorkTime, previousWorkEnd } from '../calendar/work-time';
import type { Activity, Constraint, ConstraintType } from './activity';
import { activityCalendar, defaultCalendar, type OnCalendar, type ScheduleCalendars } from './lookups';
import type { Single } from './project-alone';
import type { Schedule } from './schedule';

/*
 * Planners mostly give only a day. What time that is depends on who works then: on the calendar of an activity, or else on
 * all calendars of the project.
 */

/** A project as far as it matters when its days begin and end. */
export type Site = ScheduleCalendars & Pick<Schedule, 'activities'>;

/** Without an activity, a day is that of one project: several that are open as one may each work at other hours. */
type DayOfSite = [site: Site, day: Time, activity: OnCalendar] | [site: Single<Site>, day: Time, activity?: undefined];

/** When that begins which is to begin on a day: with its first shift, and on a free day in the morning. */
export function startOn(...[site, day, activity]: DayOfSite): Time {
  return earliest(workOn(site, day, activity).map(({ start }) => start)) ?? utcDayStart(day) + 8 * hourMs;
}

/** When that is done which is to end on a day: with the last shift that ends then. */
export function finishOn(...[site, day, activity]: DayOfSite): Time {
  return latest(workOn(site, day, activity).map(({ finish }) => finish)) ?? usualEnd(day);
}

/** Until when that is in time which has to end by a day: with the last work that still shows it. */
export function finishBy(...[site, day, activity]: DayOfSite): Time {
  return latest(workOn(site, day, activity).map(({ last }) => last)) ?? usualEnd(day);
}

/**
 * Up to when a status date on a day tells of work: to the end of the last shift that is its own, as nobody has worked in the night
 * that is still to come. Work that never stops is told of for the whole day.
 */
export function statusOn(site: Single<Site>, day: Time): Time {
  const ends = calendarsOf(site).map((calendar) => {
    const work = dayOfWork(calendar, day);
    return work && (worksDayAndNight(calendar) ? work.last : work.over);
  });
  return latest(ends) ?? usualEnd(day);
}

/** What a field shows of a date: the day, unless that alone would mean another time. */
export function dayOrTime(time: Time | null | undefined, onDay: (day: Time) => Time): Time | null {
  if (time == null) return null;
  const day = utcDayStart(time);
  return time === onDay(day) ? day : time;
}

/** The same of an end. At midnight it leaves out the whole day, which has to be seen. */
export function endDayOrTime(time: Time | null | undefined, onDay: (day: Time) => Time): Time | null {
  const shown = dayOrTime(time, onDay);
  return shown === null || shown !== time ? shown : givenTime({ day: utcDayStart(shown), clock: timeOfDay(shown) });
}

/** Whether work ends at a time, and the next begins only later. */
export function endsWork(site: ScheduleCalendars, activity: OnCalendar, time: Time): boolean {
  const calendar = activityCalendar(site, activity);
  return previousWorkEnd(calendar, time) === time && nextWorkTime(calendar, time) !== time;
}

/**
 * A date of an activity on another day. It keeps its hour, unless it is a finish that links have held until the next work
 * begins: nobody would end there on another day. A start milestone always does.
 */
export function onOtherDay<Project extends Site, Item extends OnCalendar & Pick<Activity, 'type'>>(
  edge: (site: Project, day: Time, activity: Item) => Time,
  site: Project,
  day: Time,
  before: Time | null,
  activity: Item,
): Time {
  const calendar = activityCalendar(site, activity);
  const isHeld = (time: Time) => previousWorkEnd(calendar, time) !== time && nextWorkTime(calendar, time) === time;
  const mayBeHeld = edge === finishOn && activity.type !== 'milestone';
  return before === null || (mayBeHeld && isHeld(before)) ? edge(site, day, activity) : sameHourOn(day, before);
}

function usualEnd(day: Time): Time {
  return utcDayStart(day) + 17 * hourMs;
}

/**
 * A time that is set for the whole project on another day. What stood at the edge of its day goes to that of the other; any
 * other hour stays.
 */
export function movedTo(edge: typeof startOn, site: Single<Site>, day: Time, before: Time | null | undefined): Time {
  return before == null || isAtEdge(edge, site, before) ? edge(site, day) : sameHourOn(day, before);
}

/**
 * Whether a time that is set for the whole project stands at the edge of its day. It may be that of a free day, as all once were
 * taken for; but where work goes on day and night, any hour may have been meant.
 */
export function isAtEdge(edge: typeof startOn, site: Single<Site>, time: Time): boolean {
  return time === edge(site, time) || (time === edge(freeSite, time) && !calendarsOf(site).every(worksDayAndNight));
}

const freeSite = { calendars: [{ ...standardCalendar(), week: [] }], defaultCalendarId: null, activities: [] };

/** The time that a constraint means which is given a day: its type says which end of that. */
export function constraintOn(site: Site, type: ConstraintType, day: Time, activity: OnCalendar): Time {
  if (!isAtFinish(type)) return startOn(site, day, activity);
  return type === 'finish-on-or-before' ? finishBy(site, day, activity) : finishOn(site, day, activity);
}

/** A constraint of a type in place of another one. Unless that had a date of its own, it holds the activity where it is. */
export function constraintOfType(
  site: Site,
  activity: Activity,
  type: ConstraintType,
  before: Constraint | null | undefined,
): Constraint {
  const hasOwnDate = before?.date != null && before.date !== presentEnd(site, activity, before.type);
  return hasOwnDate
    ? constraintRetyped(site, activity, type, before)
    : { type, date: presentEnd(site, activity, type) };
}

function presentEnd(site: Site, activity: Activity, type: ConstraintType): Time | null {
  const { start, finish } = activity;
  if (!isAtFinish(type)) return start;
  // Until it is scheduled, an activity ends where it begins, at an hour at which no work is done.
  const isUnscheduled =
    finish !== null && finish === start && previousWorkEnd(activityCalendar(site, activity), finish) !== finish;
  return isUnscheduled ? constraintOn(site, type, finish, activity) : finish;
}

/** The same on the very day of the other one. An hour that was typed holds as long as it is about the same end. */
export function constraintRetyped(
  site: Site,
  activity: OnCalendar,
  type: ConstraintType,
  { type: typeBefore, date }: Constraint,
): Constraint {
  if (date === null) return { type, date };
  const isTypedHour = date !== constraintOn(site, typeBefore, date, activity);
  const isKept = isTypedHour && isAtFinish(type) === isAtFinish(typeBefore);
  return { type, date: isKept ? date : constraintOn(site, type, date, activity) };
}

function isAtFinish(type: ConstraintType): boolean {
  return type.includes('finish');
}

function workOn(site: Site, day: Time, activity: OnCalendar | undefined): DayOfWork[] {
  const calendars = activity ? [activityCalendar(site, activity)] : calendarsOf(site);
  return calendars.flatMap((calendar) => dayOfWork(calendar, day) ?? []);
}

/**
 * The calendars that a project is worked on, also those of who is at work. Beside others, those that go on day and night
 * begin and end no day.
 */
const calendarsOf = remembered((site: Site): WorkCalendar[] => {
  const ofActivities = site.activities.map((activity) => activityCalendar(site, activity));
  const all = [...new Set([defaultCalendar(site), ...ofActivities])];
  const withNights = all.filter((calendar) => !worksDayAndNight(calendar));
  return withNights.length > 0 ? withNights : all;
});
