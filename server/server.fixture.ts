/*
 * Builds the server once per test site and runs it on data of its own, either inside the test
 * process or as a separate one. Each step of `testSite` notes how to undo itself as soon as it has
 * succeeded, and `remove` goes through these notes backwards. `addAccount` works on the database
 * directly and gives a signed-in session without a request to the server.
 */
import { spawn } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'vite';
import type { AccountRole, ServerSession } from '../src/interchange/team/accounts';
import { createAccount } from './accounts/accounts';
import { hashPassword } from './accounts/passwords';
import { beginSession } from './accounts/sessions';
import type { Database } from './database/database';
import { newDataFolder, newSchema } from './database/database.fixture';
import { type RunningServer, startServer } from './server';
import { type Settings, settingsOf } from './settings';

/** Of every account that `addAccount` makes. */
export const password = 'correct horse battery';

/** A server of its own build with data of its own, none of which is left after `remove`. */
export interface TestSite {
  /**
   * Those of the servers in this process. `startProcess` passes the same values as environment
   * variables, so both work on the same data.
   */
  settings: Settings;
  /** In this process, serving the application in a folder. */
  start: (application?: string, signInDigest?: string) => Promise<RunningServer>;
  /** As `npm run server` runs it. Rejects with all that it wrote when it ends instead. */
  startProcess: (environment?: NodeJS.ProcessEnv) => Promise<ServerProcess>;
  remove: () => Promise<void>;
}

export interface ServerProcess {
  url: string;
  /**
   * A function, because the text goes on growing after the start.
   */
  output: () => string;
  /**
   * Resolves when the process has ended and its output is closed.
   */
  end: (signal: NodeJS.Signals) => Promise<void>;
}

/** With the embedded database, or in a new schema of a PostgreSQL. */
export async function testSite(postgresUrl?: string): Promise<TestSite> {
  const cleanUps: (() => Promise<unknown>)[] = [];
  const untilRemoved = (folder: string) => {
    cleanUps.push(() => rm(folder, { recursive: true }));
    return folder;
  };
  // Node.js looks for packages in the folders above a file, so the built code finds those of the
  // project from in here.
  const built = untilRemoved(await mkdtemp(resolve('node_modules/.server-')));
  await build({ configFile: 'server/vite.config.ts', build: { outDir: built } });

  const schema = postgresUrl ? await newSchema(postgresUrl) : null;
  if (schema) cleanUps.push(schema.drop);
  // Port 0 has the system choose a free one, so several sites can run side by side.
  const own = {
    PORT: '0',
    VANTREL_HOST: '127.0.0.1',
    VANTREL_DATA: untilRemoved(await newDataFolder()),
    VANTREL_DATABASE_URL: schema?.url ?? '',
    VANTREL_KEY: randomBytes(32).toString('base64'),
  };
  const settings = settingsOf(own);

  return {
    settings,
    start: async (application = built, signInDigest = '') => {
      // The server itself runs from its sources here, but its worker is taken from the build.
      const worker = pathToFileURL(join(built, 'worker.js'));
      const server = await startServer(settings, { application, worker, signInDigest });
      cleanUps.push(server.close);
      return server;
    },
    startProcess: (environment) => {
      // The order matters: the values of this site override what the shell of the developer has
      // set, and those of a test override both.
      const child = spawn(process.execPath, [join(built, 'main.js')], {
        env: { ...process.env, ...own, ...environment },
      });
      // Listened for from the beginning. If the process ends by itself, `end` finds this promise
      // settled and does not wait for an event that has passed.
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
          // Searched in all the output so far, as a line can arrive in pieces. The line break in
          // the pattern keeps half an address from being taken for the whole.
          const url = output.match(/running at\s+(\S+)\n/)?.[1];
          if (url) started({ url, output: () => output, end });
        };
        for (const stream of [child.stdout, child.stderr]) stream.on('data', hear);
        // After a start this changes nothing, since a promise settles once.
        ended.then(([code]) => failed(new Error(`Exit ${code}: ${output}`)), failed);
      });
    },
    remove: async () => {
      // Last in, first out: servers and processes end before the schema and the folders they use
      // are taken away.
      for (const cleanUp of cleanUps.toReversed()) await cleanUp();
    },
  };
}

/**
 * The promise is kept rather than its result, so accounts made at the same time share one hash
 * too.
 */
let passwordHash: Promise<string> | undefined;

/** Makes the account <name>@site.example and signs it in. */
export async function addAccount(database: Database, name: string, role: AccountRole): Promise<ServerSession> {
  passwordHash ??= hashPassword(password);
  const account = await createAccount(database, { email: `${name}@site.example`, name, role }, await passwordHash);
  return beginSession(database, account);
}
