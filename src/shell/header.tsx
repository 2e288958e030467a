/*
 * Draws the toolbar with the logo, the File menu, buttons for frequent commands and the switch of
 * the theme. Menu entries and command buttons are made from the same command objects and run
 * through `runCommand`, so that a command acts alike from both. The theme goes round through the
 * config store: the switch writes it there, and the logo and the switch read it again.
 */
import { Moon, Sun } from 'lucide-react';
import type { ReactNode } from 'react';
import { type Command, runCommand, useEnabled } from '../commands/command';
import { redo, undo } from '../commands/history';
import { importSchedule } from '../commands/import-schedule';
import { openProjectFile, saveProjectFile } from '../commands/project-file';
import { schedule } from '../commands/run-schedule';
import { configStore, effectiveTheme } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { useTerms } from '../state/terms';
import { Menu, type MenuEntry } from '../ui/menu';

/** The header of the 4D layout. */
export function Header() {
  const terms = useTerms();
  // Edits that have not been scheduled yet make the button for scheduling the primary one.
  const isDirty = projectStore.use((state) => state.scheduleDirty);
  // The next step to undo is the last of `past`, and the next to redo is the first of `future`.
  // With an empty list the label is undefined, and the title names the key alone.
  const undone = projectStore.use((state) => state.past.at(-1)?.label);
  const redone = projectStore.use((state) => state.future[0]?.label);
  return (
    <header className="toolbar">
      <Brand />
      <FileMenu />
      <CommandButton command={saveProjectFile} title="Save the project as a file (Ctrl+S)">
        Save
      </CommandButton>
      <div className="separator" />
      <CommandButton command={schedule} title={`${terms.schedule} using CPM (F9)`} isPrimary={isDirty}>
        {terms.schedule} <kbd>F9</kbd>
      </CommandButton>
      <div className="separator" />
      <CommandButton command={undo} title={undone === undefined ? 'Undo (Ctrl+Z)' : `Undo: ${undone} (Ctrl+Z)`} />
      <CommandButton command={redo} title={redone === undefined ? 'Redo (Ctrl+Y)' : `Redo: ${redone} (Ctrl+Y)`} />
      <div className="spacer" />
      <ThemeToggle />
    </header>
  );
}

function Brand() {
  const theme = configStore.use(({ config }) => effectiveTheme(config));
  const image = theme === 'dark' ? './vantrel-logo-dark.png' : './vantrel-logo.png';
  return <img className="brand" src={image} alt="Vantrel 4D" width={121} height={26} />;
}

function FileMenu() {
  // Each command is passed twice: once to be taken apart for what the entry shows, and once whole
  // for `runCommand`.
  const entry = ({ label, icon, keys }: Command, disabled: boolean, command: Command): MenuEntry => ({
    label,
    icon,
    keys,
    disabled,
    run: () => void runCommand(command),
  });
  const canSave = useEnabled(saveProjectFile);
  return (
    <Menu
      label="File"
      entries={[
        entry(importSchedule, false, importSchedule),
        'separator',
        entry(openProjectFile, false, openProjectFile),
        entry(saveProjectFile, !canSave, saveProjectFile),
      ]}
    />
  );
}

interface CommandButtonProps {
  command: Command;
  title: string;
  isPrimary?: boolean;
  /** Without a text, the button shows its icon alone. */
  children?: ReactNode;
}

export function CommandButton({ command, title, isPrimary, children }: CommandButtonProps) {
  const isEnabled = useEnabled(command);
  const Icon = command.icon;
  // Primary goes before icon-only, so a primary button without a text gets the class “tb primary”.
  // The leading space separates the kind from “tb”.
  const kind = isPrimary ? ' primary' : children ? '' : ' icon-only';
  return (
    <button
      type="button"
      className={`tb${kind}`}
      title={title}
      aria-label={children ? undefined : title}
      disabled={!isEnabled}
      onClick={() => void runCommand(command)}
    >
      <Icon size={16} aria-hidden />
      {children}
    </button>
  );
}

function ThemeToggle() {
  const theme = configStore.use(({ config }) => effectiveTheme(config));
  // The switch goes by the theme in effect. When that is dark, it shows the sun and stores
  // 'light'.
  const other = theme === 'dark' ? 'light' : 'dark';
  const title = `Switch to ${other} theme`;
  const Icon = theme === 'dark' ? Sun : Moon;
  return (
    <button
      type="button"
      className="tb icon-only"
      title={title}
      aria-label={title}
      onClick={() => configStore.getState().update({ theme: other })}
    >
      <Icon size={16} aria-hidden />
    </button>
  );
}
