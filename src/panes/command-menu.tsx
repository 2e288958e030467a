import { type Command, runCommand } from '../commands/command';
import { projectStore } from '../state/project-store';
import { Menu } from '../ui/menu';

interface CommandMenuProps {
  label: string;
  commands: readonly (Command | 'separator')[];
}

/** A drop-down menu of commands. */
export function CommandMenu({ label, commands }: CommandMenuProps) {
  // A text of the enabled places, as a screen reads only values that stay the same while nothing changes.
  const enabled = projectStore.useValue((project) =>
    commands.map((command) => (command === 'separator' || (command.enabled?.(project) ?? true) ? '1' : '0')).join(''),
  );
  const entries = commands.map((command, index) => {
    if (command === 'separator') return command;
    const { label: name, icon, keys } = command;
    return {
      label: name,
      icon,
      keys: keys?.[0],
      disabled: enabled[index] === '0',
      run: () => void runCommand(command),
    };
  });
  return <Menu label={label} entries={entries} />;
}
