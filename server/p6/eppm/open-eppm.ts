import { makeId } from '../../../src/basics/ids';
import type { XerTables } from '../../../src/core/schedule/schedule';
import { rowsOf } from '../../../src/core/schedule/xer-source';
import type { P6Connection } from '../../../src/interchange/team/connections';
import { openXerFile, XerError } from '../../../src/interchange/xer/read-schedule';
import { headerTable } from '../../../src/interchange/xer/tables';
import { P6Failure } from '../failure';
import { patience, reach } from '../reach';
import { type P6Source, projectRow } from '../source';
import { readRecords } from './read-records';
import { type P6Session, restAddress, signIn } from './session';

export async function reachEppm(connection: P6Connection) {
  const { protocol, hostname, port } = new URL(restAddress(connection));
  const isSecure = protocol === 'https:';
  const found = await reach(hostname.replace(/^\[|\]$/g, ''), Number(port) || (isSecure ? 443 : 80));
  if (isSecure) return found;
  return {
    warning: `${found} They are not encrypted: the password can be read on its way.`,
    hint: 'Ask for the address of P6 that begins with https://.',
  };
}

/** Signs in to Primavera P6 EPPM by its REST interface. */
export async function openEppm(connection: P6Connection): Promise<P6Source> {
  const p6 = await signIn(connection);
  return {
    listProjects: async () => {
      const projects = await readRecords(p6, 'project', ['Id', 'Name', 'DataDate']);
      return projects.map(({ ObjectId, Id, Name, DataDate }) =>
        projectRow(String(ObjectId), String(Id ?? ''), String(Name ?? ''), String(DataDate ?? '')),
      );
    },
    readProject: (objectId) => exportedProject(p6, objectId),
    close: p6.signOut,
  };
}

/** A project with all that P6 holds of it, which only an export tells. */
async function exportedProject(p6: P6Session, objectId: string): Promise<XerTables> {
  const file = await p6.ask('export the project', '/export/exportXERProject', {
    method: 'POST',
    json: { FileType: 'XER', ProjectObjectId: [Number(objectId)] },
    patienceMs: patience.projectMs,
  });
  try {
    const tables = openXerFile(file);
    const [header] = rowsOf(tables, headerTable);
    return { ...tables, [headerTable]: [{ ...header, import: makeId('import') }] };
  } catch (error) {
    if (!(error instanceof XerError)) throw error;
    throw new P6Failure('P6 has not sent the whole project.', 'List its projects again.');
  }
}
