/*
 * Searches the ribbon by flattening its tabs, the format tab included, into menu lines, letting
 * menuItems turn these into entries, and filtering and ranking them by label.
 */
import { type MenuLine, menuItems } from '../../panes/command-menu';
import type { MenuEntry } from '../../ui/menus/menu-list';
import type { RibbonItem } from './ribbon-items';
import { formatRibbonTab, ribbonTabs } from './ribbon-tabs';

const mostAnswers = 7;

/**
 * What the ribbon can do now whose name has a text in it, the names that begin with it first. A single letter is no name
 * yet.
 */
export function commandsByName(text: string): MenuEntry[] {
  const wanted = text.trim().toLowerCase();
  if (wanted.length < 2) return [];
  const items = [...ribbonTabs, formatRibbonTab].flatMap(({ groups }) => groups.flatMap((group) => group.items));
  const found = new Map<string, MenuEntry>();
  for (const entry of menuItems(items.flatMap(linesOf))) {
    if (entry === 'sep' || entry.disabled || !entry.label.toLowerCase().includes(wanted)) continue;
    // A command may stand on several tabs; the first entry with a label wins.
    if (!found.has(entry.label)) found.set(entry.label, entry);
  }
  const placeIn = ({ label }: MenuEntry) => label.toLowerCase().indexOf(wanted);
  // Sorted before it is cut, so a good match on a late tab is not lost. For "task", "Task Usage"
  // (0) precedes "New Task" (4); equal places keep the ribbon's order.
  return [...found.values()].sort((one, other) => placeIn(one) - placeIn(other)).slice(0, mostAnswers);
}

/**
 * Rows and columns are opened up recursively; lists and parts yield nothing.
 */
function linesOf(item: RibbonItem): readonly MenuLine[] {
  switch (item.kind) {
    case 'button':
      return [[typeof item.label === 'string' ? item.label : item.label(), item.command]];
    case 'check':
      return [item.command];
    case 'menu':
      return item.lines();
    case 'row':
    case 'column':
      return item.items.flatMap(linesOf);
    default:
      return [];
  }
}
