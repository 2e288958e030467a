import type { P6Connection } from '../../../src/interchange/team/connections';
import { codeOf } from '../../log';
import { noAnswer, type P6Database, patience, refusedSignIn, type Selected } from './p6-database';

export async function openSqlServer({ host = '', port, service, user, password }: P6Connection): Promise<P6Database> {
  const { default: mssql } = await import('mssql');
  const pool = new mssql.ConnectionPool({
    server: host,
    port: port || undefined,
    database: service,
    user,
    password,
    connectionTimeout: patience.signInMs,
    validateConnection: false,
    // The line is encrypted, but few companies give the database a certificate that anybody else could check.
    options: { encrypt: true, trustServerCertificate: true },
  });
  // What breaks the connection is told by the statement that meets it.
  pool.on('error', () => {});
  try {
    await pool.connect();
  } catch (error) {
    if (codeOf(error) === 'ETIMEOUT') throw noAnswer(host);
    throw refusedSignIn(
      error,
      'Check the name of the database, the user and the password. It must be a login of SQL Server, not of Windows.',
    );
  }
  return {
    select: (statement, values) => {
      const request = pool.request();
      request.stream = true;
      request.arrayRowMode = true;
      for (const [name, value] of Object.entries(values)) request.input(name, value);
      const selected: Selected = { columns: [], rows: [] };
      let silence: NodeJS.Timeout;
      return new Promise<Selected>((resolve, reject) => {
        // The time limit of the driver ends when the first row arrives.
        silence = setTimeout(() => {
          reject(noAnswer(host));
          request.cancel();
        }, patience.selectMs);
        request.on('recordset', (columns: { name: string }[]) => {
          selected.columns = columns.map(({ name }) => name);
        });
        request.on('row', (row: unknown[]) => {
          silence.refresh();
          selected.rows.push(row);
        });
        request.on('error', reject);
        request.on('done', () => resolve(selected));
        request.query(forSqlServer(statement));
      }).finally(() => clearTimeout(silence));
    },
    isMissingTable: (error) => Object(error).number === 208,
    dateText: (column) => `convert(varchar(16), ${column}, 120)`,
    close: () => void pool.close().catch(() => {}),
  };
}

/** Marks the values with "@". */
function forSqlServer(statement: string): string {
  return statement.replace(/:(\w+)/g, '@$1');
}
