import { Info, LoaderCircle } from 'lucide-react';
import { useEffect } from 'react';
import { importSchedule, importScheduleBytes } from '../commands/import-schedule';
import { openProjectFile } from '../commands/project-file';
import { sampleCommand } from '../commands/samples';
import { CheckTab } from '../fourd/check-tab';
import { GanttChart } from '../fourd/gantt/gantt-chart';
import { sampleOrder, sampleRegistry } from '../interchange/samples/registry';
import { ActivityEditor } from '../panes/activity/activity-editor';
import { CommandButton } from '../panes/command-button';
import { type DeliveredFile, onDesktopFile } from '../platform/desktop';
import { configStore } from '../state/config-store';
import { type LeftTab, projectStore } from '../state/project-store';
import { useTerms } from '../state/terms';
import { ErrorBoundary } from '../ui/error-boundary';
import { Questions } from '../ui/questions';
import { useAppearance } from './appearance';
import { startAutomaticScheduling } from './automatic-scheduling';
import { Header } from './header';
import { installKeys } from './keys';
import './shell.css';

/** The main window. */
export function AppShell() {
  const mode = configStore.useValue(({ config }) => config.mode);
  const isOpen = projectStore.useValue((state) => state.schedule !== null);
  useAppearance();
  useEffect(startAutomaticScheduling, []);
  useEffect(installKeys, []);
  useEffect(() => onDesktopFile(openDelivered), []);
  return (
    <div className={`app mode-${mode}`}>
      <Header />
      <Banners />
      <main className="workspace">{isOpen ? <Workspace /> : <Start />}</main>
      <StatusLine />
      <Questions />
    </div>
  );
}

/** Takes a file that the desktop host was asked to open. */
function openDelivered({ name, bytes }: DeliveredFile): void {
  if (/\.(xer|xml)$/i.test(name)) void importScheduleBytes(name, bytes);
}

function Banners() {
  const isDirty = projectStore.useValue((state) => state.scheduleDirty);
  if (!isDirty) return null;
  return (
    <div className="banner" role="status">
      <Info size={15} aria-hidden />
      <span>
        The schedule has been edited. Press <b>Schedule (F9)</b> to recalculate dates and float.
      </span>
    </div>
  );
}

function Start() {
  return (
    <section className="start">
      <h1>No schedule loaded.</h1>
      <div>
        <CommandButton
          command={importSchedule}
          title="Import a schedule from Primavera P6 or Microsoft Project"
          isPrimary
        >
          {importSchedule.label}
        </CommandButton>
        <CommandButton command={openProjectFile} title="Open a project that was saved as a file">
          Open project file…
        </CommandButton>
      </div>
      <h2>Or try a sample project</h2>
      <div className="samples">
        {sampleOrder.map((key) => (
          <CommandButton key={key} command={sampleCommand(key)} title="Open this fictional project">
            {sampleRegistry[key].label}
          </CommandButton>
        ))}
      </div>
    </section>
  );
}

function Workspace() {
  const terms = useTerms();
  const tab = projectStore.useValue((state) => state.leftTab);
  const tabs: [LeftTab, string][] = [
    ['gantt', 'Gantt'],
    ['activity', terms.activity],
  ];
  return (
    <>
      <section className="left">
        <div className="tabs left-tabs">
          {tabs.map(([id, label]) => (
            <button
              key={id}
              type="button"
              className={id === tab ? 'active' : undefined}
              aria-pressed={id === tab}
              onClick={() => projectStore.getState().setLeftTab(id)}
            >
              {label}
            </button>
          ))}
        </div>
        <div className="left-body">
          <ErrorBoundary key={tab}>{tab === 'activity' ? <ActivityEditor /> : <GanttChart />}</ErrorBoundary>
        </div>
      </section>
      <aside className="right">
        <h2>Check</h2>
        <div className="side-body">
          <CheckTab />
        </div>
      </aside>
    </>
  );
}

function StatusLine() {
  const status = projectStore.useValue((state) => state.status);
  const busy = projectStore.useValue((state) => state.busy);
  const elementCount = projectStore.useValue((state) => state.elements.length);
  const linkCount = projectStore.useValue((state) => state.links.length);
  return (
    <footer className={`status${busy ? ' busy' : ''}`} role="status">
      {busy && <LoaderCircle size={14} aria-hidden />}
      {status}
      {elementCount > 0 && ` · ${elementCount} elements`}
      {linkCount > 0 && ` · ${linkCount} links`}
    </footer>
  );
}
