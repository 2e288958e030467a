import {
  type ComponentType,
  type CSSProperties,
  type ReactNode,
  Suspense,
  type SyntheticEvent,
  useRef,
  useState,
} from 'react';
import { ActivityEditor } from '../panes/activity/activity-editor';
import { GuardedPart } from '../panes/guarded-part';
import { type LeftTab, projectStore } from '../state/project-store';
import { useTerms } from '../state/terms';
import { classNames } from '../ui/class-names';
import { Splitter } from '../ui/controls/splitter';
import { createStore } from '../ui/create-store';
import { latePart } from '../ui/late-part';
import { useSize } from '../ui/use-size';
import { GanttChart } from './gantt/gantt-chart';
import { SidePanel } from './side/side-panel';
import { StartPage } from './start-page';
import { openPanels } from './toolbar/open-panels';
import { LinkHint } from './viewport/view-notice';
import { Viewport } from './viewport/viewport';
import './workspace.css';

// The charts are not needed before one of these is chosen.
const EarnedValueView = latePart(async () => (await import('../panes/analysis/earned-value-view')).EarnedValueView);
const ResourceProfileView = latePart(
  async () => (await import('../panes/analysis/resource-profile-view')).ResourceProfileView,
);
const ModelQuantitiesView = latePart(
  async () => (await import('../panes/analysis/model-quantities-view')).ModelQuantitiesView,
);

// Whatever works on a model waits for the 3D library too.
const ViewOverlays = latePart(async () => (await import('./view-overlays')).ViewOverlays);
const AnimationEditor = latePart(async () => (await import('./animation/animation-editor')).AnimationEditor);

/** The width that the left pane was dragged to. It outlasts a visit to another layout. */
const leftPane = createStore<{ width: number | null }>(() => ({ width: null }));

/** The schedule, the 3D view and the side panel. Banners lie over the view, so that they move nothing. */
export function Workspace({ banners }: { banners: ReactNode }) {
  const isScheduleOnly = projectStore.useValue(({ schedule, elements }) => schedule !== null && elements.length === 0);
  const hasSchedule = projectStore.useValue(({ schedule }) => schedule !== null);
  const hasEditor = openPanels.useValue((state) => state.hasEditor);
  const [isSideInUse, setSideInUse] = useState(false);
  const notePane = ({ target }: SyntheticEvent) => {
    const pane = (target as Element).closest('.left, .right');
    if (pane) setSideInUse(pane.matches('.right'));
  };
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: it only hears which pane is used, by keys from the focus
    <main
      className={classNames('workspace', isScheduleOnly && 'schedule-only', isSideInUse && 'side-in-use')}
      onClick={notePane}
      // Where the panes take turns, a press that moved a button would never become a click on it.
      onFocus={(event) => event.target.matches(':focus-visible') && notePane(event)}
    >
      <LeftPane />
      <section className="center" aria-label="3D view">
        <div className="view">
          <GuardedPart>
            <Viewport />
            <div className="banners">{banners}</div>
            <GuardedPart>
              <Suspense>
                <ViewOverlays />
              </Suspense>
            </GuardedPart>
          </GuardedPart>
        </div>
        <LinkHint />
        <GuardedPart>
          <Suspense>{hasSchedule && hasEditor && <AnimationEditor />}</Suspense>
        </GuardedPart>
      </section>
      <aside className="right">
        <SidePanel />
      </aside>
    </main>
  );
}

function LeftPane() {
  const pane = useRef<HTMLElement>(null);
  const { width } = useSize(pane, { width: 0, height: 0 });
  const chosenWidth = leftPane.useValue((state) => state.width);
  const isOpen = projectStore.useValue((state) => state.schedule !== null);
  return (
    <>
      <section
        ref={pane}
        className="left"
        style={{ '--chosen-width': chosenWidth && `${chosenWidth}px` } as CSSProperties}
      >
        {isOpen ? <LeftTabs /> : <StartPage />}
      </section>
      <Splitter
        label="Width of the schedule pane"
        pane="left"
        size={width}
        least={300}
        spare={560}
        onChange={(dragged) => leftPane.setState({ width: dragged })}
        className="left-splitter"
      />
    </>
  );
}

/** What the left pane can show; the details of an activity are named by the layout's word for it. */
const leftTabs: readonly { id: LeftTab; label?: string; Body: ComponentType }[] = [
  { id: 'gantt', label: 'Gantt', Body: GanttChart },
  { id: 'activity', Body: ActivityEditor },
  { id: 'cost', label: 'Cost & EVM', Body: EarnedValueView },
  { id: 'resources', label: 'Resources', Body: ResourceProfileView },
  { id: 'quantities', label: 'Quantities', Body: ModelQuantitiesView },
];

function LeftTabs() {
  const terms = useTerms();
  const wanted = projectStore.useValue((state) => state.leftTab);
  const { id: tab, Body } = leftTabs.find(({ id }) => id === wanted) ?? leftTabs[0];
  return (
    <>
      <div className="tabs left-tabs">
        {leftTabs.map(({ id, label = terms.activity }) => (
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
        <GuardedPart key={tab}>
          <Suspense>
            <Body />
          </Suspense>
        </GuardedPart>
      </div>
    </>
  );
}
