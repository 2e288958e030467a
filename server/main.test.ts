import { createHash, randomBytes } from 'node:crypto';
import { mkdir, rename, rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { afterAll, beforeAll, describe, expect, it, onTestFinished } from 'vitest';
import type { ProjectFile } from '../src/interchange/project-file';
import { VersionConflictError } from '../src/storage/backend';
import { projectNamed } from '../src/storage/contract.fixture';
import { serverBackend } from '../src/storage/server-backend';
import { serverSetup } from '../src/storage/server-request';
import { testDatabaseUrl } from './database/database.fixture';
import { password, type ServerProcess, type TestSite, testSite } from './server.fixture';

describe('the server as a process', { timeout: 300_000 }, () => {
  let site: TestSite;
  let server: ServerProcess;
  let token: string;

  beforeAll(async () => {
    site = await testSite();
    // As a kill during the very first start leaves it.
    await rm(join(site.settings.dataFolder, 'database'), { recursive: true });
    const halfMade = join(site.settings.dataFolder, 'database.new');
    await mkdir(halfMade);
    await writeFile(join(halfMade, 'PG_VERSION'), '');
    server = await site.startProcess();
    ({ token } = await serverSetup(server.url, 'ann@site.example', 'Ann', password));
  }, 180_000);
  afterAll(() => site.remove());

  it.each([
    [{}, 'Another Vantrel Server is using'],
    [{ PORT: 'eighty' }, 'PORT must be a number'],
    [{ VANTREL_DATA: 'package.json' }, 'Cannot use the data folder'],
    [{ VANTREL_DATABASE_URL: 'me:s3cret@127.0.0.1' }, 'must have the form'],
    [{ VANTREL_DATABASE_URL: 'postgres://me:s3cret@127.0.0.1:1/plans' }, 'Cannot use the database'],
    [{ VANTREL_DATABASE_URL: 'postgres://me:s3cret#@127.0.0.1:1/plans' }, 'Cannot use the database'],
  ])('says in one line why it does not start with %j', async (environment, reason) => {
    const { message } = await site.startProcess(environment).catch((error) => error);
    expect(message).toMatch(new RegExp(`^Exit 1: .*${reason}.*\\.\\n$`));
    expect(message).not.toContain('s3cret');
  });

  it('comes back from a kill in the middle of saves with every answered save, and each project whole', async () => {
    /** Noise, which stays long when it is compressed: writing it is much of a save. */
    const inVersion = (id: string, version: number): ProjectFile => ({
      ...projectNamed(id, `${version}`),
      modelFileName: createHash('shake128', { outputLength: 600_000 }).update(`${id}${version}`).digest('base64'),
    });
    const answered = new Map([...'abc'].map((id) => [id, 0]));

    for (let kill = 0; kill < Number(process.env.VANTREL_TEST_KILLS ?? 3); kill++) {
      const backend = serverBackend(server.url, token, null);
      const saveNext = async (id: string) => {
        const version = answered.get(id)!;
        answered.set(id, await backend.saveProject(id, inVersion(id, version + 1), version));
      };
      await Promise.all([...answered.keys()].map(saveNext));
      const saving = [...answered.keys()].map(async (id) => {
        for (;;) await saveNext(id);
      });
      const ends = Promise.all(saving.map((saves) => saves.catch((error) => error.message)));
      await delay(100 + Math.random() * 300);
      await server.end('SIGKILL');
      for (const end of await ends) expect(end).toContain('Cannot reach');
      for (const secret of [password, token]) expect(server.output()).not.toContain(secret);

      server = await site.startProcess();
      const restarted = serverBackend(server.url, token, null);
      const list = await restarted.listProjects();
      for (const [id, before] of answered) {
        const { project, version } = (await restarted.getProject(id))!;
        expect(version).toBeOneOf([before, before + 1]);
        expect(project).toEqual(inVersion(id, version));
        expect(list).toContainEqual(expect.objectContaining({ id, version, name: `${version}` }));
        answered.set(id, version);
      }
    }
  });

  it.skipIf(process.platform === 'win32')('keeps its files from the other users of the computer', async () => {
    expect((await stat(join(site.settings.dataFolder, 'database'))).mode & 0o077).toBe(0);
  });

  it.skipIf(process.platform === 'win32')('ends with the reason when its disk fails, and loses nothing', async () => {
    const backend = () => serverBackend(server.url, token, null);
    await backend().saveProject('kept', projectNamed('K'));
    // More than one file of the database's journal holds, so that it needs another.
    const large = { ...projectNamed('K'), modelFileName: randomBytes(17 * 2 ** 20).toString('base64') };
    const journal = join(site.settings.dataFolder, 'database/pg_wal');
    await rename(journal, `${journal}.away`);
    await expect(backend().saveProject('kept', large)).rejects.toThrow('Cannot reach');
    await server.end('SIGKILL');
    expect(server.output()).toMatch(/The database cannot go on \(.*pg_wal.*\.\n$/);

    await rename(`${journal}.away`, journal);
    server = await site.startProcess();
    expect(await backend().getProject('kept')).toEqual({ project: projectNamed('K'), version: 1 });
  });
});

it.runIf(testDatabaseUrl)(
  'lets one of twenty saves win each version, through two servers on one PostgreSQL',
  { timeout: 300_000 },
  async () => {
    const site = await testSite(testDatabaseUrl);
    onTestFinished(site.remove);
    const servers = await Promise.all([site.startProcess(), site.startProcess()]);
    const setups = servers.map(({ url }, n) => serverSetup(url, `${n}@site.example`, '', password));
    expect((await Promise.allSettled(setups)).map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected']);
    const { token } = await Promise.any(setups);
    const clients = Array.from({ length: 20 }, (_, n) => serverBackend(servers[n % 2].url, token, null));

    for (let version = 1; version <= 50; version++) {
      const ends = await Promise.all(
        clients.map((client, n) => client.saveProject('p', projectNamed('P', `${n}`), version - 1).catch((e) => e)),
      );
      expect(ends.filter((end) => !(end instanceof VersionConflictError && end.version === version))).toEqual([
        version,
      ]);
      const stored = await clients[version % 2].getProject('p');
      expect(stored).toMatchObject({ version, project: { schedule: { projectName: `${ends.indexOf(version)}` } } });
    }
  },
);
