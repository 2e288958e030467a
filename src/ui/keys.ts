/** Whether a key press is meant for a field, not for the page. */
export function isField(target: EventTarget | null): boolean {
  return target instanceof HTMLElement && (target.isContentEditable || target.matches('input, select, textarea'));
}

/** Whether a key press is meant for a cell of a table of records, which hands on to its fields what is typed. */
export function isInCell(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest('table[role="grid"] td') !== null;
}

/** Whether a field takes text. Lists, sliders and boxes to tick keep the focus after a click, but have no use for Ctrl+A. */
export function takesText(target: EventTarget | null): boolean {
  return (
    isField(target) && !(target as HTMLElement).matches('select, [type="checkbox"], [type="radio"], [type="range"]')
  );
}

/** Whether Space belongs to what has the focus, as it does to a button or a link. */
export function isPressedBySpace(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches('button, a[href], summary, [role="button"]');
}

/**
 * Whether a field has an undo of its own. Fields below an element with `data-live` write into the project with every
 * key press, so there undo belongs to the project; a form among them is only taken as a whole, and a search writes nothing.
 */
export function hasOwnUndo(target: EventTarget | null): boolean {
  if (!takesText(target)) return false;
  return (target as HTMLElement).closest('[data-live], form, [type="search"]')?.matches('[data-live]') !== true;
}

/** Whether a key press asks for the context menu of what has the focus. */
export function isMenuKey({ key, shiftKey }: Pick<KeyboardEvent, 'key' | 'shiftKey'>): boolean {
  return key === 'ContextMenu' || (key === 'F10' && shiftKey);
}

/** How many rows a key moves down, or up, in a list. */
export function rowStepsOfKey(key: string, page: number): number | undefined {
  return { ArrowUp: -1, ArrowDown: 1, PageUp: -page, PageDown: page, Home: -Infinity, End: Infinity }[key];
}

/** How far a key moves the selection among things that lie beside and above each other. */
export function wayOfKey(key: string, rowsPerPage: number, step = 1): [right: number, down: number] | undefined {
  const ways: Record<string, [number, number]> = {
    ArrowLeft: [-step, 0],
    ArrowRight: [step, 0],
    ArrowUp: [0, -step],
    ArrowDown: [0, step],
    Home: [-Infinity, 0],
    End: [Infinity, 0],
    PageUp: [0, -rowsPerPage],
    PageDown: [0, rowsPerPage],
  };
  return ways[key];
}

type MoveKey = Pick<KeyboardEvent, 'key' | 'shiftKey' | 'ctrlKey' | 'metaKey'>;

/** The same for the active cell of a sheet, which Tab moves too; with Ctrl it goes as far as there are cells. */
export function cellMoveOfKey(
  { key, shiftKey, ctrlKey, metaKey }: MoveKey,
  rowsPerPage: number,
): [right: number, down: number] | undefined {
  if (key === 'Tab') return [shiftKey ? -1 : 1, 0];
  if (!ctrlKey && !metaKey) return wayOfKey(key, rowsPerPage);
  if (key === 'Home') return [-Infinity, -Infinity];
  return key === 'End' ? [Infinity, Infinity] : wayOfKey(key, rowsPerPage, Infinity);
}
