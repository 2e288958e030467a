import { roundTo } from '../../basics/numbers';
import { counted } from '../../basics/texts';
import { CalendarError, ReachError } from '../calendar/work-clock';
import type { Activity } from './activity';
import { dayHours } from './lookups';
import type { Schedule } from './schedule';

/** Work or a lag that no calendar has room for, mostly because it was mistyped. */
export class TooLongError extends CalendarError {
  /** The activity that lasts too long, or both ends of the link whose lag does. */
  readonly activities: readonly [Activity, Activity?];
  readonly hours: number;

  constructor(schedule: Schedule, activities: TooLongError['activities'], hours: number) {
    const nameOf = ({ code, name }: Activity) => `${code} ${name}`.trim();
    const days = roundTo(hours / dayHours(schedule, activities[0]), 2);
    super(tooLongText({ activities }, nameOf, counted(days, 'day')));
    this.activities = activities;
    this.hours = hours;
  }
}

/** Says what is too long, with the names and the duration as the user's layout shows them. */
export function tooLongText(
  { activities: [activity, successor] }: Pick<TooLongError, 'activities'>,
  nameOf: (activity: Activity) => string,
  duration: string,
): string {
  if (successor) {
    return `The lag from ${nameOf(activity)} to ${nameOf(successor)} takes more than 60 years; correct it, or its calendar`;
  }
  return `${nameOf(activity)} takes more than 60 years; correct its duration of ${duration}, or its calendar`;
}

/** An error of a calendar that says what it had no room for; any other error as it is. */
export function tooLong(
  error: unknown,
  schedule: Schedule,
  activities: TooLongError['activities'],
  hours = 0,
): unknown {
  return error instanceof ReachError ? new TooLongError(schedule, activities, hours) : error;
}
