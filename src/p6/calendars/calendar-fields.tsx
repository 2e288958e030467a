/*
 * Edits the name, the hours per day and the standard week of one calendar. There is no draft and
 * no save button: every change goes straight into a commit, and the fields show the calendar that
 * comes back through the props.
 */
import { roundTo } from '../../basics/numbers';
import { commitRecord } from '../../commands/commit-schedule';
import { hoursWithin, type WorkCalendar } from '../../core/calendar/calendar';
import { weekdayFullNames } from '../../core/calendar/working-hours';
import { withHoursPerDay, withWeekday } from '../../core/edits/calendars';
import { Field, NumberInput, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { focusToRetype } from '../../ui/focus';
import { WorkingHoursInput } from './working-hours-input';

interface CalendarFieldsProps {
  calendar: WorkCalendar;
  /** Its name gets the focus, to be typed. */
  isNew: boolean;
}

/** The name of a calendar, its hours per day and its week, each taken as it is typed. */
export function CalendarFields({ calendar, isNew }: CalendarFieldsProps) {
  // All the inputs go through here. Each passes an edit to be applied to the calendar that the
  // commit hands it, so one field does not write back old values of the others.
  const change = (field: string, edit: (calendar: WorkCalendar) => WorkCalendar) =>
    commitRecord('calendars', calendar, edit, field);

  // The rows are only the names of the weekdays. The index of a row is also the index into the
  // calendar's week, so both lists must keep the same order of days.
  const columns: GridColumn<string>[] = [
    { head: 'Day', width: 96, cell: (day) => day },
    {
      head: 'Working hours',
      cell: (day, weekday) => (
        <WorkingHoursInput
          title={`Working hours on ${day}`}
          spans={calendar.week[weekday]}
          onChange={(spans) => change('Calendar week', (edited) => withWeekday(edited, weekday, spans))}
        />
      ),
    },
    {
      head: 'Total',
      width: 64,
      align: 'right',
      // The total of the day's spans, rounded to two decimals: 08:00-12:00 and 13:00-17:00 give
      // 8h, and 7 hours 20 minutes give 7.33h.
      cell: (_, weekday) => `${roundTo(hoursWithin(calendar.week[weekday]), 2)}h`,
    },
  ];
  return (
    <>
      <div className="halves">
        <Field label="Calendar name">
          <TextInput
            ref={isNew ? focusToRetype : undefined}
            value={calendar.name}
            onChange={(name) => change('Calendar name', (edited) => ({ ...edited, name }))}
          />
        </Field>
        <Field label="Hours per day (for days ↔ hours)">
          <NumberInput
            min={1}
            max={24}
            step={0.5}
            value={calendar.hoursPerDay}
            onChange={(hours) => change('Calendar hours', (edited) => withHoursPerDay(edited, hours))}
          />
        </Field>
      </div>
      <h3>Standard work week</h3>
      <Grid label="Standard work week" columns={columns} rows={weekdayFullNames} />
      <p className="muted">Working hours as 08:00-12:00, 13:00-17:00. Leave empty for a non-working day.</p>
    </>
  );
}
