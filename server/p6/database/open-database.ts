/*
 * Opens a P6 Professional database of any of the three kinds and hands it out as a source that
 * stays open until its `close` is called. A server is first reached over the network and then
 * signed in to, so that a wrong address and a refused sign-in give different messages. A file
 * skips both.
 */
import type { P6Connection } from '../../../src/interchange/team/connections';
import { reasonOf } from '../../log';
import { P6Failure } from '../failure';
import { reach } from '../reach';
import type { P6Source } from '../source';
import { openOracle } from './oracle';
import type { P6Database } from './p6-database';
import { expectP6Tables, listProjects, readProject } from './read-project';
import { openSqlServer } from './sql-server';
import { openSqlite } from './sqlite';
import { tablesOf } from './tables';

/** Opens the database of a P6 Professional, which is only ever read. */
export async function openDatabase(connection: P6Connection): Promise<P6Source> {
  const database = await openAnyKind(connection);
  // Once the source is returned, closing is up to the caller. If the tables are missing, nobody
  // else holds the database, so it is closed here.
  try {
    const p6 = tablesOf(database, connection.schema);
    await expectP6Tables(p6);
    return {
      listProjects: () => listProjects(p6),
      readProject: (objectId) => readProject(p6, objectId),
      close: async () => database.close(),
    };
  } catch (error) {
    database.close();
    throw error;
  }
}

const usualPorts = { 'p6-sqlserver': 1433, 'p6-oracle': 1521 };

export async function reachDatabase({ kind, host, port }: P6Connection): Promise<string> {
  if (!host) {
    throw new P6Failure('The connection names no host.', 'Enter the computer that the database of P6 runs on.');
  }
  // SQL Server finds the port of a named instance by its name.
  if (host.includes('\\')) return `${host} is looked up when signing in.`;
  // A port of 0 counts as missing, so SQL Server is then tried on 1433 and Oracle on 1521.
  return reach(host, port || usualPorts[kind as keyof typeof usualPorts]);
}

async function openAnyKind(connection: P6Connection): Promise<P6Database> {
  const { kind, port, service = '', user = '', password } = connection;
  if (kind !== 'p6-sqlserver' && kind !== 'p6-oracle') return openSqlite(connection);
  // Its sentences tell more than those of the drivers.
  await reachDatabase(connection);
  try {
    return await (kind === 'p6-oracle' ? openOracle : openSqlServer)({ ...connection, port: port || usualPorts[kind] });
  } catch (error) {
    // Failures that already carry a sentence for the user, such as a missing answer, pass
    // unchanged.
    if (error instanceof P6Failure) throw error;
    const words = reasonOf(error).replace(/\.$/, '');
    // A driver's message that contains the password is left out entirely. The test for an empty
    // password comes first because every text includes the empty string.
    const told = password && words.includes(password) ? '' : ` (${words})`;
    throw new P6Failure(
      `The database "${service}" refuses the sign-in of "${user}"${told}.`,
      'Check the name of the database or service, the user and the password. Accounts of Windows cannot sign in here.',
    );
  }
}
