import { type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { DiagramBar } from '../../core/layouts/logic-diagram';
import { type Timescale, timeAt } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';
import {
  between,
  type DiagramPlan,
  logicDiagramHeaderHeight as headHeight,
  headingHeight,
  nearestBar,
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

/**
 * The heights that a pane shows, with a margin above and below. When the bars get other places, the selected one stays
 * where it is in the pane, or if it is not in view, the one that is nearest to the middle.
 */
export function useHeightsInView(
  pane: RefObject<HTMLElement | null>,
  { plan, scale }: DrawnDiagram,
  paneHeight: number,
): { top: number; height: number } {
  const [steps, setSteps] = useState(0);
  // Noted beforehand, because a browser cuts the scroll position short as soon as the diagram gets smaller.
  const seen = useRef<SeenDiagram>(null);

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

  return useMemo(() => {
    const top = Math.max(0, steps - 1) * step;
    return { top, height: Math.min(plan.height, (steps + 2) * step + paneHeight) - top };
  }, [steps, paneHeight, plan]);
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
  if (isInSight(before, old, pane)) {
    pane.scrollLeft = before.x + shapeOf(bar, now.scale).left - shapeOf(old, before.scale).left;
  }
}

function pivotOf(seen: SeenDiagram, pane: Element): DiagramBar {
  const { plan, scale, x, y } = seen;
  const rows = between(plan.rows, y, y + Math.max(rowHeight, pane.clientHeight - headHeight));
  const selected = plan.bars.get(projectStore.getState().selectedActivity ?? '');
  if (selected && rows.includes(plan.rows[selected.row]) && isInSight(seen, selected, pane)) return selected;
  const middle = x + pane.clientWidth / 2;
  const distanceOf = (bar: DiagramBar) => {
    const { left, width } = shapeOf(bar, scale);
    return Math.max(0, left - middle, middle - left - width);
  };
  const nearest = rows.map((row) => nearestBar(row, timeAt(scale, middle)));
  return nearest.reduce((best, bar) => (distanceOf(bar) < distanceOf(best) ? bar : best));
}

function isInSight({ scale, x }: SeenDiagram, bar: DiagramBar, { clientWidth }: Element): boolean {
  const { left, width } = shapeOf(bar, scale);
  return left + width > x && left < x + clientWidth;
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
