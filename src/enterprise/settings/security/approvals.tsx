/*
 * Shows the approval rule for sending progress to Primavera P6, the requests that wait under it,
 * and those already decided. The list comes from the server on mount and is read again after every
 * decision, whether that worked or failed. Opening a request fetches it by its id and hands it to
 * the review panel, whose verdict goes back to the server with the typed reason. Reading the list,
 * opening a request and deciding are separate actions that speak in one shared message line, so a
 * step that has nothing to say must return no string, or it would wipe what another has just said.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { formatLocalDateTime } from '../../../basics/dates';
import { andMore, counted } from '../../../basics/texts';
import type { ApprovalRequest, SecurityPolicy } from '../../../interchange/team/administration';
import { changedInP6Note } from '../../../interchange/team/connections';
import { words } from '../../../state/terms';
import type { Administration } from '../../../storage/administration';
import { type Choice, Select } from '../../../ui/controls/choices';
import { Field } from '../../../ui/controls/fields';
import { Grid, type GridColumn } from '../../../ui/controls/grid';
import { RowLink } from '../../../ui/controls/row-link';
import { keepingFocus } from '../../../ui/focus';
import { useAction } from '../../../ui/use-action';
import { Section } from '../pieces';
import { Review } from './review';
import { type MessageLine, speakingIn } from './use-message-line';

/**
 * The first of each pair is the value kept in the policy. The review panel's warning about one's
 * own request depends on 'two-person'.
 */
const rules: readonly Choice<SecurityPolicy['p6Approval']>[] = [
  ['admin', 'Planners ask; an admin approves (admins send at once)'],
  ['two-person', 'Everyone asks; an admin other than the requester approves'],
  ['off', 'No approval: send at once'],
];

interface ApprovalsProps {
  server: Administration;
  /**
   * Null until the policy has loaded; the rule selector is left out for that time, while the
   * requests show regardless.
   */
  policy: SecurityPolicy | null;
  onChange: (change: Partial<SecurityPolicy>) => void;
  line: MessageLine;
  onDecided: () => void;
}

/** What has to be agreed to before it goes to Primavera P6, with the requests that wait for that. */
export function Approvals({ server, policy, onChange, line, onDecided }: ApprovalsProps) {
  const [requests, reload] = useRequests(server, line);
  const [reviewed, setReviewed] = useState<ApprovalRequest | null>(null);
  // The text is kept with the id of its request, so it survives closing and reopening that
  // request, until something is typed for another.
  const [reason, setReason] = useState({ requestId: '', text: '' });
  // Opening and deciding have an action each, so that opening another request does not make a
  // running decision count as outdated and silence its message.
  const reading = speakingIn(line, useAction());
  const deciding = speakingIn(line, useAction());
  // What was typed for one request says nothing about another.
  const reasonText = reason.requestId === reviewed?.id ? reason.text : '';

  // Reads the request anew instead of showing the row from the list. If two are opened quickly,
  // only the answer to the later one is shown. The empty string clears an older message from the
  // line.
  const review = ({ id }: ApprovalRequest) =>
    reading.run(async ({ isLatest }) => {
      const request = await server.getApproval(id);
      if (isLatest()) setReviewed(request);
      return '';
    });
  // Closes the panel only if it still shows this request. When a decision on A ends after B has
  // been opened, B stays open.
  const endReview = (id: string) => keepingFocus(() => setReviewed((current) => (current?.id === id ? null : current)));
  const decide = ({ id }: ApprovalRequest, approve: boolean) => {
    // A second press must not send the same decision twice while the first is under way.
    if (deciding.busy) return;
    void deciding.run(async ({ say }) => {
      say(approve ? 'Sending progress to P6…' : 'Rejecting…');
      try {
        const { result } = await server.decideApproval(id, approve, reasonText);
        if (!approve) return 'Rejected.';
        // An answer without a result counts as 0 updated activities.
        const sent = `Approved. Sent progress for ${counted(result?.updated ?? 0, words().activity)} to P6.`;
        return [sent, ...changedInP6Note(result)].join(' ');
      } finally {
        // Runs after a failure too: the request may have been decided by somebody else, so the
        // list and the caller's data are refreshed in either case. The reload is not awaited, and
        // the message returned above, or the failure, is said after these lines.
        endReview(id);
        void reload();
        onDecided();
      }
    });
  };

  // Stays undefined until the list has arrived, so that "No requests are waiting" is not claimed
  // too early.
  const waiting = requests?.filter(({ status }) => status === 'pending');
  const decided = requests?.filter(({ status }) => status !== 'pending') ?? [];
  return (
    <Section title="Changes that need approval">
      {policy && (
        <Field label="Sending progress to Primavera P6">
          <Select value={policy.p6Approval} options={rules} onChange={(p6Approval) => onChange({ p6Approval })} />
        </Field>
      )}
      {waiting?.length === 0 && <p className="muted">No requests are waiting.</p>}
      {waiting && waiting.length > 0 && <WaitingRequests requests={waiting} onReview={review} />}
      {reviewed && (
        <Review
          key={reviewed.id}
          request={reviewed}
          isOwn={reviewed.requestedBy.toLowerCase() === server.user?.email.toLowerCase()}
          needsAnother={policy?.p6Approval === 'two-person'}
          reason={reasonText}
          onReason={(text) => setReason({ requestId: reviewed.id, text })}
          onDecide={(approve) => decide(reviewed, approve)}
          onClose={() => endReview(reviewed.id)}
        />
      )}
      {decided.length > 0 && <DecidedRequests requests={decided} />}
    </Section>
  );
}

