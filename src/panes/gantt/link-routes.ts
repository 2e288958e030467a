import { entryOf } from '../../basics/grouping';
import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import type { Activity, Relationship } from '../../core/schedule/activity';
import { offsetOf, type Stretch, type Timescale } from './timescale';

/** In pixels from the chart's left edge and from the top of its first row. */
export interface Point {
  x: number;
  y: number;
}

/** A part of a chart. */
export interface Area extends Stretch {
  top: number;
  height: number;
}

/** An activity with the height of the middle of its row. */
interface PlacedActivity {
  activity: Activity;
  y: number;
}

/** The line of a relationship: across to `turn`, up or down, and across to its end. */
interface LinkRoute {
  link: Relationship;
  from: Point;
  turn: number;
  to: Point;
  /** Both of its activities are. */
  critical: boolean;
}

/** More lines than these tell nothing, and make scrolling slow. */
const mostLinkRoutes = 1501;

/**
 * The lines of the relationships that touch some activities, in the order of the list. `placeOf` gives nothing for an
 * activity without a row, whose links are left out.
 */
export function linkRoutes(
  relationships: readonly Relationship[],
  activityIds: readonly string[],
  placeOf: (activityId: string) => PlacedActivity | undefined,
  scale: Timescale,
): LinkRoute[] {
  const positions = positionsByActivity(relationships);
  const routes = new Map<number, LinkRoute>();
  for (const id of activityIds) {
    let found = 0;
    for (const position of positions.get(id) ?? []) {
      const route = routes.get(position) ?? routeOf(relationships[position], placeOf, scale);
      if (!route) continue;
      routes.set(position, route);
      // A last milestone may have every other activity as its predecessor.
      if (++found === mostLinkRoutes) break;
    }
  }
  return [...routes]
    .sort(([a], [b]) => a - b)
    .slice(0, mostLinkRoutes)
    .map(([, route]) => route);
}

/** A route as an SVG path within an area, counted from its corner. What lies far outside is pulled close to the edge. */
export function routePath({ from, turn, to }: LinkRoute, { left, top, width, height }: Area): string {
  // Enough to hide an arrowhead. The half puts a thin line on one row of pixels.
  const outside = 10;
  const within = (value: number, size: number) => Math.round(clamp(value, -outside, size + outside)) - 0.5;
  const x = (value: number) => within(value - left, width);
  const y = (value: number) => within(value - top, height);
  return `M${x(from.x)} ${y(from.y)}H${x(turn)}V${y(to.y)}H${x(to.x)}`;
}

/** The positions of the relationships that begin or end at each activity. */
export const positionsByActivity = remembered((relationships: readonly Relationship[]) => {
  const positions = new Map<string, number[]>();
  relationships.forEach(({ predecessorId, successorId }, position) => {
    entryOf(positions, predecessorId, () => []).push(position);
    entryOf(positions, successorId, () => []).push(position);
  });
  return positions;
});

function routeOf(
  link: Relationship,
  placeOf: (activityId: string) => PlacedActivity | undefined,
  scale: Timescale,
): LinkRoute | null {
  const predecessor = placeOf(link.predecessorId);
  const successor = placeOf(link.successorId);
  if (!predecessor || !successor) return null;
  const [fromEnd, toEnd] = link.type;
  const from = endOf(predecessor, fromEnd, scale);
  const to = endOf(successor, toEnd, scale);
  if (!from || !to) return null;
  const turn = toEnd === 'S' ? Math.max(from.x + 4, to.x - 6) : Math.max(from.x, to.x) + 8;
  return { link, from, turn, to, critical: predecessor.activity.critical && successor.activity.critical };
}

function endOf({ activity, y }: PlacedActivity, end: string, scale: Timescale): Point | null {
  const time = end === 'S' ? activity.start : activity.finish;
  return time === null ? null : { x: offsetOf(scale, time), y };
}
