/*
 * Puts the reports page together: a top bar, the list, the shown dashboard or what stands in for
 * it, and the wizard when the store asks for it. The page component also ties the background work
 * to its own life: effects start following and saving when it mounts, and their cleanups end it.
 * The children take most of what they need from the shared stores, so little is passed down
 * besides the shown dashboard and onClose. Answers of the wizard go one of two ways, into the
 * stored dashboards or into what is merely looked at.
 */
import { X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { projectTitle } from '../../core/schedule/project-title';
import { Logo } from '../../panes/brand';
import { LayoutSwitch } from '../../panes/layout-switch';
import { ThemeToggle } from '../../panes/theme-toggle';
import { TrainingButton } from '../../panes/training-button';
import { isDisplayWindow } from '../../platform/address';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { IconButton } from '../../ui/controls/icon-button';
import { useLayer } from '../../ui/layers';
import { DashboardWizard } from '../setup/dashboard-wizard';
import { lookAt, useLook } from '../state/looks';
import type { WizardAnswer } from '../state/new-dashboard';
import { openWizard, repeatStatus, reportsStore, setEditing, useShownDashboard } from '../state/reports-store';
import { saveWhenLeaving } from '../state/saved-changes';
import { applyWizardResult, followOpenProject, followOtherWindows, reloadDashboards } from '../state/stored-dashboards';
import { DashboardList } from './dashboard-list';
import { useReportKeys } from './keys';
import { MessageLine } from './message-line';
import { NoDashboard } from './no-dashboard';
import './page.css';
import { ShownDashboard } from './shown-dashboard';

/** Reports: the dashboards of the place where projects are kept, one of them shown. */
export function DashboardsPage({ onClose }: { onClose: () => void }) {
  // Shared by the layer and the key handling, which both need the element of the page. Its
  // tabIndex of -1 lets it take the focus by script without being a stop for Tab.
  const page = useRef<HTMLDivElement>(null);
  const backend = configStore.useValue((state) => state.backend);
  const dashboard = useShownDashboard();
  useLayer(page, firstFocus);
  useReportKeys(page);
  // Passed as it stands, so the function that it returns becomes the cleanup of the effect. The
  // empty list of dependencies keeps it to one start for each mount.
  useEffect(saveWhenLeaving, []);
  useEffect(repeatStatus, []);
  useEffect(followOtherWindows, []);
  useEffect(followOpenProject, []);
  // The outer function does nothing on mounting and returns the inner one as cleanup, so editing
  // ends when the page goes and is not still on when it is opened again.
  useEffect(() => () => setEditing(false), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another place has other dashboards
  useEffect(() => void reloadDashboards(), [backend]);
  return (
    <div ref={page} className="reports" tabIndex={-1}>
      <TopBar onClose={onClose} />
      <DashboardList />
      <main className="reports-main">
        {dashboard ? (
          <ShownDashboard stored={dashboard} />
        ) : (
          <>
            <MessageLine />
            <NoDashboard />
          </>
        )}
      </main>
      <Wizard shown={dashboard} />
    </div>
  );
}

/** In a display window the arrows move on from this view to the next, so the choice of the view keeps the focus. */
function firstFocus(page: HTMLElement): HTMLElement {
  // Outside a display window, or when nothing has the focus there, the page itself takes it.
  return (isDisplayWindow() && document.querySelector<HTMLElement>(':focus')) || page;
}

function Wizard({ shown }: { shown: Dashboard | null }) {
  // The hooks stand before the early return, because React needs them to run in the same order on
  // each render, whether the wizard is open or not.
  const { wizard, projects, dashboards } = reportsStore.useValue((state) => state);
  const look = useLook(shown?.id);
  if (!wizard) return null;
  // A card that lacks a baseline asks for one of the project on the page. Where that is only looked at, so is the baseline.
  const isOfLook = wizard === 'baseline' && look.projectId !== undefined;
  // A new dashboard starts from null, otherwise the wizard gets the shown one. For a baseline of a
  // project that is looked at, the fields of the look are laid over a copy, so the wizard asks
  // about that project while the stored dashboard stays as it is.
  return (
    <DashboardWizard
      dashboard={wizard === 'new' ? null : shown && { ...shown, ...(isOfLook && look) }}
      asksForBaseline={wizard === 'baseline'}
      projects={projects}
      ownTemplates={dashboards?.filter(({ isTemplate }) => isTemplate) ?? []}
      onDone={isOfLook ? lookAtAnswer : applyWizardResult}
      onClose={() => openWizard(null)}
    />
  );
}

/**
 * Takes the place of applyWizardResult when the project is only looked at: it closes the wizard
 * and keeps the chosen project and baseline as the look, without handing them to the stored
 * dashboards.
 */
function lookAtAnswer({ projectId, baselineId }: WizardAnswer): void {
  openWizard(null);
  lookAt({ projectId, baselineId });
}

/**
 * The same header in two forms. In a display window the cross closes the window, so it has another
 * title than the one that leads back to the schedule, though both call onClose.
 */
function TopBar({ onClose }: { onClose: () => void }) {
  if (isDisplayWindow()) {
    // The title bar of the window has the logo and the project already.
    return (
      <header className="reports-topbar">
        <b>Reports</b>
        <div className="spacer" />
        <ThemeToggle />
        <IconButton icon={X} title="Close this window" onClick={onClose} />
      </header>
    );
  }
  return (
    <header className="reports-topbar">
      <Logo name="vantrel-logo" className="brand" alt="Vantrel 4D by Nemarin Labs" width={121} height={26} />
      <b>Reports</b>
      <ProjectTitle />
      <LayoutSwitch />
      <TrainingButton />
      <ThemeToggle />
      <IconButton icon={X} title="Back to the schedule" onClick={onClose} />
    </header>
  );
}

function ProjectTitle() {
  // Follows the open project of the application, which need not be the project that the shown
  // dashboard reports on.
  const title = projectStore.useValue(({ schedule }) => (schedule ? projectTitle(schedule) : 'No project open'));
  return (
    <span className="reports-project muted" title={title}>
      {title}
    </span>
  );
}
