import type { P6Connection } from '../../../src/interchange/team/connections';
import { codeOf } from '../../log';
import { P6Failure } from '../eppm/failure';
import { noAnswer, type P6Database, patience, refusedSignIn } from './p6-database';
import { usualPorts } from './reach';

export async function openOracle(p6: P6Connection): Promise<P6Database> {
  const { host = '', user, password } = p6;
  const { default: oracledb } = await import('oracledb');
  oracledb.fetchAsString = [oracledb.CLOB, oracledb.NCLOB];
  oracledb.fetchAsBuffer = [oracledb.BLOB];
  const signingIn = oracledb.getConnection({ user, password, connectString: addressOf(p6) });
  // The driver's own limits leave out a part of the way.
  const patienceEnds = new Promise<never>((_, reject) => {
    setTimeout(() => reject(noAnswer(host)), patience.signInMs).unref();
  });
  const connection = await Promise.race([signingIn, patienceEnds]).catch((error) => {
    if (error instanceof P6Failure) throw error;
    throw refusedSignIn(error, 'Check the service name, the user and the password.');
  });
  connection.callTimeout = patience.selectMs;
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
    close: () => void connection.close().catch(() => {}),
  };
}

function addressOf({ host = '', port, service = '' }: P6Connection): string {
  return `${host.includes(':') ? `[${host}]` : host}:${port || usualPorts['p6-oracle']}/${service}`;
}
