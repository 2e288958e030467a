/*
 * Draws the side column of the reports page from the reports store: stored dashboards first, then
 * the user's own templates, then the buttons that make something new. Clicking an entry hands its
 * id to openDashboard, and the store's shownId then decides which entry is marked. The buttons for
 * new dashboards pass through two guards, the busy flag of the store and a filter for the second
 * click of a double click. Nothing is kept in the components themselves, so the column follows
 * whatever the store holds.
 */
import { CopyPlus, FileInput, LayoutTemplate, type LucideIcon, SquareDashed, WandSparkles } from 'lucide-react';
import { type MouseEvent, useEffect, useRef } from 'react';
import { counted } from '../../basics/texts';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { dashboardTemplates } from '../../core/reports/dashboard/templates';
import { classNames } from '../../ui/class-names';
import { EmptyList } from '../../ui/controls/empty-list';
import { ToolButton } from '../../ui/controls/tool-button';
import { openDashboard, openWizard, reportsStore } from '../state/reports-store';
import { createFromTemplate, importDashboardFile, reloadDashboards } from '../state/stored-dashboards';

/** The column with all dashboards, and with what a new one can start from. */
export function DashboardList() {
  // Null until the dashboards have been listed once, which is not the same as an empty list.
  const all = reportsStore.useValue((state) => state.dashboards);
  // The note about a failure in this column also needs an earlier list. Without one the column
  // stays quiet, and NoDashboard is what tells of the failure.
  const hasFailed = reportsStore.useValue((state) => state.hasFailedListing);
  // Stays undefined while there is no list, so neither entries nor the hint for an empty list
  // appear during loading. With an empty array here, the hint would claim that there are no
  // dashboards before anyone knows.
  const dashboards = all?.filter(({ isTemplate }) => !isTemplate);
  // An empty array will do here, as the heading and the entries of the templates appear only when
  // there is at least one.
  const templates = all?.filter(({ isTemplate }) => isTemplate) ?? [];
  return (
    <nav className="reports-list" aria-label="Dashboards">
      <h2>Dashboards</h2>
      {dashboards?.map((dashboard) => (
        <DashboardEntry key={dashboard.id} dashboard={dashboard} />
      ))}
      {hasFailed && all && (
        <p className="bad">
          The stored dashboards could not be listed.
          <ToolButton label="Try again" onClick={() => void reloadDashboards()} />
        </p>
      )}
      {dashboards?.length === 0 && !hasFailed && (
        <EmptyList of="dashboards">Start from a template below, then change anything.</EmptyList>
      )}
      {templates.length > 0 && <h2>My templates</h2>}
      {templates.map((template) => (
        <TemplateEntry key={template.id} template={template} />
      ))}
      <h2>New</h2>
      <NewButton
        icon={WandSparkles}
        name="Dashboard wizard…"
        hint="Project, baseline, template, prerequisite check"
        title="Choose the project, baseline and template, and check the prerequisites"
        onClick={() => openWizard('new')}
      />
      {dashboardTemplates.map(({ id, name, hint }) => (
        <NewButton
          key={id}
          icon={LayoutTemplate}
          name={name}
          hint={hint}
          title={hint}
          onClick={() => void createFromTemplate(id)}
        />
      ))}
      <NewButton
        icon={SquareDashed}
        name="Blank dashboard"
        hint="Build it from the widget gallery"
        onClick={() => void createFromTemplate('blank')}
      />
      <NewButton
        icon={FileInput}
        name="Import…"
        hint="A dashboard file shared by a colleague"
        onClick={() => void importDashboardFile()}
      />
    </nav>
  );
}

function DashboardEntry({ dashboard }: { dashboard: Dashboard }) {
  const { projectId, widgets } = dashboard;
  // Gives undefined when the dashboard has no project or when its project is not among those in
  // the store. The next line tells the two apart: a projectId of null reads "open project", an id
  // that is not found reads "project", and a project with the code P-10 reads "P-10".
  const code = reportsStore.useValue(({ projects }) => projects.find(({ id }) => id === projectId)?.code);
  const project = projectId === null ? 'open project' : (code ?? 'project');
  return <Entry dashboard={dashboard} note={`${project} · ${counted(widgets.length, 'widget')}`} />;
}

/**
 * Two actions side by side: the entry opens the template itself, as any dashboard is opened, while
 * "Use" makes a new dashboard from it and passes the template's own id.
 */
function TemplateEntry({ template }: { template: Dashboard }) {
  return (
    <div className="dash-template">
      <Entry dashboard={template} />
      <button
        type="button"
        className="tb"
        title="New dashboard from this template"
        onClick={atFirstClick(() => void createFromTemplate(template.id))}
      >
        <CopyPlus size={14} aria-hidden />
        Use
      </button>
    </div>
  );
}

/** Shows its dashboard. The one that is shown comes into view in a long list. */
function Entry({ dashboard: { id, name }, note }: { dashboard: Dashboard; note?: string }) {
  const button = useRef<HTMLButtonElement>(null);
  const isShown = reportsStore.useValue(({ shownId }) => shownId === id);
  // Runs after mounting and whenever isShown flips, so a dashboard that is opened from elsewhere
  // is scrolled to as well. With "nearest" an entry that is already in full view does not move.
  useEffect(() => {
    if (isShown) button.current?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [isShown]);
  return (
    <button
      ref={button}
      type="button"
      className={classNames('dash-entry', isShown && 'on')}
      aria-current={isShown || undefined}
      onClick={() => openDashboard(id)}
    >
      <span>{name || 'Untitled dashboard'}</span>
      {note && <small>{note}</small>}
    </button>
  );
}

/** A double click makes one dashboard. Its second click can meet another button, as the list has grown. */
function atFirstClick(run: () => void) {
  // The detail of a click counts the clicks in quick succession: 1 for the first, 2 for the second
  // of a double click, 0 when the button is pressed by keyboard. So 0 and 1 run the action, and 2
  // or more do nothing.
  return ({ detail }: MouseEvent) => detail < 2 && run();
}

interface NewButtonProps {
  icon: LucideIcon;
  name: string;
  hint: string;
  title?: string;
  onClick: () => void;
}

/**
 * While the store is busy the button loses its handler but is marked with aria-disabled instead of
 * disabled, so it can keep the keyboard focus and is still announced.
 */
function NewButton({ icon: Icon, name, hint, title, onClick }: NewButtonProps) {
  const isBusy = reportsStore.useValue((state) => state.isBusy);
  return (
    <button
      type="button"
      className="dash-new"
      title={title}
      aria-disabled={isBusy}
      onClick={isBusy ? undefined : atFirstClick(onClick)}
    >
      <Icon size={16} aria-hidden />
      <b>{name}</b>
      <small>{hint}</small>
    </button>
  );
}
