import type { LevelNumber } from './course';

export type Grade = 'strong' | 'defensible' | 'weak';

export interface DecisionScenario {
  /** "DC1" to "DC4"; the choice is kept under it. */
  id: string;
  lvl: LevelNumber;
  title: string;
  scenario: string;
  /** What to do, how well it can be defended, and what comes of it. */
  opts: { t: string; v: Grade; o: string }[];
}

export const DECISIONS: DecisionScenario[] = [];
