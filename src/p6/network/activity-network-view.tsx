import { type ReactNode, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { counted } from '../../basics/texts';
import { formatNumber } from '../../core/fields/display';
import { lastingNetwork } from '../../core/layouts/network';
import { lastingWays } from '../../core/layouts/network-ways';
import { countedSchedule } from '../../core/schedule/counted';
import type { Schedule } from '../../core/schedule/schedule';
import { placeNetwork } from '../../panes/network/placed-network';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { type GanttCommand, useWindowEvent } from '../../state/window-events';
import { ToolButton } from '../../ui/controls/tool-button';
import { takeFreeFocus } from '../../ui/focus';
import { useSize } from '../../ui/use-size';
import { noActivities, noMatch } from '../table/empty-notes';
import './network.css';
import { networkBoxStore } from './network-box-store';
import { NetworkPane } from './network-pane';
import { centredOn, firstView, fittingView, networkForm, zoomedBy } from './network-view';

interface ActivityNetworkViewProps {
  /** The ids of the activities that have boxes; none for all. */
  only?: ReadonlySet<string> | null;
  /** The ids of those that are not dimmed; none for all. */
  bright?: ReadonlySet<string> | null;
  /** It stands in the place of the table, so the commands of the View menu are meant for it. */
  isOnTop?: boolean;
  /** It is what the window shows. */
  isPrinted?: boolean;
  /** What stands before the tools, in the same line. */
  heading?: ReactNode;
}

/** The activities of the open project as boxes in columns by logic, joined by the lines of their links. */
export function ActivityNetworkView(props: ActivityNetworkViewProps) {
  const schedule = projectStore.useValue((state) => state.schedule);
  const opened = projectStore.useValue((state) => state.opened);
  return schedule && <ProjectNetwork key={opened} schedule={countedSchedule(schedule)} {...props} />;
}

function ProjectNetwork({
  schedule,
  only = null,
  bright = null,
  isOnTop = false,
  isPrinted = isOnTop,
  heading,
}: ActivityNetworkViewProps & { schedule: Schedule }) {
  const [layoutOf] = useState(lastingNetwork);
  const [waysOf] = useState(lastingWays);
  const layout = layoutOf(schedule, only);
  const ways = waysOf(layout, schedule);
  const pane = useRef<HTMLDivElement>(null);
  const size = useSize(pane, { width: 600, height: 400 });
  const boxWidth = networkBoxStore.useValue(({ width }) => width);
  const network = useMemo(() => placeNetwork(layout, ways, networkForm(boxWidth)), [layout, ways, boxWidth]);
  const [view, setView] = useState(firstView);

  const { id, col, row } =
    projectStore.useValue(({ selectedActivity }) => layout.boxes.get(selectedActivity ?? '')) ?? {};
  const showSelected = () => {
    const box = layout.boxes.get(id ?? '');
    if (box) setView((before) => centredOn(before, network, box, size));
  };
  const follow = useEffectEvent(showSelected);
  // Not for every new layout: a link that is drawn between boxes far away must leave the view where it is.
  // biome-ignore lint/correctness/useExhaustiveDependencies: they say when, not what
  useLayoutEffect(() => follow(), [id, col, row, boxWidth, size.width, size.height]);

  // What had the focus may have gone with the table.
  useLayoutEffect(() => {
    if (isOnTop) takeFreeFocus(pane.current);
  }, [isOnTop]);

  const zoomIn = () => setView((before) => zoomedBy(before, 1.3));
  const zoomOut = () => setView((before) => zoomedBy(before, 1 / 1.3));
  const fit = () => setView(fittingView(network, size));
  useWindowEvent('vantrel:gantt', (command) => {
    const answers: Partial<Record<GanttCommand, () => void>> = {
      'zoom-in': zoomIn,
      'zoom-out': zoomOut,
      fit,
      'scroll-to-selected': showSelected,
    };
    if (isOnTop) answers[command]?.();
  });
  return (
    <section className="p6n" aria-label="Activity Network">
      <div className="p6n-tools">
        {heading}
        <ToolButton label="Box…" title="Box Template" onClick={() => p6UiStore.getState().open('netBox')} />
        <ZoomButton sign="+" title="Zoom in" onClick={zoomIn} />
        <ZoomButton sign="−" title="Zoom out" onClick={zoomOut} />
        <ToolButton label="Fit" title="Show all columns" onClick={fit} />
        <span className="muted">
          {counted(formatNumber(layout.boxes.size), 'activity')} · drag to pan, wheel to zoom, click to select
        </span>
      </div>
      <NetworkPane
        pane={pane}
        size={size}
        schedule={schedule}
        network={network}
        bright={bright}
        view={view}
        onView={setView}
        isPrinted={isPrinted}
      />
      {layout.cols === 0 && <p className="p6n-none muted">{only ? noMatch : noActivities}</p>}
    </section>
  );
}

function ZoomButton({ sign, title, onClick }: { sign: string; title: string; onClick: () => void }) {
  return (
    <button type="button" className="tb framed" title={title} aria-label={title} onClick={onClick}>
      {sign}
    </button>
  );
}
