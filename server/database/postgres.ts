import pg from 'pg';
import { logFailure, reasonOf } from '../log';
import type { Database, Sql } from './database';

/** A company's own PostgreSQL. Connections that break are replaced, so the server outlives its restart. */
export async function openPostgres(url: string): Promise<Database> {
  const pool = new pg.Pool({ connectionString: url, connectionTimeoutMillis: 20_000 });
  pool.on('error', (error) => logFailure('A connection to PostgreSQL broke', error));
  // One that is in use fails its statement, and would end the process as well if nobody listened.
  pool.on('connect', (client) => client.on('error', () => {}));
  try {
    await pool.query('select 1');
  } catch (error) {
    await pool.end();
    throw new Error(`Cannot use the database that VANTREL_DATABASE_URL names (${reasonOf(error)}).`);
  }

  return {
    ...sqlOf(pool),
    transaction: async (work) => {
      const client = await pool.connect();
      try {
        // The statements count on seeing what others have committed, whatever the database's default is.
        await client.query('begin isolation level read committed');
        const result = await work(sqlOf(client));
        await client.query('commit');
        client.release();
        return result;
      } catch (error) {
        await client.query('rollback').then(() => client.release(), client.release);
        throw error;
      }
    },
    close: () => pool.end(),
  };
}

function sqlOf(connection: pg.Pool | pg.PoolClient): Sql {
  return { query: async (statement, values) => (await connection.query(statement, values)).rows };
}
