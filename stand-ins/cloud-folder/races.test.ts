/*
 * Plays through the orders in which the requests of two users can reach one folder. everyPause
 * stops Ana before her first request, then before her second, and so on; everyRace does the same
 * with Ben for each of her pauses. Each round gets a fresh folder, so no race sees the traces of
 * another. The tests let the other user act during a pause, finish the held work, and compare what
 * opens with what is listed. Errors of held work come back as values, so a round can look at both
 * outcomes.
 */
import { describe, expect, it } from 'vitest';
import { VersionConflictError } from '../../src/storage/backend';
import type { CloudProvider } from '../../src/storage/cloud/cloud-client';
import { heldAfter, opened, providers, type TeamFolder, teamFolder, tinyProject } from './team-folder.fixture';

/**
 * The folder is an argument because each round makes a new one.
 */
type Work = (folder: TeamFolder) => Promise<unknown>;

/**
 * Leaves project p at version 1, on which the savers below base their saves, and an empty shared
 * list, which the adders spread.
 */
async function folderWithProject(provider: CloudProvider): Promise<TeamFolder> {
  const folder = teamFolder(provider);
  await folder.ana.saveProject('p', tinyProject('first'));
  await folder.ana.changeShared('list', () => []);
  return folder;
}

/** Ana's work, held before each of its requests in turn, and at last not at all. */
async function* everyPause(provider: CloudProvider, work: Work) {
  // Work with three requests gives four rounds: held before request 0, 1 and 2, and with count 3
  // not held at all. That last round is yielded too, and then the loop ends.
  for (let count = 0, wasHeld = true; wasHeld; count++) {
    const folder = await folderWithProject(provider);
    const ana = await heldAfter(folder, 'ana', count, () => work(folder));
    wasHeld = ana.wasHeld;
    // The caller decides when the held work goes on. If it never calls finish, the work stays
    // stuck at that request.
    yield { folder, count, finish: ana.finish };
  }
}

/** Every order in which Ana gets some way, then Ben gets some way, then she ends and then he does. */
async function* everyRace(provider: CloudProvider, anas: Work, bens: Work) {
  for (let bensCount = 0, wasHeld = true; wasHeld; bensCount++) {
    wasHeld = false;
    for await (const { folder, count, finish } of everyPause(provider, anas)) {
      const ben = await heldAfter(folder, 'ben', bensCount, () => bens(folder));
      // How many requests Ben makes can depend on how far Ana has got. So the outer loop goes on
      // while he was held in at least one of her rounds, and ends with the first count that he
      // reaches in none.
      wasHeld ||= ben.wasHeld;
      // The elements are evaluated in order, so Ana's work has ended before Ben's is released.
      yield { folder, ends: [await finish(), await ben.finish()], race: `Ana ${count}, Ben ${bensCount}` };
    }
  }
}

const anaSaves: Work = ({ ana }) => ana.saveProject('p', tinyProject('Ana'), 1);
const benSaves: Work = ({ ben }) => ben.saveProject('p', tinyProject('Ben'), 1);

