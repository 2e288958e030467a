import { reasonOf } from '../../log';
import { P6Failure } from '../eppm/failure';

/** A database of P6 Professional that is open, whatever program keeps it. */
export interface P6Database {
  /** Runs a SELECT. Its values stand in it by their names, as in ":project". */
  select: (statement: string, values: Record<string, string>) => Promise<Selected>;
  /** Whether a SELECT failed because the database has no such table, or does not show it to this user. */
  isMissingTable: (error: unknown) => boolean;
  /** The expression for the date in a column as XER files have it: "2026-10-19 07:00". */
  dateText: (column: string) => string;
  /** Ends the connection, and waits for nobody. */
  close: () => void;
}

export interface Selected {
  columns: string[];
  /** The values of each row, in the order of the columns. */
  rows: unknown[][];
}

/** How long each step to a database server may take. Together they stay below a minute. */
export const patience = { reachMs: 8_000, signInMs: 15_000, selectMs: 30_000 };

export function noAnswer(host: string): P6Failure {
  return new P6Failure(
    `The database on ${host} does not answer.`,
    'Check that the port is that of the database, that the database is running, and that it is not overloaded.',
  );
}

export function refusedSignIn(error: unknown, hint: string): P6Failure {
  return new P6Failure(`The database refuses the sign-in: ${reasonOf(error).replace(/\.$/, '')}.`, hint);
}
