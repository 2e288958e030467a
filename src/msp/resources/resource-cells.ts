import { clamp } from '../../basics/numbers';
import { placeFinder } from '../../core/schedule/lookups';
import type { Resource } from '../../core/schedule/resources';
import { resourceSheetColumns } from '../../core/tasks/resources/resource-columns';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { createStore } from '../../ui/create-store';
import type { CellEdit } from '../sheet/sheet-store';

/** The id of a resource or, for a blank row, its number below the last one: it stays with its row when others go. */
export type ResourcePlace = string | number;

/** The cell of the resource sheet that keys act on, and how its editor was opened if it is open. */
export const resourceCellStore = createStore(() => ({
  active: null as { place: ResourcePlace; column: string; isTaken?: true } | null,
  editing: null as CellEdit | null,
}));

/** How many rows below the last resource take the name of a new one. */
export const blankRows = 3;

const placeOfResource = placeFinder<Resource>(({ id }) => id);

function resources(): readonly Resource[] {
  return projectStore.getState().schedule?.resources ?? [];
}

/** Forgets what an undo or another edit has taken away. */
export function forgetLostResources(): void {
  const { selRes } = mspUiStore.getState();
  if (selRes !== null && placeOfResource(resources(), selRes) === undefined) mspUiStore.setState({ selRes: null });
  if (activePosition() === undefined) resourceCellStore.setState(resourceCellStore.getInitialState());
}

export function activePosition(): number | undefined {
  const place = resourceCellStore.getState().active?.place;
  if (place === undefined) return undefined;
  return typeof place === 'number' ? resources().length + place : placeOfResource(resources(), place);
}

/** Makes a cell the active one. Without a column, it lies in that of the one before. */
export function activate(place: ResourcePlace, column?: string): void {
  const kept = resourceCellStore.getState().active?.column ?? 'name';
  resourceCellStore.setState({ active: { place, column: column ?? kept }, editing: null });
}

/** Makes a row the active one and its resource the selected one; a blank row has none. */
export function pressRow(place: ResourcePlace, column?: string): void {
  mspUiStore.setState({ selRes: typeof place === 'string' ? place : null });
  activate(place, column);
}

export function moveToRow(position: number): void {
  pressRow(placeAt(position));
}

/** The place of a position, or of the nearest one that there is. */
export function placeAt(position: number): ResourcePlace {
  const all = resources();
  const inside = clamp(position, 0, all.length + blankRows - 1);
  return all[inside]?.id ?? inside - all.length;
}

export function moveSideways(steps: number): void {
  const { active } = resourceCellStore.getState();
  if (!active) return;
  const place = resourceSheetColumns.findIndex(({ key }) => key === active.column);
  activate(active.place, resourceSheetColumns[clamp(place + steps, 0, resourceSheetColumns.length - 1)].key);
}

/** Gives the keyboard a cell to begin with: the name of the selected resource, or else of the first row. */
export function activateFirst(): void {
  if (activePosition() === undefined) activate(mspUiStore.getState().selRes ?? resources()[0]?.id ?? 0, 'name');
}

/** Leads to the first blank row, where the name of a new resource can be typed at once. */
export function goToNewResource(): void {
  pressRow(0, 'name');
}

/** Opens the editor of the active cell; false where nothing can be typed. A new name is typed in the first blank row. */
export function startEditing(editing: CellEdit = {}): boolean {
  const { active } = resourceCellStore.getState();
  if (!active || !isTypable(active.place, active.column)) return false;
  if (typeof active.place === 'number') activate(0);
  resourceCellStore.setState({ editing });
  return true;
}

/** The same for what is typed: the status line says why it is lost. */
export function startTyping(editing: CellEdit): void {
  if (startEditing(editing)) return;
  const isBlank = typeof resourceCellStore.getState().active?.place === 'number';
  const why = isBlank ? 'Type the name of the new resource first.' : 'Nothing can be typed into this column.';
  projectStore.getState().setStatus(why);
}

function isTypable(place: ResourcePlace, column: string): boolean {
  if (typeof place === 'number') return column === 'name';
  return resourceSheetColumns.some(({ key, edit }) => key === column && edit !== undefined);
}
