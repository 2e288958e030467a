import { expect, it } from 'vitest';
import { formatDurationText, parseDurationText } from './duration-text';

it('reads durations in every unit, elapsed ones and estimates among them, and refuses what is none', () => {
  const hours = [
    ['5D', 40],
    [' 5 days ', 40],
    ['1.5', 12],
    ['2w', 80],
    ['16h', 16],
    ['30m', 0.5],
    ['1mo', 160],
    ['3ed', 72],
    ['5e', 120],
    ['1ew', 120],
    ['1eh', 1],
    ['1em', 0.05],
    ['0', 0],
  ] as const;
  for (const [text, expected] of hours) {
    expect(parseDurationText(text, 8), text).toEqual({ hours: expected, estimated: false });
  }
  expect(parseDurationText('5 ?', 8)).toEqual({ hours: 40, estimated: true });
  expect(['1w', '1ed', '1ew', '1eh'].map((text) => parseDurationText(text, 10)?.hours)).toEqual([50, 24, 120, 1]);
  for (const text of ['', '-1d', '2x', '.5d', '5 d ays', '5d!', 'd5'])
    expect(parseDurationText(text, 8), text).toBeNull();
});

it('prints hours as days that read back', () => {
  const printed = [40, 8, 12, 0, 3].map((hours) => formatDurationText(hours, 8));
  expect(printed).toEqual(['5 days', '1 day', '1.5 days', '0 days', '0.38 days']);
  expect(formatDurationText(8, 8, true)).toBe('1 day?');
  expect(formatDurationText(null, 8)).toBe('');
});
