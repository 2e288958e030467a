/*
 * Shows the state of the project along the bottom of the window and offers quick ways to change
 * the view and the scale. The left side tells the mode of new tasks and flags a filtered sheet or
 * a calculation that is due; the right side is one toolbar of view commands and the zoom slider.
 * The parts hold no state of their own: they read the shared stores and write back to them, or run
 * commands that do.
 */
import { Minus, Plus } from 'lucide-react';
import type { MouseEvent } from 'react';
import { hasProject } from '../../commands/command';
import { commitSchedule } from '../../commands/commit-schedule';
import { openReports } from '../../commands/reports';
import { taskModeNames } from '../../core/tasks/cells/shown-texts';
import { newTaskModeOf, withNewTaskMode } from '../../core/tasks/project/project-options';
import { CommandIcon } from '../../panes/command-icon';
import { StatusMessage } from '../../panes/status-message';
import { useAsItStands } from '../../panes/use-command-state';
import { zoomSteps } from '../../state/msp-settings';
import { mspUiStore, zoomIn, zoomOut } from '../../state/msp-ui-store';
import { hasTimescale, showsSheet } from '../../state/msp-views';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { IconButton } from '../../ui/controls/icon-button';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import { contextMenuStore } from '../../ui/menus/context-menu';
import type { MenuItem } from '../../ui/menus/menu-list';
import { focusSheet } from './focus-sheet';
import { showProjectView, showView } from './view-commands';

/**
 * Gantt Chart comes from showView, which sets no rule about a project; the three views from
 * showProjectView are enabled only while one is open.
 */
export function StatusBar() {
  return (
    <footer className="msp-status">
      <span className="msp-ready">Ready</span>
      <NewTaskMode />
      <Flags />
      <StatusMessage />
      <div className="spacer" />
      {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: the role comes with the keys */}
      <div
        className="msp-status-tools"
        aria-label="View and zoom"
        {...useToolbarKeys<HTMLDivElement>('horizontal', focusSheet)}
      >
        <CommandIcon command={showView('gantt')} title="Gantt Chart" />
        <CommandIcon command={showProjectView('task-usage')} title="Task Usage" />
        <CommandIcon command={showProjectView('team-planner')} title="Team Planner" />
        <CommandIcon command={showProjectView('resource-sheet')} title="Resource Sheet" />
        <CommandIcon command={openReports} title="Reports" />
        <ZoomControl />
      </div>
    </footer>
  );
}

/** Whether new tasks are scheduled by the application or by hand. */
function NewTaskMode() {
  const isOpen = projectStore.useValue(hasProject);
  // A mode of null means that the schedule names neither of the two, which the button shows as "By
  // Project".
  const mode = projectStore.useValue(newTaskMode);
  return (
    <button type="button" className="msp-mode" aria-haspopup="menu" disabled={!isOpen} onClick={showNewTaskModeMenu}>
      New Tasks : {mode === null ? 'By Project' : taskModeNames[mode]}
    </button>
  );
}

/**
 * Builds the menu at the moment of the click, from the state the store has then. With a mode of
 * null, neither entry is checked.
 */
function showNewTaskModeMenu({ currentTarget, detail }: MouseEvent): void {
  const { left, top } = currentTarget.getBoundingClientRect();
  const current = newTaskMode(projectStore.getState());
  const entry = (mode: keyof typeof taskModeNames, meaning: string): MenuItem => {
    const name = taskModeNames[mode];
    return {
      label: `${name} – ${meaning}`,
      checked: mode === current,
      // The change goes through commitSchedule as a function from the schedule to a new one, along
      // with a text that names the chosen mode in lower case.
      onClick: () =>
        void commitSchedule((schedule) => withNewTaskMode(schedule, mode), `New tasks: ${name.toLowerCase()}`),
    };
  };
  const entries = [
    entry('auto', 'Task dates are calculated by Project'),
    entry('manual', 'Task dates are not automatically updated'),
  ];
  // The menu is placed 60 pixels above the button's top edge, so a button at 700 puts it at 640. A
  // click made by keyboard has a detail of 0, and the last argument passes that on.
  contextMenuStore.getState().show(left, top - 60, entries, detail === 0);
}

/**
 * Shared by the button and its menu so that both show the same mode. Without a schedule it falls
 * back to 'auto'.
 */
const newTaskMode = ({ schedule }: ProjectStoreState) => (schedule ? newTaskModeOf(schedule) : 'auto');

/** What makes the sheet show less, or other dates, than somebody might expect. */
function Flags() {
  // Draws on two stores, so a selector on one of them would not be enough. A text in the find box
  // counts as a filter even when filter is 'all' and there is no custom one; highlighting does not
  // count.
  const isFiltered = useAsItStands(() => {
    const state = mspUiStore.getState();
    const isFinding = projectStore.getState().ganttFilter.text !== '';
    // The other views show what they have all the same.
    return showsSheet(state) && (state.filter !== 'all' || state.customFilter !== null || isFinding);
  });
  // Appears only with automatic calculation off, while the store marks the schedule as dirty.
  const wantsRun = useAsItStands(() => !mspUiStore.getState().autoCalc && projectStore.getState().scheduleDirty);
  return (
    <>
      {isFiltered && <span className="msp-flag">Filter Applied</span>}
      {wantsRun && <span className="msp-flag">Calculate</span>}
    </>
  );
}

/**
 * The slider moves over positions in zoomSteps, not over scales: position 2 stores zoomSteps[2] as
 * the pixels per day.
 */
function ZoomControl() {
  // Scales are compared with a tolerance because they may be fractions: 0.005 away from a step
  // still counts as that step. When none is near, findIndex gives -1 and the slider stands at 5,
  // while the stored scale stays as it is.
  const step = mspUiStore.useValue(({ pxPerDay }) => zoomSteps.findIndex((one) => Math.abs(one - pxPerDay) < 0.01));
  const canZoom = mspUiStore.useValue(hasTimescale);
  return (
    <>
      <IconButton icon={Minus} title="Zoom out" onClick={canZoom ? zoomOut : undefined} />
      <input
        type="range"
        aria-label="Zoom"
        disabled={!canZoom}
        min={0}
        max={zoomSteps.length - 1}
        // A scale between the steps has no place of its own.
        value={step < 0 ? 5 : step}
        onChange={({ target }) => mspUiStore.setState({ pxPerDay: zoomSteps[target.valueAsNumber] })}
      />
      <IconButton icon={Plus} title="Zoom in" onClick={canZoom ? zoomIn : undefined} />
    </>
  );
}
