/*
 * Lays out the toolbar and the lists of commands behind its File and Export menus. Buttons and
 * menus receive command objects and add only wording or looks, so the actions themselves live with
 * the commands. The header reads the terms, the unsaved-schedule flag, the storage label and the
 * undo titles; recording state, access and autosave time are read by small components of their
 * own, which keeps those changes out of the header's own rendering.
 */
import { Square } from 'lucide-react';
import { formatLocalTime } from '../basics/time';
import { assignBaseline } from '../commands/files/assign-baseline';
import { exportCsv, exportMspdi, exportXer } from '../commands/files/export-schedule';
import { importModel } from '../commands/files/import-model';
import { importSchedule } from '../commands/files/import-schedule';
import { newProject } from '../commands/files/new-project';
import { openProjectFile, saveProjectFile } from '../commands/files/project-file';
import { pushP6 } from '../commands/files/push-progress';
import { sampleCommand } from '../commands/files/samples';
import { importP6, openProjectList, saveAsNew, saveProject } from '../commands/files/stored-projects';
import { help } from '../commands/help';
import { redo, undo, useHistoryTitles } from '../commands/history';
import { schedule } from '../commands/run-schedule';
import { setBaseline } from '../commands/set-baseline';
import { openSettings } from '../commands/settings';
import { sampleOrder } from '../interchange/samples/registry';
import { Brand } from '../panes/brand';
import { CommandButton } from '../panes/command-button';
import { CommandMenu } from '../panes/command-menu';
import { DisplaysButton } from '../panes/displays-button';
import { LayoutSwitch } from '../panes/layout-switch';
import { ThemeToggle } from '../panes/theme-toggle';
import { TrainingButton } from '../panes/training-button';
import { autosaveStore } from '../state/autosave-store';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { useTerms } from '../state/terms';
import { mayOnlyRead } from '../storage/administration';
import { StorageText } from './storage-text';
import { recordVideo } from './viewport/record-video';
import { recorderStore } from './viewport/recorder-store';
import { fitView, saveSnapshot } from './viewport/view-commands';
import './header.css';

/**
 * An entry is a command, the word 'sep' for a dividing line, or a pair that gives a command
 * another label. `as const` keeps these apart for the type checker: without it, 'sep' would widen
 * to any string and the pair to an array of either type. The samples come last, in the order of
 * `sampleOrder`.
 */
export const fileCommands = [
  newProject,
  openProjectList,
  saveAsNew,
  'sep',
  importSchedule,
  importModel,
  importP6,
  ['Update P6 with progress', pushP6],
  setBaseline,
  assignBaseline,
  'sep',
  openProjectFile,
  saveProjectFile,
  'sep',
  ...sampleOrder.map(sampleCommand),
] as const;
/**
 * The snapshot is a command of the 3D view, not a schedule export, but shares the menu. There are
 * no separators or relabelled entries here.
 */
const exportCommands = [exportXer, exportCsv, exportMspdi, saveSnapshot];

/** The header of the 4D layout. */
export function Header() {
  const terms = useTerms();
  // While this is true the Schedule button takes the primary look, as a reminder that the dates
  // may no longer match the edits. It stays usable either way.
  const isDirty = projectStore.useValue((state) => state.scheduleDirty);
  // The label of the current storage backend, used only in the hint of the projects button, so
  // that the hint names where projects go.
  const place = configStore.useValue(({ backend }) => backend.label);
  // Undo and redo have titles that change with the history, hence a hook in place of the fixed
  // texts of the other buttons.
  const history = useHistoryTitles();
  return (
    <header className="toolbar">
      <Brand />
      <div className="toolbar-commands">
        <CommandMenu label="File" commands={fileCommands} />
        <CommandButton command={openProjectList} title={`Open or save ${terms.projects.toLowerCase()} in ${place}`}>
          {terms.projects}
        </CommandButton>
        <CommandButton command={saveProject} title="Save to the database (Ctrl+S)">
          Save
        </CommandButton>
        <div className="separator" />
        <div className="model-command">
          <CommandButton command={importModel} title="Import a 3D model: IFC, glTF / GLB, OBJ, STL or FBX">
            Import model
          </CommandButton>
        </div>
        <div className="p6-command">
          <CommandButton command={pushP6} title="Send progress back to P6 EPPM">
            Update P6
          </CommandButton>
        </div>
        <CommandButton
          command={schedule}
          title={`${terms.schedule} using CPM (F9)`}
          look={isDirty ? 'primary' : undefined}
        >
          {terms.schedule} <kbd>F9</kbd>
        </CommandButton>
        <CommandMenu label="Export" commands={exportCommands} />
        <div className="separator" />
        <div className="view-commands">
          <CommandButton command={fitView} title="Zoom the 3D view to fit">
            Fit view
          </CommandButton>
          <RecordButton />
        </div>
        <div className="separator" />
        <CommandButton command={undo} title={history.undo} />
        <CommandButton command={redo} title={history.redo} />
      </div>
      <div className="toolbar-notes">
        <div>
          <StorageText />
          <AutosaveTime />
        </div>
      </div>
      <AccessText />
      <LayoutSwitch />
      <DisplaysButton />
      <TrainingButton />
      <ThemeToggle />
      <CommandButton command={openSettings} title="Settings: interface, fonts, database, P6, email" />
      <CommandButton command={help} title="Getting started and shortcuts (?)" />
    </header>
  );
}

/**
 * One button starts and stops. Both states pass on the same action of `recordVideo`, which has to
 * tell the two cases apart itself; only icon, label and look differ here. The spread makes a copy
 * with the square icon, so the shared command object is not altered for others that use it.
 */
function RecordButton() {
  // Reduced to a boolean, so this component depends on whether a recording exists and not on its
  // details.
  const isRecording = recorderStore.useValue((state) => state.recording !== null);
  return (
    <CommandButton
      command={isRecording ? { ...recordVideo, icon: Square } : recordVideo}
      title="Record the 4D playback as video"
      look={isRecording ? 'danger' : undefined}
    >
      {isRecording ? 'Stop' : 'Record'}
    </CommandButton>
  );
}

/** Tells a viewer that nothing can be saved, before any work is done in vain. */
function AccessText() {
  // Follows the backend in the configuration, so the note appears or goes when another backend is
  // chosen. If writing is allowed the result is `false`, for which React draws nothing.
  const isReadOnly = configStore.useValue(({ backend }) => mayOnlyRead(backend));
  return isReadOnly && <span className="access-text">Read only</span>;
}

function AutosaveTime() {
  // Null means that no autosave has been noted, and then nothing is shown. The explicit comparison
  // matters because a plain truth test would treat a time of 0 as missing and make React print the
  // 0.
  const time = autosaveStore.useValue((state) => state.autosavedAt);
  return time !== null && <span className="autosave-time muted">Autosaved {formatLocalTime(time)}</span>;
}
