/*
 * Holds the printed weekday date and its reader to each other in both orders of day and month, an
 * order that is shared state and not an argument.
 */
import { afterEach, expect, it } from 'vitest';
import { applyDateForm, parseTypedDate } from '../../../basics/dates';
import { formatWeekdayDateOrNA } from './date-text';

afterEach(() => applyDateForm(''));

it('prints a day so that it reads back, in the order of day and month that all screens have', () => {
  // Months count from 0 here, so this is 5 February.
  const day = Date.UTC(2024, 1, 5);
  expect(formatWeekdayDateOrNA(day + 1)).toBe('Mon 05/02/24');
  expect(parseTypedDate('Mon 05/02/24')).toBe(day);
  applyDateForm('mm/dd/yyyy');
  expect(formatWeekdayDateOrNA(day)).toBe('Mon 02/05/24');
  expect(parseTypedDate('Mon 02/05/24')).toBe(day);
  expect(formatWeekdayDateOrNA(null)).toBe('NA');
});
