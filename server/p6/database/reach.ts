/*
 * Tries a plain network connection to the database server before any driver signs in, and puts a
 * failure into words that name the host and the port. Nothing is sent, and the socket is destroyed
 * whatever the outcome.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import type { P6Connection } from '../../../src/interchange/team/connections';
import { codeOf } from '../../log';
import { P6Failure } from '../eppm/failure';
import { patience } from './p6-database';

export const usualPorts = { 'p6-sqlserver': 1433, 'p6-oracle': 1521 };

/** Finds out whether anything listens where the database should be. */
export async function reachServer({ kind, host, port }: P6Connection): Promise<string> {
  if (!host) throw new P6Failure('The connection names no host.');
  // The port of a named instance is found by its name.
  if (kind === 'p6-sqlserver' && host.includes('\\')) return `${host} is looked up by its name when signing in.`;
  // Port 0 counts as missing too, so Oracle is then tried on 1521.
  const usedPort = port || usualPorts[kind as keyof typeof usualPorts];
  // When the time is up, the signal destroys the socket with an error. That makes `once` reject,
  // so a silent host ends in the same `catch` as a refused connection.
  const socket = connect({ host, port: usedPort, signal: AbortSignal.timeout(patience.reachMs) });
  try {
    await once(socket, 'connect');
    return `${host} takes connections on port ${usedPort}.`;
  } catch (error) {
    if (codeOf(error) === 'ENOTFOUND') {
      throw new P6Failure(`There is no computer named "${host}".`, 'The Vantrel Server must know the name too.');
    }
    throw new P6Failure(
      `${host} cannot be reached on port ${usedPort}.`,
      `Check that the database is running, and that a firewall lets the Vantrel Server through to port ${usedPort}.`,
    );
  } finally {
    socket.destroy();
  }
}
