/*
 * Answers the keyboard for the reports page through one listener on the window. Each key passes a
 * fixed chain: Tab first, then the keys that move between the parts of the page, and only while
 * editing Escape and the editing commands.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react';
import { commandOfKey, isDragging } from '../../commands/keys';
import { answerPartKey } from '../../panes/window-parts';
import { isDisplayWindow } from '../../platform/address';
import { keepFocusIn, keepingFocus } from '../../ui/focus';
import { isField } from '../../ui/keys';
import { isUppermost } from '../../ui/layers';
import { redoEdit, removeWidget, undoEdit } from '../state/edit-dashboard';
import { reportsStore, selectWidget } from '../state/reports-store';

const editingKeys = [
  { keys: ['Ctrl+Z'], run: undoEdit },
  { keys: ['Ctrl+Y', 'Ctrl+Shift+Z'], run: redoEdit },
  { keys: ['Del', 'Backspace'], run: removeSelectedWidget },
];

const pageParts = { parts: ['.reports-list', '.dash-bar', '.dash-canvas', '.inspector', '.reports-topbar'] };

/**
 * Reads the selection when the key is pressed, and does nothing when no widget is selected.
 */
function removeSelectedWidget(): void {
  const { selectedWidget } = reportsStore.getState();
  if (selectedWidget !== null) removeWidget(selectedWidget);
}

/** The keys of the page, which rest while anything lies over it. Tab stays within it where it covers the window. */
export function useReportKeys(page: RefObject<HTMLElement | null>): void {
  // An effect event sees the values of the latest render, so the listener below can be added once
  // and need not be replaced.
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || !isUppermost(page.current)) return;
    const { isEditing } = reportsStore.getState();
    if (event.key === 'Tab') {
      if (!isDisplayWindow()) keepFocusIn(page.current!, event);
    } else if (answerPartKey(event, pageParts)) event.preventDefault();
    else if (!isEditing || isDragging()) return;
    else if (event.key === 'Escape') selectWidget(null);
    else if (!isField(event.target)) {
      const command = commandOfKey(event, editingKeys);
      if (!command) return;
      event.preventDefault();
      keepingFocus(command.run);
    }
  });
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
}
