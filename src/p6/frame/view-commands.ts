/*
 * Holds the commands that change what the view shows, as objects that menus and buttons can share.
 * Two builders make most of them: switching turns a getter and a setter into an on/off command,
 * and tellingGantt sends the chart a message instead of touching state. The on/off state is not
 * kept here but read from the layout, project and UI stores, so a command agrees with a change
 * made elsewhere.
 */
import {
  Activity,
  ChartNoAxesGantt,
  Crosshair,
  Flashlight,
  GitFork,
  type LucideIcon,
  MoveHorizontal,
  NotebookPen,
  PanelBottom,
  Rows2,
  Sheet,
  Table2,
  Waypoints,
  Workflow,
  ZoomIn,
  ZoomOut,
} from 'lucide-react';
import { type Command, hasProject } from '../../commands/command';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { type GanttCommand, sendGanttCommand } from '../../state/window-events';
import { type BottomView, bottomProfileStore, bottomViewOf, showOnBottom } from '../bottom/bottom-views';

/**
 * Must stand above the commands: switching and tellingGantt are hoisted, but they read this
 * constant while the module is still loading.
 */
const action = 'Changing the view';
/**
 * A function rather than a constant, so that each check sees the layout of that moment.
 */
const layout = () => p6LayoutStore.getState().layout;

/* Table and chart count as off while a diagram stands in their place, so that choosing one brings it back. */
const showsDiagram = () => layout().tsld === true || layout().network;

/**
 * With showTable true and network true this counts as off, so running it sets showTable to true
 * again and clears both diagrams, which uncovers the table.
 */
export const showTable = switching(
  'Show on Top: Activity Table',
  Table2,
  () => layout().showTable && !showsDiagram(),
  (isOn) => p6LayoutStore.getState().set({ showTable: isOn, network: false, tsld: false }),
);

export const showGantt = switching(
  'Show on Top: Gantt Chart',
  ChartNoAxesGantt,
  () => layout().showGantt && !showsDiagram(),
  (isOn) => p6LayoutStore.getState().set({ showGantt: isOn, network: false, tsld: false }),
);

/**
 * The logic diagram wins when both flags are set. Choosing the network then clears tsld and leaves
 * network on.
 */
export const showNetwork = switching(
  'Show on Top: Activity Network',
  Waypoints,
  () => layout().network && !layout().tsld,
  (isOn) => p6LayoutStore.getState().set({ network: isOn, tsld: false }),
);

/**
 * Leaves network as it is, so switching this diagram off returns to the network if that was on
 * before, and otherwise to table and chart.
 */
export const showLogicDiagram = switching(
  'Show on Top: Timescaled Logic Diagram',
  Workflow,
  () => layout().tsld === true,
  (isOn) => p6LayoutStore.getState().set({ tsld: isOn }),
);

export const showBottomPane = switching(
  'Show the Bottom Pane',
  PanelBottom,
  () => layout().lower !== 'none',
  (isOn) => showOnBottom(isOn ? 'details' : 'none'),
);

/**
 * Switching the trace off falls back to the details and does not close the pane.
 */
export const showTrace = switching(
  'Trace Logic',
  GitFork,
  () => layout().lower === 'trace',
  (isOn) => showOnBottom(isOn ? 'trace' : 'details'),
);

export const showResourceUsage: Command = {
  label: 'Resource Usage Spreadsheet',
  icon: Sheet,
  action,
  run: () => showOnBottom('resourceUsage'),
};

export const showNotebook: Command = {
  label: 'Notebook',
  icon: NotebookPen,
  action,
  // The notebook is a tab within the details, so both the pane and its tab have to be set.
  run: () => {
    showOnBottom('details');
    p6LayoutStore.getState().set({ lowerTab: 'notebook' });
  },
};

export const showBaselineBars = switching(
  'Show Baseline Bars',
  Rows2,
  () => projectStore.getState().ganttTracking,
  (isOn) => projectStore.getState().setGanttTracking(isOn),
);

export const showProgressLine = switching(
  'Show Progress Line',
  Activity,
  () => layout().bars.progressLine === true,
  (isOn) => p6LayoutStore.getState().setBars({ progressLine: isOn }),
);

export const spotlight: Command = {
  ...switching(
    'Spotlight',
    Flashlight,
    () => p6UiStore.getState().spotlight,
    (isOn) => p6UiStore.getState().setSpotlight(isOn),
  ),
  enabled: hasProject,
};

export const zoomIn = tellingGantt('Zoom In', ZoomIn, 'zoom-in');
export const zoomOut = tellingGantt('Zoom Out', ZoomOut, 'zoom-out');
export const fitTimescale = tellingGantt('Fit Timescale', MoveHorizontal, 'fit');

export const goToSelected: Command = {
  ...tellingGantt('Go To Selected Activity', Crosshair, 'scroll-to-selected'),
  // Stands after the spread and so replaces the hasProject condition with one on the selection.
  enabled: ({ selectedActivities }) => selectedActivities.size > 0,
};

/** The command that puts one of its views into the bottom pane. */
export function showingOnBottom({ id, label }: BottomView): Command {
  return {
    label: `Show on Bottom: ${label}`,
    icon: PanelBottom,
    action,
    // A profile in its own store takes precedence; the layout's lower view counts only while that
    // profile is null or undefined.
    checked: () => bottomViewOf(bottomProfileStore.getState().profile ?? layout().lower).id === id,
    run: () => showOnBottom(id),
  };
}

function switching(label: string, icon: LucideIcon, checked: () => boolean, set: (isOn: boolean) => void): Command {
  // The state is read when the command runs, not when it is built. For the bottom pane, lower at
  // 'none' gives checked() false, so set(true) asks for 'details'.
  return { label, icon, action, checked, run: () => set(!checked()) };
}

function tellingGantt(label: string, icon: LucideIcon, command: GanttCommand): Command {
  return { label, icon, action, enabled: hasProject, run: () => sendGanttCommand(command) };
}
