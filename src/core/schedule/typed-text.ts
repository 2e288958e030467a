import { plainNumber, withDecimalPoint } from '../../basics/numbers';

const digits = /^[+-]?(?:[1-9]\d{0,2}(?:,\d{3})+|\d+)?(?:\.\d*)?$/;
/** A lone point would stand before decimals. A second one, or a comma after it, tells that it is for thousands. */
const pointedDigits = /^[+-]?[1-9]\d{0,2}(?:(?:\.\d{3})+,\d+|(?:\.\d{3}){2,})$/;

/**
 * A number as typed, with blanks and thousands commas, or as in "1.200,50" and "1'200"; null for any other text, and for a
 * comma that could stand before decimals as well as between thousands that are still being typed.
 */
export function parseNumber(text: string): number | null {
  const compact = text.replace(/\s|(?<=\d)['’](?=\d{3}(?!\d))/g, '');
  if (pointedDigits.test(compact)) return plainNumber(compact.replaceAll('.', '').replace(',', '.'));
  if (!digits.test(compact) || !/\d/.test(compact)) return null;
  return plainNumber(compact.replaceAll(',', ''));
}

interface Quantity {
  value: number;
  /** What follows the number, in lower case. */
  unit: string;
}

/** Any words, a sign before or after them, the number (a point after a letter belongs to the words), the unit. */
const quantityForm = /^[^\d+-]*?(?:([+-])[^\d+-]*?)?(\d(?:[\d.,\s]|['’](?=\d))*|(?<!\p{L})\.\d+)(.*)$/su;

/** A text such as "$1,200", "-3.5 days" or "2M" as its number and unit; null when it holds no readable number. */
export function parseQuantity(text: string): Quantity | null {
  const parts = quantityForm.exec(text.trim().replace(/[−–]/g, '-'));
  const value = parts && parseNumber(parts[2]);
  if (value == null || /\d/.test(parts![3])) return null;
  return { value: parts![1] === '-' ? -value : value, unit: parts![3].trim().toLowerCase() };
}

const multiples: readonly (readonly [RegExp, number])[] = [
  [/^(k|thousand)\b/, 1e3],
  [/^(m|mn|mio|million)\b/, 1e6],
  [/^(b|bn|billion)\b/, 1e9],
];

/** What the unit of an amount multiplies it by, and what is left of the unit: "m usd" is a million of "usd". */
function splitMultiple(unit: string): { factor: number; rest: string } {
  for (const [name, factor] of multiples) {
    if (name.test(unit)) return { factor, rest: unit.replace(name, '').trim() };
  }
  return { factor: 1, rest: unit };
}

/** An amount of money; null when it is not readable or counted in something else. */
export function parseMoney(text: string): number | null {
  const quantity = parseQuantity(text);
  if (!quantity) return null;
  const { factor, rest } = splitMultiple(quantity.unit);
  return isCurrency(rest) ? quantity.value * factor : null;
}

const currencies = new Set(Intl.supportedValuesOf('currency'));

export function isCurrency(text: string): boolean {
  return /^\p{Sc}?$/u.test(text) || text === 'kr' || currencies.has(text.toUpperCase());
}

/** A figure as typed, which may be money. "42,5" is taken for what it is in many countries. */
export function parseFigure(text: string, isMoney: boolean): number | null {
  return (isMoney ? parseMoney : parseNumber)(withDecimalPoint(text));
}

/**
 * The amount typed into a field of its own: 0 for a text without any digit, null for what cannot be read. Accountants
 * write "(500)" for a loss, so what begins like that is no 500 either.
 */
export function parseAmountText(text: string): number | null {
  if (!/\d/.test(text)) return 0;
  return text.includes('(') ? null : parseMoney(text);
}

/** The same for what one unit costs. Prices are small, so "42,5" is taken for what it is in many countries. */
export function parsePrice(text: string): number | null {
  return parseAmountText(withDecimalPoint(text));
}
