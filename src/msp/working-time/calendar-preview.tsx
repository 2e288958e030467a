/*
 * Draws one month as a grid of day buttons, with a legend at one side and the working hours of the
 * picked day at the other. Nothing is stored here: the month, the picked day and the edited
 * working time come from the caller, and a pick or a change of month goes back through its
 * callbacks. The grid and the facts both ask classifyWorkingDay, so a day's colour and its listed
 * hours follow the same rules. The caller should show the month of whatever day it accepts, since
 * the arrow keys look for that day's button right after the pick.
 */
import { type KeyboardEvent, useRef } from 'react';
import { flushSync } from 'react-dom';
import { dayMs, monthAbbrev, monthStartPlus, type Time, weekdayNames } from '../../basics/time';
import type { WorkCalendar } from '../../core/calendar/calendar';
import { formatHourOfDay } from '../../core/calendar/working-hours';
import type { WorkingTime } from '../../core/tasks/working-time/exceptions';
import { classifyWorkingDay, type WorkingDayKind } from '../../core/tasks/working-time/working-day';
import { firstSunday, MonthStepper } from '../month/month-stepper';

interface CalendarPreviewProps {
  calendar: WorkCalendar;
  /** Its working time as it is being edited. */
  time: WorkingTime;
  month: Time;
  onMonth: (month: Time) => void;
  /** The picked day, in whatever month. */
  day: Time;
  onDay: (day: Time) => void;
}

/** What the edited working time makes of the days of a month, with the hours of the picked one. */
export function CalendarPreview({ calendar, time, month, onMonth, day, onDay }: CalendarPreviewProps) {
  return (
    <div className="calendar-preview">
      <div>
        <b>Legend:</b>
        {legend.map(([kind, label]) => (
          <div key={kind} className="working-day-sample painted">
            <i className={`working-day ${kind}`} />
            {label}
          </div>
        ))}
      </div>
      <div>
        <MonthStepper month={month} onChange={onMonth} />
        <MonthDays time={time} month={month} day={day} onDay={onDay} />
      </div>
      <DayFacts calendar={calendar} time={time} day={day} />
    </div>
  );
}

const legend: readonly (readonly [WorkingDayKind, string])[] = [
  ['work', 'Working'],
  ['off', 'Nonworking'],
  ['edited', 'Edited working hours'],
  ['exception-off', 'Exception day'],
];

/** One stop for Tab. The arrows pick the day before and after, and those of the weeks above and below. */
function MonthDays({
  time,
  month,
  day: picked,
  onDay,
}: Pick<CalendarPreviewProps, 'time' | 'month' | 'day' | 'onDay'>) {
  const table = useRef<HTMLDivElement>(null);
  // The first day of the next month, so it is exclusive. An exception that ends on the first of
  // this month still counts below, while one that starts on this day does not.
  const end = monthStartPlus(month, 1);
  // Times are UTC milliseconds and each day is dayMs long, so a month of 30 days gives a length of
  // 30 and whole steps from its first day.
  const days = Array.from({ length: (end - month) / dayMs }, (_, place) => month + place * dayMs);
  // A calendar can have thousands of exceptions.
  const exceptions = time.exceptions.filter(({ from, to }) => from < end && to >= month);
  const move = (event: KeyboardEvent, from: Time) => {
    // Any other key finds no steps here and keeps what the browser does with it.
    const steps = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 }[event.key];
    if (!steps) return;
    // Keeps the arrow key from scrolling as well.
    event.preventDefault();
    // The pick has to be rendered before the next line looks for the pressed button, or the focus
    // would stay on the old day. ArrowDown on the 28th of a month of 30 days, for one, lands on
    // the 5th of the next month, whose buttons must exist by then.
    flushSync(() => onDay(from + steps * dayMs));
    table.current!.querySelector<HTMLElement>('[aria-pressed="true"]')!.focus();
  };
  // When the picked day is in another month, the first of this one takes the Tab stop; without it
  // no button of the grid could be reached by Tab.
  const stop = days.includes(picked) ? picked : month;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset has a frame and a legend
    <div ref={table} className="month-days painted" role="group" aria-label="Days">
      {weekdayNames.map((name) => (
        <abbr key={name} title={name}>
          {name[0]}
        </abbr>
      ))}
      {days.map((day) => {
        // Only the first of the month is given a grid column. The other days flow after it in
        // order.
        const { kind, exception } = classifyWorkingDay({ week: time.week, exceptions }, day);
        return (
          <button
            key={day}
            type="button"
            className={`working-day ${kind}`}
            style={day === month ? { gridColumnStart: (month - firstSunday(month)) / dayMs + 1 } : undefined}
            title={exception?.name || undefined}
            aria-pressed={day === picked}
            tabIndex={day === stop ? 0 : -1}
            onClick={() => onDay(day)}
            onKeyDown={(event) => move(event, day)}
          >
            {new Date(day).getUTCDate()}
          </button>
        );
      })}
    </div>
  );
}

/**
 * Takes all exceptions and not just those of the shown month, because the picked day can lie
 * outside that month. The polite live region has a screen reader tell the new hours after a pick.
 */
function DayFacts({ calendar, time, day }: Pick<CalendarPreviewProps, 'calendar' | 'time' | 'day'>) {
  const { spans, exception } = classifyWorkingDay(time, day);
  const date = new Date(day);
  const basis = exception ? `Exception '${exception.name}'` : 'Default work week';
  return (
    <div aria-live="polite">
      <b>{`Working times for ${date.getUTCDate()} ${monthAbbrev(date)} ${date.getUTCFullYear()}:`}</b>
      {spans.length === 0 && <p>Nonworking.</p>}
      {spans.map(([from, to]) => (
        <p key={`${from} ${to}`}>{`${formatHourOfDay(from)} to ${formatHourOfDay(to)}`}</p>
      ))}
      <p className="muted">{`Based on: ${basis} on calendar '${calendar.name}'.`}</p>
    </div>
  );
}
