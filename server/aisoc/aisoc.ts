/*
 * Lets administrators read and save the forwarding settings, try them with one event, and send
 * waiting entries at once. Saving and testing first go through `sentSettings`, which checks the
 * body and falls back on the stored token. The token is stored sealed, and an answer carries it
 * only as an empty text.
 */
import { isDeepStrictEqual } from 'node:util';
import { z } from 'zod';
import { messageOf } from '../../src/basics/errors';
import { webPageAt } from '../../src/basics/web-address';
import type { AisocSettings } from '../../src/interchange/team/administration';
import { record, recordAlone } from '../audit/audit-log';
import { writeSetting } from '../database/stored-settings';
import { aPlainText, bodyOf } from '../http/body';
import type { Route, SignedInCall } from '../http/route';
import { Refusal } from '../refusal';
import { beginWithNext, deliver, deliveryStatus } from './delivery';
import { sendEvents } from './events';
import { type Forwarding, forwardingOf, tokenDestination } from './forwarding';

/** Handing the audit log on to a security operations center. */
export const aisocRoutes: Route[] = [
  { method: 'GET', path: '/aisoc', access: 'admin', answer: getSettings },
  { method: 'PUT', path: '/aisoc', access: 'admin', answer: saveSettings },
  { method: 'POST', path: '/aisoc/test', access: 'admin', answer: sendTestEvent },
  { method: 'POST', path: '/aisoc/flush', access: 'admin', answer: sendWaitingNow },
];

const anAddress = aPlainText
  .trim()
  .max(2000)
  .refine(
    (text) => text === '' || webPageAt(text)?.username === '',
    'must begin with https:// or http://, then the host',
  );

const aHeaderValue = z
  .string()
  .trim()
  .max(5000)
  .regex(/^[\x21-\x7e]*$/, 'must not hold blanks or accented letters');

const someSettings: z.ZodType<Forwarding> = z.object({
  enabled: z.boolean(),
  consoleUrl: anAddress,
  ingestUrl: anAddress.refine(
    (text) => !text.includes('?'),
    'must end before the "?": the token has a field of its own',
  ),
  token: aHeaderValue,
  tenantId: aHeaderValue,
  forward: z.enum(['security', 'all']),
  connectorId: aPlainText.trim().max(200),
});

async function getSettings(call: SignedInCall): Promise<AisocSettings> {
  const forwarding = await forwardingOf(call);
  // `token` must come after the spread, or the opened token would go out with the answer.
  return { ...forwarding, token: '', status: await deliveryStatus(call.database, forwarding) };
}

async function saveSettings(call: SignedInCall): Promise<void> {
  const { database, vault, account } = call;
  const sent = await sentSettings(call);
  const before = await forwardingOf(call);
  const { token, ...settings } = sent;
  if (settings.enabled && !(settings.ingestUrl && token)) {
    throw new Refusal(400, 'AiSOC needs an ingest address and a push token before events can be sent.');
  }
  // The seal is bound to the origin and the tenant, so `forwardingOf` must pass the same values to
  // open it. An empty token stays empty and is not sealed.
  const sealedToken = token && vault.seal(token, ...tokenDestination(settings));
  await database.transaction(async (sql) => {
    await writeSetting(sql, 'aisoc', { ...settings, sealedToken });
    // Only switching on moves the start; a save while it is on keeps what waits. This comes before
    // `record`: with 40 as the newest entry, sending starts after 40, and this very change, entry
    // 41, is sent.
    if (settings.enabled && !before.enabled) await beginWithNext(sql);
    const target = settings.ingestUrl;
    await record(sql, vault, { actor: account.email, action: 'settings.aisoc', target, detail: settings });
  });
}

async function sendTestEvent(call: SignedInCall): Promise<{ message: string }> {
  const { database, vault, account } = call;
  const forwarding = await sentSettings(call);
  if (!forwarding.ingestUrl) throw new Refusal(400, 'Enter the ingest address of AiSOC first.');
  const event = { seq: 0, at: new Date(), action: 'aisoc.test', actor: account.email, target: '', detail: '{}' };
  // The random hash gives each test an `external_id` of its own, although `seq` is always 0.
  await sendEvents(forwarding, [{ ...event, hash: crypto.randomUUID() }]).catch((error) => {
    throw new Refusal(502, `${messageOf(error)}.`);
  });
  const target = forwarding.ingestUrl;
  await recordAlone(database, vault, { actor: account.email, action: 'aisoc.test', target });
  return { message: 'AiSOC has taken the test event.' };
}

/**
 * A failed delivery does not throw here: `deliver` stores it, and the status read afterwards tells
 * it. 'now' skips the pause after a failure, but not the claim of another server.
 */
async function sendWaitingNow(call: SignedInCall) {
  await deliver(call, 'now');
  const { queued = 0, lastError } = await deliveryStatus(call.database, await forwardingOf(call));
  return { queued, lastError };
}

/** What was sent, with the stored token when none was typed. */
async function sentSettings(call: SignedInCall): Promise<Forwarding> {
  const sent = await bodyOf(call.request, someSettings);
  if (sent.token) return sent;
  const stored = await forwardingOf(call);
  // Another path on the same origin keeps the token. Without this check, the stored one would be
  // sent to whatever host was typed.
  if (stored.token && !isDeepStrictEqual(tokenDestination(sent), tokenDestination(stored))) {
    throw new Refusal(400, 'Enter the push token again: it was saved for another ingest address or tenant.');
  }
  return { ...sent, token: stored.token };
}
