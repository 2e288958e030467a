/*
 * Does the work on a P6 connection: checking it, listing its projects and importing one. Listing
 * and importing go through `withP6`, which opens P6 for a single piece of work and closes it
 * afterwards. The check holds its own P6 open across its steps instead.
 */
import { counted } from '../../src/basics/texts';
import type { Schedule } from '../../src/core/schedule/schedule';
import type { ConnectionCheck, P6Connection, P6ProjectRow } from '../../src/interchange/team/connections';
import { readXerSchedule } from '../../src/interchange/xer/read-schedule';
import { pack } from '../projects/upload';
import { type CheckStep, takeSteps } from './check-steps';
import { openDatabase, reachDatabase } from './database/open-database';
import { openEppm, reachEppm } from './eppm/open-eppm';
import { neededPrivileges } from './eppm/session';
import type { P6Source } from './source';

function openP6(connection: P6Connection): Promise<P6Source> {
  return connection.kind === 'eppm' ? openEppm(connection) : openDatabase(connection);
}

async function withP6<Result>(connection: P6Connection, work: (p6: P6Source) => Promise<Result>): Promise<Result> {
  // Stands before the `try`, as there is nothing to close when opening fails.
  const p6 = await openP6(connection);
  try {
    // Without this `await`, `finally` would close P6 while the work is still going on.
    return await work(p6);
  } finally {
    await p6.close();
  }
}

/** Tries step by step what a list of the projects needs, and changes nothing in P6. */
export async function p6Check(connection: P6Connection): Promise<ConnectionCheck> {
  const isEppm = connection.kind === 'eppm';
  // Shared by the steps: the sign-in sets it, the list of projects uses it, and `finally` closes
  // it.
  let p6: P6Source | undefined;
  const steps: CheckStep[] = [
    { id: 'address', label: 'Address', run: () => (isEppm ? reachEppm : reachDatabase)(connection) },
    {
      id: 'sign-in',
      label: isEppm ? 'Sign-in' : 'Database',
      run: async () => {
        p6 = await openP6(connection);
        return isEppm ? 'P6 accepts it.' : 'It can be read, and holds the tables of P6.';
      },
    },
    {
      id: 'projects',
      label: 'Projects',
      run: async () => {
        // Relies on the sign-in step having set `p6`, so the order of the steps matters.
        const { length } = await p6!.listProjects();
        if (length > 0) return `The user sees ${counted(length, 'project')}.${isEppm ? ` ${neededPrivileges}` : ''}`;
        return {
          warning: 'The user sees no projects.',
          hint: 'See whether this is the right database, and what the user may see in P6.',
        };
      },
    },
  ];
  try {
    // A `p6-sqlite` connection skips the address step, which therefore has to stay first in the
    // list.
    return await takeSteps(connection.kind === 'p6-sqlite' ? steps.slice(1) : steps);
  } finally {
    // Still undefined if the check ended before P6 was open.
    await p6?.close();
  }
}

export function p6Projects(connection: P6Connection): Promise<P6ProjectRow[]> {
  return withP6(connection, (p6) => p6.listProjects());
}

/** A project out of P6, ready to be sent. */
interface P6Import {
  code: string;
  /** The JSON text of its schedule, compressed with gzip. */
  packed: Uint8Array;
}

export async function p6Import(connection: P6Connection, objectId: string): Promise<P6Import> {
  // P6 is closed again once the tables are here; converting and packing them does not keep it
  // open.
  const tables = await withP6(connection, (p6) => p6.readProject(objectId));
  const schedule: Schedule = {
    ...readXerSchedule(tables, { projectId: objectId }),
    sourceFormat: connection.kind === 'eppm' ? 'p6-eppm' : 'p6-db',
    p6Source: { connectionId: connection.id, kind: connection.kind },
  };
  return { code: schedule.projectCode, packed: pack(schedule) };
}
