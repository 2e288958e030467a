import type { Relationship, RelationshipType } from '../../schedule/activity';
import type { OutlineRow } from '../../schedule/outline';
import type { Schedule } from '../../schedule/schedule';

export interface PredecessorEntry {
  /** The task ID that was typed. */
  row: number;
  type: RelationshipType;
  lagHours: number;
  /** A share of the predecessor's duration. */
  lagPercent?: number;
}

/** Reads "3,5SS+2d"; throws a sentence about the first entry that is not understood. */
export function parsePredecessorText(_text: string, _hpd: number): PredecessorEntry[] {
  return [];
}

/** Makes a typed list all the links into a task; throws a sentence when an entry names no task that can be one. */
export function applyPredecessorText(
  schedule: Schedule,
  _taskId: string,
  _text: string,
  _rowIds: readonly OutlineRow[],
  _hpd: number,
): Schedule {
  return schedule;
}

/** A link as it is typed, from the row at its other end: "3", "3FS+2 days". */
export function predecessorText(_link: Relationship, row: number, _hpd: number): string {
  return String(row);
}
