/*
 * Draws certificates on a fake canvas context and checks the texts that would appear on them. No
 * browser is needed: the globals are stubbed, and written collects what is passed to fillText.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { LESSONS } from '../content/lessons';
import { BOSSES } from '../content/reviews';
import { blank, type CourseSave } from '../state/course-save';
import { drawCertificate } from './drawing';

// The stubs must be in place before the first drawing, since a plain test run may have neither
// global.
vi.stubGlobal('document', {});
vi.stubGlobal('getComputedStyle', () => ({ getPropertyValue: () => '' }));
afterAll(() => void vi.unstubAllGlobals());

/** The texts of a certificate. */
function written(progress: Partial<CourseSave>): string[] {
  const texts: string[] = [];
  const pen = {
    canvas: { width: 800 },
    getTransform: () => ({ a: 1 }),
    // A width of 0 fits everywhere, so the search for a font size stops at the first one.
    measureText: () => ({ width: 0 }),
    fillText: (text: string) => texts.push(text),
  };
  // Any member that pen lacks reads as a function that does nothing, so strokes and fills pass
  // without effect.
  const ignored = { get: (target: object, name: string) => Reflect.get(target, name) ?? (() => {}) };
  drawCertificate(new Proxy(pen, ignored) as unknown as CanvasRenderingContext2D, 800, 566, {
    ...blank(),
    ...progress,
  });
  return texts;
}

test('it certifies no more than was done, and the day of the first pass where that is known', () => {
  // One minute before midnight UTC, the day would change if the date were written in a time zone
  // further east.
  const passed = { done: true, best: 26, passedAt: Date.UTC(2026, 2, 5, 23, 59) };
  const read = Object.fromEntries(LESSONS.map(({ id }) => [id, true as const]));
  const bosses = Object.fromEntries(BOSSES.map(({ id }) => [id, { done: true, hearts: 3, secs: 60 }]));
  expect(written({ master: passed, read })).toEqual(
    expect.arrayContaining(['has passed the final assessment in', '21 of 21', '0 of 4', 'Awarded 5 March 2026']),
  );
  // Without passedAt there must be no award line at all.
  const early = written({ master: { done: true, best: 26 }, read, bosses });
  expect(early).toContain('has completed the full programme of study in');
  expect(early.filter((text) => text.startsWith('Awarded'))).toEqual([]);
});
