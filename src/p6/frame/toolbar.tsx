/*
 * Draws the row of icon buttons and the pick list of ready-made layouts. A button pairs a title
 * with a command from another module, and commands that change the view are first wrapped so that
 * they go through leadingToActivities and need a project. The list is built again on each render,
 * because the undo and redo titles come from the history hook. A quick layout travels by name: the
 * picked name finds the layout, which is then applied before focus goes to the table.
 */
import { type Command, hasProject } from '../../commands/command';
import { openDisplays } from '../../commands/displays';
import { exportXer } from '../../commands/files/export-schedule';
import { importSchedule } from '../../commands/files/import-schedule';
import { openProjectList, saveProject } from '../../commands/files/stored-projects';
import { help } from '../../commands/help';
import { redo, undo, useHistoryTitles } from '../../commands/history';
import { openReports } from '../../commands/reports';
import { standardLayouts } from '../../core/layouts/standard-layouts';
import { CommandIcon } from '../../panes/command-icon';
import { projectStore } from '../../state/project-store';
import type { Choice } from '../../ui/controls/choices';
import { PickList } from '../../ui/controls/pick-list';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import * as dialogs from '../dialog-commands';
import { chooseLayout } from '../layouts/choose-layout';
import { printLayout } from '../printing/print-layout';
import { find, focusTable } from './find';
import { leadingToActivities, showActivitiesWindow } from './in-activities';
import * as view from './view-commands';

/**
 * The title is kept apart from the command because the two texts differ: showTable is labelled
 * 'Show on Top: Activity Table', while its button says 'Show/hide the activity table'.
 */
type Tool = readonly [title: string, command: Command];

/**
 * The name is both the value and the text of a choice, so what onPick receives can be looked up in
 * standardLayouts again.
 */
const quickLayouts = standardLayouts.map(({ name }): Choice<string> => [name, name]);

/** The menus let a layout be prepared without a project; the buttons are for what can be seen at once. */
const viewing = (command: Command): Command => ({ ...leadingToActivities(command), enabled: hasProject });

/**
 * Array order is button order, and the position also serves as the React key. An entry that came
 * and went between renders would shift the keys after it; the displays button depends on an
 * imported value, not on state.
 */
const tools = (history: { undo: string; redo: string }): (Tool | 'sep')[] => [
  ['Open project (Ctrl+O)', openProjectList],
  ['Commit changes (Ctrl+S)', saveProject],
  'sep',
  ['Print', printLayout],
  ['Page Setup', dialogs.openPageSetup],
  ['Import XER / XML', importSchedule],
  ['Export XER', exportXer],
  'sep',
  [history.undo, undo],
  [history.redo, redo],
  'sep',
  ['Layout: open or save', leadingToActivities(dialogs.openLayouts)],
  ['Show/hide the activity table', viewing(view.showTable)],
  ['Show/hide the Gantt chart', viewing(view.showGantt)],
  ['Show/hide the bottom pane', viewing(view.showBottomPane)],
  ['Activity Network', viewing(view.showNetwork)],
  ['Timescaled Logic Diagram', viewing(view.showLogicDiagram)],
  'sep',
  ['Columns', viewing(dialogs.openColumns)],
  ['Filters', viewing(dialogs.openFilters)],
  ['Group and Sort', viewing(dialogs.openGroupAndSort)],
  ['Bar Chart Options', viewing(dialogs.openBarOptions)],
  ['Timescale', viewing(dialogs.openTimescale)],
  ['Zoom in', viewing(view.zoomIn)],
  ['Zoom out', viewing(view.zoomOut)],
  ['Fit timescale', viewing(view.fitTimescale)],
  'sep',
  ['Schedule (F9)', dialogs.openSchedule],
  ['Level Resources (F10)', dialogs.openLeveling],
  ['Update Progress', dialogs.openProgressUpdate],
  ['Global Change', dialogs.openGlobalChange],
  ['Maintain Baselines', dialogs.openBaselines],
  ['Check Schedule', dialogs.openScheduleCheck],
  'sep',
  ['Spotlight the next update period', viewing(view.spotlight)],
  ['Trace Logic', viewing(view.showTrace)],
  ['Notebook', viewing(view.showNotebook)],
  ['Project details', dialogs.openProjectDetails],
  'sep',
  ...(openDisplays ? [['Displays: open views on other monitors', openDisplays] as const] : []),
  ['Reports and dashboards', openReports],
  ['Resource Usage Spreadsheet', viewing(view.showResourceUsage)],
  ['Find (Ctrl+F)', find],
  ['Help', help],
];

/** The icon buttons under the menu bar, and the quick layouts. */
export function Toolbar() {
  // Two hooks are called inside this JSX, useToolbarKeys and useHistoryTitles, so an early return
  // must not be put before it: React needs the same hooks in the same order on each render.
  return (
    <div className="cl-toolbar p6-toolbar">
      {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: the role comes with the keys */}
      <div className="p6-tools" aria-label="Toolbar" {...useToolbarKeys<HTMLDivElement>('horizontal', focusTable)}>
        {tools(useHistoryTitles()).map((tool, place) =>
          tool === 'sep' ? (
            // biome-ignore lint/suspicious/noArrayIndexKey: separators have nothing else to tell them apart
            <div key={place} className="separator" />
          ) : (
            // biome-ignore lint/suspicious/noArrayIndexKey: the places are fixed, while titles change
            <CommandIcon key={place} title={tool[0]} command={tool[1]} />
          ),
        )}
      </div>
      <div className="spacer" />
      <QuickLayouts />
    </div>
  );
}

function QuickLayouts() {
  const isOpen = projectStore.useValue(hasProject);
  return (
    <PickList
      className="p6-stock"
      title="Quick layouts"
      disabled={!isOpen}
      prompt="Quick layout…"
      options={quickLayouts}
      onPick={async (name) => {
        // The activities window is asked for before the layout is chosen, and focus moves only
        // once that choice has settled. If chooseLayout rejects, focusTable is not reached.
        showActivitiesWindow();
        await chooseLayout(standardLayouts.find((layout) => layout.name === name)!);
        focusTable();
      }}
    />
  );
}
