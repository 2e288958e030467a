import type { XerRow } from '../../core/schedule/schedule';

/*
 * P6 writes numbers in the manner of the computer it runs on, in much of the world as "1234,56". Tables hold them with a
 * point; the commas return when they are written into a file.
 */

/** The fields that hold numbers, which P6 gives names with certain ends. */
export function numberFieldsOf(fields: readonly string[]): string[] {
  return fields.filter((field) => numberField.test(field));
}

const numberField = /(^|_)(cnt|cost|hr|num|number|pct|qty\d?|rate|wt)$|^pct_usage_/;

const decimalNumber = /^(-?\d*)[.,](\d+(?:e[+-]?\d+)?)$/i;

/** Gives the numbers in some fields of a row another decimal mark; tells whether that changed any. */
export function setDecimalMark(row: XerRow, numberFields: readonly string[], mark: '.' | ','): boolean {
  const otherMark = mark === '.' ? ',' : '.';
  let hasChanged = false;
  for (const field of numberFields) {
    // Most numbers are whole or have the mark already, and this tells so faster.
    if (!row[field]?.includes(otherMark)) continue;
    const text = row[field].replace(decimalNumber, `$1${mark}$2`);
    if (text === row[field]) continue;
    row[field] = text;
    hasChanged = true;
  }
  return hasChanged;
}
