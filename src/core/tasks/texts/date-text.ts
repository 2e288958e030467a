import { shortYear, type Time, twoDigits, weekdayNames } from '../../../basics/time';
import { fullYear, monthNumber } from '../../schedule/typed-text';

/**
 * Reads a typed day such as "Mon 05/02/24", "5.2.24", "5 feb 2024" or "2024-02-05"; null when it is none. What goes
 * beyond the end of a year or a month is counted on: "5/13/24" is 5 January 2025.
 */
export function parseTaskDateText(text: string): Time | null {
  const day = text.trim().replace(weekday, '');
  const iso = isoForm.exec(day);
  if (iso) return dayOf(iso[1], iso[2], iso[3]);
  const numbers = numberForm.exec(day);
  if (numbers) {
    const time = dayOf(numbers[3], numbers[2], numbers[1]);
    return new Date(time).getUTCDate() === Number(numbers[1]) ? time : null;
  }
  const named = monthNameForm.exec(day);
  const month = named ? monthNumber(named[2]) : 0;
  return month ? dayOf(named![3], month, named![1]) : null;
}

/** "Mon 06/05/24"; "NA" for no date. */
export function formatWeekdayDateOrNA(time: Time | null | undefined): string {
  if (time == null) return 'NA';
  const date = new Date(time);
  return `${weekdayNames[date.getUTCDay()]} ${formatDayAndMonth(time)}/${shortYear(date)}`;
}

/** "06/05" for the 6th of May. */
export function formatDayAndMonth(time: Time): string {
  const date = new Date(time);
  return `${twoDigits(date.getUTCDate())}/${twoDigits(date.getUTCMonth() + 1)}`;
}

const weekday = /^[a-z]{3,9}\.?\s+/i;
const isoForm = /^(\d{4})-(\d{1,2})-(\d{1,2})$/;
const numberForm = /^(\d{1,2})[/.-](\d{1,2})[/.-](\d{2}|\d{4})$/;
const monthNameForm = /^(\d{1,2})\s+([a-z]{3,})\s+(\d{2}|\d{4})$/i;

function dayOf(year: string, month: string | number, day: string): Time {
  return Date.UTC(fullYear(year), Number(month) - 1, Number(day));
}
