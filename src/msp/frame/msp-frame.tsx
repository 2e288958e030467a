/*
 * Puts the main window together from the title bar, tabs, ribbon, panes and status bar, with the
 * hosts for dialogs and menus at the end. The parts take no view state as props: each reads
 * mspUiStore, projectStore or frameStore itself and decides whether it appears. For as long as the
 * frame is mounted, its hooks also answer keys, calculate after edits and keep the project rules
 * switched on.
 */
import { type ReactNode, useEffect, useLayoutEffect } from 'react';
import { scheduleAfterEdits } from '../../commands/automatic-scheduling';
import { hasProject } from '../../commands/command';
import { EmptyStartPage } from '../../panes/empty-start-page';
import { GuardedPart } from '../../panes/guarded-part';
import { mspUiStore } from '../../state/msp-ui-store';
import { showsSheet, showsTasks } from '../../state/msp-views';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { ContextMenuHost } from '../../ui/menus/context-menu';
import { Backstage } from '../backstage/backstage';
import { MspDialogHost } from '../dialogs/dialog-host';
import { Ribbon } from '../ribbon/ribbon';
import { formatRibbonTab, ribbonTabs } from '../ribbon/ribbon-tabs';
import { MspTaskForm } from '../task-form/task-form';
import { TimelineStrip } from '../timeline/timeline-strip';
import './frame.css';
import { useMspKeys } from '../keys';
import { frameStore, resetFrame } from './frame-store';
import { StatusBar } from './status-bar';
import { TabRow } from './tab-row';
import { TitleBar } from './title-bar';
import { mspView } from './views';

/** How long edits rest before the project is calculated. */
const restMs = 250;

/** The Microsoft Project layout of the main window. The offer of the last session stands above the view. */
export function MspFrame({ offer, banners }: { offer: ReactNode; banners: ReactNode }) {
  useMspKeys();
  useAutomaticCalculation();
  useProjectRules();
  // The effect does nothing on mount but return resetFrame as its cleanup, so the tab and the File
  // page go back to their initial state when the layout is left.
  useLayoutEffect(() => resetFrame, []);
  return (
    <div className="msp-app">
      <TitleBar />
      {/* What appears after an edit must not move the sheet. */}
      <TabRow banners={banners} />
      <CurrentRibbon />
      {offer}
      <main className="msp-panes">
        <Timeline />
        <MainView />
        <TaskForm />
      </main>
      <StatusBar />
      <OpenBackstage />
      <MspDialogHost />
      <ContextMenuHost />
    </div>
  );
}

const always = () => true;

function useAutomaticCalculation(): void {
  const autoCalc = mspUiStore.useValue((state) => state.autoCalc);
  // What scheduleAfterEdits returns is the cleanup, so switching autoCalc off, or leaving the
  // layout, ends the calculation that was set up here.
  useEffect(() => (autoCalc ? scheduleAfterEdits(restMs, always) : undefined), [autoCalc]);
}

/** Has edits follow the rules that planners know from Microsoft Project, in whatever command or dialog they are made. */
function useProjectRules(): void {
  // A layout effect runs before the passive effect of useAutomaticCalculation in the same commit,
  // so the flag is set by the time that starts.
  useLayoutEffect(() => {
    projectStore.setState({ inProjectLayout: true });
    return () => projectStore.setState({ inProjectLayout: false });
  }, []);
}

/** The Format tab goes with the sheet, and leaves its place to the first. */
function CurrentRibbon() {
  const isOnSheet = mspUiStore.useValue(showsSheet);
  const current = frameStore.useValue(({ tab }) => tab);
  const tabs = isOnSheet ? [...ribbonTabs, formatRibbonTab] : ribbonTabs;
  // The stored tab is left alone when Format is not on offer. With 'format' stored and a view
  // without the sheet, find gives undefined and the first ribbon shows; back on the sheet, Format
  // returns.
  return <Ribbon tab={tabs.find(({ id }) => id === current) ?? ribbonTabs[0]} />;
}

function MainView() {
  const id = mspUiStore.useValue(({ view }) => view);
  const isOpen = projectStore.useValue(hasProject);
  // The view's id is the key of the pane, so changing the view mounts a new pane instead of
  // carrying state over. Its content is created only while a project is open.
  const { title, content } = mspView(id);
  return (
    <Pane key={id} title={title}>
      {isOpen ? content() : <EmptyStartPage />}
    </Pane>
  );
}

function Timeline() {
  const isShown = mspUiStore.useValue((state) => state.showTimeline && showsTasks(state));
  return (
    isShown && (
      <Pane title="TIMELINE" className="msp-timeline">
        <TimelineStrip />
      </Pane>
    )
  );
}

function TaskForm() {
  const isShown = mspUiStore.useValue((state) => state.details && showsTasks(state));
  // Unlike the timeline, the form also needs an open project, and its pane goes away without one.
  const isOpen = projectStore.useValue(hasProject);
  return (
    isShown &&
    isOpen && (
      <Pane title="TASK FORM" className="msp-form-pane">
        <MspTaskForm />
      </Pane>
    )
  );
}

interface PaneProps {
  /** Stands along its left edge. */
  title: string;
  className?: string;
  children: ReactNode;
}

/**
 * The visible title is hidden from screen readers because the section already carries it as its
 * label. As a key it also makes the guarded part start afresh under another title.
 */
function Pane({ title, className, children }: PaneProps) {
  return (
    <section className={classNames('msp-pane', className)} aria-label={title}>
      <div className="msp-side" aria-hidden>
        {title}
      </div>
      <GuardedPart key={title}>{children}</GuardedPart>
    </section>
  );
}

/**
 * Mounted only while open, so whatever state the page keeps inside itself begins anew each time.
 */
function OpenBackstage() {
  const isOpen = frameStore.useValue(({ isBackstageOpen }) => isBackstageOpen);
  return isOpen && <Backstage />;
}
