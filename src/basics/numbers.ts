/** A number rounded to some decimals, halves upwards also below zero. */
export function roundTo(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  // Adding zero turns a negative zero into a plain one.
  return Math.round(value * scale) / scale + 0;
}

/** How many decimals show on which side of a limit a value lies, from as many on as it would have anyway. */
export function decimalsBeside(limit: number, value: number, decimals: number): number {
  // Beyond nine, values differ by what a computer loses.
  for (let more = decimals; more < 9; more++) {
    if (Number(value.toFixed(more)) !== Number(limit.toFixed(more))) return more;
  }
  return decimals;
}

export function clamp(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value));
}

export function sum(values: Iterable<number>): number {
  let total = 0;
  for (const value of values) total += value;
  return total;
}

/**
 * The number that a text converts to; null when it is none, or so large that nobody can have meant it: sums and products
 * of such numbers end in Infinity, which no file can hold.
 */
export function plainNumber(text: string): number | null {
  const value = Number(text);
  return Math.abs(value) < 1e100 ? value : null;
}

/** A figure with its decimal comma, if it has one, as a point. Before three digits, a comma stands between thousands. */
export function withDecimalPoint(text: string): string {
  const hasOneComma = /^[^.,]*,\d+[^.,\d]*$/.test(text);
  return hasOneComma && !/[1-9]\d{0,2},\d{3}(?!\d)/.test(text) ? text.replace(',', '.') : text;
}

/** The number that a text begins with, as in "12.5 m3"; a comma is always a decimal point. Null when there is none. */
export function parseLeadingNumber(text: string): number | null {
  const start = leadingNumber.exec(text);
  const value = start ? Number(start[1].replace(',', '.')) : Number.NaN;
  return Number.isFinite(value) ? value : null;
}

const leadingNumber = /^\s*(-?\d+(?:[.,]\d+)?(?:e-?\d+)?)/i;

/** The first place in a list where a condition holds that holds from there on; the length when it never does. */
export function firstIndex<Item>(list: readonly Item[], holds: (item: Item) => boolean): number {
  return firstPlace(list.length, (place) => holds(list[place]));
}

/** The same for places that are counted from 0. */
export function firstPlace(count: number, holds: (place: number) => boolean): number {
  let low = 0;
  let high = count;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (holds(middle)) high = middle;
    else low = middle + 1;
  }
  return low;
}
