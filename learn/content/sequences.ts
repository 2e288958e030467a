import type { LevelNumber } from './course';

export interface SequenceExercise {
  /** "SQ1" to "SQ5"; the result is kept under it. */
  id: string;
  lvl: LevelNumber;
  title: string;
  intro: string;
  /** The steps in their right order. All differ, since they are judged by their texts. */
  items: string[];
}

export const SEQUENCES: SequenceExercise[] = [];
