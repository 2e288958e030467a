import { clamp } from '../../basics/numbers';
import { placeFinder } from '../../core/schedule/lookups';
import type { MspSheetRow } from '../../core/tasks/sheet/records';
import { sheetRows } from '../../state/task-sheet';
import { sheetStore } from './sheet-store';

/**
 * A position that stays with its record, wherever an edit or a scheduling run sorts that: the key of a row or, for a blank
 * one, its number below the last row.
 */
export type SheetPlace = string | number;

/** The place of a position, or of the nearest one that there is. */
export function placeAt(position: number): SheetPlace {
  const rows = sheetRows();
  const inside = clamp(position, 0, rows.length + sheetStore.getState().blankRows - 1);
  return rows[inside]?.key ?? inside - rows.length;
}

/** None when its row is not shown any more. */
export function positionOf(place: SheetPlace): number | undefined {
  const rows = sheetRows();
  return typeof place === 'number' ? rows.length + place : positionOfKey(rows, place);
}

export function rowAt(place: SheetPlace): MspSheetRow | undefined {
  const position = positionOf(place);
  return position === undefined ? undefined : sheetRows()[position];
}

/** The first position at which a record is listed: a task with several resources may stand in several groups. */
export function positionOfRecord(kind: MspSheetRow['kind'], id: string): number | undefined {
  const isListed = (row: MspSheetRow | undefined) => row?.kind === kind && row.id === id;
  if (isListed(rowAt(id))) return positionOf(id);
  const first = sheetRows().findIndex(isListed);
  return first < 0 ? undefined : first;
}

const positionOfKey = placeFinder<MspSheetRow>((row) => row.key);
