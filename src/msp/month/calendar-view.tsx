/*
 * Shows one month as rows of weeks, with tasks as bars that can be selected. The month is state of
 * the view: it opens where the work stands, and then changes by the stepper or by a command to
 * scroll to the selected task. The weeks are worked out from the activities and the month, and
 * serve both the screen and the printed page. Scrolling finds a week by its place among the drawn
 * ones, so the right month has to be drawn first.
 */
import { memo, useLayoutEffect, useMemo, useState } from 'react';
import { flushSync } from 'react-dom';
import { counted } from '../../basics/texts';
import { dayMs, monthStart, type Time, wallClockNow, weekdayNames } from '../../basics/time';
import { isMilestone } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { firstTaskStart } from '../../core/schedule/span';
import {
  type CalendarBar,
  type CalendarWeek,
  calendarWeeks,
  isInCalendar,
} from '../../core/tasks/views/calendar-weeks';
import { usePrintedPages } from '../../panes/printing/printed-drawing';
import type { SheetRoom } from '../../panes/printing/sheet-plan';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import { classNames } from '../../ui/class-names';
import { EmptyList } from '../../ui/controls/empty-list';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import { takeFreeFocus } from '../../ui/focus';
import { taskPress, taskTooltip } from '../frame/task-press';
import { useIsSelected } from '../sheet/sheet-view';
import './calendar.css';
import { firstSunday, MonthStepper } from './month-stepper';

/** A month of the open project, with the tasks of each week as bars across their days. */
export function CalendarView({ schedule }: { schedule: Schedule }) {
  const { activities } = schedule;
  // Kept from the first render on, so that edits which move the data date do not pull the calendar
  // away from where the user is.
  const [opening] = useState(() => firstDay(schedule));
  const [month, setMonth] = useState(() => monthStart(opening));
  // Working out the weeks goes through the activities, so it is done again only when these or the
  // month change, and not with every render.
  const weeks = useMemo(() => calendarWeeks(activities, firstSunday(month)), [activities, month]);
  const { ref: pane, onKeyDown, onFocus } = useToolbarKeys<HTMLDivElement>('vertical');
  // Runs before the browser paints, so the calendar does not show its first week and then jump.
  useLayoutEffect(() => {
    takeFreeFocus(pane.current);
    showWeekOf(opening, pane.current!);
  }, [opening, pane]);
  useWindowEvent('vantrel:gantt', (command) => {
    const task = findActivity(activities, projectStore.getState().selectedActivity ?? '');
    // Other commands of this event are not for the calendar. A task that the calendar leaves out
    // has no week to go to.
    if (command !== 'scroll-to-selected' || !task || !isInCalendar(task)) return;
    // The new month must be in the document before its weeks are looked up. Without flushSync,
    // React could render later, and the place would be counted among the weeks of the old month.
    flushSync(() => setMonth(monthStart(task.start)));
    showWeekOf(task.start, pane.current!);
  });
  // One page, made of the same weeks as on screen, so the print shows the month that was stepped
  // to.
  usePrintedPages((room) => [<PrintedMonth key={month} weeks={weeks} month={month} room={room} />]);
  return (
    <div className="msp-calendar">
      <div className="msp-calendar-head">
        <MonthStepper month={month} onChange={setMonth} />
        {!activities.some(isInCalendar) && (
          <EmptyList of="active tasks with dates">Add one with the Insert key.</EmptyList>
        )}
      </div>
      {/* biome-ignore lint/a11y/useSemanticElements: it is no group of form fields */}
      <div
        ref={pane}
        className="msp-calendar-weeks painted"
        role="group"
        aria-label="Tasks"
        tabIndex={-1}
        data-takes-keys
        onKeyDown={onKeyDown}
        onFocus={onFocus}
      >
        <Weeks weeks={weeks} month={month} />
      </div>
    </div>
  );
}

/**
 * Shared by the screen and the print. The month is given as the time at which it starts, and is
 * compared as such.
 */
interface WeeksProps {
  weeks: readonly CalendarWeek[];
  month: Time;
}

