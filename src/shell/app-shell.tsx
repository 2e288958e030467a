/*
 * Draws the main window around one of three layouts and starts what runs as long as the window is
 * there. The layout comes from the configuration; banners and the offer to restore are handed into
 * whichever layout is drawn. The effects of AppShell start the services once after the first
 * drawing, and what they return ends them when the window goes. Dialogs and the reports page lie
 * beside the layout and draw themselves from shared stores, so they open and close without
 * touching it.
 */
import { Info, LoaderCircle } from 'lucide-react';
import { type ReactNode, Suspense, useDeferredValue, useEffect } from 'react';
import { messageOf } from '../basics/errors';
import { counted } from '../basics/texts';
import { startAutomaticScheduling } from '../commands/automatic-scheduling';
import { hasProject } from '../commands/command';
import { setStatusText } from '../commands/commit-schedule';
import { importModelFile } from '../commands/files/import-model';
import { importScheduleBytes } from '../commands/files/import-schedule';
import { loadSample } from '../commands/files/samples';
import { runSchedule } from '../commands/run-schedule';
import { Header } from '../fourd/header';
import { TimelinePlayer } from '../fourd/player/timeline-player';
import { closeViewer } from '../fourd/viewport/viewer-store';
import { Workspace } from '../fourd/workspace';
import { modelFilePattern } from '../interchange/models/mesh-model';
import { DataDateControl } from '../panes/data-date-control';
import { GuardedPart } from '../panes/guarded-part';
import { LayoutSwitch } from '../panes/layout-switch';
import { type DeliveredFile, onDesktopFile } from '../platform/desktop';
import { useShownLayout } from '../state/config-store';
import { displaysStore } from '../state/displays-store';
import { overlayStore } from '../state/overlay-store';
import { forgetOldDisplayLayouts } from '../state/p6-layout-store';
import { prefsStore } from '../state/prefs-store';
import { projectStore } from '../state/project-store';
import { startSharedSettingsSync } from '../state/shared-settings';
import { useWords } from '../state/terms';
import { registerTrainingActions } from '../state/training-store';
import { TrainingOverlay } from '../training/training-overlay';
import { Questions } from '../ui/dialogs/questions';
import { latePart } from '../ui/late-part';
import { useAppearance } from './appearance';
import { keepSessions } from './autosave/last-session';
import { RestoreBanner } from './autosave/restore-banner';
import { HelpHost } from './help-host';
import { installKeys } from './keys';
import { SaveFailures } from './save-failure';
import { SettingsHost } from './settings-host';
import './shell.css';

// Whatever is loaded at the start must import nothing of these, or all of it would be loaded then too.
const P6Frame = latePart(async () => (await import('../p6/frame/p6-frame')).P6Frame);
/**
 * The import stands inside a function, so the module is not asked for until that function is
 * called; the named export is then picked from it.
 */
const MspFrame = latePart(async () => (await import('../msp/frame/msp-frame')).MspFrame);
const DashboardsPage = latePart(async () => (await import('../dashboards/page/dashboards-page')).DashboardsPage);
const DisplaysDialog = latePart(async () => (await import('./displays/displays-dialog')).DisplaysDialog);
const ProjectDatabaseDialog = latePart(
  async () => (await import('../enterprise/projects/project-database-dialog')).ProjectDatabaseDialog,
);

// Runs when the module is evaluated, before AppShell is first drawn. The caller gets back what
// loadSample returns, but nothing from runSchedule.
registerTrainingActions({ loadSample: () => loadSample('gis'), schedule: () => void runSchedule() });

/** The main window. */
export function AppShell() {
  // The layout that is left stays until the chosen one has been loaded.
  const mode = useDeferredValue(useShownLayout());
  // All that is in view is drawn anew when dates are to be written in another way, be it by the choice of another window.
  prefsStore.useValue((prefs) => prefs);
  // Writes the look to the document element in a layout effect, thus before the browser paints.
  // The theme it returns is not needed here.
  useAppearance();
  // The empty list makes each of these effects run on mounting only. The functions are passed as
  // they are, so what they return is the cleanup; a wrapper that drops the result would leave them
  // running after the window has gone.
  useEffect(joinDisplays, []);
  useEffect(forgetOldDisplayLayouts, []);
  useEffect(keepSessions, []);
  useEffect(startAutomaticScheduling, []);
  useEffect(startSharedSettingsSync, []);
  useEffect(installKeys, []);
  // Does nothing on mounting: the arrow only returns closeViewer, which React then calls when the
  // shell is taken away.
  useEffect(() => closeViewer, []);
  useEffect(() => onDesktopFile(openDelivered), []);
  // Any mode other than p6 and msp ends in the 3D layout. The two keys differ, so a switch between
  // p6 and msp mounts a new WholeLayout, and no state of the old guard is carried into the next
  // layout.
  return (
    <div className={`app mode-${mode}`}>
      <TrainingOverlay />
      <Suspense>
        {mode === 'p6' ? (
          <WholeLayout key="p6">
            <P6Frame offer={<RestoreBanner />} banners={<Banners />} />
          </WholeLayout>
        ) : mode === 'msp' ? (
          <WholeLayout key="msp">
            <MspFrame offer={<RestoreBanner />} banners={<Banners />} />
          </WholeLayout>
        ) : (
          <>
            <Header />
            <RestoreBanner />
            <Workspace banners={<Banners />} />
            <footer>
              <TimelinePlayer />
              <StatusBar />
            </footer>
          </>
        )}
      </Suspense>
      <Reports />
      <SettingsHost />
      <ProjectList />
      <Displays />
      <HelpHost />
      <SaveFailures />
      <Questions />
    </div>
  );
}

