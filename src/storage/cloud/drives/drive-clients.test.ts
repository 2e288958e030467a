/*
 * Runs the Google Drive and OneDrive clients against a simulated drive, in which two users share
 * one folder. The first block puts both providers through the same tests, and the other two hold
 * what is tested for one provider alone. What one user writes is often read back through the
 * other's client, so it must really have reached the drive. Through onRequest a test can watch a
 * request, answer it itself, let it fail, or have the other user act just before it arrives; when
 * that gives nothing, the simulated drive answers.
 */
import { describe, expect, test } from 'vitest';
import { addItem, teamFolder } from '../../../../stand-ins/drives/drive';
import { type SeenRequest, type TeamDrive, teamDrive } from '../../../../stand-ins/drives/team-drive.fixture';
import { type CloudClient, EtagConflictError } from '../cloud-client';

const json = (text: string) => new Blob([text]);

/** Three parts long, and different in each. */
const largeText = (mark: string) => Array.from({ length: 1100 }, (_, line) => `${mark}${line}`.padEnd(10_000)).join('');

/**
 * Finds the file anew each time, so it reads what the client now takes for the file of that name.
 * Undefined means that there is none.
 */
async function textOf(client: CloudClient, { folder }: TeamDrive, name: string): Promise<string | undefined> {
  const file = await client.find(folder.id, name);
  return file ? (await client.read(file)).text() : undefined;
}

/** Lets something happen just before the first request of a kind arrives. */
function before(team: TeamDrive, isIt: (request: SeenRequest) => boolean, happen: () => unknown): void {
  // The hook removes itself before it lets anything happen. Otherwise the requests that the other
  // user then makes could set it off again.
  team.onRequest = (request) => {
    if (!isIt(request)) return undefined;
    team.onRequest = undefined;
    return happen();
  };
}

/**
 * Content-Range tells which bytes of the whole a request carries, so it marks the parts of a long
 * upload.
 */
const isPart = ({ headers }: SeenRequest) => headers.has('Content-Range');

