import { useSyncExternalStore } from 'react';
import type { MspColumn, MspSheetContext, MspSheetRow } from '../core/tasks/sheet/records';
import { subscribeToAll } from '../ui/create-store';
import { mspUiStore } from './msp-ui-store';
import { projectStore } from './project-store';

/** The rows of the task sheet, whether or not it is drawn: the same list until something changes them. */
export function sheetRows(): readonly MspSheetRow[] {
  return [];
}

/** What the texts of its cells need; null without a project. */
export function sheetContext(): MspSheetContext | null {
  return null;
}

/** The columns of the current table. */
export function sheetColumns(): readonly MspColumn[] {
  return [];
}

export function useSheetRows(): readonly MspSheetRow[] {
  return useSyncExternalStore(subscribe, sheetRows);
}

export function useSheetContext(): MspSheetContext | null {
  return useSyncExternalStore(subscribe, sheetContext);
}

export function useSheetColumns(): readonly MspColumn[] {
  return useSyncExternalStore(subscribe, sheetColumns);
}

const subscribe = subscribeToAll(projectStore, mspUiStore);
