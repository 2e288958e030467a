import type { LucideIcon } from 'lucide-react';
import { type ProjectStoreState, projectStore } from '../state/project-store';

/** Something a user can do. Menus, buttons and keys are faces of one such record. */
export interface Command {
  label: string;
  icon: LucideIcon;
  /** The keys that do it, such as "Ctrl+Shift+Z"; menus show the first. */
  keys?: readonly string[];
  /** While a text is being typed: the keys work all the same, or where the text has no undo of its own. */
  inFields?: 'always' | 'undo';
  /** Holding the keys down does it again and again; otherwise it is done once. */
  repeats?: true;
  /** Absent: always. */
  enabled?: (project: ProjectStoreState) => boolean;
  /** What a failure is reported as: "<action> failed: …". */
  action: string;
  run: () => void | Promise<void>;
}

/** Does what a command says if it is enabled; a failure ends as a sentence in the status line. */
export async function runCommand({ enabled, action, run }: Command): Promise<void> {
  const project = projectStore.getState();
  if (enabled && !enabled(project)) return;
  try {
    await run();
  } catch (error) {
    project.setStatus(`${action} failed: ${messageOf(error)}`);
  }
}

export function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}
