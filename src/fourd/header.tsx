import { Moon, Sun } from 'lucide-react';
import { assignBaseline } from '../commands/assign-baseline';
import { exportCsv, exportMspdi, exportXer } from '../commands/export-schedule';
import { redo, undo } from '../commands/history';
import { importSchedule } from '../commands/import-schedule';
import { openProjectFile, saveProjectFile } from '../commands/project-file';
import { schedule } from '../commands/run-schedule';
import { sampleCommand } from '../commands/samples';
import { sampleOrder } from '../interchange/samples/registry';
import { Brand } from '../panes/brand';
import { CommandButton } from '../panes/command-button';
import { CommandMenu } from '../panes/command-menu';
import { configStore, effectiveTheme } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { useTerms } from '../state/terms';
import './header.css';

const fileCommands = [
  importSchedule,
  assignBaseline,
  'sep',
  openProjectFile,
  saveProjectFile,
  'sep',
  ...sampleOrder.map(sampleCommand),
] as const;
const exportCommands = [exportXer, exportCsv, exportMspdi];

/** The header of the 4D layout. */
export function Header() {
  const terms = useTerms();
  const isDirty = projectStore.useValue((state) => state.scheduleDirty);
  const undone = projectStore.useValue((state) => state.past.at(-1)?.label);
  const redone = projectStore.useValue((state) => state.future[0]?.label);
  return (
    <header className="toolbar">
      <Brand />
      <CommandMenu label="File" commands={fileCommands} />
      <CommandButton command={saveProjectFile} title="Save the project as a file (Ctrl+S)">
        Save
      </CommandButton>
      <div className="separator" />
      <CommandButton command={schedule} title={`${terms.schedule} using CPM (F9)`} isPrimary={isDirty}>
        {terms.schedule} <kbd>F9</kbd>
      </CommandButton>
      <CommandMenu label="Export" commands={exportCommands} />
      <div className="separator" />
      <CommandButton command={undo} title={undone === undefined ? 'Undo (Ctrl+Z)' : `Undo: ${undone} (Ctrl+Z)`} />
      <CommandButton command={redo} title={redone === undefined ? 'Redo (Ctrl+Y)' : `Redo: ${redone} (Ctrl+Y)`} />
      <div className="spacer" />
      <ThemeToggle />
    </header>
  );
}

function ThemeToggle() {
  const theme = configStore.useValue(({ config }) => effectiveTheme(config));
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
