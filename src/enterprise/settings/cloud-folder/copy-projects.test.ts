import 'fake-indexeddb/auto';
import { expect, it, vi } from 'vitest';
import { makeId } from '../../../basics/ids';
import { browserBackend } from '../../../storage/browser-backend';
import { projectNamed } from '../../../storage/contract.fixture';
import { copyProjects } from './copy-projects';

async function placeWith(name: string, ...codes: string[]) {
  const place = browserBackend(makeId('test'));
  for (const code of codes) await place.saveProject(code, projectNamed(code, name));
  return place;
}

it.each([
  [true, 'mine', 'Copying 2 of 2…', 'Copied 2 projects from this browser to the cloud folder.'],
  [
    false,
    'theirs',
    'Copying 1 of 1…',
    'Copied 1 project from this browser to the cloud folder. Left 1 project in the folder unchanged.',
  ],
])('asks once about what the folder holds, and goes by the answer %s', async (answer, nameOfB, progress, message) => {
  const folder = await placeWith('theirs', 'B', 'C');
  const dialogue = { confirm: vi.fn(async () => answer), say: vi.fn() };
  expect(await copyProjects(await placeWith('mine', 'A', 'B'), folder, dialogue)).toBe(message);
  expect(dialogue.confirm).toHaveBeenCalledExactlyOnceWith(
    expect.stringContaining(':\n• B theirs\n\n'),
    expect.anything(),
  );
  expect(dialogue.say).toHaveBeenLastCalledWith(progress);
  expect((await folder.listProjects()).map(({ name }) => name)).toEqual(['mine', nameOfB, 'theirs']);
});

it('stops at a failure and says how far it came', async () => {
  const folder = await placeWith('theirs');
  const saveProject = vi.fn().mockImplementationOnce(folder.saveProject).mockRejectedValue(new Error('It is full.'));
  const dialogue = { confirm: vi.fn(), say: vi.fn() };
  const copying = copyProjects(await placeWith('mine', 'A', 'B', 'C'), { ...folder, saveProject }, dialogue);
  await expect(copying).rejects.toThrow('Copied 1 of 3 projects, then B failed: It is full.');
  expect(dialogue.confirm).not.toHaveBeenCalled();
  expect(await folder.listProjects()).toMatchObject([{ id: 'A' }]);
});
