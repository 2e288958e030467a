import { remembered, rememberedTogether } from '../../basics/remembered';
import type { Relationship, RelationshipType } from '../../core/schedule/activity';
import type { MspSheetRow } from '../../core/tasks/sheet/records';
import type { Area, Point } from '../../panes/gantt/link-routes';
import { offsetOf, type Timescale } from '../../panes/gantt/timescale';
import { positionTop, type SheetView, sheetRowHeight } from '../sheet/sheet-view';

/** Lines of one colour as SVG paths within an area. */
export interface LinePaths {
  lines: string;
  arrowheads: string;
}

/**
 * The lines of all links that touch or cross the drawn rows, cut at the edges of an area. With `marksCritical`, those
 * between two critical tasks are kept apart.
 */
export function linkLines(
  { rows, first, end, context }: Pick<SheetView, 'rows' | 'first' | 'end' | 'context'>,
  scale: Timescale,
  area: Area,
  marksCritical: boolean,
): Record<'plain' | 'critical', LinePaths> {
  const { relationships } = context.s;
  const { from, to } = linkedPositions(rows, relationships);
  const plain = linePen(area);
  const critical = linePen(area);
  for (let link = 0; link < from.length; link++) {
    const [begin, aim] = [from[link], to[link]];
    if ((begin < first && aim < first) || (begin >= end && aim >= end)) continue;
    const { type } = relationships[link];
    const start = barEnd(rows, begin, type[0], scale);
    const tip = barEnd(rows, aim, type[1], scale);
    if (!start || !tip) continue;
    const isCritical = marksCritical && rows[begin].a?.critical && rows[aim].a?.critical;
    (isCritical ? critical : plain).draw(linkCorners(type, start, tip));
  }
  return { plain: plain.paths(), critical: critical.paths() };
}

/** The first position of each task: one that is listed in two groups has two. */
export const taskPositions = remembered((rows: readonly MspSheetRow[]): ReadonlyMap<string, number> => {
  const positions = new Map<string, number>();
  rows.forEach(({ kind, id }, position) => {
    if (kind === 'task' && id !== null && !positions.has(id)) positions.set(id, position);
  });
  return positions;
});

/** The corners of a link from the end of one bar to that of another. The last two give the direction of its arrow. */
export function linkCorners(type: RelationshipType, from: Point, to: Point): Point[] {
  const way = to.y > from.y ? 1 : -1;
  if (type === 'FS' && to.x >= from.x + 6) {
    // Into the bar from above or below, just behind its start.
    return corners(from, to.x + 3, to.y - way * 6);
  }
  const beyond = Math.max(from.x, to.x) + 8;
  const between = from.y + (way * sheetRowHeight) / 2;
  switch (type) {
    case 'FS':
      return corners(from, from.x + 6, between, to.x - 8, to.y, to.x - 1);
    case 'SS':
      return corners(from, from.x - 8, between, to.x - 8, to.y, to.x - 1);
    case 'FF':
      return corners(from, beyond, to.y, to.x + 1);
    case 'SF':
      return corners(from, from.x - 8, between, beyond, to.y, to.x + 1);
  }
}

/** Goes across to the first number, up or down to the second, and so on. */
function corners(from: Point, ...turns: number[]): Point[] {
  const points = [from];
  turns.forEach((value, turn) => {
    const last = points[turn];
    points.push(turn % 2 === 0 ? { x: value, y: last.y } : { x: last.x, y: value });
  });
  return points;
}

/** The positions of both tasks of each link. One with a task that is not shown lies above all rows. */
const linkedPositions = rememberedTogether((rows: readonly MspSheetRow[], links: readonly Relationship[]) => {
  const positions = taskPositions(rows);
  const from = new Int32Array(links.length).fill(-1);
  const to = new Int32Array(links.length).fill(-1);
  links.forEach(({ predecessorId, successorId }, link) => {
    const begin = positions.get(predecessorId);
    const aim = positions.get(successorId);
    if (begin === undefined || aim === undefined) return;
    from[link] = begin;
    to[link] = aim;
  });
  return { from, to };
});

function barEnd(rows: readonly MspSheetRow[], position: number, end: string, scale: Timescale): Point | null {
  const { start, finish } = rows[position].fig;
  if (start === null || finish === null) return null;
  const x = Math.round(offsetOf(scale, end === 'S' ? start : finish));
  return { x, y: positionTop(position) + sheetRowHeight / 2 };
}

/**
 * Draws lines into an area, run by run. Many links end in one task or only pass by, so what lies outside is left out and
 * what lies on the very same pixels is drawn once: a path never gets longer than the area has room for.
 */
function linePen({ left, top, width, height }: Area) {
  const runs = new Set<string>();
  const arrowheads = new Set<string>();
  // The middle of a pixel, so that a thin line fills it.
  const pixel = ({ x, y }: Point) => ({ x: Math.floor(x - left) + 0.5, y: Math.floor(y - top) + 0.5 });
  const run = (a: Point, b: Point) => {
    const [x1, x2] = [Math.max(-1, Math.min(a.x, b.x)), Math.min(width + 1, Math.max(a.x, b.x))];
    const [y1, y2] = [Math.max(-1, Math.min(a.y, b.y)), Math.min(height + 1, Math.max(a.y, b.y))];
    if (x1 > x2 || y1 > y2) return;
    runs.add(a.y === b.y ? `M${x1} ${y1}H${x2}` : `M${x1} ${y1}V${y2}`);
  };
  return {
    draw: (points: readonly Point[]) => {
      let last = pixel(points[0]);
      let before = last;
      for (let corner = 1; corner < points.length; corner++) {
        before = last;
        last = pixel(points[corner]);
        run(before, last);
      }
      if (last.x < -9 || last.x > width + 9 || last.y < -9 || last.y > height + 9) return;
      arrowheads.add(`M${last.x} ${last.y}${arrowheadShape(before, last)}`);
    },
    paths: (): LinePaths => ({ lines: [...runs].join(''), arrowheads: [...arrowheads].join('') }),
  };
}

/** From the tip back to it. */
function arrowheadShape(before: Point, tip: Point): string {
  if (before.y === tip.y) return before.x < tip.x ? 'l-5 -3.5v7z' : 'l5 -3.5v7z';
  return before.y < tip.y ? 'l-3.5 -5h7z' : 'l-3.5 5h7z';
}
