/*
 * Offers the database of a P6 Professional as a source that opens a connection of its own for each
 * request and closes it afterwards. Listing and reading go through `withTables`, which checks for
 * the P6 tables before any work starts. `check` takes the same path in separate steps, so that a
 * failure can be told by the step it happened in.
 */
import type { ConnectionCheck, P6Connection } from '../../../src/interchange/team/connections';
import { type CheckStep, takeSteps } from '../check-steps';
import { hintOf } from '../eppm/failure';
import type { P6Source } from '../source';
import { openOracle } from './oracle';
import type { P6Database } from './p6-database';
import { reachServer } from './reach';
import { expectP6Tables, listProjects, readProject } from './read-project';
import { openSqlServer } from './sql-server';
import { openSqlite } from './sqlite';
import { type P6Tables, tablesOf } from './tables';

/** The database of a P6 Professional. It is only ever read. */
export function databaseSource(connection: P6Connection): P6Source {
  // Opening stands before the `try`, since a failed opening leaves nothing to close. The `await`
  // on `work` matters: without it, `finally` would close the database while the work is still
  // reading.
  const withTables = async <Result>(work: (p6: P6Tables) => Promise<Result>) => {
    const database = await open(connection);
    try {
      const p6 = tablesOf(database, connection.schema);
      await expectP6Tables(p6);
      return await work(p6);
    } finally {
      database.close();
    }
  };
  return {
    check: () => check(connection),
    listProjects: () => withTables(listProjects),
    readProject: (objectId) => withTables((p6) => readProject(p6, objectId)),
  };
}

async function open(connection: P6Connection): Promise<P6Database> {
  if (connection.kind === 'p6-sqlite') return openSqlite(connection);
  // Its sentences tell more than those of the drivers.
  await reachServer(connection);
  return connection.kind === 'p6-oracle' ? openOracle(connection) : openSqlServer(connection);
}

async function check(connection: P6Connection): Promise<ConnectionCheck> {
  let database: P6Database | undefined;
  let p6: P6Tables;
  // Makes the run function of a step that opens the database and leaves it in `database` for the
  // steps after it.
  const opening = (found: string) => async () => {
    database = await open(connection);
    return found;
  };
  // The steps share `database` and `p6`, so they must run in this order, and none may run after
  // one before it has failed.
  const steps: Omit<CheckStep, 'hint'>[] = [
    ...(connection.kind === 'p6-sqlite'
      ? [{ id: 'file', label: 'Database file', run: opening('The server can read it.') }]
      : [
          { id: 'reach', label: 'Database server', run: () => reachServer(connection) },
          { id: 'sign-in', label: 'Sign-in', run: opening('The database accepts the user and the password.') },
        ]),
    {
      id: 'tables',
      label: 'P6 tables',
      run: async () => {
        p6 = tablesOf(database!, connection.schema);
        await expectP6Tables(p6);
        return 'All that an import needs are there.';
      },
    },
    {
      id: 'projects',
      label: 'Projects',
      run: async () => {
        const { length } = await listProjects(p6);
        // No projects at all is a warning and not a failure, because the connection itself works.
        if (length > 0) return length === 1 ? 'There is 1 project.' : `There are ${length} projects.`;
        return { warning: 'There are none.', hint: 'Check that this is the database that your planners work in.' };
      },
    },
  ];
  try {
    return await takeSteps(steps.map((step) => ({ ...step, hint: hintOf })));
  } finally {
    // Still undefined if no step got as far as opening.
    database?.close();
  }
}
