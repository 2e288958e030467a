/*
 * Draws the project as one strip between its start and finish, with bars, milestones, months and
 * the status date on a track. The timeline comes from the schedule in the store, with places as
 * percentages of the track. Bars are put into rows by these percentages, whereas the labels of
 * milestones need pixels and so depend on the measured width. A click on a bar or milestone
 * selects its task in the store, and a double click anywhere on the strip opens the task
 * information.
 */
import { type CSSProperties, type ReactNode, useRef } from 'react';
import { formatDay } from '../../basics/dates';
import { andMore } from '../../basics/texts';
import type { Time } from '../../basics/time';
import type { Activity } from '../../core/schedule/activity';
import { projectTimeline, type Timeline } from '../../core/tasks/views/timeline';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import { useSize } from '../../ui/use-size';
import { focusSheet } from '../frame/focus-sheet';
import { taskPress } from '../frame/task-press';
import { labelPlaces, stackedRows } from './places';
import './timeline-strip.css';

/** The whole project on one line: its months, what the planner has put on it, and the status date. */
export function TimelineStrip() {
  const timeline = projectStore.useValue(({ schedule }) => schedule && projectTimeline(schedule));
  if (!timeline) return <div className="msp-tl empty-tl">Add tasks with dates to the timeline</div>;
  return <ProjectLine timeline={timeline} />;
}

/** What the label of a month takes, in pixels. */
const monthRoom = 46;

/**
 * A component of its own, because its hooks may not come after the early return for a missing
 * timeline.
 */
function ProjectLine({ timeline }: { timeline: Timeline }) {
  const { start, finish, months, bars, milestones, leftOut, statusDate } = timeline;
  const track = useRef<HTMLDivElement>(null);
  const { width } = useSize(track, { width: 1200, height: 90 });
  // Only every so many months get a label, so that the labels do not run together. 36 months need
  // 1656 pixels; on a track of 1200 that gives a step of 2, so every second month is named. The
  // step is at least 1, as it divides the place below.
  const monthStep = Math.max(1, Math.ceil((months.length * monthRoom) / width));
  // Start and width of a bar are both percentages, so they can be compared without the width of
  // the track. The rows run from 0 to 2, and the grid counts them from 1.
  const rows = stackedRows(bars, 3);
  // Labels have a least width in pixels, so the percentages are converted first: 25 on a track of
  // 1200 is 300. The milestones have to come from left to right. The label of the status date
  // takes its stretch before any of them.
  const labels = labelPlaces(
    milestones.map(({ at }) => (at / 100) * width),
    width,
    statusDate ? statusStretch((statusDate.at / 100) * width, width) : undefined,
  );
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the role comes with the keys
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: the role comes with the keys
    <div
      className="msp-tl"
      aria-label="Timeline"
      {...useToolbarKeys<HTMLDivElement>('horizontal', focusSheet)}
      onDoubleClick={() => mspUiStore.getState().open('taskInfo')}
    >
      <End name="Start" date={start} />
      <div ref={track} className="tl-track painted">
        <div className={classNames('tl-bars', milestones.length > 0 && 'between-labels')}>
          {bars.map(({ task, at, width, index }, place) => (
            <TaskButton
              key={task.id}
              task={task}
              className={`tl-bar look-${index % 4}`}
              style={{ gridRow: rows[place] + 1, marginLeft: `${at}%`, width: `${width}%` }}
              title={`${task.name}\n${formatDay(task.start)} – ${formatDay(task.finish)}`}
            >
              {task.name}
            </TaskButton>
          ))}
        </div>
        {bars.length + milestones.length === 0 && (
          <p className="tl-hint">Select tasks and choose Add to Timeline to see them here</p>
        )}
        {statusDate && <StatusDate {...statusDate} />}
        {months.map(
          ({ at, label }, place) =>
            place % monthStep === 0 && (
              <span key={at} className="tl-month" style={{ left: `${at}%` }}>
                {label}
              </span>
            ),
        )}
        {milestones.map(({ task, at }, index) => {
          // The labels come back in the order of the milestones, so the index fits both.
          const { isAbove, isBefore, room } = labels[index];
          // A label that ends at its point is fixed by its right edge: a milestone at 90 stands
          // 10% from the right. Without room for a label the button stays, and its title still
          // names the task.
          return (
            <TaskButton
              key={task.id}
              task={task}
              className={classNames('tl-milestone', isAbove && 'above', isBefore && 'before')}
              style={isBefore ? { right: `${100 - at}%` } : { left: `${at}%` }}
              title={task.name}
            >
              {room > 0 && (
                <span className="tl-label" style={{ maxWidth: room }}>
                  {task.name}
                  <br />
                  <span className="muted">{formatDay(task.start)}</span>
                </span>
              )}
            </TaskButton>
          );
        })}
      </div>
      <End name="Finish" date={finish} leftOut={leftOut} />
    </div>
  );
}

function End({ name, date, leftOut = 0 }: { name: string; date: Time; leftOut?: number }) {
  return (
    <div className="tl-end">
      {name}
      <br />
      <b>{formatDay(date)}</b>
      {leftOut > 0 && (
        <>
          <br />
          {andMore(leftOut)}
        </>
      )}
    </div>
  );
}

interface TaskButtonProps {
  task: Activity;
  className: string;
  style: CSSProperties;
  title: string;
  children: ReactNode;
}

/** A press selects the task; a double click is one on the strip. */
function TaskButton({ task: { id }, children, ...looks }: TaskButtonProps) {
  // The first click of a double click has already selected the task by the time the strip opens
  // the task information, so the button needs no handler for it.
  const isSelected = projectStore.useValue(({ selectedActivities }) => selectedActivities.has(id));
  return (
    <button type="button" {...looks} aria-pressed={isSelected} onClick={taskPress(id).onClick}>
      {children}
    </button>
  );
}

/**
 * The label changes sides past 80%, the same limit that statusStretch uses. Both have to change
 * together, or milestone labels would keep clear of the wrong stretch.
 */
function StatusDate({ date, at }: { date: Time; at: number }) {
  return (
    <div className="tl-status" style={{ left: `${at}%` }} title={`Status date ${formatDay(date)}`}>
      <span className={classNames('tl-label', at > 80 && 'before')}>Status date</span>
    </div>
  );
}

/** What its label takes below the line, in pixels. */
function statusStretch(point: number, width: number) {
  // On a track of 1200 pixels, a status date at 50% takes 600 to 662, and one at 90% takes 1018 to
  // 1080.
  const room = 62;
  const from = point > 0.8 * width ? point - room : point;
  return { from, to: from + room };
}
