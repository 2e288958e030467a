/*
 * Shows the holidays of one calendar and changes them by committing an edit of the schedule. The
 * days are read from the calendar at each render, so the state holds no copy of them, just the day
 * in the field and the day added last, which the list marks.
 */
import { useState } from 'react';
import type { Time } from '../../basics/time';
import { commitSchedule } from '../../commands/commit-schedule';
import type { WorkCalendar } from '../../core/calendar/calendar';
import { weekdayFullNames } from '../../core/calendar/working-hours';
import { holidayDays, withHoliday, withoutHoliday } from '../../core/edits/calendars';
import { changeRecord } from '../../core/edits/change-records';
import { AddRow } from '../../ui/controls/add-row';
import { DateInput } from '../../ui/controls/fields';
import { DayList } from './day-list';

/** The holidays of a calendar, with the field that adds one. */
export function HolidayList({ calendar }: { calendar: WorkCalendar }) {
  const [day, setDay] = useState<Time | null>(null);
  const [added, setAdded] = useState<Time | null>(null);
  // The weekday names below are looked up by UTC day, so they don't shift with the time zone of
  // the browser.
  const days = holidayDays(calendar);
  const change = (edit: (calendar: WorkCalendar) => WorkCalendar, label: string) =>
    commitSchedule((project) => changeRecord(project, 'calendars', calendar.id, edit), label);
  const add = () => {
    // When the commit yields nothing, the day stays in the field and the mark stays where it was.
    if (day === null || !change((edited) => withHoliday(edited, day), 'Add holiday')) return;
    setAdded(day);
    setDay(null);
  };
  return (
    <>
      <h3>Holidays (non-work days) · {days.length}</h3>
      <AddRow className="inline" action="Add" canAdd={day !== null} onAdd={add}>
        <DateInput title="New holiday" value={day} onChange={setDay} />
      </AddRow>
      <DayList
        label="Holidays"
        head="Day"
        days={days.map((date) => ({ date, text: weekdayFullNames[new Date(date).getUTCDay()] }))}
        added={added}
        onRemove={(holiday) => change((edited) => withoutHoliday(edited, holiday), 'Remove holiday')}
      />
    </>
  );
}
