import { type FormEvent, useRef, useState } from 'react';
import type { Time } from '../../basics/time';
import { commitSchedule } from '../../commands/commit-schedule';
import type { WorkCalendar } from '../../core/calendar/calendar';
import { weekdayFullNames } from '../../core/calendar/working-hours';
import { holidayDays, withHoliday, withoutHoliday } from '../../core/edits/calendars';
import { changeRecord } from '../../core/edits/change-records';
import { DateInput } from '../../ui/controls/fields';
import { DayList } from './day-list';

/** The holidays of a calendar, with the field that adds one. */
export function HolidayList({ calendar }: { calendar: WorkCalendar }) {
  const [day, setDay] = useState<Time | null>(null);
  const [added, setAdded] = useState<Time | null>(null);
  const field = useRef<HTMLInputElement>(null);
  const days = holidayDays(calendar);
  const change = (edit: (calendar: WorkCalendar) => WorkCalendar, label: string) =>
    commitSchedule((project) => changeRecord(project, 'calendars', calendar.id, edit), label);
  const add = (event: FormEvent) => {
    event.preventDefault();
    if (day === null) return;
    if (change((edited) => withHoliday(edited, day), 'Add holiday')) {
      setAdded(day);
      setDay(null);
    }
    field.current!.focus();
  };
  return (
    <>
      <h3>Holidays (non-work days) · {days.length}</h3>
      <form className="inline" onSubmit={add}>
        <DateInput ref={field} title="New holiday" value={day} onChange={setDay} />
        <button type="submit" className="tb framed" disabled={day === null}>
          Add
        </button>
      </form>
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
