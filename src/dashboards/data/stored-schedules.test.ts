/*
 * Tests readSchedules against an in-memory place, in which each project carries a version number
 * and an answer can be held back. A helper runs one reading to its end and collects every state it
 * shows; the last state can be handed to the next reading as what was shown before. Readings are
 * remembered by place and project beyond a single call, and ids such as 'a' recur between the
 * tests, so each test makes a place of its own.
 */
import { expect, test, vi } from 'vitest';
import { makeId } from '../../basics/ids';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { ProjectFile } from '../../interchange/project-file';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { noSchedules, readSchedules, type StoredSchedules } from './stored-schedules';

/** A place with a project for each id. Those in `waiting` are answered when their function there is called. */
function placeWith(...ids: string[]) {
  const versions = new Map(ids.map((id) => [id, 1]));
  const waiting = new Map<string, () => void>();
  const getProject = vi.fn(async (id: string) => {
    // The promise's own resolver replaces the placeholder set by the test, so the entry is worth
    // calling only after getProject has begun for that id.
    if (waiting.has(id)) await new Promise<void>((answer) => waiting.set(id, answer));
    const version = versions.get(id);
    if (!version) throw new Error('Gone');
    // The version goes into the project code, which shows from which save a schedule was read. The
    // sourceXer is there to be found missing later.
    const schedule = { ...exampleProject({ A: {} }), projectCode: `${id} v${version}`, sourceXer: { TASK: [] } };
    return { project: { schedule } as unknown as ProjectFile, version };
  });
  const listProjects = async () => [...versions].map(([id, version]) => ({ id, version }) as ProjectListEntry);
  return { place: makeId('place'), versions, waiting, getProject, listProjects };
}

const wanted = (...ids: string[]) => ({ ids, withAll: false, openId: null as string | null });

/** All that is shown until the reading ends. */
async function shown(place: ReturnType<typeof placeWith>, wants = wanted(), before = noSchedules) {
  const states: StoredSchedules[] = [];
  await readSchedules(place, wants, before, { isLatest: () => true, show: (state) => states.push(state) });
  return states;
}

const codes = ({ byId }: StoredSchedules) => [...byId].map(([id, schedule]) => [id, schedule?.projectCode]);

test('each project is shown as it arrives, and read again only after it has been saved', async () => {
  const place = placeWith('a', 'b');
  const states = await shown(place, wanted('a', 'b', 'a', 'gone'));
  // The repeated 'a' is read once, which leaves a, b and gone. Each adds an entry, also the null
  // of 'gone', giving sizes 1, 2 and 3; the closing call shows the same three again.
  expect(states.map(({ byId }) => byId.size)).toEqual([1, 2, 3, 3]);
  const first = states.at(-1)!;
  expect(codes(first)).toEqual([
    ['a', 'a v1'],
    ['b', 'b v1'],
    ['gone', undefined],
  ]);
  expect(first.byId.get('a')).not.toHaveProperty('sourceXer');

  place.getProject.mockClear();
  place.versions.set('b', 2);
  const second = (await shown(place, wanted('a', 'b'), first)).at(-1)!;
  // Version 1 of 'a' is still remembered, so only 'b', now at version 2, is fetched.
  expect(place.getProject.mock.calls).toEqual([['b']]);
  expect(second.byId.get('a')).toBe(first.byId.get('a'));
  expect(codes(second)[1]).toEqual(['b', 'b v2']);
  // What is as it was gives no reason to draw anything.
  expect((await shown(place, wanted('a', 'b'), second)).map(({ byId }) => byId)).toEqual([second.byId]);
});

test('what could not be read is tried again, and an unknown project breaks nothing', async () => {
  const place = placeWith('a', 'b');
  // Only the first call fails, which is the one for 'a'. A failed reading is forgotten, so the
  // later call fetches 'a' again although its version is still 1.
  place.getProject.mockRejectedValueOnce(new Error('Offline'));
  expect(codes((await shown(place, wanted('a', 'b'))).at(-1)!)).toEqual([
    ['a', undefined],
    ['b', 'b v1'],
  ]);
  expect(codes((await shown(place, wanted('a'))).at(-1)!)).toEqual([['a', 'a v1']]);
});

test('the answer to an earlier choice is not shown, and nothing more is read for it', async () => {
  const place = placeWith('slow', 'next', 'other');
  place.waiting.set('slow', () => {});
  let isLatest = true;
  const show = vi.fn();
  const overtaken = readSchedules(place, wanted('slow', 'next'), noSchedules, { isLatest: () => isLatest, show });
  // The first project must be hanging in getProject before the choice changes. Otherwise the
  // reading would stop before asking for it, and no resolver would be there to call.
  await vi.waitFor(() => expect(place.getProject).toHaveBeenCalledOnce());
  isLatest = false;
  expect(codes((await shown(place, wanted('other'))).at(-1)!)).toEqual([['other', 'other v1']]);
  place.waiting.get('slow')!();
  await overtaken;
  expect(show).not.toHaveBeenCalled();
  // 'next' is missing because the reading checks isLatest again as soon as 'slow' has answered.
  expect(place.getProject.mock.calls).toEqual([['slow'], ['other']]);
});

test('all projects of the place are shown at once; the open one is at hand', async () => {
  const place = placeWith('a', 'open', 'b');
  const states = await shown(place, { ids: [], withAll: true, openId: 'open' });
  // With no ids asked for by name, nothing is shown along the way, only the closing state.
  expect(states).toHaveLength(1);
  expect(states[0].all).toEqual(['a', 'open', 'b']);
  expect(codes(states[0])).toEqual([
    ['a', 'a v1'],
    ['b', 'b v1'],
  ]);
});
