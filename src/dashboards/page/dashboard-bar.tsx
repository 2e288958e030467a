/*
 * Draws the bar above a dashboard, with its name, project choice, filters, and the actions that
 * can be taken on it. Customising swaps its contents: the name becomes a text field, and undo,
 * redo and the gallery button take the place of exports and e-mail. What is shown comes partly
 * from the `data` prop and partly from the stores, to which the clicks also go. The `More` menu
 * works on the dashboard from `shownDashboard()` instead of the one in `data`.
 */
import { Check, FilterX, Mail, MenuIcon, Pencil, Plus, Presentation, Printer, Redo2, Sheet, Undo2 } from 'lucide-react';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { slicesText } from '../../core/reports/progress/slices';
import { printPage } from '../../platform/print';
import { projectStore } from '../../state/project-store';
import { Select } from '../../ui/controls/choices';
import { TextInput } from '../../ui/controls/fields';
import { IconButton } from '../../ui/controls/icon-button';
import { ToolButton } from '../../ui/controls/tool-button';
import { Menu } from '../../ui/menus/menu';
import type { DashboardData } from '../data/use-dashboard-data';
import { exportReportWorkbook, exportSlideDeck } from '../exports/export-dashboard';
import { projectChoices } from '../setup/project-choices';
import { changeDashboard, choose, chooseSlices, redoEdit, undoEdit } from '../state/edit-dashboard';
import { openWizard, reportsStore, selectWidget, setEditing, shownDashboard } from '../state/reports-store';
import { deleteDashboard, duplicateDashboard, exportDashboardFile, saveAsTemplate } from '../state/stored-dashboards';

interface DashboardBarProps {
  data: DashboardData;
  isEditing: boolean;
  /** The schedules for e-mail are shown beside it. */
  showsEmail: boolean;
  onToggleEmail: () => void;
}

/** The name and project of the shown dashboard, and what can be done with it. */
export function DashboardBar({ data, isEditing, showsEmail, onToggleEmail }: DashboardBarProps) {
  const { dashboard } = data;
  const { name, isTemplate, slices = [] } = dashboard;
  // Counts chosen values, not slicers: one with two values and another with one give 3. Slicers
  // without a value add nothing, so the clear button stays away when all are empty.
  const filters = slices.reduce((count, { values }) => count + values.length, 0);
  // An empty name is shown as "Untitled dashboard" in the heading alone; the text field keeps it
  // empty. The menu gets a function, so the dashboard is looked up when its items are asked for,
  // not when the bar is drawn.
  return (
    <header className="dash-bar">
      {isEditing ? (
        <TextInput
          className="dash-name"
          aria-label="Dashboard name"
          value={name}
          onChange={(typed) => changeDashboard((shown) => ({ ...shown, name: typed }))}
        />
      ) : (
        <h1 title={name}>{name || 'Untitled dashboard'}</h1>
      )}
      {isTemplate && !isEditing && <span className="dash-tag">template</span>}
      <ProjectChoice dashboard={dashboard} />
      {filters > 0 && (
        <ToolButton
          label={`Clear filters (${filters})`}
          icon={FilterX}
          title={`Clear every slicer selection: ${slicesText(data.rawFor({}), slices)}`}
          onClick={() => chooseSlices([])}
        />
      )}
      <span className="spacer" />
      {isEditing && <History />}
      {isEditing && <AddOrPage widgets={dashboard.widgets} />}
      {isEditing ? (
        <ToolButton label="Done" icon={Check} primary onClick={() => setEditing(false)} />
      ) : (
        <ToolButton label="Customise" icon={Pencil} onClick={() => setEditing(true)} />
      )}
      <Menu menu={['More', () => moreItems(shownDashboard()!)]} icon={MenuIcon} />
      {!isEditing && <Exports data={data} />}
      {!isEditing && <ToolButton label="Email" icon={Mail} pressed={showsEmail} onClick={onToggleEmail} />}
    </header>
  );
}

function Exports({ data }: Pick<DashboardBarProps, 'data'>) {
  // A single flag covers both file exports: while either runs, the Excel and PowerPoint buttons
  // have no click handler, so a second export cannot be started from here. Printing does not
  // depend on it.
  const isBusy = reportsStore.useValue(({ exporting }) => exporting !== null);
  return (
    <>
      <ToolButton label="PDF" icon={Printer} title="Print or save as PDF" onClick={() => void printPage()} />
      <ToolButton
        label="Excel"
        icon={Sheet}
        title="Excel workbook"
        onClick={isBusy ? undefined : () => void exportReportWorkbook(data)}
      />
      <ToolButton
        label="PowerPoint"
        icon={Presentation}
        title="PowerPoint: editable native charts and tables"
        onClick={isBusy ? undefined : () => void exportSlideDeck(data)}
      />
    </>
  );
}

/** Goes back from the settings of a widget to those of the page. */
function AddOrPage({ widgets }: Pick<Dashboard, 'widgets'>) {
  // Undo can take the selected widget away.
  const isShown = reportsStore.useValue(({ selectedWidget }) => !widgets.some(({ id }) => id === selectedWidget));
  // Pressed when no widget is selected, and also when the selected id is no longer among the
  // widgets. With widgets `a` and `b`, a leftover selection of `c` counts as none.
  return (
    <ToolButton
      label="Add / Page"
      icon={Plus}
      title="Widget gallery and page set-up"
      pressed={isShown}
      onClick={() => selectWidget(null)}
    />
  );
}

/** Of the dashboard as it is stored, since a look at it is nobody else's. */
function moreItems(dashboard: Dashboard) {
  // All entries but the first act on the dashboard passed in; the set-up entry just opens the
  // wizard in its edit mode.
  return [
    { label: 'Setup: project and baseline…', onClick: () => openWizard('edit') },
    { label: 'Duplicate dashboard', onClick: () => void duplicateDashboard(dashboard) },
    { label: 'Save as template', onClick: () => void saveAsTemplate(dashboard) },
    { label: 'Export dashboard file (.json)', onClick: () => exportDashboardFile(dashboard) },
    { label: 'Delete dashboard', danger: true, onClick: () => void deleteDashboard(dashboard) },
  ];
}

function History() {
  // Both flags come from the shared history, and at either end of it the matching button loses its
  // click handler.
  const canUndo = reportsStore.useValue(({ history }) => history.past.length > 0);
  const canRedo = reportsStore.useValue(({ history }) => history.future.length > 0);
  return (
    <>
      <IconButton icon={Undo2} title="Undo (Ctrl+Z)" onClick={canUndo ? undoEdit : undefined} />
      <IconButton icon={Redo2} title="Redo (Ctrl+Y)" onClick={canRedo ? redoEdit : undefined} />
    </>
  );
}

function ProjectChoice({ dashboard }: { dashboard: Dashboard }) {
  const projects = reportsStore.useValue((state) => state.projects);
  // Undefined while no project is open. With the code `A12` the choice reads "Open project (A12)",
  // and without one simply "Open project".
  const openCode = projectStore.useValue(({ schedule }) => schedule?.projectCode);
  const { projectId } = dashboard;
  const openProject = openCode === undefined ? 'Open project' : `Open project (${openCode})`;
  // The select works with strings, so a dashboard without a project of its own is shown as the
  // empty value, and choosing that one is turned back into null. The change goes through `choose`,
  // not `changeDashboard`, and is offered outside customising too.
  return (
    <Select
      title="Project shown by this dashboard"
      value={projectId ?? ''}
      options={projectChoices(projects, openProject, projectId)}
      onChange={(id) => choose({ projectId: id || null })}
    />
  );
}
