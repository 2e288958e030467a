import { formatDayAndMonth, isMonthFirst } from '../../../basics/dates';
import { shortYear, type Time, weekdayNames } from '../../../basics/time';

/** "Mon 06/05/24", or "Mon 05/06/24" where months come first; "NA" for no date. */
export function formatWeekdayDateOrNA(time: Time | null | undefined): string {
  if (time == null) return 'NA';
  const date = new Date(time);
  return `${weekdayNames[date.getUTCDay()]} ${formatDayAndMonth(time)}/${shortYear(date)}`;
}

/** How dates are typed here, in the words of a hint. */
export function typedDateForm(): string {
  return isMonthFirst() ? 'mm/dd/yy' : 'dd/mm/yy';
}
