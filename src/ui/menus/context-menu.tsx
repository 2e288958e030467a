import { useEffect } from 'react';
import { createStore } from '../create-store';
import { type MenuItem, MenuList, type Point, useDismissal } from './menu-list';

interface ContextMenuState {
  /** In the window; null while no menu is shown. */
  at: Point | null;
  items: readonly MenuItem[];
  byKey: boolean;
  /** Shows a menu in the place of any other. Opened by a key, it starts on its first entry. */
  show: (x: number, y: number, items: readonly MenuItem[], byKey?: boolean) => void;
  hide: () => void;
}

/** The one context menu of a window. */
export const contextMenuStore = createStore<ContextMenuState>((set) => ({
  at: null,
  items: [],
  byKey: false,
  show: (x, y, items, byKey = false) => set({ at: { x, y }, items, byKey }),
  hide: () => set({ at: null, items: [] }),
}));

/** Draws the context menu. Every layout holds it once. */
export function ContextMenuHost() {
  const { at, items, byKey, hide } = contextMenuStore.useValue((state) => state);
  // A button that has opened it closes it itself.
  useDismissal(at !== null, '.ctx-menu, [aria-haspopup="menu"][aria-expanded="true"]', hide);
  useEffect(() => hide, [hide]);
  return (
    at && (
      <MenuList
        key={`${at.x} ${at.y}`}
        label="Context menu"
        items={items}
        at={at}
        byKey={byKey}
        className="ctx-menu"
        onDone={hide}
      />
    )
  );
}
