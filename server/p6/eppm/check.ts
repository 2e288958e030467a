/*
 * Tests a connection to P6 EPPM step by step, from the network through the sign-in to the
 * privileges of the user. Each step returns a sentence, returns a warning with a hint, or throws.
 * The steps share one session and the list of projects, so their order matters: what follows the
 * sign-in uses what it and the projects step have stored. The session is signed out at the end,
 * however the steps went.
 */
import { once } from 'node:events';
import { connect, isIP, type Socket } from 'node:net';
import { connect as connectSecurely } from 'node:tls';
import type { ConnectionCheck, P6Connection } from '../../../src/interchange/team/connections';
import { type CheckStep, takeSteps } from '../check-steps';
import { exportProject } from './export-project';
import { hintOf, networkFailure, noAnswer, P6Failure } from './failure';
import { trusting } from './http';
import { type P6Record, readRecords } from './objects';
import { addressOf, type OpenSession, type P6Session, signIn } from './session';

/** Tries all that an import from P6 and an update of P6 need, without changing anything there. */
export async function checkEppm(connection: P6Connection): Promise<ConnectionCheck> {
  const { auth, database = '' } = connection;
  const usesToken = auth === 'bearer';
  // Stays undefined until the sign-in has worked. The later steps rely on it with "!", so none of
  // them may run before that.
  let p6: OpenSession | undefined;
  let projects: P6Record[] = [];
  const steps: CheckStep[] = [
    { id: 'address', label: 'Address', run: () => checkAddress(connection) },
    { id: 'certificate', label: 'Certificate', run: () => checkCertificate(connection) },
    {
      id: 'sign-in',
      label: 'Sign-in',
      run: async () => {
        p6 = await signIn(connection);
        return usesToken ? 'P6 accepts the token.' : 'P6 accepts the user name and password.';
      },
    },
    {
      id: 'database',
      label: 'Database',
      run: async () => {
        // The records are not looked at: what counts is that P6 answers a question about projects
        // without an error.
        const query = { Fields: 'ObjectId', Filter: 'ObjectId:eq:0' };
        await p6!.ask('read its database', '/project', { query });
        return usesToken || !database ? 'The database answers.' : `The database "${database}" answers.`;
      },
    },
    {
      id: 'projects',
      label: 'Projects',
      run: async () => {
        projects = await readRecords(p6!, { kind: 'project', called: 'projects', fields: ['Id', 'Name', 'DataDate'] });
        if (projects.length > 0) return `The user can read projects: ${projects.length}.`;
        return {
          warning: 'The user can read no project.',
          hint: 'In P6, give the user access to the part of the enterprise structure that holds the projects.',
        };
      },
    },
    { id: 'import', label: 'Privilege to import', run: () => checkExport(p6!, projects) },
    { id: 'update', label: 'Privilege to update', run: () => checkUpdate(p6!) },
  ];
  try {
    // Without "await" the session would be signed out while the steps are still running.
    return await takeSteps(steps.map((step) => ({ ...step, hint: hintOf })));
  } finally {
    await p6?.signOut();
  }
}

async function checkAddress(connection: P6Connection): Promise<string> {
  const url = new URL(addressOf(connection));
  await connected(url, connect(placeOf(url)), 'connect');
  return `${url.host} answers.`;
}

async function checkCertificate(connection: P6Connection): Promise<string | { warning: string; hint: string }> {
  const url = new URL(addressOf(connection));
  if (url.protocol === 'http:') {
    return {
      warning: 'The connection is not encrypted: the password can be read on its way.',
      hint: 'Ask for the address of P6 that begins with https://.',
    };
  }
  const { host, port } = placeOf(url);
  // TLS takes only host names as the server name, so it is left out for an IP address.
  const name = isIP(host) ? {} : { servername: host };
  const socket = connectSecurely({ host, port, ...name, ...trusting(connection.caCert) });
  await connected(url, socket, 'secureConnect');
  return `The certificate of ${url.host} is trusted.`;
}

/** Waits for a connection and ends it. */
async function connected(url: URL, socket: Socket, event: string): Promise<void> {
  // A timeout alone does not close a socket. Destroying it with an error raises "error", which
  // ends the wait below.
  socket.setTimeout(15_000, () => socket.destroy(noAnswer(url.host)));
  try {
    // Rejects when "error" comes first, as it does for a refused connection or, with TLS, a
    // certificate that is not accepted.
    await once(socket, event);
  } catch (error) {
    throw networkFailure(error, url.host);
  } finally {
    // Runs after success too, since the check needs no more than the proof that a connection can
    // be made.
    socket.destroy();
  }
}

function placeOf({ hostname, port, protocol }: URL): { host: string; port: number } {
  // A URL keeps an IPv6 address in brackets, so "[::1]" becomes "::1". Its port is empty when it
  // is the usual one of the protocol; Number("") is 0, and 443 or 80 takes its place.
  return { host: hostname.replace(/^\[|\]$/g, ''), port: Number(port) || (protocol === 'https:' ? 443 : 80) };
}

/**
 * Tries the first project only, and counts a failure as a warning, because an import can do
 * without the export.
 */
async function checkExport(p6: P6Session, [project]: P6Record[]) {
  if (!project) return 'Not tried, as there is no project.';
  try {
    await exportProject(p6, String(project.ObjectId), { isTrial: true, patience: 15_000 });
    return 'P6 exports whole projects.';
  } catch (error) {
    if (!(error instanceof P6Failure)) throw error;
    // Without a status P6 has not refused anything, for instance when no answer came in time, so
    // nothing is said about the privilege.
    if (!error.refusedWith) {
      return { warning: error.message, hint: 'P6 may only be slow to export a project. See whether an import works.' };
    }
    return {
      warning: `${error.message} Imports will lack codes, user fields, notebooks, steps, roles, prices and expenses.`,
      hint: 'In P6, give the user the project privilege "Export Project Data".',
    };
  }
}

/** Sends an update of no activity: P6 can refuse it, but has nothing to change. */
async function checkUpdate(p6: P6Session) {
  const needed = 'In P6, give the user the project privilege to edit activities.';
  try {
    await p6.ask('take progress', '/activity', { method: 'PUT', json: [], patience: 15_000 });
    return 'P6 takes progress from the user.';
  } catch (error) {
    // An error that is no refusal by P6, such as a broken connection, makes the step fail instead
    // of telling something about privileges.
    if (!(error instanceof P6Failure) || !error.refusedWith) throw error;
    // These statuses speak of access or of a request that is not offered. Another one, such as 400
    // or 500, may be due to the empty list itself and proves nothing about the privilege.
    if ([401, 403, 404, 405].includes(error.refusedWith)) return { warning: error.message, hint: needed };
    return 'This shows only when progress is sent. The user needs the project privilege to edit activities.';
  }
}