describe.each(providers)('two users in one folder of %s', { timeout: 60_000 }, (provider) => {
  it('never lets two savers both succeed, in whatever order their requests arrive', async () => {
    let replaced = 0;
    for await (const { folder, ends, race } of everyRace(provider, anaSaves, benSaves)) {
      // A save that succeeds ends with its version number, one that fails with an error. If both
      // succeeded, the second number would be among the refusals and fail the check below. If
      // neither did, the winner is -1 and both are refusals.
      const winner = ends.findIndex((end) => typeof end === 'number');
      const refusals = ends.filter((_, place) => place !== winner) as Error[];
      for (const refusal of refusals) expect(refusal, race).toBeInstanceOf(VersionConflictError);
      const [name, version] = await opened(folder.ana);
      expect(await folder.ana.listProjects(), race).toMatchObject([{ name, version }]);
      // On OneDrive exactly one save succeeds, and it makes version 2.
      if (provider === 'onedrive') expect([ends[winner], version], race).toEqual([2, 2]);
      // Goes on only if the project that opens is not the winner's, for example when Ana got a
      // version number but the file holds Ben's name.
      if (winner < 0 || name === ['Ana', 'Ben'][winner]) continue;
      // A whole save has passed between the other's test and write. Both come to know of it.
      replaced++;
      expect(refusals[0].message, race).toContain('has taken the place of theirs');
      // The winner goes on from version 2, which was reported to him, and is refused because the
      // file holds the other's work.
      const next = [folder.ana, folder.ben][winner].saveProject('p', tinyProject('next'), 2);
      await expect(next, race).rejects.toThrow(VersionConflictError);
    }
    // This has to occur in at least one race on Google Drive and in none on OneDrive.
    expect(replaced > 0).toBe(provider === 'gdrive');
  });

  it('gives a reader the version that belongs to what he reads, and lets him go on from it', async () => {
    for await (const { folder, finish } of everyPause(provider, anaSaves)) {
      const [name, version] = await opened(folder.ben);
      expect(version).toBe(name === 'Ana' ? 2 : 1);
      if (name !== 'Ana') continue;
      // Ana's file has arrived but her save may not have ended. Ben builds version 3 on it, and
      // the rest of her work must not set the list back to version 2.
      expect(await folder.ben.saveProject('p', tinyProject('Ben'), 2)).toBe(3);
      await finish();
      expect(await folder.ben.listProjects()).toMatchObject([{ name: 'Ben', version: 3 }]);
    }
    // Now the reader is held while a whole save passes. She may get the old pair or the new one,
    // but not the name of one with the version of the other.
    for await (const { folder, finish } of everyPause(provider, ({ ana }) => opened(ana))) {
      await benSaves(folder);
      expect(await finish()).toBeOneOf([
        ['first', 1],
        ['Ben', 2],
      ]);
    }
  });

  it('goes on after a saver has died, and overwrites nothing of hers', async () => {
    // finish is never called, so Ana's save ends for good at the request where it was held.
    for await (const { folder } of everyPause(provider, anaSaves)) {
      const [name, version] = await opened(folder.ben);
      // If her file has arrived, a save based on version 1 is refused and names her. Otherwise
      // version 1 is still the current one, and the next save gives 2.
      if (name === 'Ana') await expect(benSaves(folder)).rejects.toThrow(/^Ana Ruiz saved P at .+ after you opened it/);
      expect(await folder.ben.saveProject('p', tinyProject('Ben'), version)).toBe(version! + 1);
      expect(await folder.ben.listProjects()).toMatchObject([{ name: 'Ben', version: version! + 1 }]);
    }
  });

  it('lets a saver whose network broke try again', async () => {
    for await (const { folder, finish } of everyPause(provider, anaSaves)) {
      // The request already held is released by finish; the ones after it fail.
      folder.team.onRequest = () => Promise.reject(new TypeError('Failed to fetch'));
      if (!((await finish()) instanceof Error)) continue;
      folder.team.onRequest = undefined;
      // The first attempt may have written the file before it broke. Ana still bases her save on
      // version 1 and must not be refused because of her own work.
      const version = await folder.ana.saveProject('p', tinyProject('again'), 1);
      expect(await opened(folder.ben)).toEqual(['again', version]);
    }
  });

  it('never leaves a project unlisted that was saved while it was being deleted', async () => {
    for await (const { folder, finish } of everyPause(provider, ({ ana }) => ana.deleteProject('p'))) {
      await benSaves(folder);
      await finish();
      const [name] = await opened(folder.ben);
      // Either the save or the deletion may prevail, but the list has to agree with what opens.
      expect(await folder.ben.listProjects()).toMatchObject(name ? [{ name }] : []);
    }
  });

  it("lists a new project whatever a colleague's save does to the catalogue", async () => {
    for await (const { folder, finish } of everyPause(provider, anaSaves)) {
      // Both saves change the catalogue, so the one that writes it later must keep the entry of
      // the other.
      await folder.ben.saveProject('q', tinyProject('new', 'Q'));
      await finish();
      expect(await folder.ana.listProjects()).toMatchObject([{ version: 2 }, { name: 'new', version: 1 }]);
    }
  });

  it('makes each of two additions to a shared setting once', async () => {
    const adds =
      (account: 'ana' | 'ben'): Work =>
      (folder) =>
        folder[account].changeShared('list', (list) => [...(list as string[]), account]);
    for await (const { folder, race } of everyRace(provider, adds('ana'), adds('ben'))) {
      const list = (await folder.openAs('ben').getShared('list')) as string[];
      // What Google Drive leaves open: one is held between test and write, while the other writes and looks again.
      const isOpen = provider === 'gdrive' && /^Ana [0-3], Ben 3$|^Ana 3, Ben 5$/.test(race);
      // Either may come first, so the list is sorted. A lost addition or one made twice fails
      // here.
      if (!isOpen) expect(list.toSorted(), race).toEqual(['ana', 'ben']);
    }
  });
});
