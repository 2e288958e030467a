/*
 * Keeps the P6 connections in the setting `p6` and answers the routes that list, save and test
 * them. A password or token is sealed in the vault with the destination it goes to, and is opened
 * with that same destination. `sealed` turns what a client sends into the stored form, and
 * `opened` turns the stored form back into a usable connection. Both get the destination from
 * `destinationOf`, so a change there affects secrets that are already stored. Listing sends blanks
 * in place of secrets, and a blank that comes back on saving leaves the stored secret as it is.
 */
import { isDeepStrictEqual } from 'node:util';
import { z } from 'zod';
import { webPageAt } from '../../src/basics/web-address';
import type { ConnectionCheck, P6Connection } from '../../src/interchange/team/connections';
import { record } from '../audit/audit-log';
import type { Sql } from '../database/database';
import { readSetting, writeSetting } from '../database/stored-settings';
import { anId, bodyOf } from '../http/body';
import type { Call, Route, SignedInCall } from '../http/route';
import { Refusal } from '../refusal';
import type { Vault } from '../secrets/vault';
import type { Services } from '../services';

/**
 * The test route asks for no more than a viewer, because `testConnection` decides by the role
 * which details are tested.
 */
export const p6ConnectionRoutes: Route[] = [
  { method: 'GET', path: '/settings/p6', access: 'viewer', answer: listConnections },
  { method: 'PUT', path: '/settings/p6', access: 'admin', answer: saveConnections },
  { method: 'POST', path: '/p6/test', access: 'viewer', answer: testConnection },
];

/** A connection as it is kept: what it signs in with is sealed for where it goes. */
interface StoredConnection extends Omit<P6Connection, 'password' | 'token'> {
  /**
   * Absent while no password or token has been typed, and for a kind that signs in with neither.
   */
  secret?: string;
}

