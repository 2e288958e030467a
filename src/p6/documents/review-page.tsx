/*
 * Shows the review log of a document and a form that adds to it. What is typed stays in local
 * state until the form is submitted; then one review is built and committed to the project, and
 * the log is drawn from the document that comes back as a prop. After a commit that succeeds only
 * the comment is cleared, so the same reviewer and decision serve for the next entry.
 */
import { type FormEvent, useState } from 'react';
import { formatLocalDateTime } from '../../basics/dates';
import { commitSchedule } from '../../commands/commit-schedule';
import { recordDocumentReview, reviewDecisions } from '../../core/edits/documents';
import type { DocumentReview, RegisterRow } from '../../core/schedule/schedule';
import { DisplayListHead } from '../../panes/dialog/display-list-head';
import { plainChoices } from '../../ui/controls/choice-lists';
import { Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Field, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';

const decisionChoices = plainChoices(reviewDecisions);

const columns: readonly GridColumn<DocumentReview>[] = [
  { head: 'Date', width: 170, cell: ({ at }) => formatLocalDateTime(at) },
  { head: 'Reviewer', width: 110, cell: ({ by }) => by },
  { head: 'Decision', width: 120, cell: ({ decision }) => decision },
  { head: 'Comment', cell: ({ comment }) => comment },
];

/** The reviews of a document, and a form that records another. */
export function ReviewPage({ document }: { document: RegisterRow }) {
  const [reviewer, setReviewer] = useState('');
  // Starts at the first decision, so the form can be submitted without choosing and a review does
  // not lack one.
  const [decision, setDecision] = useState<string>(reviewDecisions[0]);
  const [comment, setComment] = useState('');
  // Undefined without a reviewer and empty for a blank one. Both are falsy, which the fallbacks
  // below rely on.
  const usualReviewer = document.values.Reviewer?.trim();
  const record = (event: FormEvent) => {
    event.preventDefault();
    // With || a blank text falls through as well, which ?? would let pass. Two spaces typed on a
    // document whose reviewer is "Kim" give "Kim"; with neither name the review is signed
    // "Reviewer".
    const by = reviewer.trim() || usualReviewer || 'Reviewer';
    // The time is taken at submitting, as UTC text in ISO form, and the log formats it for
    // display. An empty comment is accepted.
    const review = { at: new Date().toISOString(), by, decision, comment: comment.trim() };
    // If the commit returns false the comment stays in its box, so nothing typed is lost.
    if (commitSchedule((project) => recordDocumentReview(project, document.id, review), 'Review document')) {
      setComment('');
    }
  };
  // The log shows the last recorded review at the top. toReversed makes a copy, whereas reverse
  // would turn round the array inside the project itself.
  return (
    <>
      <div>
        <DisplayListHead>Review log</DisplayListHead>
        <Grid
          label="Review log"
          columns={columns}
          rows={(document.reviews ?? []).toReversed()}
          empty={noneYet('reviews', 'Record the first one below.')}
          height={170}
          isLog
        />
      </div>
      <form className="stack" onSubmit={record}>
        <div className="halves">
          <Field label="Reviewer">
            <TextInput placeholder={usualReviewer || 'Name'} value={reviewer} onChange={setReviewer} />
          </Field>
          <Field label="Decision">
            <Select value={decision} options={decisionChoices} onChange={setDecision} />
          </Field>
        </div>
        <Field label="Comment">
          <textarea rows={2} value={comment} onChange={({ target }) => setComment(target.value)} />
        </Field>
        <div className="inline">
          <button type="submit" className="tb framed">
            Record review
          </button>
          <small className="muted">The decision becomes the document's Status.</small>
        </div>
      </form>
    </>
  );
}
