/*
 * Offers a P6 EPPM server as a source of projects: it can be checked, list its projects and read
 * one of them. Listing and reading each run inside a signed-in session of their own, while the
 * check handles its session itself.
 */
import type { XerTables } from '../../../src/core/schedule/schedule';
import type { P6Connection, P6ProjectRow } from '../../../src/interchange/team/connections';
import { parseXerDate } from '../../../src/interchange/xer/rows';
import type { P6Source } from '../source';
import { checkEppm } from './check';
import { exportedTables } from './export-project';
import { noProject } from './failure';
import { projectIdOf, readRecords } from './objects';
import { readProjectTables } from './project-tables';
import { type P6Session, signedIn } from './session';

/** Primavera P6 EPPM, by its REST interface. */
export function eppmSource(connection: P6Connection): P6Source {
  return {
    check: () => checkEppm(connection),
    listProjects: () => signedIn(connection, listProjects),
    readProject: (objectId) => signedIn(connection, (p6) => readProject(p6, objectId)),
  };
}

async function listProjects(p6: P6Session): Promise<P6ProjectRow[]> {
  const projects = await readRecords(p6, { kind: 'project', called: 'projects', fields: ['Id', 'Name', 'DataDate'] });
  return projects.map(({ ObjectId, Id, Name, DataDate }) => {
    // A date that cannot be parsed becomes an empty text, so the project stays in the list.
    const dataDate = parseXerDate(String(DataDate ?? ''));
    return {
      objectId: Number(ObjectId),
      code: String(Id ?? ''),
      name: String(Name ?? ''),
      dataDate: dataDate === null ? '' : new Date(dataDate).toISOString(),
    };
  });
}

async function readProject(p6: P6Session, objectId: string): Promise<XerTables> {
  const id = projectIdOf(objectId);
  // The export is tried first, and the tables are read one by one only if it gives null or
  // undefined. An error thrown by the export ends the reading.
  const tables = (await exportedTables(p6, id)) ?? (await readProjectTables(p6, id));
  if (!tables) throw noProject();
  return tables;
}
