import { roundTo } from '../../../basics/numbers';
import { dayMs, type Time } from '../../../basics/time';
import { formatDurationText } from '../texts/duration-text';

const amounts = new Intl.NumberFormat('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/** "$1,234.50", "$-20.00"; the symbol may be empty. */
export function formatCurrency(amount: number | null | undefined, symbol: string): string {
  return amount == null ? '' : symbol + amounts.format(roundTo(amount, 2));
}

/** "16 hrs", "2.5 hrs". */
export function formatWorkHours(hours: number | null | undefined): string {
  return hours == null ? '' : `${roundTo(hours, 2)} hrs`;
}

/** A duration or a slack in days of the project; a missing one is none. */
export function durationCellText(
  hours: number | null | undefined,
  { hpd }: { hpd: number },
  estimated = false,
): string {
  return formatDurationText(hours ?? 0, hpd, estimated);
}

/** How much later a time is than another, in days of a week of five. */
export function varianceDaysText(
  later: Time | null | undefined,
  earlier: Time | null | undefined,
  context: { hpd: number },
): string {
  const days = later == null || earlier == null ? 0 : ((later - earlier) / dayMs) * (5 / 7);
  return durationCellText(days * context.hpd, context);
}
