import type { Database } from './database/database';
import type { HeavyWork } from './heavy/heavy-work';
import type { Printer } from './reports/printer';
import type { Vault } from './secrets/vault';

/** What every part of the server works with. */
export interface Services {
  database: Database;
  vault: Vault;
  /** Does what takes long in another thread. */
  heavyWork: HeavyWork;
  printer: Printer;
  /** Tokens that this server has given to a program of its own. They can read what a viewer can, and nothing else. */
  readerTokens: Set<string>;
}
