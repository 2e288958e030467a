/*
 * Draws what stands on a task's row in the chart: slack, baseline, the bar or milestone with its
 * text, and the deadline. Dates become pixels through the scale of the look that is handed down to
 * each part. A drag shifts only the bar or milestone and its text, while the other marks keep to
 * the dates of the task. A task with pauses is drawn in parts, but as one bar while it is dragged.
 * The data-drag attributes mark what can be moved or resized.
 */
import { formatDayAndMonth } from '../../basics/dates';
import { clamp } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { type Activity, isMilestone, isOpenCritical } from '../../core/schedule/activity';
import { baselineBar, type DatedActivity } from '../../core/schedule/bar-dates';
import { ownHoursPerDay } from '../../core/schedule/lookups';
import { shownTexts } from '../../core/tasks/cells/shown-texts';
import { deadlineMissed } from '../../core/tasks/sheet/indicators';
import { formatWeekdayDateOrNA } from '../../core/tasks/texts/date-text';
import { type BarDrag, type BarDragKind, draggedStretch } from '../../panes/gantt/bar-drag';
import { offsetOf, type Stretch, stretchOf } from '../../panes/gantt/timescale';
import { classNames } from '../../ui/class-names';
import { type BarSegment, barSegments } from './bar-segments';
import { barStyleOf, type ChartLook } from './chart-look';

/**
 * What the parts of a row share. The task must have a start and a finish, since both are turned
 * into pixels unchecked.
 */
interface BarsProps {
  task: DatedActivity;
  look: ChartLook;
  /** The drag of this very bar. */
  drag?: BarDrag | null | undefined;
}

/** All that stands on the row of a task, from the bottom up. */
export function TaskBars({ task, look, drag }: BarsProps) {
  // Slack is drawn only where the late finish lies after the finish, so a task that is on its
  // limit or behind it shows none.
  const { finish, lateFinish } = task;
  const { scale, format } = look;
  // Both take the same props, so the choice is made once and the rest of the row is the same for
  // either.
  const Bar = isMilestone(task) ? Milestone : WorkBar;
  return (
    <>
      {format.slack && lateFinish != null && lateFinish > finish && (
        <div className="msp-slack" style={stretchOf(scale, finish, lateFinish)} />
      )}
      {format.baseline && <BaselineBar task={task} look={look} />}
      <Bar task={task} look={look} drag={drag} />
      {task.deadline != null && (
        <div
          className={classNames('msp-deadline', deadlineMissed(task) && 'missed')}
          style={{ left: at(look, task.deadline) - 5 }}
          title={`Deadline ${formatWeekdayDateOrNA(task.deadline)}`}
        />
      )}
    </>
  );
}

/**
 * Draws nothing for a task without a baseline bar. One that starts and finishes at the same time
 * would have no length, so it gets a mark of its own, set 4 pixels to the left of its date.
 */
function BaselineBar({ task, look }: BarsProps) {
  const bar = baselineBar(task);
  if (!bar) return null;
  const { start, finish } = bar;
  if (start === finish) return <div className="msp-baseline-milestone" style={{ left: at(look, start) - 4 }} />;
  return <div className="msp-baseline" style={stretchOf(look.scale, start, finish)} />;
}

/**
 * The mark and its text are both placed from the dragged middle, so they move together. An
 * inactive milestone is never marked as critical.
 */
function Milestone({ task, look, drag }: BarsProps) {
  const isCritical = look.format.criticalTasks && isOpenCritical(task);
  // A stretch from the start to the start serves only for its left edge; it has the form that a
  // drag can be applied to.
  const { left: middle } = dragged(stretchOf(look.scale, task.start, task.start), drag, look);
  return (
    <>
      <div
        className={classNames('msp-milestone', task.inactive ? 'inactive' : isCritical && 'critical')}
        style={{ left: middle - 6 }}
        title={`${task.name}\n${formatWeekdayDateOrNA(task.start)}`}
        data-drag={dragKind(task, 'move')}
      />
      <div className="msp-bar-text" style={{ left: middle + 9 }}>
        {barText(task, look)}
      </div>
    </>
  );
}

/**
 * The text is placed after the whole stretch even when the task is drawn in parts, so it follows
 * the finish of the task. For a single bar, the percentage is clamped: 120 fills the bar and does
 * not run over its end.
 */
