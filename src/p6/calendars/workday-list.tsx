/*
 * Shows the days of a calendar that have their own hours and commits additions and removals to the
 * schedule. The typed hours are parsed at each render, and that one result marks the field,
 * enables Add and becomes the spans that are stored.
 */
import { useState } from 'react';
import type { Time } from '../../basics/time';
import { commitSchedule } from '../../commands/commit-schedule';
import type { WorkCalendar } from '../../core/calendar/calendar';
import { formatWorkingSpans, parseWorkingHours } from '../../core/calendar/working-hours';
import { withoutWorkday, withWorkday } from '../../core/edits/calendars';
import { changeRecord } from '../../core/edits/change-records';
import { AddRow } from '../../ui/controls/add-row';
import { DateInput, TextInput } from '../../ui/controls/fields';
import { DayList } from './day-list';

/** The days of a calendar that have working hours of their own, with the fields that add one. */
export function WorkdayList({ calendar }: { calendar: WorkCalendar }) {
  const [day, setDay] = useState<Time | null>(null);
  // Neither the hours nor the day are emptied after an addition, so the next exception can start
  // from the same hours.
  const [hours, setHours] = useState('08:00-12:00, 13:00-17:00');
  const [added, setAdded] = useState<Time | null>(null);
  const { workdays = [] } = calendar;
  // Null means that the text cannot be read. An empty list of spans is not null and passes the
  // tests below, so it can be added.
  const spans = parseWorkingHours(hours);
  const change = (edit: (calendar: WorkCalendar) => WorkCalendar, label: string) =>
    commitSchedule((project) => changeRecord(project, 'calendars', calendar.id, edit), label);
  const add = () => {
    if (day === null || !spans) return;
    // The mark moves to the new day after a successful commit; otherwise the earlier one keeps it.
    if (change((edited) => withWorkday(edited, day, spans), 'Add work exception')) setAdded(day);
  };
  return (
    <>
      <h3>Working exceptions · {workdays.length}</h3>
      <AddRow className="inline" action="Add" canAdd={day !== null && spans !== null} onAdd={add}>
        <DateInput title="New working exception" value={day} onChange={setDay} />
        <TextInput
          title="Its working hours"
          placeholder="non-working"
          aria-invalid={!spans}
          value={hours}
          onChange={setHours}
        />
      </AddRow>
      <DayList
        label="Working exceptions"
        head="Working hours"
        days={workdays.map(({ date, spans: own }) => ({ date, text: formatWorkingSpans(own) }))}
        added={added}
        onRemove={(date) => change((edited) => withoutWorkday(edited, date), 'Remove work exception')}
      />
    </>
  );
}
