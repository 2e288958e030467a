/*
 * Opens and draws the window that edits one document, with three tabs and a column of side
 * buttons. The dialog store is told only which dialog to open, so the id of the document travels
 * in a module variable, which has to be set before the store is called. The window takes the id
 * once and then looks the row up in each schedule it is given, so the tabs show edits as they are
 * made.
 */
import { useState } from 'react';
import { focusedActivity } from '../../commands/activities/selection';
import { commitSchedule } from '../../commands/commit-schedule';
import { assignDocument, documentActivityIds, documentPage, documentTitle } from '../../core/edits/documents';
import type { RegisterRow, Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { openWebPage } from '../../platform/address';
import { closeP6Dialog, p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { DetailTabs } from '../../ui/controls/tabs';
import { showInDialog } from '../../ui/dialogs/dialog';
import { AssignmentsPage } from './assignments-page';
import { GeneralPage } from './general-page';
import { ReviewPage } from './review-page';

/** The document that the window is to show. */
let documentWindowTarget: string | null = null;

export function openDocumentWindow(documentId: string): void {
  documentWindowTarget = documentId;
  p6UiStore.getState().open('documentDetail');
}

/** Edits one document: what it is, what it belongs to and how it was reviewed. */
export function DocumentWindow({ schedule }: { schedule: Schedule }) {
  // State takes its first value at mounting only. A later change of the module variable does not
  // turn a window that is already mounted to another document.
  const [id] = useState(documentWindowTarget);
  const document = schedule.registers?.documents?.find((one) => one.id === id);
  // Covers both a target that was never set and a document that has left the register while the
  // window is open.
  if (!document) return null;
  return (
    <P6DialogFrame
      title={`Work Product / Document – ${documentTitle(document)}`}
      width={820}
      help="documents"
      foot={<SideButtons document={document} />}
    >
      <DetailTabs
        tabs={[
          ['General', <GeneralPage key="general" document={document} />],
          ['Assignments', <AssignmentsPage key="assignments" schedule={schedule} document={document} />],
          ['Review', <ReviewPage key="review" document={document} />],
        ]}
      />
    </P6DialogFrame>
  );
}

function SideButtons({ document }: { document: RegisterRow }) {
  const activity = projectStore.useValue(focusedActivity);
  // Off without a focused activity, and also when the document belongs to that activity already,
  // so it cannot be assigned to the same one twice from here.
  const isAssignable = activity && !documentActivityIds(document).includes(activity.id);
  const assign = () => {
    if (!activity) return;
    const change = (project: Schedule) => assignDocument(project, document.id, { activityId: activity.id });
    // The message depends on the result of the commit, so a change that was not made is not
    // reported as done.
    if (commitSchedule(change, 'Assign document')) showInDialog(`Assigned to ${activity.code}.`, 'done');
  };
  // Without a page to open, the last button is left out rather than disabled.
  const page = documentPage(document);
  return (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideGap />
      <SideButton label="Assign Activity" kind="add" disabled={!isAssignable} onClick={assign} />
      {page && <SideButton label="Open Document" kind="run" onClick={() => openWebPage(page)} />}
    </>
  );
}
