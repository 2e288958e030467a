/*
 * Leads each request to the source that fits the kind of connection, and turns an imported project
 * into a packed schedule. For an import, the tables of the source pass through the XER reader, so
 * both kinds of P6 share one conversion.
 */
import type { Schedule } from '../../src/core/schedule/schedule';
import type { ConnectionCheck, P6Connection, P6ProjectRow } from '../../src/interchange/team/connections';
import { readXerSchedule } from '../../src/interchange/xer/read-schedule';
import { pack } from '../projects/upload';
import { databaseSource } from './database/database-source';
import { eppmSource } from './eppm/eppm-source';
import type { P6Source } from './source';

/** The Primavera P6 that a connection leads to. */
export function sourceOf(connection: P6Connection): P6Source {
  // Every kind but `eppm` counts as a database, `p6-sqlite` too.
  return connection.kind === 'eppm' ? eppmSource(connection) : databaseSource(connection);
}

export function p6Check(connection: P6Connection): Promise<ConnectionCheck> {
  return sourceOf(connection).check();
}

export function p6Projects(connection: P6Connection): Promise<P6ProjectRow[]> {
  return sourceOf(connection).listProjects();
}

/** A project out of P6, ready to be sent. */
export interface P6Import {
  code: string;
  /** The JSON text of its schedule, compressed with gzip. */
  packed: Uint8Array;
}

export async function p6Import(connection: P6Connection, objectId: string): Promise<P6Import> {
  const tables = await sourceOf(connection).readProject(objectId);
  // The spread comes first, so that the two fields after it replace whatever the reader has set
  // there.
  const schedule: Schedule = {
    ...readXerSchedule(tables, { projectId: objectId }),
    sourceFormat: connection.kind === 'eppm' ? 'p6-eppm' : 'p6-db',
    p6Source: { connectionId: connection.id, kind: connection.kind },
  };
  // The code travels beside the packed bytes, so a caller can name the project without unpacking
  // them.
  return { code: schedule.projectCode, packed: pack(schedule) };
}
