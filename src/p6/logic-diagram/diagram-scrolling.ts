import { type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { Time } from '../../basics/time';
import type { DiagramBar } from '../../core/layouts/logic-diagram';
import type { Area } from '../../panes/gantt/link-routes';
import { steadyPoint, useSidewaysView } from '../../panes/gantt/sideways-view';
import { type Stretch, type Timescale, timeAt } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';
import {
  between,
  type DiagramPlan,
  logicDiagramHeaderHeight as headHeight,
  headingHeight,
  nearestBar,
  type PlannedRow,
  logicDiagramRowHeight as rowHeight,
} from './diagram-plan';
import { shapeOf } from './diagram-scale';

/** The heights in view move in steps of this many pixels, so most scrolling draws nothing anew. */
const step = 8 * rowHeight;

/** A diagram as it is drawn. */
export interface DrawnDiagram {
  plan: DiagramPlan;
  scale: Timescale;
}

/** A diagram with how far its pane has been scrolled. */
interface SeenDiagram extends DrawnDiagram {
  x: number;
  y: number;
}

interface DiagramInView {
  inView: Stretch;
  area: Area;
}

/**
 * What a pane shows, with a margin on all sides. When the bars get other places, the selected one stays at its height in the
 * pane, or if it is not in view, the one that is nearest to the date which stays in place.
 */
export function useAreaInView(
  pane: RefObject<HTMLElement | null>,
  { plan, scale }: DrawnDiagram,
  size: { width: number; height: number },
): DiagramInView {
  const [steps, setSteps] = useState(0);
  // Noted beforehand, because a browser cuts the scroll position short as soon as the diagram gets smaller.
  const seen = useRef<SeenDiagram>(null);
  const inView = useSidewaysView(pane, scale, size.width, {
    steadyDates: () => [selectedInSight(seen.current!, pane.current!)?.start ?? null, dataDate()],
  });

  useLayoutEffect(() => {
    const element = pane.current!;
    const look = () => ({ plan, scale, x: element.scrollLeft, y: element.scrollTop });
    if (seen.current && seen.current.plan !== plan) keepInPlace(element, seen.current, look());
    const note = () => {
      seen.current = look();
      setSteps(Math.floor(element.scrollTop / step));
    };
    note();
    element.addEventListener('scroll', note);
    return () => element.removeEventListener('scroll', note);
  }, [pane, plan, scale]);

  const area = useMemo(() => {
    const top = Math.max(0, steps - 1) * step;
    return { ...inView, top, height: Math.min(plan.height, (steps + 2) * step + size.height) - top };
  }, [inView, steps, size.height, plan]);
  return { inView, area };
}

function dataDate(): Time | null {
  return projectStore.getState().schedule?.dataDate ?? null;
}

function keepInPlace(pane: HTMLElement, before: SeenDiagram, now: SeenDiagram): void {
  const old = pivotOf(before, pane);
  const bar = now.plan.bars.get(old.activity.id);
  // The bars that were in view may have been filtered out.
  if (!bar) {
    showBar(pane, now, pivotOf(now, pane));
    return;
  }
  pane.scrollTop = before.y + now.plan.rows[bar.row].top - before.plan.rows[old.row].top;
}

function pivotOf(seen: SeenDiagram, pane: Element): DiagramBar {
  const selected = selectedInSight(seen, pane);
  if (selected) return selected;
  const { scale, x } = seen;
  const point = x + steadyPoint({ scale, scrollLeft: x, paneWidth: pane.clientWidth }, [dataDate()]);
  const distanceOf = (bar: DiagramBar) => {
    const { left, width } = shapeOf(bar, scale);
    return Math.max(0, left - point, point - left - width);
  };
  const nearest = rowsInSight(seen, pane).map((row) => nearestBar(row, timeAt(scale, point)));
  return nearest.reduce((best, bar) => (distanceOf(bar) < distanceOf(best) ? bar : best));
}

/** The bar of the focus activity, if any of it is in sight. */
function selectedInSight(seen: SeenDiagram, pane: Element): DiagramBar | undefined {
  const { plan, scale, x } = seen;
  const bar = plan.bars.get(projectStore.getState().selectedActivity ?? '');
  if (!bar || !rowsInSight(seen, pane).includes(plan.rows[bar.row])) return undefined;
  const { left, width } = shapeOf(bar, scale);
  return left + width > x && left < x + pane.clientWidth ? bar : undefined;
}

function rowsInSight({ plan, y }: SeenDiagram, { clientHeight }: Element): PlannedRow[] {
  return between(plan.rows, y, y + Math.max(rowHeight, clientHeight - headHeight));
}

/** Scrolls a pane to a bar, but where enough of it can be seen already only if it must. */
export function showBar(pane: HTMLElement, { plan, scale }: DrawnDiagram, bar: DiagramBar, mustScroll = false): void {
  const { scrollLeft, scrollTop, clientWidth, clientHeight } = pane;
  const { top } = plan.rows[bar.row];
  const { left, width } = shapeOf(bar, scale);
  // The name of the group may stand over the uppermost row.
  const isInHeight = top - headingHeight >= scrollTop && top + rowHeight <= scrollTop + clientHeight - headHeight;
  const shown = Math.min(left + width, scrollLeft + clientWidth) - Math.max(left, scrollLeft);
  if (mustScroll || !isInHeight) pane.scrollTop = top - clientHeight / 3;
  if (mustScroll || shown < Math.min(width, enoughOfBar)) pane.scrollLeft = left - roomBeforeBar;
  // A browser tells of it later, and by then the pane may have been put back to where it was last noted.
  pane.dispatchEvent(new Event('scroll'));
}

/** In pixels. */
const enoughOfBar = 40;
const roomBeforeBar = 60;
