import type { NetworkBox, NetworkLayout } from '../../core/layouts/network';
import { linksInto, linksOutOf } from '../../core/schedule/activity-records';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import type { Area } from '../../panes/gantt/link-routes';
import { arrowheads, type LinePaths, linePen } from '../gantt/line-pen';
import {
  cornerOf,
  mspNetworkBoxHeight,
  mspNetworkBoxWidth,
  mspNetworkColumnGap,
  mspNetworkRowGap,
} from './diagram-geometry';

/** The lines of all links that begin or end at one of some boxes, cut at the edges of an area. */
export function diagramLinks(
  schedule: Schedule,
  layout: NetworkLayout,
  drawn: readonly NetworkBox[],
  area: Area,
): Record<'plain' | 'critical', LinePaths> {
  const plain = linePen(area, arrowhead);
  const critical = linePen(area, arrowhead);
  const isCritical = (id: string) => findActivity(schedule.activities, id)?.critical === true;
  for (const { id } of drawn) {
    for (const { predecessorId, successorId } of [...linksInto(schedule, id), ...linksOutOf(schedule, id)]) {
      const predecessor = layout.boxes.get(predecessorId);
      const successor = layout.boxes.get(successorId);
      if (!predecessor || !successor) continue;
      const pen = isCritical(predecessorId) && isCritical(successorId) ? critical : plain;
      pen.draw(...route(predecessor, successor));
    }
  }
  return { plain: plain.paths(), critical: critical.paths() };
}

const arrowhead = arrowheads(6, 6);

/** From the right edge of a box to the left edge of another. Back to the same or an earlier column it runs below both. */
function route(predecessor: NetworkBox, successor: NetworkBox): Parameters<ReturnType<typeof linePen>['draw']> {
  const begin = cornerOf(predecessor);
  const end = cornerOf(successor);
  const from = { x: begin.x + mspNetworkBoxWidth, y: begin.y + mspNetworkBoxHeight / 2 };
  const to = { x: end.x, y: end.y + mspNetworkBoxHeight / 2 };
  const turn = from.x + mspNetworkColumnGap / 2;
  if (to.x > from.x) return [from, [turn, to.y, to.x]];
  const below = Math.max(begin.y, end.y) + mspNetworkBoxHeight + mspNetworkRowGap / 2;
  return [from, [turn, below, to.x - 12, to.y, to.x]];
}
