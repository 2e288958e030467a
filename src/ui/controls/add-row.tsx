import { Plus } from 'lucide-react';
import type { ReactNode } from 'react';

interface AddRowProps {
  /** The text of its button. */
  action: string;
  /** The tooltip of the button, such as why it is disabled. */
  hint?: string | undefined;
  canAdd: boolean;
  onAdd: () => void;
  /** Nothing has been typed: undo then belongs to the project. */
  isEmpty?: boolean;
  /** "inline" for short fields, "field-row" for those that take the room beside the button. */
  className: string;
  children: ReactNode;
}

/** The fields of something new with the button that adds it, as Enter does. Its first field then waits for the next one. */
export function AddRow({ action, hint, canAdd, onAdd, isEmpty, className, children }: AddRowProps) {
  return (
    <form
      className={className}
      data-live={isEmpty || undefined}
      onSubmit={(event) => {
        event.preventDefault();
        if (canAdd) onAdd();
        event.currentTarget.querySelector('input')?.focus();
      }}
    >
      {children}
      <button type="submit" className="tb framed" title={hint} disabled={!canAdd}>
        <Plus size={14} aria-hidden />
        {action}
      </button>
    </form>
  );
}
