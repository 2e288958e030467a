import { afterEach, expect, test } from 'vitest';
import { applyDateForm, datesOfTable, formatDay, formatDayAndTime, parseDateText, parseTypedDate } from './dates';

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

test.each([
  ['8:00 AM', 8],
  ['8:00AM', 8],
  ['8:00:00 p.m.', 20],
  ['12:00 AM', 0],
  ['12:30 pm', 12.5],
  ['8:00 AM A', 8],
  ['13:00 PM', null],
])('a clock may say the half of its day: %s', (text, hour) => {
  expect(parseTypedDate(`Fri 6/3/2026 ${text}`)).toBe(hour === null ? null : day + hour * 3_600_000);
});

test.each([
  ['a weekday that fits one order', ['Tue 2/3/26'], '2026-02-03'],
  ['a day above 12', ['2/3/26', '1/13/26 8:00 AM'], '2026-02-03'],
  ['neither', ['2/3/26', '4/5/26'], null],
  ['a weekday that fits both', ['Fri 2/6/26', 'Fri 6/2/26'], null],
  ['a point', ['2.3.26'], '2026-03-02'],
  ['most of them, where one has a wrong weekday', ['2/3/26', 'Tue 2/3/26', '13/3/26', '14/3/26'], '2026-03-02'],
])('the order of day and month in a table is told by %s', (_, texts, expected) => {
  for (const form of ['dd/mm/yyyy', 'mm/dd/yyyy']) {
    applyDateForm(form);
    const [first] = texts;
    const day = parseTypedDate(datesOfTable(texts)(first));
    expect(day).toBe(expected === null ? parseTypedDate(first) : Date.parse(expected));
  }
});
