import { remembered, rememberedTogether } from '../../basics/remembered';
import type { Relationship, RelationshipType } from '../../core/schedule/activity';
import type { MspSheetRow } from '../../core/tasks/sheet/records';
import type { Area, Point } from '../../panes/gantt/link-routes';
import { offsetOf, type Timescale } from '../../panes/gantt/timescale';
import { positionTop, type SheetView, sheetRowHeight } from '../sheet/sheet-view';
import { type LinePaths, linePen } from './line-pen';

/**
 * The lines of all links that touch or cross the drawn rows, cut at the edges of an area. With `marksCritical`, those
 * between two critical tasks are kept apart.
 */
export function linkLines(
  { rows, first, end, context }: Omit<SheetView, 'actions' | 'count'>,
  scale: Timescale,
  area: Area,
  marksCritical: boolean,
): Record<'plain' | 'critical', LinePaths> {
  const { relationships } = context.s;
  const { from, to } = linkedPositions(taskPositions(rows), relationships);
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
    (isCritical ? critical : plain).draw(start, linkTurns(type, start, tip));
  }
  return { plain: plain.paths(), critical: critical.paths() };
}

/** The first position of each task: one that is listed in two groups has two. The same map while edits move no row. */
const taskPositions = remembered(lastingPositions());

function lastingPositions() {
  let keys: readonly string[] = [];
  let positions: ReadonlyMap<string, number> = new Map();
  return (rows: readonly MspSheetRow[]) => {
    const isMoved = rows.length !== keys.length || rows.some(({ key }, position) => key !== keys[position]);
    if (isMoved) {
      keys = rows.map(({ key }) => key);
      positions = firstPositions(rows);
    }
    return positions;
  };
}

function firstPositions(rows: readonly MspSheetRow[]): ReadonlyMap<string, number> {
  const positions = new Map<string, number>();
  rows.forEach(({ kind, id }, position) => {
    if (kind === 'task' && id !== null && !positions.has(id)) positions.set(id, position);
  });
  return positions;
}

/**
 * The way of a link from the end of one bar to that of another: across to the first number, up or down to the second, and
 * so on. Its arrow points along the last stretch.
 */
export function linkTurns(type: RelationshipType, from: Point, to: Point): number[] {
  const way = to.y > from.y ? 1 : -1;
  // Into the bar from above or below, just behind its start.
  if (type === 'FS' && to.x >= from.x + 6) return [to.x + 3, to.y - way * 6];
  const beyond = Math.max(from.x, to.x) + 8;
  const between = from.y + (way * sheetRowHeight) / 2;
  switch (type) {
    case 'FS':
      return [from.x + 6, between, to.x - 8, to.y, to.x - 1];
    case 'SS':
      return [from.x - 8, between, to.x - 8, to.y, to.x - 1];
    case 'FF':
      return [beyond, to.y, to.x + 1];
    case 'SF':
      return [from.x - 8, between, beyond, to.y, to.x + 1];
  }
}

/** The positions of both tasks of each link. One with a task that is not shown lies above all rows. */
const linkedPositions = rememberedTogether((positions: ReadonlyMap<string, number>, links: readonly Relationship[]) => {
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