/** A layout with all its menus. When it cannot be drawn, the work can still be had in another one. */
function WholeLayout({ children }: { children: ReactNode }) {
  return <GuardedPart actions={<LayoutSwitch />}>{children}</GuardedPart>;
}

/** Keeps the display windows in step with this one; the result stops that. */
function joinDisplays(): () => void {
  // The import may finish after the cleanup has run. This flag then keeps the sync from starting,
  // since nobody would be left to stop it.
  let isOver = false;
  let stop: (() => void) | undefined;
  import('./displays/sync/display-sync')
    .then(({ startDisplaySync }) => {
      // startDisplaySync may return nothing; then there is nothing to stop either.
      if (!isOver) stop = startDisplaySync({ host: true })?.stop;
    })
    .catch((error) => setStatusText(`Display windows cannot follow this one. ${messageOf(error)}`));
  // Before the module has arrived, only the flag matters, as stop is still undefined. Afterwards
  // stop ends the running sync.
  return () => {
    isOver = true;
    stop?.();
  };
}

/** Takes a file that the desktop host was asked to open. */
function openDelivered({ name, bytes }: DeliveredFile): void {
  // The ending decides, in capitals or not, and the first match wins: PLAN.XER goes to the
  // schedule import, plan.xml.ifc to the model import. A name that fits no pattern is passed over.
  if (/\.(xer|xml)$/i.test(name)) void importScheduleBytes(name, bytes);
  else if (/\.ifc$/i.test(name) || modelFilePattern.test(name)) void importModelFile(name, bytes);
}

/** They lie over whichever layout is shown, which stays as it is. */
function Reports() {
  // Being open is a value of view in the project store, so closing means setting the view back to
  // workspace. The guard and the page share the same close.
  const isShown = projectStore.useValue(({ view }) => view === 'dashboards');
  const close = () => projectStore.getState().setView('workspace');
  return (
    isShown && (
      <div className="overlay-view">
        <GuardedPart onClose={close}>
          <Suspense>
            <DashboardsPage onClose={close} />
          </Suspense>
        </GuardedPart>
      </div>
    )
  );
}

/**
 * One value says both whether the dialog is open and with which tab it begins; null closes it.
 */
function ProjectList() {
  const tab = overlayStore.useValue(({ projectListTab }) => projectListTab);
  const close = () => overlayStore.setState({ projectListTab: null });
  return (
    tab && (
      <GuardedPart onClose={close}>
        <Suspense>
          <ProjectDatabaseDialog initialTab={tab} onClose={close} />
        </Suspense>
      </GuardedPart>
    )
  );
}

/**
 * An entry in the queue is enough to bring up the dialog, even while open is false. Closing from
 * the guard must therefore reset both: with one entry left in the queue, the dialog would be drawn
 * again at once.
 */
function Displays() {
  const isNeeded = displaysStore.useValue(({ open, queue }) => open || queue.length > 0);
  return (
    isNeeded && (
      <GuardedPart onClose={() => displaysStore.setState({ open: false, queue: [] })}>
        <Suspense>
          <DisplaysDialog />
        </Suspense>
      </GuardedPart>
    )
  );
}

function Banners() {
  const isDirty = projectStore.useValue((state) => state.scheduleDirty);
  const words = useWords();
  // A path waits while another layout is shown: there is no 3D view to click in.
  const hasView = useShownLayout() === '4d';
  // Null means that no path is being drawn. An empty draft still counts as one, so the banner
  // appears with 0 so far before the first click.
  const draft = projectStore.useValue((state) => (hasView ? state.pathDraft : null));
  return (
    <>
      {isDirty && (
        <Banner>
          The schedule has been edited. Press <b>{words.schedule} (F9)</b> to recalculate dates and {words.float}.
        </Banner>
      )}
      {draft && (
        <Banner>
          Drawing a path: click points in the 3D view ({draft.length} so far). Finish or cancel in the <b>Tools</b> tab,
          or press Esc.
        </Banner>
      )}
    </>
  );
}

function Banner({ children }: { children: ReactNode }) {
  return (
    <div className="banner" role="status">
      <Info size={15} aria-hidden />
      <span>{children}</span>
    </div>
  );
}

function StatusBar() {
  // The data date belongs to a project, so its control is left out while none is open.
  const isOpen = projectStore.useValue(hasProject);
  return (
    <div className="status-bar">
      <StatusLine />
      {isOpen && <DataDateControl label="Data Date" />}
    </div>
  );
}

function StatusLine() {
  const status = projectStore.useValue((state) => state.status);
  const busy = projectStore.useValue((state) => state.busy);
  const elementCount = projectStore.useValue((state) => state.elements.length);
  const linkCount = projectStore.useValue((state) => state.links.length);
  // A count of zero gives false and is filtered out. With 3 elements and no links one part
  // remains, without a dot; with neither, the text is empty and its span is not drawn.
  const counts = [elementCount > 0 && counted(elementCount, 'element'), linkCount > 0 && counted(linkCount, 'link')]
    .filter(Boolean)
    .join(' · ');
  // The dot before the counts is set only when a status text precedes them.
  return (
    <div className={`status${busy ? ' busy' : ''}`} role="status">
      {busy && <LoaderCircle className="turning" size={14} aria-hidden />}
      {status && <span>{status}</span>}
      {counts && (
        <span className="status-counts">
          <span>{status ? ` · ${counts}` : counts}</span>
        </span>
      )}
    </div>
  );
}
