import { wallTime } from '../../basics/dates';
import { plainNumber } from '../../basics/numbers';
import { hourMs, type Time } from '../../basics/time';
import type { AgreedBudget, ConstraintType, DurationType, RelationshipType } from '../../core/schedule/activity';
import type { Resource } from '../../core/schedule/resources';
import { compact, decimalText, nonZero } from '../values';
import { childText, type XmlElement } from '../xml';

/* The codes of Microsoft Project XML, and the forms in which it writes values. */

export const mspLinkTypes: Record<string, RelationshipType> = { 0: 'FF', 1: 'FS', 2: 'SF', 3: 'SS' };

export const mspConstraintTypes: Record<string, ConstraintType> = {
  1: 'as-late-as-possible',
  2: 'start-on',
  3: 'finish-on',
  4: 'start-on-or-after',
  5: 'start-on-or-before',
  6: 'finish-on-or-after',
  7: 'finish-on-or-before',
};

export const mspTaskTypes: Record<string, DurationType> = {
  0: 'fixed-units-time',
  1: 'fixed-duration-units',
  2: 'fixed-units',
};

export const mspAccruals: Record<string, NonNullable<Resource['accrueAt']>> = { 1: 'start', 2: 'end' };

/** The formats in which Microsoft Project shows a duration or a lag: days that count at work, or day and night. */
const days = 7;
const elapsedDays = 8;
/** What the format of an estimate has on top. */
const estimate = 32;

export function durationFormatOf(isElapsed = false, isEstimate = false): number {
  return (isElapsed ? elapsedDays : days) + (isEstimate ? estimate : 0);
}

/** Whether a format is that of elapsed minutes, hours, days, weeks, months or percent. */
export function isElapsedFormat(format: number | null): boolean {
  return [4, 6, 8, 10, 12, 20].includes((format ?? days) % estimate);
}

/** Whether a lag is told in percent, elapsed or not. */
export function isPercentFormat(format: number | null): boolean {
  return [19, 20].includes((format ?? days) % estimate);
}

/** Slack and lag are counted in tenths of minutes. */
export const tenthsPerHour = 600;

/** Costs are counted in hundredths of the currency. Rates are not: 24 hours at a rate of 10 cost 24000. */
const hundredths = 100;

export function numberIn(element: XmlElement | undefined, name: string): number | null {
  const text = childText(element, name);
  return text === '' ? null : plainNumber(text);
}

export const flagIn = (element: XmlElement, name: string) => childText(element, name) === '1';
export const mspDateIn = (element: XmlElement | undefined, name: string) => parseMspDate(childText(element, name));
export const hoursIn = (element: XmlElement, name: string) => parseMspDuration(childText(element, name));
export const costIn = (element: XmlElement, name: string) => (numberIn(element, name) ?? 0) / hundredths;

/** The budget in a baseline; none where nothing was planned. */
export function budgetIn(baseline: XmlElement): AgreedBudget | undefined {
  // The fixed costs of tasks are not read, so they are no part of their budgets either.
  const whole = costIn(baseline, 'Cost');
  const cost = nonZero(whole && whole - costIn(baseline, 'FixedCost'));
  const work = nonZero(hoursIn(baseline, 'Work'));
  return cost || work ? compact<AgreedBudget>({ cost, work, labor: work }) : undefined;
}

const dateForm = /^(\d{4})-(\d\d)-(\d\d)(?:T(\d\d):(\d\d)(?::(\d\d))?)?/;

/** The time of a text such as "2026-10-19T07:00:00", whatever zone follows; null when it is no date. */
function parseMspDate(text: string): Time | null {
  const parts = dateForm.exec(text);
  if (!parts) return null;
  const [, year, month, day, hour = 0, minute = 0, second = 0] = parts;
  const start = wallTime(Number(year), Number(month), Number(day));
  return start === null ? null : start + Number(hour) * hourMs + (Number(minute) * 60 + Number(second)) * 1000;
}

const amount = String.raw`(\d+(?:\.\d+)?)`;
const durationForm = new RegExp(`^(-)?P(?:${amount}D)?(?:T(?:${amount}H)?(?:${amount}M)?(?:${amount}S)?)?$`);

/** The hours of a text such as "PT7H30M0S"; null for any other, and for one with years, months or weeks. */
export function parseMspDuration(text: string): number | null {
  const parts = durationForm.exec(text);
  if (!parts) return null;
  const [, minus, days = 0, hours = 0, minutes = 0, seconds = 0] = parts;
  const total = Number(days) * 24 + Number(hours) + Number(minutes) / 60 + Number(seconds) / 3600;
  if (!Number.isFinite(total)) return null;
  return minus ? 0 - total : total;
}

/** The hour of the day that a text such as "13:30:00" names; 0 for any other. */
export function parseMspClock(text: string): number {
  const [, hours = 0, minutes = 0] = /^(\d{1,2}):(\d\d)/.exec(text) ?? [];
  return Number(hours) + Number(minutes) / 60;
}

export function formatMspDate(time: Time | null | undefined): string {
  return time == null ? '' : new Date(time).toISOString().slice(0, 19);
}

/** To the minute, and never below zero. */
export function formatMspDuration(hours: number | null | undefined): string {
  return formatSeconds(Math.round(Math.max(0, hours ?? 0) * 60) * 60);
}

/** The quantity of a material, which the format has as hours. A hundredth of it is 36 seconds. */
export function formatMspQuantity(quantity: number): string {
  return formatSeconds(Math.round(Math.max(0, quantity) * 3600));
}

function formatSeconds(seconds: number): string {
  return `PT${Math.floor(seconds / 3600)}H${Math.floor(seconds / 60) % 60}M${seconds % 60}S`;
}

export function formatMspCost(cost: number): string {
  return decimalText(cost * hundredths, 4);
}

export function formatMspFlag(holds: boolean | undefined): string {
  return holds ? '1' : '0';
}
