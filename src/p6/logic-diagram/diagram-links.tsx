import { memo, useMemo } from 'react';
import { entryOf } from '../../basics/grouping';
import { isOpenCritical, type Relationship } from '../../core/schedule/activity';
import { type Area, positionsByActivity } from '../../panes/gantt/link-routes';
import { type Timescale, timeAt } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';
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
      {(['far', 'near', 'critical'] as const).map((kind) => (
        <LinkGroup key={kind} className={kind} links={links.filter((link) => link.kind === kind)} />
      ))}
      <SelectedLinks relationships={relationships} linkAt={linkAt} />
    </svg>
  );
});

/** The links of the selected activity once more, so that they can be followed through all others. */
function SelectedLinks({ relationships, linkAt }: { relationships: readonly Relationship[]; linkAt: LinkFinder }) {
  const selected = projectStore.useValue(({ selectedActivity }) => selectedActivity);
  const positions = selected === null ? undefined : positionsByActivity(relationships).get(selected);
  const links = positions?.slice(0, mostLinksOfBar).flatMap((position) => linkAt(position) ?? []);
  return links && <LinkGroup className="selected" links={links} />;
}

/** All links of a kind as one line, and their arrowheads. */
function LinkGroup({ className, links }: { className: string; links: readonly DrawnLink[] }) {
  return (
    <g className={className}>
      <path className="line" d={links.map(({ line }) => line).join('')} />
      <path d={links.map(({ head }) => head).join('')} />
    </g>
  );
}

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
  /** Links between rows far apart are drawn faintly: the others could not be followed through them. */
  kind: 'far' | 'near' | 'critical';
}

type LinkFinder = (position: number) => DrawnLink | null;

/** Finds links by their position. Each is worked out once, since most stay in view while the diagram scrolls. */
function linkFinder(relationships: readonly Relationship[], plan: DiagramPlan, scale: Timescale): LinkFinder {
  const links = new Map<number, DrawnLink | null>();
  return (position: number) =>
    entryOf(links, position, (): DrawnLink | null => {
      const relationship = relationships[position];
      const from = plan.bars.get(relationship.predecessorId);
      const to = plan.bars.get(relationship.successorId);
      if (!from || !to) return null;
      const corners = linkCorners({ relationship, from, to }, plan, scale);
      const isFar = Math.abs(to.row - from.row) > mostRowsBetween;
      const isCritical = isOpenCritical(from.activity) && isOpenCritical(to.activity);
      return { ...pathOf(corners), kind: isCritical ? 'critical' : isFar ? 'far' : 'near' };
    });
}

const mostRowsBetween = 10;
