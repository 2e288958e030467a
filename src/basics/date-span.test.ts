import { expect, test } from 'vitest';
import { type Dates, spanOfDates, widenedSpan } from './date-span';

/** The start of some years. */
const datesIn =
  (...years: number[]): Dates =>
  (add) => {
    for (const year of years) add(Date.UTC(year, 0));
  };
const yearsOf = (span: ReturnType<typeof spanOfDates>) =>
  span && [span.start, span.finish].map((time) => new Date(time).getUTCFullYear());

test.each([
  ['all dates', [2026, 2024, 2025], [2024, 2026]],
  ['a mine that is worked for sixty years', [2024, 2026, 2026, 2086], [2024, 2086]],
  ['a project of centuries without a long pause', [1882, 1926, 1990, 2026, 2100], [1882, 2100]],
  ['no mistyped year ahead', [2024, 2026, 4637, 2025], [2024, 2026]],
  ['no wrong century', [2024, 2036, 2126, 2025], [2024, 2036]],
  ['none in the past', [1900, 2024, 2026, 2025], [2024, 2026]],
  ['not what follows a mistyped year, though it be the most', [2024, 2025, 4637, 4638, 4639], [2024, 2025]],
  ['two dates, of which either may be mistyped', [2026, 4637], [2026, 4637]],
  ['nothing without dates', [], null],
])('a chart shows %s', (_, years, shown) => {
  expect(yearsOf(spanOfDates(datesIn(...years)))).toEqual(shown);
});

test.each([
  ['widen it', [2022, 2030], [2022, 2030]],
  ['widen it step by step', [2060, 2044, 2030], [2024, 2060]],
  ['do not when they are decades away from all others', [1900, 2027, 2106, 2109, 4637], [2024, 2027]],
  ['leave it as it is when there are none', [], [2024, 2026]],
])('dates drawn beside the others %s', (_, years, shown) => {
  expect(yearsOf(widenedSpan(spanOfDates(datesIn(2024, 2026)), datesIn(...years)))).toEqual(shown);
  if (years.length > 0) expect(widenedSpan(null, datesIn(...years))).toEqual(spanOfDates(datesIn(...years)));
});
