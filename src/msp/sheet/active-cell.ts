import { clamp } from '../../basics/numbers';
import { projectStore } from '../../state/project-store';
import { sheetColumns } from '../../state/task-sheet';
import { placeAt, positionOf, positionOfRecord } from './sheet-places';
import { selectAt } from './sheet-selection';
import { sheetStore } from './sheet-store';

/** Makes a cell the active one. Without a column, it lies in that of the one before. */
export function activate(position: number, column?: string): void {
  const kept = sheetStore.getState().active?.column ?? 'name';
  sheetStore.setState({ active: { place: placeAt(position), column: column ?? kept } });
}

/** Moves the active cell to another row and selects that; extending, all rows from the anchor. */
export function moveToRow(position: number, extend = false): void {
  const inside = positionOf(placeAt(position))!;
  selectAt(inside, { range: extend, add: false });
  activate(inside);
}

/** Moves the active cell some columns to the right, or to the left, as far as there are any. */
export function moveSideways(steps: number): void {
  const { active } = sheetStore.getState();
  const columns = sheetColumns();
  if (!active || columns.length === 0) return;
  const place = columns.findIndex(({ key }) => key === active.column);
  // From a column that is not shown any more, the way leads to the first.
  const next = place < 0 ? 0 : clamp(place + steps, 0, columns.length - 1);
  moveToColumn(columns[next].key);
}

export function moveToColumn(column: string): void {
  const { active } = sheetStore.getState();
  if (active) sheetStore.setState({ active: { place: active.place, column } });
}

/** Gives the keyboard a cell to begin with: the name of the selected task, or else of the first row. */
export function activateFirst(): void {
  const { selectedActivity } = projectStore.getState();
  if (sheetStore.getState().active) return;
  activate((selectedActivity === null ? undefined : positionOfRecord('task', selectedActivity)) ?? 0, 'name');
}

/** The position of the active cell. */
export function activePosition(): number | undefined {
  const { active } = sheetStore.getState();
  return active ? positionOf(active.place) : undefined;
}
