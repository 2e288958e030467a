import { afterEach, expect, test } from 'vitest';
import { applyDateForm, formatDay, formatDayAndTime, parseDateText, parseTypedDate } from './dates';

afterEach(() => applyDateForm(''));

const day = Date.UTC(2026, 2, 6);
const clock = 8.5 * 3_600_000;

test.each([
  ['dd-Mmm-yy', '06-Mar-26', day],
  ['dd-Mmm-yyyy', '06-Mar-2026', day],
  ['dd/mm/yyyy', '06/03/2026', day],
  ['mm/dd/yyyy', '03/06/2026', Date.UTC(2026, 5, 3)],
  ['yyyy-mm-dd', '2026-03-06', day],
])('what is shown as %s is read as the same day, and has one meaning where it is kept', (form, text, elsewhere) => {
  applyDateForm(form);
  expect(formatDay(day)).toBe(text);
  expect(parseTypedDate(text)).toBe(day);
  expect(parseTypedDate(formatDayAndTime(day + clock))).toBe(day + clock);
  expect(parseDateText(text)).toBe(text.includes('/') ? null : day);
  // The years of the last century have all their digits, or they would come back a hundred years later.
  expect(parseTypedDate(formatDay(Date.UTC(1998, 2, 6)))).toBe(Date.UTC(1998, 2, 6));
  applyDateForm('');
  expect(parseTypedDate(text)).toBe(elsewhere);
});

test('a planner may write a day in other ways, but none that is guessed', () => {
  const texts = [
    '6/3/26',
    '6.3.26',
    '06-03-2026',
    '2026-3-6',
    '6 mar 26',
    'Friday 6 March 2026',
    'Fri. 6/3/26',
    '06-Mar-26 A',
  ];
  for (const text of texts) expect(parseTypedDate(text), text).toBe(day);
  for (const text of [
    '3/13/26',
    '31/04/26',
    '29/02/23',
    '2026-02-30',
    '6 foo 26',
    '6/3',
    '06-Mar-26 25:00',
    '0202-03-06',
    'NA',
    '',
  ])
    expect(parseTypedDate(text), text).toBeNull();
});
