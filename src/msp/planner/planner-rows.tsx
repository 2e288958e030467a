import { memo, type PointerEvent } from 'react';
import { remembered } from '../../basics/remembered';
import type { TeamBar } from '../../core/tasks/work/team-plan';
import type { Stretch, Timescale } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { taskPress, taskTooltip } from '../frame/task-press';
import { visibleBars } from './planner-bars';
import { barId, nameWidth, type PlannerRow as Place, topOfBar } from './planner-layout';

/** What all rows are drawn with. It stays the same while they scroll up and down. */
export interface RowLook {
  scale: Timescale;
  inView: Stretch;
  press: (event: PointerEvent, bar: TeamBar) => void;
}

interface PlannerRowProps extends Pick<Place, 'top' | 'height'> {
  name: string;
  bars: readonly TeamBar[];
  look: RowLook;
  isUnassigned: boolean;
  isOverallocated: boolean | undefined;
  /** What is being dragged would be dropped here. */
  isTarget: boolean | undefined;
}

/** A name with its bars, as far as they are in view. It reads for itself which of them is selected. */
export const PlannerRow = memo(function PlannerRow(props: PlannerRowProps) {
  const { name, top, height, bars, look, isUnassigned, isOverallocated, isTarget } = props;
  const { scale, inView, press } = look;
  const selected = projectStore.useValue(({ selectedActivity: id }) => (id && tasksOf(bars).has(id) ? id : null));
  return (
    <div
      className={classNames('msp-team-row', isUnassigned && 'unassigned', isTarget && 'target')}
      style={{ top, height }}
      role="group"
      aria-label={name}
    >
      <div className={classNames('msp-team-name', isOverallocated && 'bad')} title={name}>
        {isOverallocated && <span title="Overallocated">◆ </span>}
        {name}
      </div>
      {visibleBars(bars, scale, inView, selected).map(({ bar, left, width }) => (
        <div
          key={barId(bar)}
          id={barId(bar)}
          className={classNames(
            'msp-team-bar',
            bar.task.status === 'complete' ? 'done' : bar.task.critical && 'critical',
            bar.task.id === selected && 'selected',
          )}
          style={{ left: nameWidth + left, width, top: topOfBar(bar) }}
          title={taskTooltip(bar.task)}
          role="option"
          aria-selected={bar.task.id === selected}
          onPointerDown={(event) => press(event, bar)}
          {...taskPress(bar.task.id)}
        >
          {width >= longBar ? <span>{bar.task.name}</span> : bar.task.name}
        </div>
      ))}
    </div>
  );
});

/** So wide that its beginning may be out of view while much of the bar is not, in pixels. Its name then stays in sight. */
const longBar = 200;

const tasksOf = remembered((bars: readonly TeamBar[]) => new Set(bars.map(({ task }) => task.id)));
