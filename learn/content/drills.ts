import type { LevelNumber } from './course';

export interface DrillSet {
  /** "DR1" to "DR5"; the best score is kept under it. */
  id: string;
  lvl: LevelNumber;
  title: string;
  /** Ten questions, each with four answers and the place of the right one. */
  qs: { q: string; o: string[]; a: number }[];
}

export const DRILLS: DrillSet[] = [];
