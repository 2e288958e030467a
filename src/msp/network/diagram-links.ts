import { entryOf } from '../../basics/grouping';
import { clamp } from '../../basics/numbers';
import type { NetworkBox, NetworkLayout } from '../../core/layouts/network';
import { linksInto, linksOutOf } from '../../core/schedule/activity-records';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import type { Area, Point } from '../../panes/gantt/link-routes';
import { arrowheads, type LinePaths, linePen } from '../gantt/line-pen';
import {
  boxesIn,
  type Cells,
  cellsIn,
  cornerOf,
  mspNetworkBoxHeight,
  mspNetworkBoxWidth,
  mspNetworkColumnGap,
  mspNetworkRowGap,
} from './diagram-geometry';

type Cell = Pick<NetworkBox, 'col' | 'row'>;

/** A link as one of its boxes has it. */
interface BoxLink {
  other: Cell;
  isInto: boolean;
  isCritical: boolean;
}

/**
 * Gives a function that draws the lines of all links that begin or end at a box within an area, cut at its edges. The links
 * of a box are looked up once: some have as many as the project has tasks.
 */
export function diagramLinks(schedule: Schedule, layout: NetworkLayout) {
  const known = new Map<string, BoxLink[]>();
  const linksOf = ({ id }: NetworkBox) => entryOf(known, id, () => linksOfBox(schedule, layout, id));
  return (area: Area): Record<'plain' | 'critical', LinePaths> => {
    const plain = linePen(area, arrowhead);
    const critical = linePen(area, arrowhead);
    const cells = cellsIn(area);
    for (const box of boxesIn(layout, cells)) {
      for (const { other, isInto, isCritical } of differentIn(cells, linksOf(box))) {
        (isCritical ? critical : plain).draw(...(isInto ? route(other, box) : route(box, other)));
      }
    }
    return { plain: plain.paths(), critical: critical.paths() };
  };
}

const arrowhead = arrowheads(6, 6);

function linksOfBox(schedule: Schedule, { boxes }: NetworkLayout, id: string): BoxLink[] {
  const isCritical = (taskId: string) => findActivity(schedule.activities, taskId)?.critical === true;
  const linkTo = (otherId: string, isInto: boolean): BoxLink | [] => {
    const other = boxes.get(otherId);
    return other ? { other, isInto, isCritical: isCritical(id) && isCritical(otherId) } : [];
  };
  return [
    ...linksInto(schedule, id).flatMap(({ predecessorId }) => linkTo(predecessorId, true)),
    ...linksOutOf(schedule, id).flatMap(({ successorId }) => linkTo(successorId, false)),
  ];
}

/**
 * Those of the links of a box that can be told apart within some cells. Whatever lies further away than just outside is
 * moved to there, where the same is seen of its line.
 */
function differentIn(cells: Cells, links: readonly BoxLink[]): Iterable<BoxLink> {
  const { firstCol, endCol, firstRow, endRow } = cells;
  const different = new Map<number, BoxLink>();
  const outside = 2;
  const width = endCol - firstCol + 2 * outside;
  for (const { other, isInto, isCritical } of links) {
    // Of a link between two of the boxes, one of them has the line.
    if (isInto && isWithin(cells, other)) continue;
    const col = clamp(other.col, firstCol - outside, endCol + outside - 1);
    const row = clamp(other.row, firstRow - outside, endRow + outside - 1);
    const cell = (row - firstRow + outside) * width + col - firstCol + outside;
    const key = 4 * cell + 2 * Number(isInto) + Number(isCritical);
    if (!different.has(key)) different.set(key, { other: { col, row }, isInto, isCritical });
  }
  return different.values();
}

function isWithin({ firstCol, endCol, firstRow, endRow }: Cells, { col, row }: Cell): boolean {
  return col >= firstCol && col < endCol && row >= firstRow && row < endRow;
}

/** From the right edge of a box to the left edge of another. Back to the same or an earlier column it runs below both. */
function route(predecessor: Cell, successor: Cell): [from: Point, turns: number[]] {
  const begin = cornerOf(predecessor);
  const end = cornerOf(successor);
  const from = { x: begin.x + mspNetworkBoxWidth, y: begin.y + mspNetworkBoxHeight / 2 };
  const to = { x: end.x, y: end.y + mspNetworkBoxHeight / 2 };
  const turn = from.x + mspNetworkColumnGap / 2;
  if (to.x > from.x) return [from, [turn, to.y, to.x]];
  const below = Math.max(begin.y, end.y) + mspNetworkBoxHeight + mspNetworkRowGap / 2;
  return [from, [turn, below, to.x - 12, to.y, to.x]];
}
