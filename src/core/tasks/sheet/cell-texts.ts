import { roundTo } from '../../../basics/numbers';
import { counted } from '../../../basics/texts';
import type { Time } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import { defaultCalendar } from '../../schedule/lookups';
import { formatDurationText } from '../texts/duration-text';
import { hoursLate } from './figures';
import type { MspSheetContext } from './records';

const amounts = new Intl.NumberFormat('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/** "$1,234.50", "$-20.00"; the symbol may be empty. */
export function formatCurrency(amount: number, symbol: string): string {
  return symbol + amounts.format(roundTo(amount, 2));
}

/** "16 hrs", "2.5 hrs". */
export function formatWorkHours(hours: number): string {
  return `${counted(roundTo(hours, 2), 'hr')}`;
}

/** A duration or a slack in days of the project, or in those that pass where a task takes these; a missing one is none. */
export function durationCellText(
  hours: number | null | undefined,
  { hpd }: { hpd: number },
  task?: Pick<Activity, 'elapsed'> | null,
): string {
  return formatDurationText(hours ?? 0, hpd, { elapsed: task?.elapsed });
}

/** How much later a date is than that of the baseline, in days; none where one is missing. */
export function varianceDaysText(date: Time | null, baseline: Time | null, context: MspSheetContext): string {
  return durationCellText(hoursLate(defaultCalendar(context.s), date, baseline), context);
}
