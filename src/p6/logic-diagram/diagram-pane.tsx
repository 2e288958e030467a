/*
 * Shows the diagram in a scrolling pane and connects it to zoom commands, keys and the selection.
 * The zoom comes in through the view, and changes go out through onZoom. From it and the pane's
 * size follows the scale, then the area in view, then what is drawn. Memos keep these objects the
 * same between renders, so that memoized rows and links are not drawn again needlessly.
 */
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react';
import type { LogicDiagram } from '../../core/layouts/logic-diagram';
import type { Schedule } from '../../core/schedule/schedule';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import { takeFreeFocus } from '../../ui/focus';
import { useSize } from '../../ui/use-size';
import { DiagramDrawing } from './diagram-drawing';
import { type DiagramPlan, diagramSizes, logicDiagramRowHeight as rowHeight } from './diagram-plan';
import type { RowLook } from './diagram-rows';
import { diagramScale, zoomAfter } from './diagram-scale';
import { type DrawnDiagram, showBar, useAreaInView } from './diagram-scrolling';
import { barElementId, handleDiagramKeys } from './diagram-selection';
import type { DiagramView } from './use-diagram';

interface DiagramPaneProps {
  diagram: LogicDiagram;
  plan: DiagramPlan;
  view: DiagramView;
  schedule: Schedule;
  matching: RowLook['matching'];
  onZoom: (pxPerDay: number) => void;
}

/** The bars under their months, as far as they are in view. */
export function DiagramPane({ diagram, plan, view, schedule, matching, onZoom }: DiagramPaneProps) {
  // Taken out singly so that the scale depends on the two times and not on the identity of the
  // diagram object.
  const { start, finish } = diagram;
  const { dataDate } = schedule;
  const { pxPerDay } = view;
  const pane = useRef<HTMLDivElement>(null);
  const size = useSize(pane, { width: 1400, height: 400 });
  const scale = useMemo(
    () => diagramScale({ start, finish }, dataDate, pxPerDay, size.width),
    [start, finish, dataDate, pxPerDay, size.width],
  );
  const drawn = useMemo(() => ({ plan, scale }), [plan, scale]);
  const { inView, area } = useAreaInView(pane, drawn, size);
  const prefs = prefsStore.useValue((state) => state);
  const look = useMemo((): RowLook => ({ scale, inView, matching, prefs }), [scale, inView, matching, prefs]);

  useWindowEvent('vantrel:gantt', (command) => {
    // Zooming in from 6 gives 14 and from 14 gives 14 again, in which case onZoom is not called.
    // For "fit", the largest zoom whose width is within the pane wins, or the smallest of all if
    // none is.
    const zoom = zoomAfter(
      command,
      pxPerDay,
      (wanted) => diagramScale(diagram, dataDate, wanted, 0).width <= size.width,
    );
    if (zoom !== pxPerDay) onZoom(zoom);
    // Any other command, or a selected activity without a bar in this plan, leaves nothing to
    // scroll to.
    const bar = command === 'scroll-to-selected' && plan.bars.get(projectStore.getState().selectedActivity ?? '');
    if (bar) showBar(pane.current!, drawn, bar, true);
  });
  // What had the focus may have gone with the table.
  useLayoutEffect(() => takeFreeFocus(pane.current), []);

  // The focus stays on the pane itself, and the bars are only pointed to by id. Keys are given a
  // page of two rows less than fit, but at least one: a height of 400 holds 13 rows of 30, so a
  // page is 11.
  return (
    <div
      ref={pane}
      className="p6l-pane painted"
      style={diagramSizes}
      role="listbox"
      aria-label="Timescaled logic diagram"
      aria-multiselectable
      tabIndex={0}
      onKeyDown={(event) => handleDiagramKeys(event, plan, Math.max(1, Math.floor(size.height / rowHeight) - 2))}
    >
      <DiagramDrawing plan={plan} view={view} schedule={schedule} look={look} area={area} pane={pane} />
      <FocusBarFollower pane={pane} drawn={drawn} />
    </div>
  );
}

/**
 * Brings the selected bar into view whenever it is another or has just appeared, and names it to assistive technology.
 * This draws nothing; it is a component so that the pane around it is not drawn again for a new selection.
 */
function FocusBarFollower({ pane, drawn }: { pane: RefObject<HTMLDivElement | null>; drawn: DrawnDiagram }) {
  const selected = projectStore.useValue(({ selectedActivity }) => selectedActivity);
  // A selected activity that has no bar here counts as none, so the pane never names a missing
  // element. When its bar appears with a later plan, the id changes from null and the effect runs.
  const id = selected !== null && drawn.plan.bars.has(selected) ? selected : null;
  // As an effect event this sees the latest plan and scale without depending on them, so zooming
  // alone does not pull the selected bar back into view.
  const follow = useEffectEvent((activityId: string | null) => {
    const element = pane.current!;
    if (activityId === null) return element.removeAttribute('aria-activedescendant');
    element.setAttribute('aria-activedescendant', barElementId(activityId));
    showBar(element, drawn, drawn.plan.bars.get(activityId)!);
  });
  useEffect(() => follow(id), [id]);
  return null;
}
