import { spawn } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'vite';
import type { Role, ServerSession } from '../src/interchange/team/accounts';
import { createAccount } from './accounts/accounts';
import { hashPassword } from './accounts/passwords';
import { beginSession } from './accounts/sessions';
import type { Database } from './database/database';
import { openPostgres } from './database/postgres';
import { type RunningServer, startServer } from './server';
import { type Settings, settingsOf } from './settings';

/** A PostgreSQL in which tests may make schemas of their own. Without it, those that need one are skipped. */
export const testDatabaseUrl = process.env.VANTREL_TEST_DATABASE_URL;

/** Of every account that `addAccount` makes. */
export const password = 'correct horse battery';

/** A server of its own build with data of its own, none of which is left after `remove`. */
export interface TestSite {
  settings: Settings;
  /** In this process, serving the application in a folder. */
  start: (application?: string) => Promise<RunningServer>;
  /** As `npm run server` runs it. Rejects with all that it wrote when it ends instead. */
  startProcess: (environment?: NodeJS.ProcessEnv) => Promise<ServerProcess>;
  remove: () => Promise<void>;
}

export interface ServerProcess {
  url: string;
  output: () => string;
  end: (signal: NodeJS.Signals) => Promise<void>;
}

/** With the embedded database, or in a new schema of a PostgreSQL. */
export async function testSite(postgresUrl?: string): Promise<TestSite> {
  const cleanUps: (() => Promise<unknown>)[] = [];
  const temporary = async (prefix: string) => {
    const folder = await mkdtemp(prefix);
    cleanUps.push(() => rm(folder, { recursive: true }));
    return folder;
  };
  const built = await temporary(resolve('node_modules/.server-'));
  await build({ configFile: 'server/vite.config.ts', build: { outDir: built } });

  const schema = postgresUrl ? await newSchema(postgresUrl) : null;
  if (schema) cleanUps.push(schema.drop);
  const own = {
    PORT: '0',
    VANTREL_HOST: '127.0.0.1',
    VANTREL_DATA: await temporary(join(tmpdir(), 'vantrel-test-')),
    VANTREL_DATABASE_URL: schema?.url ?? '',
  };
  const settings = settingsOf(own);

  return {
    settings,
    start: async (application = built) => {
      const uploadWorker = pathToFileURL(join(built, 'upload-worker.js'));
      const server = await startServer(settings, { application, uploadWorker });
      cleanUps.push(server.close);
      return server;
    },
    startProcess: (environment) => {
      const child = spawn(process.execPath, [join(built, 'main.js')], {
        env: { ...process.env, ...own, ...environment },
      });
      const ended = once(child, 'close');
      const end = async (signal: NodeJS.Signals) => {
        child.kill(signal);
        await ended;
      };
      cleanUps.push(() => end('SIGKILL'));
      let output = '';
      return new Promise((started, failed) => {
        const hear = (text: Buffer) => {
          output += text;
          const url = output.match(/running at (\S+)\n/)?.[1];
          if (url) started({ url, output: () => output, end });
        };
        for (const stream of [child.stdout, child.stderr]) stream.on('data', hear);
        ended.then(([code]) => failed(new Error(`Exit ${code}: ${output}`)), failed);
      });
    },
    remove: async () => {
      for (const cleanUp of cleanUps.toReversed()) await cleanUp();
    },
  };
}

let passwordHash: Promise<string> | undefined;

/** Makes the account <name>@site.example and signs it in. */
export async function addAccount(database: Database, name: string, role: Role): Promise<ServerSession> {
  passwordHash ??= hashPassword(password);
  const account = await createAccount(database, { email: `${name}@site.example`, name, role }, await passwordHash);
  return beginSession(database, account);
}

async function newSchema(postgresUrl: string) {
  const name = `vantrel_test_${randomBytes(6).toString('hex')}`;
  const database = await openPostgres(postgresUrl);
  await database.query(`create schema ${name}`);
  // With no other schema on its path, the server sees none of the tables that are there already.
  const url = new URL(postgresUrl);
  url.searchParams.set('options', `-c search_path=${name}`);
  return { url: url.href, drop: () => database.query(`drop schema ${name} cascade`).finally(database.close) };
}
