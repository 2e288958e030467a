import type { ProjectFile } from '../../src/interchange/project-file';
import type { StorageBackend } from '../../src/storage/backend';
import type { CloudProvider } from '../../src/storage/cloud/cloud-client';
import { cloudFolderBackend } from '../../src/storage/cloud/folder-backend';
import { projectNamed } from '../../src/storage/contract.fixture';
import { type Account, accounts } from '../drives/drive';
import { teamDrive } from '../drives/team-drive.fixture';

export const providers = ['gdrive', 'onedrive'] as const;

export type TeamFolder = ReturnType<typeof teamFolder>;

/** An empty folder with the backends of two users, and ways to reach its files past them. */
export function teamFolder(provider: CloudProvider) {
  const team = teamDrive(provider);
  const openAs = (account: Account) =>
    cloudFolderBackend(team[account], team.folder, { ...accounts[account], role: 'planner' });
  return {
    team,
    openAs,
    ana: openAs('ana'),
    ben: openAs('ben'),
    put: (name: string, text: string) => team.ben.write(team.folder.id, name, new Blob([text])),
    textOf: async (name: string) => (await team.ben.read((await team.ben.find(team.folder.id, name))!)).text(),
    names: async () => (await team.ben.list(team.folder.id)).map(({ name }) => name).sort(),
  };
}

/** A project of a few bytes, for tests that save it hundreds of times. */
export function tinyProject(projectName: string, projectCode = 'P'): ProjectFile {
  return { ...blank, schedule: { projectCode, projectName } as ProjectFile['schedule'] };
}

const blank = { ...projectNamed(''), links: [], rules: [], profiles: [], segments: [], groups: [], paths: [] };

/** The name and the version with which a project opens. */
export async function opened(backend: StorageBackend, id = 'p'): Promise<[string?, number?]> {
  const stored = await backend.getProject(id);
  return stored ? [stored.project.schedule!.projectName, stored.version] : [];
}

/** Starts some work of one user, and holds it up when so many of its requests have passed. */
export async function heldAfter<Result>(
  { team }: TeamFolder,
  account: Account,
  count: number,
  work: () => Promise<Result>,
) {
  const before = team.onRequest;
  let passed = 0;
  let release = () => {};
  let ending!: Promise<Result | Error>;
  const wasHeld = await new Promise<boolean>((tell) => {
    team.onRequest = (request) => {
      if (request.account !== account || passed++ !== count) return before?.(request);
      tell(true);
      return new Promise<void>((resolve) => {
        release = resolve;
      });
    };
    ending = work().catch((error: Error) => error);
    void ending.then(() => tell(false));
  });
  passed = Infinity;
  const finish = () => {
    release();
    return ending;
  };
  return { wasHeld, finish };
}
