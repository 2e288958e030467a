import { assignBaseline } from '../commands/files/assign-baseline';
import { exportCsv, exportMspdi, exportXer } from '../commands/files/export-schedule';
import { importSchedule } from '../commands/files/import-schedule';
import { openProjectFile, saveProjectFile } from '../commands/files/project-file';
import { sampleCommand } from '../commands/files/samples';
import { help } from '../commands/help';
import { redo, undo, useHistoryTitles } from '../commands/history';
import { schedule } from '../commands/run-schedule';
import { sampleOrder } from '../interchange/samples/registry';
import { Brand } from '../panes/brand';
import { CommandButton } from '../panes/command-button';
import { CommandMenu } from '../panes/command-menu';
import { LayoutSwitch } from '../panes/layout-switch';
import { ThemeToggle } from '../panes/theme-toggle';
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
  const history = useHistoryTitles();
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
      <CommandButton command={undo} title={history.undo} />
      <CommandButton command={redo} title={history.redo} />
      <div className="spacer" />
      <LayoutSwitch />
      <ThemeToggle />
      <CommandButton command={help} title="Getting started and shortcuts (?)" />
    </header>
  );
}
