import type { DiagramBar, DiagramLink } from '../../core/layouts/logic-diagram';
import type { Point } from '../../panes/gantt/link-routes';
import type { Timescale } from '../../panes/gantt/timescale';
import { type DiagramPlan, lastBegunBy } from './diagram-plan';
import { shapeOf } from './diagram-scale';

/** From the top of a row to the middle of its bars, and to the strip beneath them that no bar or label takes. */
const middle = 16;
const strip = 25;
/** How far a line runs on from a bar before it turns, and how far straight into one. */
const wayOut = 5;
const wayIn = 6;

/**
 * The corners of the line of a link. Through the middle of a row it runs only where no other bar lies on its way: it
 * would look like a link to that one. Otherwise it passes between the rows.
 */
export function linkCorners({ relationship, from, to }: DiagramLink, { rows }: DiagramPlan, scale: Timescale): Point[] {
  const [fromEnd, toEnd] = relationship.type;
  const begin = { x: edgeOf(from, fromEnd, scale), y: rows[from.row].top + middle };
  const end = { x: edgeOf(to, toEnd, scale), y: rows[to.row].top + middle };
  // Starts are reached from the left, finishes from the right.
  const way = toEnd === 'S' ? 1 : -1;
  const lastTurn = end.x - way * wayIn;
  const tooFar = (begin.x + wayOut - lastTurn) * way;
  // Going back by a few pixels would only be a kink.
  const turn = tooFar > 0 && tooFar <= wayOut ? lastTurn : begin.x + wayOut;

  const nextOnWay = rows[to.row].bars[lastBegunBy(rows[to.row], to.start) - way];
  const isFree =
    !nextOnWay || nextOnWay === from || (turn - edgeOf(nextOnWay, toEnd === 'S' ? 'F' : 'S', scale)) * way >= 0;
  if (isFree && (lastTurn - turn) * way >= 0) {
    return from.row === to.row ? [begin, end] : [begin, { x: turn, y: begin.y }, { x: turn, y: end.y }, end];
  }
  const between = rows[from.row < to.row ? to.row - 1 : to.row].top + strip;
  return [
    begin,
    { x: turn, y: begin.y },
    { x: turn, y: between },
    { x: lastTurn, y: between },
    { x: lastTurn, y: end.y },
    end,
  ];
}

function edgeOf(bar: DiagramBar, end: string, scale: Timescale): number {
  const { left, width } = shapeOf(bar, scale);
  return end === 'S' ? left : left + width;
}

/** A line through corners as a piece of an SVG path, and its arrowhead as a piece of another. */
export function pathOf(corners: readonly Point[]): { line: string; head: string } {
  const [begin, ...others] = corners;
  const end = corners.at(-1)!;
  const back = corners.at(-2)!.x < end.x ? -headLength : headLength;
  return {
    line: `M${begin.x} ${begin.y}${others.map(({ x, y }, before) => (y === corners[before].y ? `H${x}` : `V${y}`)).join('')}`,
    head: `M${end.x} ${end.y}l${back} -3v6z`,
  };
}

const headLength = 5;