// The odd names hold characters that need care on the way: a quote and a backslash inside Google's
// query text, "#" and "%" inside an address. The providers also differ in the message for a file
// that exists although it should be absent.
describe.each([
  {
    provider: 'gdrive',
    label: 'Google Drive',
    top: 'root',
    oddName: "O'Neil\\ and é.json",
    taken: 'created meanwhile',
  },
  { provider: 'onedrive', label: 'OneDrive', top: '~me', oddName: "O'Neil #1 50% é.json", taken: 'changed' },
] as const)('$label', ({ provider, label, top, oddName, taken }) => {
  test('what one writes, the other lists through all pages, reads and removes', async () => {
    const team = teamDrive(provider);
    const { ana, ben, folder } = team;
    const names = [oddName, 'a.json', 'b.json', 'c.json', 'd.json'];
    for (const name of names) await ana.write(folder.id, name, json(`"${name}"`));
    await ana.createFolder(folder.id, 'No file');
    // The default sort puts capitals before small letters, so the odd name stays first, as in the
    // list of names. That is why slice(1) below leaves out just the removed file.
    const listed = async () => (await ben.list(folder.id)).map(({ name }) => name).sort();
    expect(await listed()).toEqual(names);
    expect(await textOf(ben, team, oddName)).toBe(`"${oddName}"`);

    await ben.remove((await ben.find(folder.id, oddName))!);
    expect(await listed()).toEqual(names.slice(1));
    expect(await ana.find(folder.id, oddName)).toBeNull();
  });

  test('a user browses to the shared folder, and works in a new one of his own', async () => {
    const { ben, folder } = teamDrive(provider);
    expect(await ben.account()).toEqual({ email: 'ben@example.com', name: 'Ben Okafor' });
    expect((await ben.folders(null)).map(({ id }) => id)).toEqual([top, '~shared']);
    expect(await ben.folders('~shared')).toEqual([folder]);

    // Neither the top level nor "~shared" can hold a new folder itself. Both A and B must land in
    // the user's own drive, beside C.
    const made = [await ben.createFolder(null, 'A'), await ben.createFolder('~shared', 'B')];
    made.push(await ben.createFolder(top, 'C'));
    expect(await ben.folders(top)).toEqual(made);
    const file = await ben.write(made[0].id, 'a.json', json('1'));
    expect(await ben.list(made[0].id)).toEqual([file]);
    expect(await ben.folders(made[0].id)).toEqual([]);
  });

  test.each([
    { size: 'small', text: 'mine' },
    { size: 'large', text: largeText('mine') },
  ])('a $size file is written only while its condition holds', async ({ text }) => {
    const team = teamDrive(provider);
    const { ana, ben, folder } = team;
    const write = (options: object) => ana.write(folder.id, 'a.json', json(text), options);

    const first = await write({ existing: null, ifMatch: '' });
    // Without an existing file in the options, the client has to look it up and then compare its
    // etag.
    const second = await write({ ifMatch: first.etag });
    // Comparing to a boolean keeps a failure from printing eleven million characters.
    expect((await textOf(ben, team, 'a.json')) === text).toBe(true);

    const bens = await ben.write(folder.id, 'a.json', json('his'));
    // The etag was right until the other user wrote, so this write must fail and leave his text in
    // place.
    await expect(write({ existing: second, ifMatch: second.etag })).rejects.toEqual(new EtagConflictError('changed'));
    await expect(write({ existing: null, ifMatch: '' })).rejects.toEqual(new EtagConflictError(taken));
    expect(await textOf(ana, team, 'a.json')).toBe('his');

    await ben.remove(bens);
    await expect(write({ existing: bens, ifMatch: bens.etag })).rejects.toBeInstanceOf(EtagConflictError);
    // The name is taken again, but by a new file. The etag of the very first one must not fit it,
    // even if both count their versions from the same number.
    await ben.write(folder.id, 'a.json', json('his again'));
    await expect(write({ existing: first, ifMatch: first.etag })).rejects.toBeInstanceOf(EtagConflictError);
  });

  test.each(['changed', 'created'])('a file that is %s during a long upload is not overwritten', async (what) => {
    const team = teamDrive(provider);
    const { ana, ben, folder } = team;
    const existing = what === 'changed' ? await ana.write(folder.id, 'a.json', json('old')) : null;
    // The condition still holds when the upload begins, and is broken just before its first part
    // arrives. A test of it at the start alone would miss this.
    before(team, isPart, () => ben.write(folder.id, 'a.json', json('his')));
    const writing = ana.write(folder.id, 'a.json', json(largeText('mine')), {
      existing,
      ifMatch: existing?.etag ?? '',
    });
    await expect(writing).rejects.toBeInstanceOf(EtagConflictError);
    expect(await textOf(ana, team, 'a.json')).toBe('his');
    // An upload that is given up must not stay open on the drive.
    expect(team.drive.uploads.size).toBe(0);
  });

  test('an upload tells its progress without the token, and one that breaks off leaves the old file', async () => {
    const team = teamDrive(provider);
    const { ana, folder } = team;
    await ana.write(folder.id, 'a.json', json('old'));
    const shares: number[] = [];
    const tokens = new Set<string | null>();
    // The header is noted before the failure, so the third part is checked for a token too. It
    // fails because two parts have reported their shares by then.
    team.onRequest = (request) => {
      if (isPart(request)) tokens.add(request.headers.get('Authorization'));
      if (shares.length === 2) throw new TypeError('Failed to fetch');
    };
    const writing = ana.write(folder.id, 'a.json', json(largeText('new')), {
      onProgress: (share) => shares.push(share),
    });
    await expect(writing).rejects.toThrow(`Cannot reach ${label}. Check the internet connection.`);
    // Two of the three parts bring the shares to between 0.4 and 0.5, then to between 0.9 and 1.
    expect(shares.map((share) => Math.floor(share * 10))).toEqual([4, 9]);
    expect([...tokens]).toEqual([null]);
    // Two shares remain noted, so the hook would let the following read fail as well.
    team.onRequest = undefined;
    expect(await textOf(ana, team, 'a.json')).toBe('old');
  });

  // If find gave null here, a caller would take the file for absent and might make a second one.
  // The first case also shows that only 200 of the 300 characters get into the message.
  test.each([
    { answer: new Response('x'.repeat(300), { status: 503 }), message: `${label}: 503 ${'x'.repeat(200)}` },
    {
      answer: new Response('<html>Hotel Wi-Fi'),
      message: `${label} gave an answer that cannot be understood. Try again later.`,
    },
  ])(
    'an answer with status $answer.status that names no file is not taken for "absent"',
    async ({ answer, message }) => {
      const team = teamDrive(provider);
      team.onRequest = () => answer;
      await expect(team.ana.find(team.folder.id, 'a.json')).rejects.toEqual(new Error(message));
    },
  );
});

