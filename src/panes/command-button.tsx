import type { ReactNode } from 'react';
import { type Command, runCommand } from '../commands/command';
import { projectStore } from '../state/project-store';

interface CommandButtonProps {
  command: Command;
  title: string;
  isPrimary?: boolean;
  /** Without a text, the button shows its icon alone. */
  children?: ReactNode;
}

export function CommandButton({ command, title, isPrimary, children }: CommandButtonProps) {
  const isEnabled = projectStore.useValue((project) => command.enabled?.(project) ?? true);
  const Icon = command.icon;
  const kind = isPrimary ? ' primary' : children ? '' : ' icon-only';
  return (
    <button
      type="button"
      className={`tb${kind}`}
      title={title}
      aria-label={children ? undefined : command.label}
      // Not `disabled`: the button keeps the focus when its own action leaves nothing more to do.
      aria-disabled={!isEnabled}
      onClick={() => void runCommand(command)}
    >
      <Icon size={16} aria-hidden />
      {children}
    </button>
  );
}
