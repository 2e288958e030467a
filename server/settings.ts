import { resolve } from 'node:path';

/** What the person who runs a server can choose. */
export interface Settings {
  /** 0 takes any free one. */
  port: number;
  /** The address to listen on. */
  host: string;
  /** Where the embedded database lies. */
  dataFolder: string;
  /** A company's own PostgreSQL, in place of the embedded one. It may hold a password: never show it. */
  databaseUrl: string | null;
  /** What encrypts stored passwords and signs the audit log. Null takes the one in the key file. */
  key: string | null;
  keyFile: string;
  /** Whether another key may take the place of a lost one. */
  replacesKey: boolean;
}

export const leastKeyLength = 32;

/** The settings in the environment. Throws a sentence for one that makes no sense. */
export function settingsOf(environment: NodeJS.ProcessEnv): Settings {
  const port = environment.PORT || '4280';
  if (!/^\d+$/.test(port) || Number(port) > 65_535) throw new Error('PORT must be a number up to 65535.');

  const databaseUrl = environment.VANTREL_DATABASE_URL || null;
  if (databaseUrl !== null && !/^postgres(ql)?:\/\//.test(databaseUrl)) {
    throw new Error('VANTREL_DATABASE_URL must have the form postgres://user:password@host:5432/database.');
  }
  const key = environment.VANTREL_KEY || null;
  if (key !== null && key.length < leastKeyLength) {
    throw new Error(`VANTREL_KEY must have at least ${leastKeyLength} characters.`);
  }
  const dataFolder = resolve(environment.VANTREL_DATA || 'server-data');
  return {
    port: Number(port),
    // Whoever reaches a new server first becomes its administrator, so others reach it only when that is asked for.
    host: environment.VANTREL_HOST || '127.0.0.1',
    dataFolder,
    databaseUrl,
    key,
    // Outside the data, so that a copy of these gives no password away.
    keyFile: resolve(environment.VANTREL_KEY_FILE || `${dataFolder}.key`),
    replacesKey: environment.VANTREL_REPLACE_KEY === 'yes',
  };
}
