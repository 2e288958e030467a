/*
 * Renders one task as an absolutely placed box of fixed size. The parent passes an id, a corner
 * and a press handler, while the texts and the selected state come from the stores. A box is
 * therefore drawn again when the schedule changes, but not when its parent renders with equal
 * props.
 */
import { memo } from 'react';
import { isMilestone } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import { networkBoxTexts } from '../../core/tasks/views/network-box-texts';
import type { Point } from '../../panes/gantt/link-routes';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { taskPress } from '../frame/task-press';
import { useIsSelected } from '../sheet/sheet-view';
import { mspNetworkBoxHeight, mspNetworkBoxWidth } from './diagram-geometry';

/**
 * The point is the top left corner of the box in pixels, within the drawing. Passed as two
 * numbers, it compares equal for the memo even if the parent computes it anew.
 */
interface TaskBoxProps extends Point {
  /**
   * On screen this must match the aria-activedescendant of the pane when the task is selected.
   */
  elementId: string;
  taskId: string;
  onPress: (taskId: string) => void;
}

/** A task with its dates. It reads for itself whether it is selected, so that other boxes stay as they are. */
export const TaskBox = memo(function TaskBox({ elementId, taskId, x, y, onPress }: TaskBoxProps) {
  const schedule = projectStore.useValue((state) => state.schedule);
  const isSelected = useIsSelected({ kind: 'task', id: taskId });
  const task = schedule && findActivity(schedule.activities, taskId);
  // Without a schedule, or when the task is not in it, nothing is drawn. The hooks stand above
  // this return because they must run in every rendering.
  if (!task) return null;
  const { start, finish, id, duration, resources } = networkBoxTexts(schedule, task);
  return (
    // biome-ignore lint/a11y/useFocusableInteractive: the diagram has the keys for all of its boxes
    <div
      id={elementId}
      className={classNames(
        'msp-task-box',
        task.critical && 'critical',
        task.status,
        isMilestone(task) && 'milestone',
        isSelected && 'selected',
      )}
      style={{ left: x, top: y, width: mspNetworkBoxWidth, height: mspNetworkBoxHeight }}
      role="option"
      aria-selected={isSelected}
      title={task.name}
      onMouseDown={() => onPress(task.id)}
      onDoubleClick={taskPress(task.id).onDoubleClick}
    >
      <b>{task.name}</b>
      <div>
        <span>{`Start: ${start}`}</span>
        {`ID: ${id}`}
      </div>
      <div>
        <span>{`Finish: ${finish}`}</span>
        {`Dur: ${duration}`}
      </div>
      <div>{`Res: ${resources}`}</div>
    </div>
  );
});
