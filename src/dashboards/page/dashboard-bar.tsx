import { Check, FilterX, MenuIcon, Pencil, Printer, Redo2, Undo2 } from 'lucide-react';
import type { Dashboard } from '../../core/reports/dashboard';
import { printPage } from '../../platform/print';
import { projectStore } from '../../state/project-store';
import { IconButton } from '../../ui/controls/icon-button';
import { ToolButton } from '../../ui/controls/tool-button';
import { Menu } from '../../ui/menus/menu';
import { commitDashboard, redoEdit, undoEdit } from '../state/edit-dashboard';
import { openWizard, reportsStore, setEditing } from '../state/reports-store';
import { deleteDashboard, duplicateDashboard, exportDashboardFile, saveAsTemplate } from '../state/stored-dashboards';

interface DashboardBarProps {
  dashboard: Dashboard;
  isEditing: boolean;
}

/** The name and project of the shown dashboard, and what can be done with it. */
export function DashboardBar({ dashboard, isEditing }: DashboardBarProps) {
  const { name, isTemplate, slices = [] } = dashboard;
  const filters = slices.reduce((count, { values }) => count + values.length, 0);
  return (
    <header className="dash-bar">
      {isEditing ? (
        <input
          className="dash-name"
          aria-label="Dashboard name"
          value={name}
          onChange={({ target }) => commitDashboard({ ...dashboard, name: target.value })}
        />
      ) : (
        <h1 title={name}>{name || 'Untitled dashboard'}</h1>
      )}
      {isTemplate && !isEditing && <span className="dash-tag">template</span>}
      <ProjectChoice dashboard={dashboard} />
      {filters > 0 && (
        <button
          type="button"
          className="tb framed"
          title="Clear every slicer selection"
          onClick={() => commitDashboard({ ...dashboard, slices: [] })}
        >
          <FilterX size={14} aria-hidden />
          {`Clear filters (${filters})`}
        </button>
      )}
      <span className="spacer" />
      {isEditing && <History />}
      {isEditing ? (
        <ToolButton label="Done" icon={Check} primary onClick={() => setEditing(false)} />
      ) : (
        <ToolButton label="Customise" icon={Pencil} onClick={() => setEditing(true)} />
      )}
      <Menu menu={['More', () => moreItems(dashboard)]} icon={MenuIcon} />
      {!isEditing && (
        <button type="button" className="tb framed" title="Print or save as PDF" onClick={() => void printPage()}>
          <Printer size={14} aria-hidden />
          PDF
        </button>
      )}
    </header>
  );
}

function moreItems(dashboard: Dashboard) {
  return [
    { label: 'Setup: project and baseline…', onClick: () => openWizard('edit') },
    { label: 'Duplicate dashboard', onClick: () => void duplicateDashboard(dashboard) },
    { label: 'Save as template', onClick: () => void saveAsTemplate(dashboard) },
    { label: 'Export dashboard file (.json)', onClick: () => exportDashboardFile(dashboard) },
    { label: 'Delete dashboard', danger: true, onClick: () => void deleteDashboard(dashboard) },
  ];
}

function History() {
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
  const openCode = projectStore.useValue(({ schedule }) => schedule?.projectCode);
  const { projectId } = dashboard;
  const isKnown = projectId === null || projects.some(({ id }) => id === projectId);
  return (
    <select
      title="Project shown by this dashboard"
      aria-label="Project shown by this dashboard"
      value={projectId ?? ''}
      onChange={({ target }) => commitDashboard({ ...dashboard, projectId: target.value || null })}
    >
      <option value="">{openCode === undefined ? 'Open project' : `Open project (${openCode})`}</option>
      {!isKnown && <option value={projectId}>A project that is not listed</option>}
      {projects.map(({ id, code, name }) => (
        <option key={id} value={id}>{`${code} – ${name}`}</option>
      ))}
    </select>
  );
}
