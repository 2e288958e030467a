import { createStore } from '../../ui/create-store';

/** What the task sheet shows beside its rows, for as long as it is drawn. */
export const sheetStore = createStore(() => ({
  /** The list of columns that can be added is open. */
  isAddingColumn: false,
}));

/** Opens the list of columns that can be added to the current table. */
export function openColumnList(): void {
  sheetStore.setState({ isAddingColumn: true });
}
