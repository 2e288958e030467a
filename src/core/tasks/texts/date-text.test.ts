import { expect, it } from 'vitest';
import { formatWeekdayDateOrNA, parseTaskDateText } from './date-text';

it('reads a day in the ways in which planners write it, and prints it so that it reads back', () => {
  const day = Date.UTC(2024, 1, 5);
  const texts = ['05/02/24', '5.2.24', '05-02-2024', '2024-2-5', '5 feb 24', 'Monday 5 February 2024', 'Mon. 5/2/24'];
  for (const text of texts) expect(parseTaskDateText(text), text).toBe(day);
  expect(formatWeekdayDateOrNA(day + 1)).toBe('Mon 05/02/24');
  expect(parseTaskDateText('Mon 05/02/24')).toBe(day);
  expect(formatWeekdayDateOrNA(null)).toBe('NA');
});

it('counts on beyond the end of a year, and refuses days that a month does not have', () => {
  expect(formatWeekdayDateOrNA(parseTaskDateText('5/13/24'))).toBe('Sun 05/01/25');
  expect(formatWeekdayDateOrNA(parseTaskDateText('2024-02-30'))).toBe('Fri 01/03/24');
  for (const text of ['31/04/24', '29/02/23', '5 foo 24', '5/2', 'NA', '']) {
    expect(parseTaskDateText(text), text).toBeNull();
  }
});
