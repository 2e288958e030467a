/*
 * Shows the open project as the single row of a grid, with buttons to open another project or see
 * its details. The window follows projectStore, so a new or edited schedule brings new cells. The
 * columns are fixed and take what they show from the schedule itself; only the dates are first
 * worked out from its activities.
 */
import { remembered } from '../../basics/remembered';
import { formatShortDate } from '../../basics/time';
import { runCommand } from '../../commands/command';
import { openProjectList } from '../../commands/files/stored-projects';
import { projectBaselineName } from '../../core/edits/baselines';
import { formatNumber } from '../../core/fields/display';
import type { Activity } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';
import { earliestStart, latestFinish } from '../../core/schedule/span';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ToolButton } from '../../ui/controls/tool-button';
import { WindowPane } from '../frame/window-pane';

/**
 * Stands outside the component because no column depends on its state. The cells call datesOf,
 * declared further down, only when they are drawn, and by then the module has been evaluated.
 */
const columns: GridColumn<Schedule>[] = [
  { head: 'Project ID', width: 140, cell: ({ projectCode }) => projectCode },
  { head: 'Project Name', cell: ({ projectName }) => projectName },
  { head: 'Data Date', width: 90, cell: ({ dataDate }) => formatShortDate(dataDate) },
  { head: 'Start', width: 90, cell: ({ activities }) => datesOf(activities).start },
  { head: 'Finish', width: 90, cell: ({ activities }) => datesOf(activities).finish },
  { head: 'Activities', width: 90, align: 'right', cell: ({ activities }) => formatNumber(activities.length) },
  { head: 'Baseline', width: 180, cell: projectBaselineName },
];

/** The open project in one line, with the ways to its details and to another project. */
export function CurrentProjectWindow() {
  const project = projectStore.useValue((state) => state.schedule);
  // Without a project the details button gets no click handler, while opening a project stays
  // possible.
  const tools = (
    <>
      <ToolButton label="Open Project…" onClick={() => void runCommand(openProjectList)} />
      <ToolButton
        label="Project Details…"
        onClick={project ? () => p6UiStore.getState().open('projectInfo') : undefined}
      />
    </>
  );
  // The grid gets one row or none. That row is the current project by definition, so it counts as
  // selected without any selection state.
  return (
    <WindowPane tools={tools}>
      <Grid
        label="Projects"
        columns={columns}
        rows={project ? [project] : []}
        isSelected={() => true}
        empty="No project open."
      />
    </WindowPane>
  );
}

/**
 * Start and finish are made together, since two cells of the row ask for them with the same
 * activities array.
 */
const datesOf = remembered((activities: readonly Activity[]) => ({
  start: formatShortDate(earliestStart(activities)),
  finish: formatShortDate(latestFinish(activities)),
}));
