import { ChevronLeft, ChevronRight } from 'lucide-react';
import { dayMs, monthAbbrev, monthStartPlus, type Time } from '../../basics/time';
import { IconButton } from '../../ui/controls/icon-button';
import './month-stepper.css';

interface MonthStepperProps {
  /** The first day of the month that is shown. */
  month: Time;
  onChange: (month: Time) => void;
}

/** The name of a month, with buttons that lead to the one before it and the one after it. */
export function MonthStepper({ month, onChange }: MonthStepperProps) {
  const date = new Date(month);
  return (
    <div className="month-stepper">
      <IconButton icon={ChevronLeft} title="Previous month" onClick={() => onChange(monthStartPlus(month, -1))} />
      <IconButton icon={ChevronRight} title="Next month" onClick={() => onChange(monthStartPlus(month, 1))} />
      <b aria-live="polite">{`${monthAbbrev(date)} ${date.getUTCFullYear()}`}</b>
    </div>
  );
}

/** The Sunday with which the first week of a month begins. */
export function firstSunday(month: Time): Time {
  return month - new Date(month).getUTCDay() * dayMs;
}
