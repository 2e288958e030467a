import type { Span } from '../../core/calendar/calendar';
import { formatWorkingSpans, parseWorkingHours } from '../../core/calendar/working-hours';
import { TextInput, useDraft } from '../../ui/controls/fields';

interface WorkingHoursInputProps {
  title: string;
  spans: Span[];
  onChange: (spans: Span[]) => void;
}

/** The working time of a day as a text. One that cannot be read stays in the field, marked, and changes nothing. */
export function WorkingHoursInput({ title, spans, onChange }: WorkingHoursInputProps) {
  const [draft, setDraft] = useDraft(spans);
  const type = (text: string) => {
    setDraft(text);
    const typed = parseWorkingHours(text);
    if (typed) onChange(typed);
  };
  const isBad = draft !== null && parseWorkingHours(draft) === null;
  return (
    <TextInput
      title={title}
      placeholder="non-working"
      className={isBad ? 'bad' : undefined}
      aria-invalid={isBad}
      value={draft ?? formatWorkingSpans(spans)}
      onChange={type}
    />
  );
}
