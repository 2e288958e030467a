import type { XerTables } from '../../src/core/schedule/schedule';
import type { ConnectionCheck, P6ProjectRow } from '../../src/interchange/team/connections';

/** A Primavera P6, whatever kind of connection leads to it. Its failures are sentences for the planner. */
export interface P6Source {
  /** Tries step by step what an import needs. A problem is a failed step, no rejection. */
  check: () => Promise<ConnectionCheck>;
  listProjects: () => Promise<P6ProjectRow[]>;
  /** A project with all that belongs to it, as the tables of an XER file. */
  readProject: (objectId: string) => Promise<XerTables>;
}
