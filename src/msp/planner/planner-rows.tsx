import { memo, type PointerEvent, useDeferredValue } from 'react';
import { nameOrCode } from '../../basics/texts';
import { sameResource } from '../../core/merged-projects/same-resource';
import { crewOf } from '../../core/schedule/activity-records';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { overallocatedDaysOf } from '../../core/tasks/work/overallocations';
import type { TeamBar } from '../../core/tasks/work/team-plan';
import type { Stretch, Timescale } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { taskPress, taskTooltip } from '../frame/task-press';
import { visibleBars } from './planner-bars';
import { barId, barsOf, nameWidth, type PlannerPlace as Row, topOfBar } from './planner-layout';

/** What all rows are drawn with. It stays the same while they scroll up and down. */
export interface RowLook {
  scale: Timescale;
  inView: Stretch;
  press: (event: PointerEvent, bar: TeamBar) => void;
}

interface PlannerRowProps extends Omit<Row, 'place'> {
  schedule: Schedule;
  look: RowLook;
  /** What is being dragged would be dropped here. */
  isTarget: boolean;
}

/** A name with its bars, as far as they are in view. It reads for itself which of them is selected. */
export const PlannerRow = memo(function PlannerRow(props: PlannerRowProps) {
  const { schedule, worker, top, height, look, isTarget } = props;
  const { scale, inView, press } = look;
  const selected = projectStore.useValue(({ selectedActivity: id }) =>
    id !== null && isInRow(schedule, id, worker) ? id : null,
  );
  const name = worker ? nameOrCode(worker) : 'Unassigned Tasks';
  return (
    <div
      className={classNames('msp-team-row', !worker && 'unassigned', isTarget && 'target')}
      style={{ top, height }}
      role="group"
      aria-label={name}
    >
      {worker ? (
        <WorkerName schedule={schedule} worker={worker} name={name} />
      ) : (
        <div className="msp-team-name">{name}</div>
      )}
      {visibleBars(barsOf(schedule, worker), scale, inView, selected).map(({ bar, left, width, isCovered }) => (
        <div
          key={barId(bar)}
          id={barId(bar)}
          className={classNames(
            'msp-team-bar',
            bar.task.status === 'complete' ? 'done' : bar.task.critical && 'critical',
            bar.task.id === selected && 'selected',
          )}
          style={{ marginLeft: nameWidth + left, marginTop: topOfBar(bar), width }}
          title={taskTooltip(bar.task)}
          role="option"
          aria-selected={bar.task.id === selected}
          onPointerDown={(event) => press(event, bar)}
          {...taskPress(bar.task.id)}
        >
          {width >= longBar && !isCovered ? <span>{bar.task.name}</span> : bar.task.name}
        </div>
      ))}
    </div>
  );
});

/** So wide that its beginning may be out of view while much of the bar is not, in pixels. The name then stays in sight. */
const longBar = 200;

function isInRow(schedule: Schedule, taskId: string, worker: Resource | undefined): boolean {
  const assigned = crewOf(schedule, taskId);
  return worker
    ? assigned.some(({ resourceId }) => sameResource(schedule, resourceId, worker.id))
    : assigned.length === 0;
}

function WorkerName({ schedule, worker, name }: { schedule: Schedule; worker: Resource; name: string }) {
  // The bars show first: adding up all that somebody has to do takes longer.
  const settled = useDeferredValue<Schedule | null>(schedule, null);
  const isOverallocated = settled !== null && overallocatedDaysOf(settled, worker).length > 0;
  return (
    <div className={classNames('msp-team-name', isOverallocated && 'bad')} title={name}>
      {isOverallocated && <span title="Overallocated">◆ </span>}
      {name}
    </div>
  );
}
