import { CalendarDays } from 'lucide-react';
import { useRef } from 'react';
import { formatGiven } from '../basics/dates';
import { latest, type Time } from '../basics/time';
import { hasProject } from '../commands/command';
import { moveDataDate } from '../commands/move-data-date';
import { shownDataDates } from '../core/edits/data-date';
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

/** The data date in a status bar, under the name that the layout has for it; a click opens a calendar. */
export function DataDateControl({
  label,
  dateOf = (schedule) => latest(shownDataDates(schedule)),
  onMove: move = (date) => moveDataDate(date, label),
  onClear,
}: DataDateProps) {
  const isOpen = projectStore.useValue(hasProject);
  const dataDate = projectStore.useValue(({ schedule }) => schedule && dateOf(schedule));
  const input = useRef<HTMLInputElement>(null);
  const take = (date: Time | null) => (date === null ? onClear?.() : move(date));
  const pick = (button: HTMLElement) => {
    if (!openCalendar(button, { value: dataDate, take })) input.current!.focus();
  };
  return (
    <span
      className="dd-edit"
      title={`${label}: progress is recorded up to this date. Click to change it, then reschedule (F9).`}
    >
      <button type="button" disabled={!isOpen} onClick={({ currentTarget }) => pick(currentTarget)}>
        {label}: <b>{formatGiven(dataDate) || '—'}</b>
        <CalendarDays size={13} aria-hidden />
      </button>
      <DateInput
        ref={input}
        takesHour
        className="dd-native"
        tabIndex={-1}
        title={label}
        disabled={!isOpen}
        value={dataDate}
        onChange={take}
      />
    </span>
  );
}
