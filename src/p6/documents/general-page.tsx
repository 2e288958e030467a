/*
 * Draws the form for a document's own fields and writes each change straight to the project store,
 * with no draft to confirm. Every control ends in one edit function, which names the changed field
 * and hands the store a function from the old row to the new one. The controls show the document
 * they are given, not a copy, so they follow the store.
 */
import { dateInputToDay, timeToDateInput } from '../../basics/time';
import { documentStatuses, isDeliverable, publicLocation } from '../../core/edits/documents';
import type { RegisterRow } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { CheckBox, type Choice, Select } from '../../ui/controls/choices';
import { DateInput, Field, TextInput } from '../../ui/controls/fields';

/**
 * The empty entry comes first so that a document without a status has an option to match, and so
 * that a status can be taken away again.
 */
export const documentStatusChoices: readonly Choice<string>[] = ['', ...documentStatuses].map((status) => [
  status,
  status,
]);

/** What a document is and where it lies. Every field is taken as it is typed. */
export function GeneralPage({ document }: { document: RegisterRow }) {
  const { id, values, description } = document;
  // The change works on the row it is handed and not on the one drawn here, so it should build
  // only on its argument.
  const edit = (field: string, change: (row: RegisterRow) => RegisterRow) =>
    projectStore.getState().editRegisterRow('documents', id, `Document ${field}`, change);
  // Takes the column first and gives back the handler for its text. Typing "B" under Version
  // writes Version: 'B' beside the other values, with the label "Document Version". An emptied
  // value stays in the row as an empty string.
  const editValue = (column: string) => (text: string) =>
    edit(column, (row) => ({ ...row, values: { ...row.values, [column]: text } }));
  // Unlike a value, an emptied description is dropped from the row altogether; _old exists only to
  // leave the former text out of the rest.
  const editDescription = (text: string) =>
    edit('description', ({ description: _old, ...row }) => (text === '' ? row : { ...row, description: text }));

  // Two fields are converted on their way: the revision date is stored as text but edited as a
  // day, and the tick for a deliverable is stored as 'Yes' or an empty string.
  return (
    <>
      <div className="halves">
        {['Title', 'Reference No.', 'Version', 'Category', 'Author', 'Reviewer'].map((column) => (
          <Field key={column} label={column}>
            <TextInput
              data-autofocus={column === 'Title' || undefined}
              value={values[column] ?? ''}
              onChange={editValue(column)}
            />
          </Field>
        ))}
        <Field label="Status">
          <Select value={values.Status ?? ''} options={documentStatusChoices} onChange={editValue('Status')} />
        </Field>
        <Field label="Revision Date">
          <DateInput
            title="Revision Date"
            value={dateInputToDay(values['Revision Date'] ?? '')}
            onChange={(day) => editValue('Revision Date')(timeToDateInput(day))}
          />
        </Field>
        <Field label="Public Location (URL)">
          <TextInput placeholder="https://…" value={publicLocation(document)} onChange={editValue('Public Location')} />
        </Field>
        <Field label="Private Location">
          <TextInput
            placeholder="\\server\share\… or a folder path"
            value={values['Private Location'] ?? ''}
            onChange={editValue('Private Location')}
          />
        </Field>
      </div>
      <CheckBox
        label="Deliverable (a work product the project hands over)"
        checked={isDeliverable(document)}
        onChange={(isHandedOver) => editValue('Deliverable')(isHandedOver ? 'Yes' : '')}
      />
      <Field label="Description">
        <textarea rows={4} value={description ?? ''} onChange={({ target }) => editDescription(target.value)} />
      </Field>
    </>
  );
}
