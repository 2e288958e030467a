import { decimalsBeside, roundTo } from '../../src/basics/numbers';

/** With so many decimals; "—" for what is no number. What rounds to nothing has no sign. */
export function num(value: number, decimals = 2): string {
  return Number.isFinite(value) ? value.toFixed(decimals).replace(/^-(?=[0.]+$)/, '') : '—';
}

/** Like `num`, but never rounded onto a limit that the value misses. */
export function numBeside(limit: number, value: number, decimals = 2): string {
  return num(value, decimalsBeside(limit, value, decimals));
}

/** A whole amount with commas between the thousands, in every browser alike. */
export function money(value: number): string {
  return Number.isFinite(value) ? roundTo(value, 0).toLocaleString('en-US') : '—';
}

/** A share of 1 as a percentage. */
export function pc(share: number, decimals = 1): string {
  return `${num(share * 100, decimals)}%`;
}

/** With a plus before what is not negative. */
export function signed(value: number, decimals = 2): string {
  return numBeside(0, value, decimals).replace(/^\d/, '+$&');
}
