import { useEffect } from 'react';
import { createStore } from '../create-store';
import { type MenuItem, MenuList, type Point, useDismissal } from './menu-list';

interface ContextMenuState {
  /** In the window; null while no menu is shown. */
  at: Point | null;
  items: readonly MenuItem[];
  /** Shows a menu in the place of any other. */
  show: (x: number, y: number, items: readonly MenuItem[]) => void;
  hide: () => void;
}

/** The one context menu of a window. */
export const contextMenuStore = createStore<ContextMenuState>((set) => ({
  at: null,
  items: [],
  show: (x, y, items) => set({ at: { x, y }, items }),
  hide: () => set({ at: null, items: [] }),
}));

/** Draws the context menu. Every layout holds it once. */
export function ContextMenuHost() {
  const { at, items, hide } = contextMenuStore.useValue((state) => state);
  useDismissal(at !== null, '.ctx-menu', hide);
  useEffect(() => hide, [hide]);
  return (
    at && (
      <MenuList key={`${at.x} ${at.y}`} label="Context menu" items={items} at={at} className="ctx-menu" onDone={hide} />
    )
  );
}
