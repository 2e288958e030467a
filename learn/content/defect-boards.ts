import type { LevelNumber } from './course';

export interface DefectBoard {
  /** "DF1" or "DF2"; the result is kept under it. */
  id: string;
  lvl: LevelNumber;
  title: string;
  intro: string;
  cols: string[];
  /** `c` holds a cell for each column, the second being the name of the activity. `bad` explains what is wrong, where something is. */
  rows: { c: string[]; bad?: string }[];
}

export const DEFECTS: DefectBoard[] = [];
