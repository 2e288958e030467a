/*
 * Checks both directions between typed durations and hours: reading with units, estimates and
 * elapsed time, then printing as days.
 */
import { expect, it } from 'vitest';
import { formatDurationText, parseDurationText } from './duration-text';

it('reads durations in every unit, elapsed ones and estimates among them, and refuses what is none', () => {
  const hours = [
    ['5D', 40],
    [' 5 days ', 40],
    ['1.5', 12],
    ['2w', 80],
    ['16h', 16],
    ['2,5d', 20],
    ['30m', 0.5],
    ['1mo', 160],
    ['0', 0],
  ] as const;
  for (const [text, expected] of hours) {
    // With 8 hours a day, "2w" is 2 × 5 × 8 = 80 and "1mo" is 20 × 8 = 160.
    expect(parseDurationText(text, 8), text).toEqual({ hours: expected, estimated: false, elapsed: false });
  }
  expect(parseDurationText('5 ?', 8)).toEqual({ hours: 40, estimated: true, elapsed: false });
  const elapsed = [
    ['3ed', 72],
    ['5e', 120],
    ['1 eweek', 168],
    ['1emo', 720],
    ['6 ehrs', 6],
    ['30em', 0.5],
  ] as const;
  for (const [text, expected] of elapsed) {
    // A day of 10 hours must leave these alone: "3ed" stays 3 × 24 = 72.
    expect(parseDurationText(text, 10), text).toEqual({ hours: expected, estimated: false, elapsed: true });
  }
  // "2x" and "-1d" fit the pattern and are refused only after it, by unit and by sign.
  for (const text of ['', '-1d', '2x', '.5d', '5 d ays', '5d!', 'd5'])
    expect(parseDurationText(text, 8), text).toBeNull();
});

it('prints hours as days that read back', () => {
  // 3 / 8 = 0.375 shows as 0.38, which reads as 3.04 hours; typedHours exists to keep the 3.
  const printed = [40, 8, 12, 0, 3].map((hours) => formatDurationText(hours, 8));
  expect(printed).toEqual(['5 days', '1 day', '1.5 days', '0 days', '0.38 days']);
  expect(formatDurationText(8, 8, { estimated: true })).toBe('1 day?');
  expect([24, 60].map((hours) => formatDurationText(hours, 8, { elapsed: true }))).toEqual(['1 eday', '2.5 edays']);
  expect(formatDurationText(null, 8)).toBe('');
});
