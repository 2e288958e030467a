import { dayMs, monthStart, type Time } from '../../basics/time';
import type { DiagramBar, LogicDiagram } from '../../core/layouts/logic-diagram';
import { offsetOf, type Stretch, stretchOf, type Timescale, timescaleOver } from '../../panes/gantt/timescale';
import type { GanttCommand } from '../../state/window-events';

/** In pixels per day, the widest view first. */
export const diagramZooms = [
  [1.5, 'Quarters'],
  [3, 'Months'],
  [6, 'Weeks'],
  [14, 'Days'],
] as const;

/** In pixels. Half a milestone lies before its date. */
const milestoneWidth = 10;
const roomBefore = 12;
const roomAfter = 40;

/** The scale of a diagram from the month in which it starts to some days after its end. */
export function diagramScale(
  { start, finish }: Pick<LogicDiagram, 'start' | 'finish'>,
  dataDate: Time | null,
  pxPerDay: number,
  paneWidth: number,
): Timescale {
  const daysOf = (pixels: number) => pixels / pxPerDay;
  const origin = monthStart(start) - daysOf(roomBefore) * dayMs;
  const end = Math.max(finish, dataDate ?? finish) + 15 * dayMs;
  return timescaleOver(origin, (end - origin) / dayMs + daysOf(roomAfter), pxPerDay, paneWidth);
}

/** The scale at which a diagram is exactly so wide. */
export function scaleFilling(diagram: LogicDiagram, dataDate: Time | null, width: number): Timescale {
  const margins = roomBefore + roomAfter;
  const days = diagramScale(diagram, dataDate, 1, 0).days - margins;
  return diagramScale(diagram, dataDate, (width - margins) / days, width);
}

/** The zoom that a command leads to; the widest view is as far as one can see when nothing fits. */
export function zoomAfter(command: GanttCommand, pxPerDay: number, fits: (pxPerDay: number) => boolean): number {
  const zooms = diagramZooms.map(([zoom]) => zoom as number);
  const place = zooms.indexOf(pxPerDay);
  switch (command) {
    case 'zoom-in':
      return zooms[Math.min(place + 1, zooms.length - 1)];
    case 'zoom-out':
      return zooms[Math.max(place - 1, 0)];
    case 'fit':
      return zooms.findLast(fits) ?? zooms[0];
    default:
      return pxPerDay;
  }
}

/** Where the shape of a bar lies. */
export function shapeOf({ start, finish, milestone }: DiagramBar, scale: Timescale): Stretch {
  if (!milestone) return stretchOf(scale, start, finish);
  return { left: Math.round(offsetOf(scale, start)) - milestoneWidth / 2, width: milestoneWidth };
}

/** About how wide a text is in the label of a selected bar, in pixels. */
export function widthOfText({ length }: string): number {
  return 7 * length;
}