describe('Google Drive alone', () => {
  // Looks into the drive itself, because the client hides younger files of the same name. Folders
  // have no content and are not counted.
  const filesLeft = ({ drive }: TeamDrive) => [...drive.items.values()].filter((item) => item.content && !item.trashed);

  test('of files with one name, everybody sees the oldest', async () => {
    const team = teamDrive('gdrive');
    for (const text of ['oldest', 'second', 'third', 'fourth']) {
      // Puts the files straight into the drive, since a write through the client would replace the
      // first one or remove its own twin.
      addItem(team.drive, { name: 'a.json', parentId: teamFolder.id, owner: 'ana', content: json(text) });
    }
    expect(await textOf(team.ben, team, 'a.json')).toBe('oldest');
    expect(await team.ben.list(teamFolder.id)).toEqual([await team.ana.find(teamFolder.id, 'a.json')]);
  });

  test.each([
    { options: { ifMatch: '' }, outcome: 'created meanwhile', text: 'his' },
    { options: {}, outcome: 'written', text: 'mine' },
  ])('who makes the younger twin removes it: $outcome', async ({ options, outcome, text }) => {
    const team = teamDrive('gdrive');
    const { ana, ben, folder } = team;
    // The first user has found no file and is about to make one when the other makes his. Hers is
    // therefore the younger: with the condition she must give way, without it her text goes into
    // his file.
    before(
      team,
      ({ method }) => method === 'POST',
      () => ben.write(folder.id, 'a.json', json('his'), options),
    );
    // Turns a failure into its message, so that both outcomes can be compared in the same way.
    const result = await ana.write(folder.id, 'a.json', json('mine'), options).then(
      () => 'written',
      (error) => error.message,
    );
    expect([result, await textOf(ben, team, 'a.json'), filesLeft(team).length]).toEqual([outcome, text, 1]);
  });

  test('a refused token is renewed and the request repeated, but only once', async () => {
    const team = teamDrive('gdrive');
    const file = await team.ana.write(team.folder.id, 'a.json', json('old'));
    team.drive.tokenGeneration++;
    // With the file given and no condition there is no search beforehand, so it is the upload
    // itself that is refused and must be sent again with its content.
    await team.ana.write(team.folder.id, 'a.json', json('new'), { existing: file });
    expect(await textOf(team.ben, team, 'a.json')).toBe('new');

    let count = 0;
    // The answers are numbered: the message with "2" proves that a second request was made and no
    // third. Its 300 characters also show that the text of a repeated request is not shortened.
    team.onRequest = () => new Response(`${++count}`.repeat(300), { status: 401 });
    await expect(team.ana.account()).rejects.toEqual(new Error(`Google Drive: 401 ${'2'.repeat(300)}`));
  });
});

describe('OneDrive alone', () => {
  test('a link to a next page on another host is not followed', async () => {
    const team = teamDrive('onedrive');
    const addresses: string[] = [];
    team.onRequest = ({ address }) => {
      // The host only begins like the right one, so comparing the start of the address without the
      // slash after the host would let it pass. Just the first answer has the link, as push
      // returns the new length.
      const link = addresses.push(address) === 1 ? 'https://graph.microsoft.com.example.org/more' : undefined;
      return Response.json({ value: [], '@odata.nextLink': link });
    };
    await expect(team.ana.list(team.folder.id)).rejects.toThrow('cannot be understood');
    expect(addresses).toHaveLength(1);
  });

  test('a refused token fails the request, and the next one gets a new token', async () => {
    const { ana, drive } = teamDrive('onedrive');
    await ana.account();
    drive.tokenGeneration++;
    // The refusal makes the client forget its token, which is why the same call succeeds on the
    // next line.
    await expect(ana.account()).rejects.toThrow('OneDrive: 401');
    await expect(ana.account()).resolves.toMatchObject({ name: 'Ana Ruiz' });
  });

  test('an id without a drive means the own drive, where a taken folder name gives another', async () => {
    const { ana } = teamDrive('onedrive');
    // The id is written once with nothing before the "!" and once without the sign, and both must
    // reach the same folder.
    const file = await ana.write('!01team', 'a.json', json('1'));
    expect(await ana.list('01team')).toEqual([file]);
    expect(await ana.createFolder('~me', 'Site team')).toMatchObject({ name: 'Site team 1' });
  });
});
