/*
 * Checks that a zoom holds times rather than places, so that it survives a change of the list.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { shownPeriods, wholeRange, withFirstPeriod, withLastPeriod } from './period-zoom';

const periods = (count: number, days: number) =>
  Array.from({ length: count }, (_, place) => ({
    t0: place * days * dayMs,
    t: (place + 1) * days * dayMs - 1,
    bl: 0,
    act: 0,
    rem: 0,
  }));
/**
 * Both lists cover 336 days, so one zoom can be tried on either.
 */
const months = periods(12, 28);
const weeks = periods(48, 7);

test('until an end is moved the range is the whole list, however the list changes', () => {
  expect(shownPeriods(months, wholeRange)).toEqual({ first: 0, last: 11 });
  expect(shownPeriods(weeks, wholeRange)).toEqual({ first: 0, last: 47 });
  // Month 3 begins on day 84, as does week 12; week 11 ends a millisecond earlier and is left out.
  const later = withFirstPeriod(months, wholeRange, 3);
  expect(shownPeriods(months, later)).toEqual({ first: 3, last: 11 });
  expect(shownPeriods(weeks, later)).toEqual({ first: 12, last: 47 });
  expect(shownPeriods(weeks, withFirstPeriod(months, later, 0))).toEqual({ first: 0, last: 47 });
});

test('two periods always stay, wherever the ends are moved and however short the list becomes', () => {
  const three = periods(3, 28);
  // Place 2 is the last one, so the start is held at 1.
  expect(shownPeriods(three, withFirstPeriod(three, wholeRange, 2))).toEqual({ first: 1, last: 2 });
  expect(shownPeriods(three, withLastPeriod(three, wholeRange, 0))).toEqual({ first: 0, last: 1 });
  // Starts on day 280, long after the three months have ended.
  const end = withFirstPeriod(months, wholeRange, 10);
  expect(shownPeriods(three, end)).toEqual({ first: 1, last: 2 });
  expect(shownPeriods(periods(1, 28), end)).toEqual({ first: 0, last: 0 });
});
