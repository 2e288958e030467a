/*
 * Shows one request for approval with a summary of what it would send, and takes the decision on
 * it. It keeps no state of its own: the reason and the request come from the caller, and each
 * press or typed letter goes back through a callback. The caller makes the server call and closes
 * the panel.
 */
import { formatDay, formatLocalDateTime } from '../../../basics/dates';
import { counted } from '../../../basics/texts';
import type { ApprovalRequest, ProgressSummary } from '../../../interchange/team/administration';
import { words } from '../../../state/terms';
import { Field, TextInput } from '../../../ui/controls/fields';
import { ToolButton } from '../../../ui/controls/tool-button';

interface ReviewProps {
  request: ApprovalRequest;
  /** The signed-in administrator has asked for it. */
  isOwn: boolean;
  /** Nobody approves what they have asked for themselves. */
  needsAnother: boolean;
  /**
   * Spaces alone count as no reason: Reject stays disabled until there is other text, except on
   * one's own request, which can be withdrawn without one.
   */
  reason: string;
  onReason: (reason: string) => void;
  /**
   * True approves and sends, false rejects.
   */
  onDecide: (approve: boolean) => void;
  onClose: () => void;
}

/** What a request would send, and the decision about it. The server has the last word, so approving is never barred here. */
export function Review({ request, isOwn, needsAnother, reason, onReason, onDecide, onClose }: ReviewProps) {
  // The hash may be absent; the empty default keeps the slice below from failing, and only the
  // ellipsis is then shown.
  const { title, summary, requestedBy, requestedAt, payloadHash = '' } = request;
  return (
    <section className="approval-review" aria-label="Review">
      <b>{title}</b>
      {summary && <p>{summaryText(summary)}</p>}
      <p className="muted">
        Asked by {requestedBy} on {formatLocalDateTime(requestedAt)}
        {request.reason && `: "${request.reason}"`}. Content fingerprint (SHA-256){' '}
        <code>{payloadHash.slice(0, 16)}…</code>; the approval sends exactly this content.
      </p>
      {isOwn && needsAnother && <p className="bad">You asked for this change: another admin must approve it.</p>}
      <Field label="Reason (required to reject)">
        <TextInput autoFocus maxLength={500} value={reason} onChange={onReason} />
      </Field>
      <div className="inline">
        <ToolButton label="Approve and send" primary onClick={() => onDecide(true)} />
        <button
          type="button"
          className="tb framed"
          disabled={reason.trim() === '' && !isOwn}
          onClick={() => onDecide(false)}
        >
          Reject
        </button>
        <ToolButton label="Close" onClick={onClose} />
      </div>
    </section>
  );
}

function summaryText(summary: ProgressSummary): string {
  const { projectCode, projectName, activities, started, finished, dataDate } = summary;
  // Without a data date the sentence simply ends after the finished count, with no dangling comma.
  const date = dataDate === undefined ? '' : `, ${words().dataDate} ${formatDay(dataDate)}`;
  return `${projectCode} ${projectName}: ${counted(activities, words().activity)}, ${started} started, ${finished} finished${date}.`;
}
