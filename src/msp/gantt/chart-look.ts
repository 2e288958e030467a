import { type CSSProperties, useMemo } from 'react';
import { type Activity, isOpenCritical } from '../../core/schedule/activity';
import { ownDataDate } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { type ScheduleCalendarContext, scheduleCalendarContext } from '../../core/tasks/dates/calendar-context';
import { isBehind } from '../../core/tasks/sheet/filters';
import { type TaskPathKind, taskPath } from '../../core/tasks/views/task-path';
import type { Timescale } from '../../panes/gantt/timescale';
import { defaultBarColors, type MspFormatOptions } from '../../state/msp-settings';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import type { SheetView } from '../sheet/sheet-view';

/** What all rows of the chart are drawn with. It stays the same while they scroll. */
export interface ChartLook extends Pick<SheetView, 'context' | 'actions'> {
  scale: Timescale;
  /** Bars are compared with their baseline. */
  isTracking: boolean;
  /** With what the tracking view shows in any case. */
  format: MspFormatOptions;
  calendar: ScheduleCalendarContext;
  path: TaskPath | null;
}

/** The tasks that lead to the selected one, or follow from it. */
interface TaskPath {
  kind: TaskPathKind;
  taskIds: ReadonlySet<string>;
}

export function useChartLook({ context, actions }: SheetView, scale: Timescale, isTracking: boolean): ChartLook {
  const options = mspUiStore.useValue((state) => state.format);
  const kind = options.taskPath;
  const taskId = projectStore.useValue(({ selectedActivity }) => (kind === 'none' ? null : selectedActivity));
  const path = useMemo(() => pathOf(context.s, kind, taskId), [context.s, kind, taskId]);
  return useMemo(
    () => lookOf({ context, actions, scale, isTracking, format: options, path }),
    [context, actions, scale, isTracking, options, path],
  );
}

/** The same for paper, where it stays as it was when the print began. */
export function chartLook({ context, actions }: SheetView, scale: Timescale, isTracking: boolean): ChartLook {
  const { format } = mspUiStore.getState();
  const path = pathOf(context.s, format.taskPath, projectStore.getState().selectedActivity);
  return lookOf({ context, actions, scale, isTracking, format, path });
}

function lookOf(look: Omit<ChartLook, 'calendar'>): ChartLook {
  const always = look.isTracking && { criticalTasks: true, baseline: true };
  return { ...look, format: { ...look.format, ...always }, calendar: scheduleCalendarContext(look.context.s) };
}

function pathOf(schedule: Schedule, kind: MspFormatOptions['taskPath'], taskId: string | null): TaskPath | null {
  return kind === 'none' || taskId === null ? null : { kind, taskIds: taskPath(schedule, taskId, kind) };
}

/** What colours the bar of a task. */
type BarStyle = TaskPath['kind'] | 'inactive' | 'manual' | 'late' | 'critical' | 'plain';

export function barStyleOf(
  task: Activity,
  { path, format, context }: Pick<ChartLook, 'path' | 'format' | 'context'>,
): BarStyle {
  if (path?.taskIds.has(task.id)) return path.kind;
  if (task.inactive) return 'inactive';
  if (task.taskMode === 'manual') return 'manual';
  if (format.lateTasks && isBehind(task, ownDataDate(context.s, task))) return 'late';
  return format.criticalTasks && isOpenCritical(task) ? 'critical' : 'plain';
}

/** The colours of the user, for the style sheet. It has those of summary tasks and milestones, which go by the theme. */
export function barColors({ colors = {} }: MspFormatOptions): CSSProperties {
  const { summary, milestone, ...others } = defaultBarColors;
  return Object.fromEntries(
    Object.entries({ ...others, ...colors }).map(([style, color]) => [`--msp-${style}`, color]),
  );
}
