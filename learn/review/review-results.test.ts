/*
 * Runs the recording functions on a blank save and compares what they return.
 */
import { expect, it } from 'vitest';
import { blank, type CourseSave } from '../state/course-save';
import { recordReview, recordStage } from './review-results';

it.each([
  ['B1', 6, { floatRight: 2, pathRight: 3 }],
  ['B2', 5, { dcmaRight: 1, calRight: 1 }],
  ['B3', 6, { evmRun: 6, evmBest: 6 }],
  ['B4', 6, {}],
])('the stages of %s count for the skills that they ask for', (id, stages, skills) => {
  // Every stage is recorded once, in order, each on the save that the one before returned.
  const places = Array.from({ length: stages }, (_, place) => place);
  const after = places.reduce<CourseSave>((S, place) => recordStage(S, id, place), blank());
  // Compares all counters, so one that moved by mistake fails too.
  expect(after.M).toEqual({ ...blank().M, ...skills });
});

it('a completed review keeps the time of the latest run', () => {
  // The later time replaces the earlier one even though it is longer.
  const after = recordReview(recordReview(blank(), 'B2', 300), 'B2', 420);
  expect(after.bosses).toEqual({ B2: { done: true, hearts: 3, secs: 420 } });
});
