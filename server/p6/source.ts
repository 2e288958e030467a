import type { XerTables } from '../../src/core/schedule/schedule';
import type { P6ProjectRow } from '../../src/interchange/team/connections';
import { parseXerDate } from '../../src/interchange/xer/rows';

/** A Primavera P6 after the sign-in, whatever kind of connection leads to it. It fails with a `P6Failure`. */
export interface P6Source {
  listProjects: () => Promise<P6ProjectRow[]>;
  /** A project with all that belongs to it, as the tables of an XER file. */
  readProject: (objectId: string) => Promise<XerTables>;
  /** Never fails. */
  close: () => Promise<void>;
}

/** A line in the list of projects. P6 gives the data date as a text without a zone. */
export function projectRow(objectId: string, code: string, name: string, dataDate: string): P6ProjectRow {
  const time = parseXerDate(dataDate);
  return { objectId, code, name: name || code, dataDate: time === null ? '' : new Date(time).toISOString() };
}
