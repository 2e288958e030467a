/*
 * Opens an Oracle database through the `oracledb` driver and wraps it as a `P6Database`. Signing
 * in and each later call have time limits of their own, and running into either is told as a
 * server that does not answer.
 */
import type { P6Connection } from '../../../src/interchange/team/connections';
import { codeOf } from '../../log';
import { noAnswer } from '../failure';
import { patience } from '../reach';
import type { P6Database } from './p6-database';

export async function openOracle(p6: P6Connection): Promise<P6Database> {
  const { host = '', port, service = '', user, password } = p6;
  // Loaded here, so that the driver is needed only once an Oracle connection is opened.
  const { default: oracledb } = await import('oracledb');
  // Without these settings, the driver hands out large values as Lob objects to be streamed
  // instead of plain text and bytes.
  oracledb.fetchAsString = [oracledb.CLOB, oracledb.NCLOB];
  oracledb.fetchAsBuffer = [oracledb.BLOB];
  const connectString = `${host.includes(':') ? `[${host}]` : host}:${port}/${service}`;
  // The driver's own limits leave out a part of the way.
  const patienceEnds = new Promise<never>((_, reject) => {
    // `unref` keeps a timer that is still running from holding up the end of the process.
    setTimeout(() => reject(noAnswer(host)), patience.signInMs).unref();
  });
  const connection = await Promise.race([oracledb.getConnection({ user, password, connectString }), patienceEnds]);
  connection.callTimeout = patience.answerMs;
  return {
    select: async (statement, values) => {
      try {
        const { metaData = [], rows = [] } = await connection.execute<unknown[]>(statement, values, {
          outFormat: oracledb.OUT_FORMAT_ARRAY,
          fetchArraySize: 1000,
        });
        return { columns: metaData.map(({ name }) => name), rows };
      } catch (error) {
        throw codeOf(error) === 'NJS-123' ? noAnswer(host) : error;
      }
    },
    isMissingTable: (error) => Object(error).errorNum === 942,
    dateText: (column) => `to_char(${column}, 'YYYY-MM-DD HH24:MI')`,
    // An error while closing is dropped, since nobody waits for the result.
    close: () => void connection.close().catch(() => {}),
  };
}
