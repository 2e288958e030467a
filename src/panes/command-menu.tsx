import { type Command, isEnabled, isOffered, runCommand } from '../commands/command';
import { contextMenuStore } from '../ui/menus/context-menu';
import { Menu } from '../ui/menus/menu';
import type { MenuEntry, MenuItem, Point } from '../ui/menus/menu-list';

/** A line of a menu: a command, a command under the words of this menu, a separator, or an entry of its own. */
export type MenuLine = Command | readonly [label: string, command: Command] | MenuItem;

/** The entries of a menu as things stand now. */
export function menuItems(lines: readonly MenuLine[]): MenuItem[] {
  return lines.flatMap((line) => {
    if (line === 'sep') return line;
    if ('run' in line) return entryOf(line.label, line);
    return 'label' in line ? line : entryOf(...line);
  });
}

function entryOf(label: string, command: Command): MenuEntry | [] {
  if (!isOffered(command)) return [];
  const { icon, keys, checked } = command;
  return {
    label,
    // The place of the icon shows whether a switch is on.
    icon: checked ? undefined : icon,
    checked: checked?.(),
    shortcut: keys?.[0],
    disabled: !isEnabled(command),
    onClick: () => void runCommand(command),
  };
}

/** Opens a context menu of commands. */
export function showCommands({ x, y }: Point, lines: readonly MenuLine[]): void {
  contextMenuStore.getState().show(x, y, menuItems(lines));
}

/** A button that drops down a menu of commands. */
export function CommandMenu({ label, commands }: { label: string; commands: readonly MenuLine[] }) {
  return <Menu menu={[label, () => menuItems(commands)]} />;
}
