import { roundTo } from '../../../basics/numbers';
import { counted } from '../../../basics/texts';
import type { Time } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import { ownHoursPerDay, projectCalendar } from '../../schedule/lookups';
import type { InProject } from '../../schedule/own-project';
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

/** A duration or a slack in days of its project, or in those that pass where a task takes these; a missing one is none. */
export function durationCellText(
  hours: number | null | undefined,
  { s }: MspSheetContext,
  owner: InProject & Pick<Partial<Activity>, 'elapsed'>,
): string {
  return formatDurationText(hours ?? 0, ownHoursPerDay(s, owner), { elapsed: owner.elapsed });
}

/** How much later a date is than that of the baseline, in days; none where one is missing. */
export function varianceDaysText(
  date: Time | null,
  baseline: Time | null,
  context: MspSheetContext,
  owner: InProject,
): string {
  const late = hoursLate(projectCalendar(context.s, owner), date, baseline);
  return formatDurationText(late ?? 0, ownHoursPerDay(context.s, owner));
}
