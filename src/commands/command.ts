import type { LucideIcon } from 'lucide-react';
import { messageOf } from '../basics/errors';
import { type ProjectStoreState, projectStore } from '../state/project-store';
import { sayRefusal } from '../ui/dialogs/refusals';
import { isInRefusedText, takeTypedTexts } from '../ui/typed-texts';

/** Something a user can do. Menus, buttons and keys are faces of one such record. */
export interface Command {
  label: string;
  icon: LucideIcon;
  /** The keys that do it, such as "Ctrl+Shift+Z"; menus show the first. */
  keys?: readonly string[];
  /** While a text is being typed: the keys work all the same, or where the text has no undo of its own. */
  inFields?: 'always' | 'undo';
  /** The keys work also while a dialog or a menu covers the workspace; never for what changes the schedule. */
  whileCovered?: true;
  /** It works on all that the planner sees: what is being typed is taken first, and nothing is done when that is refused. */
  takesTyping?: true;
  /** Holding the keys down does it again and again; otherwise it is done once. */
  repeats?: true;
  /** While it does not hold, no menu, button or ribbon has the command. Absent: always. */
  offered?: (project: ProjectStoreState) => boolean;
  /** Absent: always. */
  enabled?: (project: ProjectStoreState) => boolean;
  /** What the status line says to somebody who tries it while it is not enabled. */
  hint?: (project: ProjectStoreState) => string | null;
  /** For a switch: whether it is on. */
  checked?: () => boolean;
  /** What a failure is reported as: "<action> failed: …". */
  action: string;
  run: () => void | Promise<void>;
}

/** Does what a command says if it is enabled; a failure ends as a sentence in the status line. */
export async function runCommand(command: Command): Promise<void> {
  const project = projectStore.getState();
  if (!isEnabled(command)) {
    const hint = command.hint?.(project);
    if (hint) project.setStatus(hint);
    return;
  }
  if (command.takesTyping && !isTypingTaken(command)) return;
  try {
    await command.run();
  } catch (error) {
    project.setStatus(`${command.action} failed: ${messageOf(error)}`);
  }
}

function isTypingTaken({ action }: Command): boolean {
  if (!takeTypedTexts()) return false;
  if (!isInRefusedText()) return true;
  sayRefusal(`${action} has to wait: what stands in the marked field cannot be taken.`);
  return false;
}

export function isEnabled({ enabled }: Pick<Command, 'enabled'>): boolean {
  return enabled?.(projectStore.getState()) ?? true;
}

export function isOffered({ offered }: Pick<Command, 'offered'>): boolean {
  return offered?.(projectStore.getState()) ?? true;
}

/** The rule of all commands that need an open project. */
export function hasProject({ schedule }: ProjectStoreState): boolean {
  return schedule !== null;
}
