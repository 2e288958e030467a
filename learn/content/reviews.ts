/*
 * Gathers the four level reviews into one list and finds the review of a level by its position.
 */
import type { LevelNumber, LevelReview } from './records';
import { baselineReview } from './reviews/baseline-review';
import { delayClaim } from './reviews/delay-claim';
import { monthlyReport } from './reviews/monthly-report';
import { networkByHand } from './reviews/network-by-hand';

/** The reviews, one for each level, in their order. */
export const BOSSES: LevelReview[] = [networkByHand, baselineReview, monthlyReport, delayClaim];

/**
 * Level 1 is at place 0, so reordering `BOSSES` would return the wrong review.
 */
export function bossOf(level: LevelNumber): LevelReview {
  return BOSSES[level - 1];
}
