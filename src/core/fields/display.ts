import { applyDateForm, formatDay, formatDayAndTime } from '../../basics/dates';
import { roundTo } from '../../basics/numbers';
import type { Time } from '../../basics/time';

/** How activity fields are shown. */
export interface DisplayPrefs {
  dateFormat: string;
  showTime: boolean;
  /** Durations, floats and lags in days or in hours. */
  durationUnit: 'd' | 'h';
  /** The decimals of durations. */
  decimals: number;
  /** Stands before amounts of money. */
  currency: string;
  currencyDecimals: number;
  /** The window that opens first; empty for the activities. */
  startupWindow: string;
  p6Look: 'classic' | 'modern';
  useResourceWizard: boolean;
  useActivityWizard: boolean;
}

export const defaultDisplayPrefs: Readonly<DisplayPrefs> = {
  dateFormat: 'dd-Mmm-yy',
  showTime: false,
  durationUnit: 'd',
  decimals: 1,
  currency: '',
  currencyDecimals: 0,
  startupWindow: '',
  p6Look: 'classic',
  useResourceWizard: false,
  useActivityWizard: false,
};

/**
 * The preferences in force. Texts are made of thousands of cells at a time, so the formatters read them here instead
 * of being handed them. Every change makes a new record, which tells remembered texts that they are out of date.
 */
export let displaySettings: Readonly<DisplayPrefs> = defaultDisplayPrefs;

export function applyDisplayPrefs(change: Partial<DisplayPrefs>): void {
  displaySettings = { ...displaySettings, ...change };
  applyDateForm(displaySettings.dateFormat);
}

/** A time as the preferences have it; the empty text for a missing one. */
export function formatDate(time: Time | null | undefined): string {
  return displaySettings.showTime ? formatDayAndTime(time) : formatDay(time);
}

/** An amount with thousands commas, after the currency symbol when there is one. */
export function formatMoney(amount: number): string {
  const { currency, currencyDecimals } = displaySettings;
  const text = numberFormat(currencyDecimals, currencyDecimals).format(amount);
  return currency === '' ? text : `${currency} ${text}`;
}

/** What one unit costs: always with two decimals, so that prices below each other can be compared. */
export function formatPrice(price: number): string {
  return numberFormat(2, 2).format(price);
}

/** A number with thousands commas and at most two decimals, as numbers are typed too. */
export function formatNumber(value: number): string {
  return numberFormat(0, 2).format(value);
}

/** The same without decimals. */
export function formatWholeNumber(value: number): string {
  return formatNumber(roundTo(value, 0));
}

/** A number that stands in a text by itself, with thousands commas and all its decimals. Any other text stays as it is. */
export function withGroupedDigits(text: string): string {
  return /^-?\d+(\.\d+)?$/.test(text) ? text.replaceAll(/(?<!\.\d*)\B(?=(?:\d{3})+(?!\d))/g, ',') : text;
}

const numberFormats = new Map<string, Intl.NumberFormat>();

/** Making a number format costs far more than using it. */
function numberFormat(least: number, most: number): Intl.NumberFormat {
  const key = `${least} ${most}`;
  let format = numberFormats.get(key);
  if (!format) {
    // What is rounded to nothing has no sign: a cost of -0.3 is "0", not "-0".
    const signDisplay = 'negative';
    format = new Intl.NumberFormat('en-US', {
      minimumFractionDigits: least,
      maximumFractionDigits: most,
      signDisplay,
    });
    numberFormats.set(key, format);
  }
  return format;
}

/** A duration or float as a number, rounded to the decimals shown. */
function roundDisplay(value: number): number {
  return roundTo(value, displaySettings.decimals);
}

export type DurationUnit = DisplayPrefs['durationUnit'];

/** Stored hours in a unit, usually the one shown. */
export function durationValue(hours: number, hoursPerDay: number, unit?: DurationUnit): number;
export function durationValue(
  hours: number | null | undefined,
  hoursPerDay: number,
  unit?: DurationUnit,
): number | null;
export function durationValue(
  hours: number | null | undefined,
  hoursPerDay: number,
  unit = displaySettings.durationUnit,
): number | null {
  if (hours == null) return null;
  return roundDisplay(unit === 'h' ? hours : hours / hoursPerDay);
}

/** A number in a unit, usually the one shown, as hours to store. */
export function durationToHours(value: number, hoursPerDay: number, unit = displaySettings.durationUnit): number {
  return unit === 'h' ? value : value * hoursPerDay;
}
