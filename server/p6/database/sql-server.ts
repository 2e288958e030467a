/*
 * Opens a connection pool to a P6 database in SQL Server and returns the functions that work on
 * it. A statement arrives with its values marked ":name", is rewritten for the driver and sent as
 * a stream, and the events of the answer are gathered into one result. Failures to connect are put
 * into words that name the host, while the errors of a statement reach the caller as the driver
 * gives them.
 */
import type { P6Connection } from '../../../src/interchange/team/connections';
import { codeOf } from '../../log';
import { networkFailure, noAnswer } from '../failure';
import { patience } from '../reach';
import type { P6Database, Selected } from './p6-database';

const certificateHint =
  'Have it trusted with NODE_EXTRA_CA_CERTS, or take any with VANTREL_TRUST_SQL_SERVER=yes: see “How to run a server for your team” in Settings › Data & sign-in.';

export async function openSqlServer(p6: P6Connection): Promise<P6Database> {
  const { host = '', port, service, user, password } = p6;
  const { default: mssql } = await import('mssql');
  const pool = new mssql.ConnectionPool({
    server: host,
    port,
    database: service,
    user,
    password,
    connectionTimeout: patience.signInMs,
    validateConnection: false,
    options: { encrypt: true, trustServerCertificate: process.env.VANTREL_TRUST_SQL_SERVER === 'yes' },
  });
  // What breaks the connection is told by the statement that meets it.
  pool.on('error', () => {});
  try {
    await pool.connect();
  } catch (error) {
    if (codeOf(error) === 'ETIMEOUT') throw noAnswer(host);
    // The driver tells of a login that was refused without such a cause.
    const { cause } = Object(Object(error).originalError);
    throw cause ? networkFailure(cause, host, certificateHint) : error;
  }
  return {
    select: (statement, values) => {
      const request = pool.request();
      // Rows come as events, so that each can restart the time limit below.
      request.stream = true;
      request.arrayRowMode = true;
      for (const [name, value] of Object.entries(values)) request.input(name, value);
      const selected: Selected = { columns: [], rows: [] };
      let silence: NodeJS.Timeout;
      return new Promise<Selected>((resolve, reject) => {
        // The time limit of the driver ends when the first row arrives.
        silence = setTimeout(() => {
          // Rejecting comes first, because a promise settles only once: the error that cancelling
          // brings about can no longer replace this one.
          reject(noAnswer(host));
          request.cancel();
        }, patience.answerMs);
        request.on('recordset', (columns: { name: string }[]) => {
          selected.columns = columns.map(({ name }) => name);
        });
        request.on('row', (row: unknown[]) => {
          // The limit counts from the latest row, so a long answer may take longer in all as long
          // as rows keep coming.
          silence.refresh();
          selected.rows.push(row);
        });
        request.on('error', reject);
        request.on('done', () => resolve(selected));
        request.query(forSqlServer(statement));
      }).finally(() => clearTimeout(silence));
    },
    isMissingTable: (error) => Object(error).number === 208,
    // Style 120 writes "2024-05-01 08:00:00", of which 16 characters leave "2024-05-01 08:00".
    dateText: (column) => `convert(varchar(16), ${column}, 120)`,
    close: () => void pool.close().catch(() => {}),
  };
}

/** Marks the values with "@". */
function forSqlServer(statement: string): string {
  return statement.replace(/:(\w+)/g, '@$1');
}
