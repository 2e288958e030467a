import type { ReactNode } from 'react';
import { type Command, runCommand } from '../commands/command';
import { projectStore } from '../state/project-store';
import { classNames } from '../ui/class-names';

interface CommandButtonProps {
  command: Command;
  title: string;
  look?: 'primary' | 'danger' | 'framed' | undefined;
  /** Without a text, the button shows its icon alone. */
  children?: ReactNode;
}

export function CommandButton({ command, title, look, children }: CommandButtonProps) {
  const isOffered = projectStore.useValue((project) => command.offered?.(project) ?? true);
  const isEnabled = projectStore.useValue((project) => command.enabled?.(project) ?? true);
  if (!isOffered) return null;
  const Icon = command.icon;
  return (
    <button
      type="button"
      className={classNames('tb', look, !children && 'icon-only')}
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
