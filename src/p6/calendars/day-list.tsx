import { formatDay } from '../../basics/dates';
import type { Time } from '../../basics/time';
import { Grid } from '../../ui/controls/grid';

interface ListedDay {
  date: Time;
  /** What is special about it. */
  text: string;
}

interface DayListProps {
  label: string;
  /** The head over the texts. */
  head: string;
  days: readonly ListedDay[];
  /** The day that was added last, which is marked and brought into view. */
  added: Time | null;
  onRemove: (date: Time) => void;
}

/** More days than these scroll in a place of their own. Calendars of long projects have hundreds. */
const mostInFull = 6;

/** Days of a calendar, each with a button that removes it. */
export function DayList({ label, head, days, added, onRemove }: DayListProps) {
  if (days.length === 0) return null;
  return (
    <Grid
      label={label}
      columns={[
        { head: 'Date', width: 96, cell: ({ date }) => formatDay(date) },
        { head, cell: ({ text }) => text || <span className="muted">non-working</span> },
      ]}
      rows={days}
      {...(days.length > mostInFull && { isLong: true, height: 200 })}
      isSelected={({ date }) => date === added}
      onRemove={({ date }) => onRemove(date)}
      removeLabel={({ date }) => `Remove ${formatDay(date)}`}
    />
  );
}
