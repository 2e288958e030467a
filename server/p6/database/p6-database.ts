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
