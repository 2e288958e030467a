import {
  ArrowDownUp,
  CalendarRange,
  Expand,
  FunnelX,
  ListTodo,
  ListX,
  LocateFixed,
  type LucideIcon,
  PanelBottom,
  PanelTop,
  Route,
  Search,
  SquareCheck,
  Table2,
  UserRoundPlus,
  ZoomIn,
  ZoomOut,
} from 'lucide-react';
import { flushSync } from 'react-dom';
import { type Command, hasProject } from '../../commands/command';
import { canWorkOnTasks, hasTask } from '../../commands/tasks/selected-tasks';
import type { MspSortId } from '../../core/tasks/sheet/records';
import { mspSorts } from '../../core/tasks/sheet/sorting';
import type { MspTable } from '../../core/tasks/sheet/tables';
import type { MspFormatOptions } from '../../state/msp-settings';
import { type MspUiState, mspUiStore, zoomIn, zoomOut } from '../../state/msp-ui-store';
import { hasTimescale, type MspViewId, showsSheet } from '../../state/msp-views';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { type GanttCommand, sendGanttCommand } from '../../state/window-events';
import { focusToRetype } from '../../ui/focus';
import { goToNewResource } from '../resources/resource-cursor';
import { focusSheet } from './focus-sheet';
import { frameStore } from './frame-store';
import { mspView, viewMenuName } from './views';

/** The rule of what works on the task sheet. */
export const hasSheet = () => showsSheet(mspUiStore.getState());

/** The rule of what zooms. */
export function canZoom(project: ProjectStoreState): boolean {
  return hasProject(project) && hasTimescale(mspUiStore.getState());
}

export function showView(id: MspViewId): Command {
  const view = mspView(id);
  const command = arranging(viewMenuName(view), view.icon, { view: id });
  const run = () => {
    // The keys go with the view before, and the next one takes them.
    focusSheet();
    return command.run();
  };
  return { ...command, run };
}

/** The same for a view that has nothing to show without a project. */
export function showProjectView(id: MspViewId): Command {
  return { ...showView(id), enabled: hasProject };
}

/** Leads to the row of the resource sheet in which the name of a new one is typed. */
export const addResources: Command = {
  label: 'Add Resources',
  icon: UserRoundPlus,
  enabled: hasProject,
  action: 'Changing the view',
  run: () => {
    flushSync(() => mspUiStore.setState({ view: 'resource-sheet' }));
    goToNewResource();
  },
};

/** The command that shows a pane around the view, or hides it. The views of resources have none. */
export function switchPane(label: string, pane: 'showTimeline' | 'details'): Command {
  const isOn = () => mspUiStore.getState()[pane];
  return {
    label,
    icon: pane === 'details' ? PanelBottom : PanelTop,
    checked: isOn,
    action: 'Changing the view',
    run: () => mspUiStore.setState({ [pane]: !isOn() }),
  };
}

export function showTable({ id, label }: MspTable): Command {
  return arranging(label, Table2, { table: id });
}

/** The command that draws the chart at a scale, in pixels per day. */
export function showTimescale(label: string, pxPerDay: number): Command {
  return {
    ...arranging(label, CalendarRange, { pxPerDay }),
    checked: () => Math.abs(mspUiStore.getState().pxPerDay - pxPerDay) < 0.01,
  };
}

/** The command that sorts the sheet; it is on whichever way the sheet is sorted by that. */
export function sortBy(by: MspSortId, desc = false): Command {
  return {
    ...arranging(mspSorts[by], ArrowDownUp, { sort: { by, desc } }),
    checked: () => mspUiStore.getState().sort.by === by,
  };
}

export const hasTaskPath = () => mspUiStore.getState().format.taskPath !== 'none';

/** The command that marks the tasks on the way to or from the selected one. */
export function showTaskPath(label: string, taskPath: MspFormatOptions['taskPath']): Command {
  return {
    label,
    icon: Route,
    checked: () => mspUiStore.getState().format.taskPath === taskPath,
    action: 'Showing the task path',
    run: () => mspUiStore.getState().setFormat({ taskPath }),
  };
}

type FormatSwitch = { [Field in keyof MspFormatOptions]: MspFormatOptions[Field] extends boolean ? Field : never };

/** The command that switches something of the drawing on and off. */
export function switchFormat(label: string, field: FormatSwitch[keyof FormatSwitch] & string): Command {
  const isOn = () => mspUiStore.getState().format[field];
  return {
    label,
    icon: SquareCheck,
    checked: isOn,
    action: 'Changing the format',
    run: () => mspUiStore.getState().setFormat({ [field]: !isOn() }),
  };
}

export const clearFilter: Command = {
  label: 'Clear Filter',
  icon: FunnelX,
  action: 'Clearing the filter',
  run: () => {
    mspUiStore.setState({ filter: 'all', highlight: 'all', customFilter: null });
    projectStore.getState().setGanttFilter({ text: '' });
  },
};

export const clearSortAndGroup: Command = {
  label: 'Clear Sort and Group',
  icon: ListX,
  action: 'Clearing the order',
  run: () => mspUiStore.setState({ sort: { by: 'id', desc: false }, group: 'none' }),
};

/** The tasks that are still to be done, on the chart. */
export const showInProgress: Command = {
  label: 'In Progress',
  icon: ListTodo,
  enabled: hasProject,
  action: 'Showing the tasks in progress',
  run: () => mspUiStore.setState({ filter: 'incomplete', view: 'gantt' }),
};

export const zoomChartIn: Command = { label: 'Zoom In', icon: ZoomIn, action: 'Zooming', run: zoomIn };
export const zoomChartOut: Command = { label: 'Zoom Out', icon: ZoomOut, action: 'Zooming', run: zoomOut };

export const showEntireProject = tellingChart('fit', { label: 'Entire Project', icon: Expand, enabled: canZoom });

export const scrollToTask = tellingChart('scroll-to-selected', {
  label: 'Scroll to Task',
  icon: LocateFixed,
  enabled: hasTask,
});

/** Leads to the find box beside the tabs. */
export const findTask: Command = {
  label: 'Find',
  icon: Search,
  keys: ['Ctrl+F', 'Ctrl+Shift+F'],
  inFields: 'always',
  enabled: canWorkOnTasks,
  action: 'Find',
  run: () => {
    flushSync(() => frameStore.setState({ isBackstageOpen: false }));
    focusToRetype(document.querySelector<HTMLInputElement>('.msp-find'));
  },
};

/** The command that arranges the layout in one way, and is on while it is so. */
function arranging<Field extends keyof MspUiState>(
  label: string,
  icon: LucideIcon,
  arrangement: Pick<MspUiState, Field>,
): Command {
  const fields = Object.keys(arrangement) as Field[];
  return {
    label,
    icon,
    checked: () => fields.every((field) => mspUiStore.getState()[field] === arrangement[field]),
    action: 'Changing the view',
    run: () => mspUiStore.setState(arrangement),
  };
}

function tellingChart(command: GanttCommand, face: Pick<Command, 'label' | 'icon' | 'enabled'>): Command {
  return { ...face, action: face.label, run: () => sendGanttCommand(command) };
}
