import { hourMs, type Time, utcDayStart } from '../../basics/time';

/* Planners mostly give only a day. */

/** When that begins which is to begin on a day. */
export function startOn(day: Time): Time {
  return utcDayStart(day) + 8 * hourMs;
}

/** When that ends which is to end on a day: it takes that day's work with it. */
export function finishOn(day: Time): Time {
  return utcDayStart(day) + 17 * hourMs;
}
