import { counted } from '../../src/basics/texts';
import { stripTrailingSlashes } from '../../src/basics/web-address';
import { type AuditAction, auditActionLabels } from '../../src/interchange/team/audit';
import type { StoredEntry } from '../audit/audit-log';
import { codeOf, reasonOf } from '../log';
import type { Forwarding } from './forwarding';

const patienceSeconds = 20;

/** Sends entries as one batch. Tells how many AiSOC has rejected, null for none, and throws a sentence when it took none. */
export async function sendEvents(forwarding: Forwarding, entries: readonly StoredEntry[]): Promise<string | null> {
  const { ingestUrl, token, tenantId, connectorId } = forwarding;
  if (!token) throw new Error('The push token of AiSOC is missing: enter it in Settings');
  const response = await fetch(batchAddress(ingestUrl), {
    method: 'POST',
    headers: {
      Authorization: `Bearer ${token}`,
      'Content-Type': 'application/json',
      ...(tenantId && { 'X-Tenant-ID': tenantId }),
    },
    body: JSON.stringify({
      connector_id: connectorId,
      connector_type: 'vantrel',
      source_format: 'json',
      events: entries.map(eventOf),
    }),
    // The token is for this address alone.
    redirect: 'manual',
    signal: AbortSignal.timeout(patienceSeconds * 1000),
  }).catch((error) => {
    throw new Error(`AiSOC does not answer at ${ingestUrl} (${reasonOfNetwork(error)})`);
  });
  const answer = Object(await response.json().catch(() => null));
  const reason = typeof answer.error === 'string' ? `: ${answer.error.replaceAll(token, '…').slice(0, 300)}` : '';
  if (response.status === 401 || response.status === 403) {
    throw new Error(`AiSOC refuses the push token or the tenant ID (${response.status})${reason}`);
  }
  if (!response.ok || typeof answer.accepted !== 'number') {
    throw new Error(`AiSOC cannot take events at this address (${response.status})${reason}`);
  }
  if (!(answer.rejected > 0)) return null;
  const rejection = `AiSOC rejected ${answer.rejected} of ${counted(entries.length, 'event')}`;
  // When it takes none, its settings are wrong, and all wait. A single event must not hold up the others for ever.
  if (answer.accepted === 0) throw new Error(rejection);
  return rejection;
}

/** The console shows this address with its path or without. */
export function batchAddress(ingestUrl: string): string {
  const base = stripTrailingSlashes(ingestUrl).replace(/v1\/ingest(\/batch)?$/, '');
  return `${stripTrailingSlashes(base)}/v1/ingest/batch`;
}

/** An entry in AiSOC's words. With a source and the raw event, it is taken whatever connectors AiSOC knows. */
function eventOf({ seq, at, actor, action, target, detail, hash }: StoredEntry) {
  const what = auditActionLabels[action as AuditAction] ?? action;
  return {
    source: 'vantrel-4d',
    external_id: `vantrel-${seq}-${hash.slice(0, 16)}`,
    title: target ? `${what}: ${target}` : what,
    description: `${what} by ${actor}`,
    severity: severityOf(action),
    created_at: at.toISOString(),
    actor,
    raw_event: { seq, at: at.toISOString(), actor, action, target, detail: JSON.parse(detail) },
  };
}

function severityOf(action: string): 'info' | 'low' | 'medium' | 'critical' {
  if (/broken|tampered/.test(action)) return 'critical';
  if (/failed|locked|reject/.test(action)) return 'medium';
  return /^(user|security|settings|setup)\./.test(action) ? 'low' : 'info';
}

/** `fetch` hides the reason for a failure of the network behind "fetch failed". */
function reasonOfNetwork(error: unknown): string {
  const { name, cause } = Object(error);
  return name === 'TimeoutError'
    ? `no answer in ${patienceSeconds} seconds`
    : (codeOf(cause) ?? reasonOf(cause ?? error));
}
