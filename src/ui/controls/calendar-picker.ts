import { parseDateText } from '../../basics/dates';
import { type Time, timeToDateInput, toDateTimeInput } from '../../basics/time';

interface Choice {
  value: Time | null;
  hasTime?: boolean;
  /** Null is what its "Clear" means. */
  take: (time: Time | null) => void;
}

/** Opens the browser's calendar at a control, until this is left. False where the browser has none: a day can still be typed. */
export function openCalendar(field: HTMLElement, { value, hasTime, take }: Choice): boolean {
  const picker = document.createElement('input');
  picker.type = hasTime ? 'datetime-local' : 'date';
  picker.value = hasTime ? toDateTimeInput(value) : timeToDateInput(value);
  picker.tabIndex = -1;
  picker.ariaHidden = 'true';
  const { left, top, width, height } = field.getBoundingClientRect();
  const place = { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` };
  Object.assign(picker.style, { ...place, position: 'fixed', opacity: '0', pointerEvents: 'none' });
  // Arrow keys pass over days that nobody means. Beside hours, the calendar stays open, and its field shows each choice.
  picker.addEventListener(hasTime ? 'input' : 'change', () => {
    const time = parseDateText(picker.value);
    if (time !== null || picker.value === '') take(time);
  });
  field.addEventListener('blur', () => picker.remove(), { once: true });
  (field.closest('dialog') ?? document.body).append(picker);
  // Without a place on the page yet, the calendar would open in the corner of the window.
  picker.getBoundingClientRect();
  try {
    picker.showPicker();
    return true;
  } catch {
    picker.remove();
    return false;
  }
}
