import { useContext } from 'react';
import { priorityFrom } from '../../core/edits/project-details';
import { parseNumber } from '../../core/schedule/typed-text';
import { useDraft } from '../../ui/controls/fields';
import { OnPaper } from '../../ui/use-printing';

interface PriorityFieldProps {
  code: string;
  priority: number;
  isStop: boolean;
  /** Tells whether the new priority has been stored. */
  onChange: (priority: number) => Promise<boolean>;
}

/**
 * The strategic priority of a stored project. It is taken when the field is left, which Enter does too; Escape leaves it
 * as it was.
 */
export function PriorityField({ code, priority, isStop, onChange }: PriorityFieldProps) {
  // The new one stands here until the project has been read again.
  const [draft, setDraft] = useDraft(priority);
  const take = (typed: string) => {
    const next = priorityFrom(parseNumber(typed) ?? 0);
    setDraft(next === priority ? null : String(next));
    if (next !== priority) void onChange(next).then((isStored) => isStored || setDraft(null));
  };
  if (useContext(OnPaper)) return priority;
  return (
    // As a form it has an undo of its own: nothing is written while it is typed.
    <form
      className="projects-priority"
      onSubmit={(event) => {
        event.preventDefault();
        event.currentTarget.closest('tr')?.focus();
      }}
    >
      <input
        aria-label={`Strategic priority of ${code}`}
        inputMode="numeric"
        tabIndex={isStop ? 0 : -1}
        value={draft ?? priority}
        onChange={({ target }) => setDraft(target.value)}
        onBlur={({ target }) => draft !== null && take(target.value)}
        onKeyDown={(event) => {
          if (event.key !== 'Escape' || draft === null) return;
          event.stopPropagation();
          setDraft(null);
        }}
        onClick={(event) => event.stopPropagation()}
      />
    </form>
  );
}
