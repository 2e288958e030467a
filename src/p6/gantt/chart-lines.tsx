import { memo, useId } from 'react';
import type { Time } from '../../basics/time';
import { progressPoint } from '../../core/schedule/bar-dates';
import { ownDataDate } from '../../core/schedule/own-project';
import { type Area, linkRoutes, routePath } from '../../panes/gantt/link-routes';
import { offsetOf, type Stretch, type Timescale } from '../../panes/gantt/timescale';
import type { RowView } from '../table/row-view';

interface LinesProps {
  view: RowView;
  scale: Timescale;
  inView: Stretch;
}

/** The lines of the relationships that begin or end in a drawn row. */
export const RelationshipLines = memo(function RelationshipLines({ view, scale, inView }: LinesProps) {
  const { schedule, rows, first, end } = view;
  const area = drawnArea(view, inView);
  const arrow = useId();
  const criticalArrow = useId();
  const drawn = rows.slice(first, end).flatMap(({ kind, id }) => (kind === 'activity' ? id : []));
  const routes = linkRoutes(schedule.relationships, drawn, (id) => placedActivity(view, id), scale);
  // Where lines run together, the critical one is the one to be seen.
  routes.sort((a, b) => Number(a.critical) - Number(b.critical));
  return (
    <svg className="p6g-rels" style={area} aria-hidden>
      <defs>
        {[arrow, criticalArrow].map((id) => (
          <marker
            key={id}
            id={id}
            className={id === arrow ? undefined : 'drv'}
            markerWidth={6}
            markerHeight={6}
            refX={6}
            refY={3}
            orient="auto"
          >
            <polygon points="0,0 6,3 0,6" />
          </marker>
        ))}
      </defs>
      {routes.map((route) => (
        <path
          key={route.link.id}
          className={route.critical ? 'drv' : undefined}
          d={routePath(route, area)}
          markerEnd={`url(#${route.critical ? criticalArrow : arrow})`}
        />
      ))}
    </svg>
  );
});

/** The line down the data date of each project that swings out to how far each activity has come. */
export const ProgressLine = memo(function ProgressLine(props: LinesProps & { dataDate: Time }) {
  const { view, scale, inView, dataDate } = props;
  const area = drawnArea(view, inView);
  const points = view.rows.slice(view.first, view.end).map((row, index) => {
    const { wbsId } = row.kind === 'activity' ? row.activity : row;
    const ownDate = (wbsId && ownDataDate(view.schedule, { wbsId })) || dataDate;
    const reached = row.kind === 'activity' ? progressPoint(row.activity, ownDate) : ownDate;
    return `${(offsetOf(scale, reached) - area.left).toFixed(1)},${(index + 0.5) * view.rowHeight}`;
  });
  return (
    <svg className="p6g-rels p6g-progress" style={area} aria-hidden>
      <polyline points={points.join(' ')} />
    </svg>
  );
});

/** An activity with the middle of its row; nothing when it has none. */
export function placedActivity({ rows, rowOf, rowHeight }: RowView, activityId: string) {
  const place = rowOf(activityId);
  if (place === undefined) return undefined;
  const row = rows[place];
  return row.kind === 'activity' ? { activity: row.activity, y: (place + 0.5) * rowHeight } : undefined;
}

/** A layer of lines covers only what is drawn: the whole chart may be millions of pixels wide and high. */
export function drawnArea({ first, end, rowHeight }: RowView, inView: Stretch): Area {
  return { ...inView, top: first * rowHeight, height: (end - first) * rowHeight };
}
