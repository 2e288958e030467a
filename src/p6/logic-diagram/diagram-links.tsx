import { memo, useMemo } from 'react';
import { entryOf } from '../../basics/grouping';
import type { DiagramBar } from '../../core/layouts/logic-diagram';
import type { Relationship } from '../../core/schedule/activity';
import { type Area, positionsByActivity } from '../../panes/gantt/link-routes';
import { type Timescale, timeAt } from '../../panes/gantt/timescale';
import { barsBetween, between, type DiagramPlan } from './diagram-plan';
import { linkCorners, pathOf } from './link-paths';

interface DiagramLinksProps {
  relationships: readonly Relationship[];
  plan: DiagramPlan;
  scale: Timescale;
  /** Of the diagram, where bars are drawn. */
  area: Area;
}

/** The lines of the links that begin or end at a drawn bar. */
export const DiagramLinks = memo(function DiagramLinks({ relationships, plan, scale, area }: DiagramLinksProps) {
  const linkAt = useMemo(() => linkFinder(relationships, plan, scale), [relationships, plan, scale]);
  const { left, top, width, height } = area;
  const links = positionsIn(relationships, plan, scale, area).flatMap((position) => linkAt(position) ?? []);
  return (
    <svg className="p6l-links" style={area} viewBox={`${left} ${top} ${width} ${height}`} aria-hidden>
      {[false, true].map((critical) => {
        const alike = links.filter((link) => link.critical === critical);
        return (
          <g key={`${critical}`} className={critical ? 'critical' : undefined}>
            <path className="line" d={alike.map(({ line }) => line).join('')} />
            <path d={alike.map(({ head }) => head).join('')} />
          </g>
        );
      })}
    </svg>
  );
});

function positionsIn(
  relationships: readonly Relationship[],
  plan: DiagramPlan,
  scale: Timescale,
  area: Area,
): number[] {
  const { left, top, width, height } = area;
  const positions = positionsByActivity(relationships);
  const found = new Set<number>();
  for (const row of between(plan.rows, top, top + height)) {
    for (const { activity } of barsBetween(row, timeAt(scale, left), timeAt(scale, left + width))) {
      for (const position of positions.get(activity.id)?.slice(0, mostLinksOfBar) ?? []) found.add(position);
    }
  }
  return [...found];
}

/**
 * A last milestone may have every other activity as its predecessor, and nobody could follow all of these lines. Those
 * that lead to another drawn bar are found from there.
 */
const mostLinksOfBar = 200;

interface DrawnLink {
  line: string;
  head: string;
  critical: boolean;
}

/** Finds links by their position. Each is worked out once, since most stay in view while the diagram scrolls. */
function linkFinder(relationships: readonly Relationship[], plan: DiagramPlan, scale: Timescale) {
  const links = new Map<number, DrawnLink | null>();
  return (position: number) =>
    entryOf(links, position, () => {
      const relationship = relationships[position];
      const from = plan.bars.get(relationship.predecessorId);
      const to = plan.bars.get(relationship.successorId);
      if (!from || !to) return null;
      const corners = linkCorners({ relationship, from, to }, plan, scale);
      return { ...pathOf(corners), critical: isCritical(from) && isCritical(to) };
    });
}

/** What is complete is not drawn as critical either. */
function isCritical({ activity }: DiagramBar): boolean {
  return activity.critical && activity.status !== 'complete';
}
