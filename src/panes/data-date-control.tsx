import { CalendarDays } from 'lucide-react';
import { type MouseEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { formatGiven } from '../basics/dates';
import { keptWhile } from '../basics/remembered';
import type { Time } from '../basics/time';
import { haveSame } from '../basics/unchanged';
import { hasProject } from '../commands/command';
import { moveDataDate } from '../commands/move-data-date';
import { shownDataDate } from '../core/edits/data-date';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { openCalendar } from '../ui/controls/calendar-picker';
import { DateInput } from '../ui/controls/fields';
import './data-date-control.css';

interface DataDateProps {
  label: string;
  /** What the layout shows of a project as its data date. */
  dateOf?: (schedule: Schedule) => Time | null;
  onMove?: (date: Time) => void;
  /** What an emptied field does; usually nothing. */
  onClear?: () => void;
}

/** The data date in a status bar, under the name that the layout has for it; a click opens its field, and one on its icon a calendar. */
export function DataDateControl({
  label,
  dateOf = shownDataDate,
  onMove: move = (date) => moveDataDate(date, label),
  onClear,
}: DataDateProps) {
  const isOpen = projectStore.useValue(hasProject);
  const [asDated] = useState(() => keptWhile(areDatedAlike));
  const dataDate = projectStore.useValue((state) => {
    const schedule = asDated(state.schedule);
    return schedule && dateOf(schedule);
  });
  const input = useRef<HTMLInputElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  const take = (date: Time | null) => (date === null ? onClear?.() : move(date));
  const close = () => {
    // Somebody may have gone elsewhere meanwhile.
    if (input.current === document.activeElement) button.current!.focus();
  };
  const edit = ({ target }: MouseEvent) => {
    const field = input.current!;
    const takeAndClose = (date: Time | null) => {
      flushSync(() => take(date));
      close();
    };
    field.focus();
    field.select();
    // An open calendar takes all keys, so whoever clicks the date itself can type.
    if ((target as Element).closest('svg')) openCalendar(field, { value: dataDate, take: takeAndClose });
  };
  return (
    <span
      className="dd-edit"
      title={`${label}: progress is recorded up to this date. Click to change it, then reschedule (F9).`}
    >
      <button ref={button} type="button" disabled={!isOpen} onClick={edit}>
        {label}: <b>{formatGiven(dataDate) || '—'}</b>
        <CalendarDays size={13} aria-hidden />
      </button>
      <DateInput
        ref={input}
        takesHour
        isTakenLate
        className="dd-native"
        tabIndex={-1}
        title={label}
        disabled={!isOpen}
        value={dataDate}
        onChange={take}
        onDone={close}
      />
    </span>
  );
}

/** Which hour is the usual one, all activities have a say in. They are not asked with every key that is typed. */
function areDatedAlike(kept: Schedule | null, next: Schedule | null): boolean {
  return kept !== null && next !== null && haveSame(datingFields, [kept], [next]);
}

const datingFields = [
  'dataDate',
  'noStatusDate',
  'idleStatusDate',
  'calendars',
  'defaultCalendarId',
  'projects',
] as const;
