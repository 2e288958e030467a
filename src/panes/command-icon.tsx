/*
 * Shows a command as an icon button that looks pressed while the command is on. While it is
 * disabled, the button gets no click handler.
 */
import { type Command, runCommand } from '../commands/command';
import { IconButton } from '../ui/controls/icon-button';
import { useCommandState } from './use-command-state';

/** The icon of a command in a bar. */
export function CommandIcon({ command, title }: { command: Command; title: string }) {
  const { isEnabled, isOn } = useCommandState(command);
  const onClick = isEnabled ? () => void runCommand(command) : undefined;
  return <IconButton icon={command.icon} title={title} pressed={isOn} onClick={onClick} />;
}
