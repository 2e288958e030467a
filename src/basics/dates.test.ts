/*
 * Checks that days written in the forms of the screen are read back as the same days, and that the
 * order of day and month in dates of numbers alone comes from the form, a weekday or the rest of a
 * table. The form is shared state of the module, so a test applies one before it formats or reads.
 * Table tests go through `read`, which settles the order by column, and then through `dayOf`.
 */
import { afterEach, expect, test } from 'vitest';
import {
  applyDateForm,
  datesOfTable,
  formatDay,
  formatDayAndTime,
  parseDateText,
  parseTypedDate,
  withShownDays,
} from './dates';

// A form left behind by one test would change how the next one reads numbers alone.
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
  // Kept texts are read without any order of day and month, so those with slashes name no day.
  expect(parseDateText(text)).toBe(text.includes('/') ? null : day);
  // The years of the last century have all their digits, or they would come back a hundred years later.
  expect(parseTypedDate(formatDay(Date.UTC(1998, 2, 6)))).toBe(Date.UTC(1998, 2, 6));
  applyDateForm('');
  expect(parseTypedDate(text)).toBe(elsewhere);
});

test('the days of a text for files follow the user on the screen, and names keep theirs', () => {
  applyDateForm('mm/dd/yyyy');
  const text = 'A1 Revision of 06-Mar-26: start-on 09-Mar-26; baseline finish 24-Nov-4637';
  // Only days behind the last colon change, so the one in the name stays.
  expect(withShownDays(text)).toBe('A1 Revision of 06-Mar-26: start-on 03/09/2026; baseline finish 11/24/4637');
});

test('a planner may write a day in other ways, but none that is guessed', () => {
  const texts = [
    '6/3/26',
    '6.3.26',
    '06-03-2026',
    '2026-3-6',
    '6 mar 26',
    'Friday 6 March 2026',
    'Friday, March 6, 2026',
    'Mar-06-26',
    'Fri. 6/3/26',
    '06-Mar-26 A',
  ];
  for (const text of texts) expect(parseTypedDate(text), text).toBe(day);
  // With the day first, "3/13/26" would need a 13th month; it is refused and not turned round.
  for (const text of [
    '3/13/26',
    '31/04/26',
    '29/02/23',
    '2026-02-30',
    '6 foo 26',
    '6 Mar 7 26',
    'Mar 26',
    '6/3',
    '06-Mar-26 25:00',
    '0202-03-06',
    'NA',
    '',
  ])
    expect(parseTypedDate(text), text).toBeNull();
});

test('a weekday settles which number is the month', () => {
  for (const form of ['dd/mm/yyyy', 'mm/dd/yyyy']) {
    applyDateForm(form);
    // The 13th of January 2026 is a Tuesday, so "Thu" fits neither order and the form decides:
    // with months first, 13 is no month.
    expect(['Tue 2/3/26', 'Mon 2/3/26', 'Tue 1/13/26', 'Thu 13/1/26'].map(dayOf)).toEqual([
      '2026-02-03',
      '2026-03-02',
      '2026-01-13',
      form === 'dd/mm/yyyy' ? '2026-01-13' : null,
    ]);
  }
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
  // An hour above 12 with a half of the day makes the whole text unreadable, not just its clock.
  expect(parseTypedDate(`Fri 6/3/2026 ${text}`)).toBe(hour === null ? null : day + hour * 3_600_000);
});

/**
 * Ten days above 12 outvote one mistyped date: the sum is -10 + 1 = -9, and 9 reaches 0.8 × 11 =
 * 8.8.
 */
const days = [13, 14, 15, 16, 17, 18, 19, 20, 21, 22].map((day) => `${day}/3/26`);

test.each<[string, string[], string | null]>([
  ['a weekday that fits one order', ['2/3/26', 'Tue 2/3/26'], '2026-02-03'],
  ['a day above 12', ['2/3/26', '1/13/26 8:00 AM'], '2026-02-03'],
  ['neither', ['2/3/26', '4/5/26'], null],
  ['a weekday that fits both', ['Wed 1/7/26'], null],
  ['a point', ['2.3.26'], '2026-03-02'],
  ['nearly all of them', ['2/3/26', '3/13/26', ...days], '2026-03-02'],
])('the order of day and month in a column is told by %s', (_, texts, expected) => {
  for (const form of ['dd/mm/yyyy', 'mm/dd/yyyy']) {
    applyDateForm(form);
    const [first] = texts;
    // Null stands for an order that nothing tells, where the first date is read by the form alone.
    expect(read(texts.map((text) => [text]))[0]).toEqual([expected ?? dayOf(first)]);
  }
});

test('columns may differ in their order, and no date is guessed where a column contradicts itself', () => {
  for (const form of ['dd/mm/yyyy', 'mm/dd/yyyy']) {
    applyDateForm(form);
    // The last column tells +1, -1 and +1; their sum of 1 is below 0.8 × 3, so its plain "2/3/26"
    // becomes unreadable, while dates that tell their own order stay readable.
    expect(
      read([
        ['13/1/26', '1/13/26', '1/13/26'],
        ['2/3/26', '2/3/26', '13/1/26'],
        ['5/5/26', '', '2/3/26'],
        ['2-Mar-26', 'soon', 'Tue 2/3/26'],
      ]),
    ).toEqual([
      ['2026-01-13', '2026-01-13', '2026-01-13'],
      ['2026-03-02', '2026-02-03', '2026-01-13'],
      ['2026-05-05', null, null],
      ['2026-03-02', null, '2026-02-03'],
    ]);
  }
});

function read(rows: string[][]) {
  const plainDate = datesOfTable(
    rows,
    rows[0].map(() => true),
  );
  // The texts come back in the order of the current form, so `dayOf` has to run before another is
  // applied.
  return rows.map((row) => row.map((text, place) => dayOf(plainDate(text, place))));
}

function dayOf(text: string) {
  const time = parseTypedDate(text);
  return time === null ? null : new Date(time).toISOString().slice(0, 10);
}
