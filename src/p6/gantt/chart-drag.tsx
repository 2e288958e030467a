import { formatDayShift } from '../../basics/time';
import { addLink, moveBar, resizeBar } from '../../commands/activities/drag-bars';
import { isMilestone } from '../../core/schedule/activity';
import { hasDates } from '../../core/schedule/bar-dates';
import { restOf } from '../../core/schedule/rest';
import { type BarDrag, draggedStretch, wholeDays } from '../../panes/gantt/bar-drag';
import { offsetOf, type Stretch, stretchOf, type Timescale } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';
import { tableRows } from '../../state/table-rows';
import type { RowView } from '../table/row-view';
import { drawnArea, placedActivity } from './chart-lines';

/** Selects the activity of a dragged bar alone, unless it is among the selected. */
export function selectDragged(activityId: string): void {
  const { selectedActivities, selectActivity } = projectStore.getState();
  if (!selectedActivities.has(activityId)) selectActivity(activityId);
}

/** Does what a drag has come to, with the project and the rows as they are now. */
export function finishBarDrag(drag: BarDrag): void {
  const { kind, activityId, row, shiftKey } = drag;
  if (kind === 'move') moveBar(activityId, wholeDays(drag));
  else if (kind === 'resize') resizeBar(activityId, wholeDays(drag));
  else {
    const target = row === null ? undefined : tableRows().rows.at(row);
    if (target?.kind === 'activity') addLink(activityId, target.id, shiftKey ? 'SS' : 'FS');
  }
}

interface GhostProps {
  drag: BarDrag;
  view: RowView;
  scale: Timescale;
  inView: Stretch;
}

/** Shows what letting go would do. */
export function DragGhost({ drag, view, scale, inView }: GhostProps) {
  const { activity, y = 0 } = placedActivity(view, drag.activityId) ?? {};
  if (!activity || !hasDates(activity)) return null;

  if (drag.kind === 'link') {
    const area = drawnArea(view, inView);
    const handle = offsetOf(scale, activity.finish) + (isMilestone(activity) ? 11 : 7);
    // It begins at the pointer, so that its dashes do not crawl while the other end is far out of sight.
    return (
      <svg className="p6g-rels p6g-ghost-link" style={area} aria-hidden>
        <line x1={drag.at.x - area.left} y1={drag.at.y - area.top} x2={handle - area.left} y2={y - area.top} />
      </svg>
    );
  }

  if (drag.kind === 'move' && activity.status !== 'not-started') return null;
  const { from } = restOf(view.schedule, activity);
  const box = draggedStretch(stretchOf(scale, from, activity.finish), drag, scale);
  return (
    <>
      <div className="p6g-ghost" style={{ ...box, top: y, height: view.rowHeight - 2 }} />
      <div className="p6g-ghost-days" style={{ left: drag.at.x, top: y }}>
        {formatDayShift(wholeDays(drag))}
      </div>
    </>
  );
}
