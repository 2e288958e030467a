import type { DefectBoard } from '../content/defect-boards';
import type { CourseSave, DefectResult } from '../state/course-save';

interface BoardOutcome extends DefectResult {
  found: number;
  /** Clean rows that were flagged. */
  falsePositives: number;
}

/** How many rows of a board hold a defect. */
export function defectsOn({ rows }: DefectBoard): number {
  return rows.filter(({ bad }) => bad).length;
}

/** What the flagged rows, given by their places, are worth. Each clean one among them costs a defect found. */
export function outcomeOf(board: DefectBoard, flagged: number[]): BoardOutcome {
  const found = flagged.filter((place) => board.rows[place].bad).length;
  const falsePositives = flagged.length - found;
  return {
    found,
    falsePositives,
    score: Math.max(0, found - falsePositives),
    perfect: found === defectsOn(board) && falsePositives === 0,
  };
}

/** Records the result in the place of the one before, also of a better one. */
export function recordBoard(S: CourseSave, { id }: DefectBoard, { score, perfect }: DefectResult): CourseSave {
  return {
    ...S,
    defects: { ...S.defects, [id]: { score, perfect } },
    M: perfect ? { ...S.M, defectPerfect: true } : S.M,
  };
}