function useRequests(server: Administration, line: MessageLine) {
  const [requests, setRequests] = useState<ApprovalRequest[] | null>(null);
  const action = speakingIn(line, useAction());
  // Returns no string, so a successful reload leaves the message of a decision standing. An answer
  // overtaken by a later reload is dropped.
  const reload = () =>
    action.run(async ({ isLatest }) => {
      const answer = await server.listApprovals();
      if (isLatest()) setRequests(answer);
    });
  const load = useEffectEvent(reload);
  useEffect(() => void load(), []);
  return [requests, reload] as const;
}

interface WaitingRequestsProps {
  requests: readonly ApprovalRequest[];
  onReview: (request: ApprovalRequest) => void;
}

function WaitingRequests({ requests, onReview }: WaitingRequestsProps) {
  const columns: GridColumn<ApprovalRequest>[] = [
    { head: 'Request', cell: ({ title }) => title },
    { head: 'Asked by', width: 220, cell: ({ requestedBy }) => requestedBy },
    { head: 'When', width: 180, cell: ({ requestedAt }) => formatLocalDateTime(requestedAt) },
    {
      head: '',
      width: 70,
      align: 'right',
      // The whole row is handed over, but only its id is used to fetch the request.
      cell: (request) => <RowLink verb="review" of={request.title} onClick={() => onReview(request)} />,
    },
  ];
  return <Grid label="Requests" columns={columns} rows={requests} keyOf={({ id }) => id} />;
}

/**
 * With 34 decided requests, the first 30 in the server's order are listed and the other 4 are only
 * counted below the table.
 */
const mostDecided = 30;

function DecidedRequests({ requests }: { requests: readonly ApprovalRequest[] }) {
  return (
    <details className="decided-requests">
      <summary>Decided requests</summary>
      <table aria-label="Decided requests">
        <tbody>
          {requests.slice(0, mostDecided).map(({ id, title, status, decidedBy, reason }) => (
            <tr key={id}>
              <td>{title}</td>
              <td>{status}</td>
              <td>{decidedBy}</td>
              <td>{reason}</td>
            </tr>
          ))}
        </tbody>
      </table>
      {requests.length > mostDecided && <p className="muted">{andMore(requests.length - mostDecided)}</p>}
    </details>
  );
}
