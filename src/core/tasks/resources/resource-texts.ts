import { roundTo } from '../../../basics/numbers';
import type { Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { parsePrice } from '../../schedule/typed-text';
import { formatCurrency } from '../sheet/cell-texts';

/* How the fields of a resource are written in the sheet and its dialog, and read again. */

/** "$1,234.50" in the currency of the project; a missing amount is none. */
export function formatRateMoney(amount: number | undefined, schedule: Schedule): string {
  return formatCurrency(amount ?? 0, currencyOf(schedule));
}

/** The amount in a text such as "$1,234.50/hr": 0 without any digit, null for what cannot be read. */
export function parseRateMoney(text: string, schedule: Schedule): number | null {
  const amount = text
    .trim()
    .replace(/\/\s*h(r|our)?$/i, '')
    .trimEnd();
  const symbol = currencyOf(schedule).trim();
  // Any word may stand before the amount, but after it only the symbol is no unit.
  return parsePrice(symbol !== '' && amount.endsWith(symbol) ? amount.slice(0, -symbol.length) : amount);
}

function currencyOf({ projectSettings }: Schedule): string {
  return projectSettings?.currency ?? '';
}

/** The limit of a resource in whole percent. */
export function maxUnitsPercent({ maxUnitsPerHour = 1 }: Resource): number {
  return Math.round(maxUnitsPerHour * 100);
}

/** Whether levelling heeds that limit. Of others it is only shown, and 100% where none is known. */
export function isLeveledByMaxUnits({ maxUnitsPerHour, notLeveled }: Resource): boolean {
  return maxUnitsPerHour !== undefined && !notLeveled;
}

/** The limit in a text such as "150%", read as an amount is. */
export function parseMaxUnits(text: string): number | null {
  const percent = parsePrice(text.replace('%', ''));
  return percent === null ? null : roundTo(Math.max(0, percent) / 100, 4);
}

/** People and machines are both work. */
export type ResourceKind = 'Work' | 'Material';

export function kindOf({ type }: Pick<Resource, 'type'>): ResourceKind {
  return type === 'material' ? 'Material' : 'Work';
}

/** The type of a resource that becomes one of a kind. */
export const typesOfKinds: Record<ResourceKind, Resource['type']> = { Work: 'labor', Material: 'material' };

export const accrualNames: Record<NonNullable<Resource['accrueAt']>, string> = {
  start: 'Start',
  prorated: 'Prorated',
  end: 'End',
};
