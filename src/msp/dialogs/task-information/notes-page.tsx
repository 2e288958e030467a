import { mspUiStore } from '../../../state/msp-ui-store';
import type { PageProps } from './page';

export function NotesPage({ form, change }: PageProps) {
  // Somebody who asks for the notes wants to type into them.
  const isAskedFor = mspUiStore.getState().dialogTab === 'notes';
  return (
    <textarea
      className="task-notes"
      aria-label="Notes"
      data-autofocus={isAskedFor || undefined}
      value={form.notes}
      onChange={({ target }) => change({ notes: target.value })}
    />
  );
}
