/** Runs statements. Values go in as parameters ($1, $2, …), never into the text. */
export interface Sql {
  query: <Row>(statement: string, values?: unknown[]) => Promise<Row[]>;
}

/** PostgreSQL, embedded or a company's own. Other servers may use it at the same time: what must hold, it holds. */
export interface Database extends Sql {
  /**
   * Keeps all that the work does, or nothing when it throws. The work uses only the `Sql` that it is handed and does
   * nothing slow: the embedded database serves nobody else meanwhile.
   */
  transaction: <Result>(work: (sql: Sql) => Promise<Result>) => Promise<Result>;
  close: () => Promise<void>;
}