function Weeks({ weeks, month }: WeeksProps) {
  return (
    <>
      <div className="msp-weekdays">
        {weekdayNames.map((name) => (
          <span key={name}>{name}</span>
        ))}
      </div>
      {weeks.map((week) => (
        <Week key={week.start} week={week} month={month} />
      ))}
    </>
  );
}

/** The month that is shown, as large as a page. */
function PrintedMonth({ weeks, month, room }: WeeksProps & { room: SheetRoom }) {
  // Shrinks the page if the room is lower than a full month, but never enlarges it. A room 430
  // pixels high gives 0.5; the width and height are then divided by 0.5, so that the drawing fills
  // the room again once it is scaled down.
  const scale = Math.min(1, room.height / heightOfFullMonth);
  return (
    <div className="msp-calendar" style={{ width: room.width / scale, height: room.height / scale, scale }}>
      <div className="msp-calendar-head">
        <MonthStepper month={month} onChange={() => {}} />
      </div>
      <div className="msp-calendar-weeks painted">
        <Weeks weeks={weeks} month={month} />
      </div>
    </div>
  );
}

/** In pixels, with as many bars in every week as there can be. */
const heightOfFullMonth = 860;

/** Where the work stands, else where it begins. */
function firstDay({ dataDate, activities }: Schedule): Time {
  return dataDate ?? firstTaskStart(activities) ?? wallClockNow();
}

/** Has the weeks that are in view begin with that of a day whose month is shown. */
function showWeekOf(day: Time, pane: HTMLElement): void {
  // Counts whole weeks from the first one drawn. If that begins on Sunday 28 April, 15 May is 17
  // days later, and 17 / 7 rounded down is 2, the third week.
  const place = Math.floor((day - firstSunday(monthStart(day))) / (7 * dayMs));
  // The pane must already show the month of the day, or the place points to another week or to
  // none.
  pane.querySelectorAll('.msp-week')[place].scrollIntoView({ block: 'start' });
}

/**
 * The first bar begins 18 pixels below the top of the week, and each further one a pitch lower.
 */
const barTop = (place: number) => `calc(18px + var(--bar-pitch) * ${place})`;

/**
 * Bars stand below each other in the order of the list, each on a line of its own. They are placed
 * by style, so the height has to be worked out from their number: a week with none still gets room
 * for two, and the count of further tasks adds 16 pixels.
 */
function Week({ week: { start, bars, more }, month }: { week: CalendarWeek; month: Time }) {
  return (
    <div
      className="msp-week"
      style={{ minHeight: `calc(${barTop(Math.max(2, bars.length))} + ${more > 0 ? 16 : 0}px)` }}
    >
      {weekdayNames.map((name, weekday) => {
        // Adding fixed days works because the dates are read in UTC, where no day is shorter or
        // longer than another.
        const day = start + weekday * dayMs;
        // Days that belong to the month before or after are muted.
        return (
          <span key={name} className={classNames('msp-day', monthStart(day) !== month && 'muted')}>
            {new Date(day).getUTCDate()}
          </span>
        );
      })}
      {bars.map((bar, place) => (
        <TaskBar key={bar.task.id} bar={bar} place={place} />
      ))}
      {more > 0 && <span className="msp-more-tasks">{counted(`+${more}`, 'more task')}</span>}
    </div>
  );
}

/**
 * Day and days are counted within the week, in sevenths of its width: a bar from day 2 over 3 days
 * begins at 28.6% and is 42.9% wide. With memo, a bar whose props stay the same is not drawn again
 * when its week is.
 */
const TaskBar = memo(function TaskBar({ bar: { task, day, days }, place }: { bar: CalendarBar; place: number }) {
  // Asked for here and not handed down, so the weeks need not know what is selected.
  const isSelected = useIsSelected({ kind: 'task', id: task.id });
  const isPoint = isMilestone(task);
  return (
    <button
      type="button"
      className={classNames(
        'msp-day-bar',
        task.critical && 'critical',
        isPoint && 'milestone',
        isSelected && 'selected',
      )}
      style={{ left: `${(day / 7) * 100}%`, top: barTop(place), width: `${(days / 7) * 100}%` }}
      title={taskTooltip(task)}
      aria-pressed={isSelected}
      {...taskPress(task.id)}
    >
      {isPoint && '◆ '}
      {task.name}
    </button>
  );
});