/** An address without the account that some write into it, since the whole team can read it. */
const anAddress = z
  .string()
  .trim()
  .transform((text) => text.replace(/^(https?:\/\/)?[^/?#]*@/i, '$1'));

/**
 * Zod drops keys that are not named here, so a `secret` in the request never reaches the stored
 * form. Port 0 passes and later counts as no port.
 */
const aConnection: z.ZodType<P6Connection> = z.object({
  id: anId,
  name: z.string(),
  kind: z.enum(['eppm', 'p6-sqlserver', 'p6-oracle', 'p6-sqlite']),
  auth: z.enum(['session', 'bearer']).exactOptional(),
  url: anAddress.exactOptional(),
  database: z.string().exactOptional(),
  user: z.string().exactOptional(),
  password: z.string().exactOptional(),
  token: z.string().exactOptional(),
  caCert: z.string().exactOptional(),
  host: z.string().exactOptional(),
  port: z.int().min(0).max(65535).exactOptional(),
  service: z.string().exactOptional(),
  schema: z.string().exactOptional(),
  file: z.string().exactOptional(),
});

/** A connection with its password or token, for whatever reaches P6 through it. */
export async function connectionOf({ database, vault }: Services, id: string): Promise<P6Connection> {
  const stored = (await readConnections(database)).find((connection) => connection.id === id);
  if (!stored) {
    throw new Refusal(404, 'This P6 connection is no longer on the server. Import the project through another one.');
  }
  return opened(vault, stored);
}

async function listConnections({ database }: Call): Promise<P6Connection[]> {
  // Taking `secret` out of the spread keeps even the sealed text from the clients.
  return (await readConnections(database)).map(({ secret, ...connection }) => ({
    ...connection,
    password: '',
    token: '',
  }));
}

async function saveConnections({ database, vault, request, account }: SignedInCall): Promise<void> {
  const sent = await bodyOf(request, z.array(aConnection));
  await database.transaction(async (sql) => {
    const before = new Map((await readConnections(sql)).map((connection) => [connection.id, connection]));
    // The sent list replaces the stored one, so a connection that is left out is removed. If
    // `sealed` refuses one connection, it throws before the write and none of the list is saved.
    const after = sent.map((connection) => sealed(vault, connection, before.get(connection.id)));
    await writeSetting(sql, 'p6', after);

    const kept = new Set(after.map(({ id }) => id));
    const namesOf = (connections: StoredConnection[]) => connections.map(({ name }) => name).join(', ');
    // With a and b stored and b and c sent, c is added, a is removed, and b is changed if any
    // field differs, its sealed secret included. The audit entry gets names, never values.
    const changes = {
      added: namesOf(after.filter(({ id }) => !before.has(id))),
      changed: namesOf(after.filter((now) => before.has(now.id) && !isDeepStrictEqual(now, before.get(now.id)))),
      removed: namesOf([...before.values()].filter(({ id }) => !kept.has(id))),
    };
    // A group without names is an empty string and is left out. A list that was merely reordered
    // is still recorded, with an empty detail.
    const detail = Object.fromEntries(Object.entries(changes).filter(([, names]) => names));
    await record(sql, vault, { actor: account.email, action: 'settings.p6', detail });
  });
}

async function testConnection({ request, account, ...services }: SignedInCall): Promise<ConnectionCheck> {
  // The body must hold a whole connection for every role, although for anyone but an admin just
  // its id is used.
  const { connection } = await bodyOf(request, z.object({ connection: aConnection }));
  // Others could have the stored password sent to a host of their own.
  if (account.role !== 'admin') return services.heavyWork('p6Check', await connectionOf(services, connection.id));
  const { database, vault } = services;
  // An admin can test edits before saving them. Sealing and opening again applies the rules of
  // saving: a typed password is used, and a blank one falls back on the stored one if the
  // destination is the same.
  const stored = (await readConnections(database)).find(({ id }) => id === connection.id);
  return services.heavyWork('p6Check', opened(vault, sealed(vault, connection, stored)));
}

async function readConnections(sql: Sql): Promise<StoredConnection[]> {
  return (await readSetting<StoredConnection[]>(sql, 'p6')) ?? [];
}

/** Takes the secret that was typed. Without one, that of the stored connection stays, if it still goes to the same place. */
function sealed(vault: Vault, sent: P6Connection, before: StoredConnection | undefined): StoredConnection {
  // Both secret fields are taken out whatever the kind, so a token typed for a connection that
  // signs in with a password is not kept in clear text.
  const { password, token, ...connection } = sent;
  const field = secretFieldOf(sent);
  if (!field) return connection;
  const destination = destinationOf(sent);
  const typed = sent[field];
  if (typed) return { ...connection, secret: vault.seal(typed, ...destination) };
  if (!before?.secret) return connection;
  // Without this check, a changed host would carry the old secret over to a place that it was not
  // typed for.
  if (!isDeepStrictEqual(destination, destinationOf(before))) throw mustBeTypedAgain(sent);
  return { ...connection, secret: before.secret };
}

function opened(vault: Vault, { secret, ...connection }: StoredConnection): P6Connection {
  const field = secretFieldOf(connection);
  if (!field || !secret) return connection;
  // The destination has to be the same strings in the same order as in `sealed`. A null is
  // answered by asking for the secret again.
  const value = vault.open(secret, ...destinationOf(connection));
  if (value === null) throw mustBeTypedAgain(connection);
  return { ...connection, [field]: value };
}

/**
 * Both callers return early when there is no secret field, so `field` is not null in the message.
 */
function mustBeTypedAgain(connection: P6Connection): Refusal {
  const field = secretFieldOf(connection);
  const reason = 'The server keeps it only for the address and user that it was saved with.';
  return new Refusal(400, `Type the ${field} of the P6 connection "${connection.name}" again. ${reason}`);
}

/** What a connection signs in with; nothing opens a file. */
function secretFieldOf({ kind, auth }: P6Connection): 'password' | 'token' | null {
  if (kind === 'p6-sqlite') return null;
  return kind === 'eppm' && auth === 'bearer' ? 'token' : 'password';
}

/** The host and the account that a secret is for. */
function destinationOf(connection: P6Connection): string[] {
  // Host "db1" with port 1521 gives "db1:1521", while port 0 and a missing port both give "db1:".
  // Entering the usual port where none stood is therefore a new destination, and the password must
  // be typed again.
  const { kind, url = '', host = '', port, user = '' } = connection;
  const place = kind === 'eppm' ? (webPageAt(url)?.origin ?? url) : `${host}:${port || ''}`;
  return [kind, secretFieldOf(connection) ?? '', place, user];
}
