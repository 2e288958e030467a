/*
 * Supplies the cells of the documents register that need more than a text field, looked up by
 * column title, and the button that leads to a document's own window. The editing cells keep no
 * state: they show the row they are given and write through edit, which changes one column of one
 * row in the schedule. A title that is not in the map gets the plain text cell from the code that
 * builds the columns.
 */
import { SquareArrowOutUpRight } from 'lucide-react';
import type { ReactElement } from 'react';
import { counted } from '../../basics/texts';
import { dateInputToDay, timeToDateInput } from '../../basics/time';
import { commitTyping } from '../../commands/commit-schedule';
import {
  documentActivityIds,
  documentPage,
  documentTitle,
  isDeliverable,
  publicLocation,
} from '../../core/edits/documents';
import { changeRegisterRow, withRegisterText } from '../../core/edits/registers';
import type { RegisterRow } from '../../core/schedule/schedule';
import { openWebPage } from '../../platform/address';
import { CheckBox, Select } from '../../ui/controls/choices';
import { DateInput, TextInput } from '../../ui/controls/fields';
import { IconButton } from '../../ui/controls/icon-button';
import { openDocumentWindow } from '../documents/document-window';
import { documentStatusChoices } from '../documents/general-page';

interface DocumentProps {
  document: RegisterRow;
}

/** The cells of documents that are more than a text, by the title of their column. */
export const documentCells: Readonly<Record<string, (props: DocumentProps) => ReactElement>> = {
  Status: ({ document }) => (
    <Select
      isOneOfMany
      title={`Status of ${documentTitle(document)}`}
      value={document.values.Status ?? ''}
      options={documentStatusChoices}
      onChange={(status) => edit(document, 'Status', status, 'status')}
    />
  ),
  // Register values are texts, so a tick is written as "Yes" and an unticked box as an empty text.
  Deliverable: ({ document }) => (
    <CheckBox
      isBare
      label={`Deliverable of ${documentTitle(document)}`}
      checked={isDeliverable(document)}
      onChange={(isHandedOver) => edit(document, 'Deliverable', isHandedOver ? 'Yes' : '', 'deliverable')}
    />
  ),
  'Revision Date': ({ document }) => (
    <DateInput
      title={`Revision Date of ${documentTitle(document)}`}
      value={dateInputToDay(document.values['Revision Date'] ?? '')}
      onChange={(day) => edit(document, 'Revision Date', timeToDateInput(day), 'date')}
    />
  ),
  'Public Location': ({ document }) => {
    // The button to open the location appears only when documentPage gives a page for it. The text
    // itself can be edited either way.
    const page = documentPage(document);
    return (
      <div className="inline">
        <TextInput
          title={publicLocation(document)}
          aria-label={`Public Location of ${documentTitle(document)}`}
          value={publicLocation(document)}
          onChange={(location) => edit(document, 'Public Location', location, 'location')}
        />
        {page && <IconButton icon={SquareArrowOutUpRight} title="Open" onClick={() => openWebPage(page)} />}
      </div>
    );
  },
};

/**
 * The row is found again by its id in the schedule being changed, so the edit builds on that row
 * and not on the one that was drawn.
 */
function edit({ id }: RegisterRow, column: string, text: string, field: string): void {
  // The short label is the same for all documents, while the longer one adds the id and so tells
  // rows apart: the status of row d7 gives "Document status" and "Document status d7".
  const label = `Document ${field}`;
  commitTyping(
    (schedule) => changeRegisterRow(schedule, 'documents', id, (document) => withRegisterText(document, column, text)),
    label,
    `${label} ${id}`,
  );
}

/** Tells how much a document is assigned to and how often it was reviewed, and leads to both. */
export function DocumentLink({ document }: DocumentProps) {
  // Both links and reviews may be missing from a row, which counts as none.
  const { links, reviews = [] } = document;
  const activities = documentActivityIds(document).length;
  const elements = links?.wbs?.length ?? 0;
  // A part with nothing to count is false and is filtered out below. Three activities and two WBS
  // elements give "3 act, 2 WBS", and elements alone give "0 act, 2 WBS". With neither these nor
  // reviews the text is empty, and the button offers the details instead.
  const assigned = activities + elements > 0 && `${activities} act${elements > 0 ? `, ${elements} WBS` : ''}`;
  const reviewed = reviews.length > 0 && counted(reviews.length, 'review');
  const text = [assigned, reviewed].filter(Boolean).join(' · ');
  return (
    <button type="button" className={text ? 'link' : 'link offer'} onClick={() => openDocumentWindow(document.id)}>
      {text || 'Details…'}
    </button>
  );
}
