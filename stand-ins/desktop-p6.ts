/*
 * Answers the P6 operations of a desktop host from the sample schedules, without a server. The
 * connections live in a variable that setP6 replaces, and the operations that take an id first
 * check that its connection still exists. A project's object id is its place in sampleOrder
 * counted from 1, and listing and importing both rely on that.
 */
import { toDateTimeInput } from '../src/basics/time';
import type { Schedule } from '../src/core/schedule/schedule';
import { sampleOrder, sampleRegistry } from '../src/interchange/samples/registry';
import type { ConnectionCheck, P6Connection } from '../src/interchange/team/connections';
import { readXerText } from '../src/interchange/xer/read-schedule';
import type { HostOperations } from '../src/storage/backend';

type P6Operations = Pick<HostOperations, 'getP6' | 'setP6' | 'p6Test' | 'p6Projects' | 'p6Import' | 'p6Push'>;

const companyP6: P6Connection = {
  id: 'p6-company',
  name: 'Company P6',
  kind: 'eppm',
  auth: 'session',
  url: 'https://p6.example.com/p6ws/restapi',
  database: 'PMDB',
  user: 'planner',
};

/** The way of a desktop host to a Primavera P6 that holds the sample projects. Its connections last as long as the page. */
export function desktopP6(): P6Operations {
  let connections = [companyP6];
  // Some callers ignore the result and call this only to be refused when the connection is gone.
  const connectionOf = (id: string) => {
    const connection = connections.find((one) => one.id === id);
    if (!connection) throw new Error('This P6 connection is no longer on this computer.');
    return connection;
  };
  return {
    // No host shows what it signs in with.
    getP6: async () => connections.map((connection) => ({ ...connection, password: '', token: '' })),
    setP6: async (changed) => {
      // The new list replaces the old one whole, so a connection left out of it is refused from
      // then on.
      connections = changed;
    },
    // Tests the connection as it is passed in, so one that has not been stored can be tried as
    // well.
    p6Test: async (connection) => checkOf(connection),
    p6Projects: async (id) => {
      connectionOf(id);
      return sampleOrder.map((key, place) => {
        const { projectCode, projectName, dataDate } = readXerText(sampleRegistry[key].xer());
        return { objectId: place + 1, code: projectCode, name: projectName, dataDate: toDateTimeInput(dataDate) };
      });
    },
    p6Import: async (id, objectId): Promise<Schedule> => {
      const { kind } = connectionOf(id);
      // Undoes the count from 1: object id 2, as number or text, gives index 1. An id of 0 or one
      // that is no number finds nothing and is refused below.
      const sample = sampleOrder[Number(objectId) - 1];
      if (!sample) throw new Error('P6 has no such project.');
      // The sample is read as XER, so the source fields come after the spread to replace what the
      // reader may have set. Every kind but eppm counts as p6-db.
      return {
        ...readXerText(sampleRegistry[sample].xer()),
        sourceFormat: kind === 'eppm' ? 'p6-eppm' : 'p6-db',
        p6Source: { connectionId: id, kind },
      };
    },
    p6Push: async (id, { activities }) => {
      connectionOf(id);
      // Nothing is written anywhere. Of three activities, two of them with an actual start, it
      // reports two as updated.
      return { updated: activities.filter(({ actualStart }) => actualStart !== null).length, skipped: [] };
    },
  };
}

/** Anything answers that has an address. */
function checkOf({ kind, url, host, file }: P6Connection): ConnectionCheck {
  // Which field holds the address depends on the kind: an eppm connection with only a host has
  // none, and fails.
  const address = { eppm: url, 'p6-sqlserver': host, 'p6-oracle': host, 'p6-sqlite': file }[kind];
  const reach = { id: 'reach', label: 'Reach P6' };
  const projects = { id: 'projects', label: 'Read projects' };
  if (!address) {
    const problem = 'The connection has no address.';
    // Reading projects needs the connection, so when the first step fails the second is reported
    // as skipped.
    return {
      ok: false,
      summary: `${reach.label}: ${problem}`,
      steps: [
        {
          ...reach,
          status: 'fail',
          detail: problem,
          hint: 'Ask IT where your P6 runs, and type it into the connection.',
        },
        { ...projects, status: 'skip', detail: 'Not tried.' },
      ],
    };
  }
  return {
    ok: true,
    summary: 'The connection works.',
    steps: [
      { ...reach, status: 'ok', detail: `${address} answers.` },
      { ...projects, status: 'ok', detail: `This user sees ${sampleOrder.length} projects.` },
    ],
  };
}
