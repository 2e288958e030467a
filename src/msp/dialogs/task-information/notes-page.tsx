/*
 * Edits the notes as plain text, passing the whole text up at each change.
 */
import type { PageProps } from './page';

export function NotesPage({ form, change }: PageProps) {
  return (
    <textarea
      className="task-notes"
      aria-label="Notes"
      value={form.notes}
      onChange={({ target }) => change({ notes: target.value })}
    />
  );
}
