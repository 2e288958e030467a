/*
 * Turns text typed into a cell into a duration, date, percentage or priority, or throws the
 * sentence to show. Shared parsers read the text, and ranges are checked here. Text that means no
 * date is recognised apart, with a plain yes or no.
 */
import { typedDateIn, type WrittenDate, withoutWeekday } from '../../../basics/dates';
import { plainNumber, withDecimalPoint } from '../../../basics/numbers';
import { typedDateForm } from '../texts/date-text';
import { type ParsedDuration, parseDurationText } from '../texts/duration-text';

/* What is typed into cells. Each function throws the sentence that planners see when it cannot be read. */

export function durationIn(text: string, hpd: number): ParsedDuration {
  const duration = parseDurationText(text, hpd);
  if (!duration) throw new Error(`"${text}" is not a duration. Use e.g. 5d, 2w or 16h.`);
  return duration;
}

export function writtenDateIn(text: string): WrittenDate {
  const date = typedDateIn(withoutWeekday(text));
  if (!date) throw new Error(`"${text}" is not a date. Type it as ${typedDateForm()}.`);
  return date;
}

/** Cells without a date say "NA". */
export function isNoDate(text: string): boolean {
  // The group is optional, so blank text counts as well.
  return /^(na)?$/i.test(text.trim());
}

export function percentIn(text: string): number {
  const percent = plainNumber(withDecimalPoint(text).replace('%', '').trim());
  if (percent === null || percent < 0 || percent > 100) throw new Error('% Complete is a number from 0 to 100.');
  return percent;
}

export function priorityIn(text: string): number {
  // Text that is no number becomes -1 and fails the same range check. Rounding comes first, so
  // 1000.4 passes as 1000.
  const priority = Math.round(plainNumber(text) ?? -1);
  if (priority < 0 || priority > 1000) throw new Error('Priority is a whole number from 0 to 1000.');
  return priority;
}