function WorkBar({ task, look, drag }: BarsProps) {
  const { scale, isTracking } = look;
  // Without segments the single bar below is drawn, so that a split task follows the pointer in
  // one piece.
  const segments = drag ? [] : barSegments(task, look.calendar);
  const whole = dragged(stretchOf(scale, task.start, task.finish), drag, look);
  const text = barText(task, look);
  return (
    <>
      {segments.length > 1 ? (
        segments.map((segment, place) => (
          <SplitPart key={segment.start} task={task} look={look} segments={segments} place={place} />
        ))
      ) : (
        <Bar
          task={task}
          look={look}
          stretch={whole}
          done={clamp(task.percentComplete / 100, 0, 1)}
          title={taskTitle(task, look)}
          hasGrip
        />
      )}
      {text && (
        <div className="msp-bar-text" style={{ left: whole.left + whole.width + (isTracking ? 4 : 6) }}>
          {text}
        </div>
      )}
    </>
  );
}

/** A part of an interrupted task, with the pause before it. */
function SplitPart({ task, look, segments, place }: BarsProps & { segments: readonly BarSegment[]; place: number }) {
  // The place counts from 0. Each part but the first draws the gap from the finish of the part
  // before it, so three parts have two gaps. The progress is that of the part, not of the task.
  // Only the last part has a grip, as its right end is that of the task.
  const { start, finish, done } = segments[place];
  const dates = `${formatWeekdayDateOrNA(start)} – ${formatWeekdayDateOrNA(finish)}`;
  return (
    <>
      {place > 0 && (
        <div
          className={`msp-split-gap ${barStyleOf(task, look)}`}
          style={stretchOf(look.scale, segments[place - 1].finish, start, 0)}
        />
      )}
      <Bar
        task={task}
        look={look}
        stretch={stretchOf(look.scale, start, finish)}
        done={done}
        title={`${task.name} (split)\nPart ${place + 1}: ${dates}`}
        hasGrip={place === segments.length - 1}
      />
    </>
  );
}

interface BarProps extends BarsProps {
  stretch: Stretch;
  /** From 0 to 1. */
  done: number;
  title: string;
  /** Its right end can be dragged. */
  hasGrip: boolean;
}

/**
 * The progress is a share of this bar's own width: 0.4 fills 40% of it, be it a whole task or a
 * part. A grip needs both a bar that allows one and a task that is not complete.
 */
function Bar({ task, look, stretch, done, title, hasGrip }: BarProps) {
  const resizing = dragKind(task, 'resize');
  // The bar turns slim only if the baseline is switched on and both of its dates are known.
  const hasBaseline = look.format.baseline && task.baselineStart !== null && task.baselineFinish !== null;
  return (
    <div
      className={classNames('msp-bar', barStyleOf(task, look), hasBaseline && 'slim')}
      style={stretch}
      title={title}
      data-drag={dragKind(task, 'move')}
    >
      {done > 0 && <div className="msp-progress" style={{ width: `${done * 100}%` }} />}
      {hasGrip && resizing && <div data-drag={resizing} />}
    </div>
  );
}

/**
 * Rounded, so that marks stand on whole pixels.
 */
function at({ scale }: ChartLook, time: Time): number {
  return Math.round(offsetOf(scale, time));
}

function dragged(stretch: Stretch, drag: BarsProps['drag'], { scale }: ChartLook): Stretch {
  return drag ? draggedStretch(stretch, drag, scale) : stretch;
}

/** What is complete stays where it is. */
function dragKind({ status }: DatedActivity, kind: BarDragKind): BarDragKind | undefined {
  // React leaves out an attribute that is undefined, so a complete task has no data-drag at all,
  // and Bar adds no grip.
  return status === 'complete' ? undefined : kind;
}

/**
 * The tooltip of a bar in one piece; parts and milestones write their own. The duration is put in
 * days by the hours per day of this very task.
 */
function taskTitle(task: DatedActivity, { context }: ChartLook): string {
  const { name, start, finish } = task;
  const dates = `Start: ${formatWeekdayDateOrNA(start)}\nFinish: ${formatWeekdayDateOrNA(finish)}`;
  return `${name}\n${dates}\nDuration: ${shownTexts.duration(task, ownHoursPerDay(context.s, task))}`;
}

/** What stands at the right of a bar or a milestone. */
export function barText(
  task: Activity,
  { format, context, isTracking }: Pick<ChartLook, 'format' | 'context' | 'isTracking'>,
): string {
  const { id, name, start, percentComplete } = task;
  // Comes before the settings: a milestone shows its date even where bar texts are switched off.
  // The start may be null here, as any activity is accepted.
  if (isMilestone(task)) return start === null ? '' : formatDayAndMonth(start);
  // Tracking also goes before the chosen text: 66.7 gives 67%, and a task that has not begun gives
  // nothing.
  if (isTracking) return percentComplete > 0 ? `${Math.round(percentComplete)}%` : '';
  if (format.barText === 'none') return '';
  return format.barText === 'name' ? name : context.resNames(id);
}
