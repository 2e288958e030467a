import { expect, test, vi } from 'vitest';
import { makeId } from '../../basics/ids';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { ProjectFile } from '../../interchange/project-file';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { nothingRead, readProjects, type StoredProjects } from './stored-projects';

/** A place with a project for each id. Those in `waiting` are answered when their function there is called. */
function placeWith(...ids: string[]) {
  // Both functions below answer from this map, so a test saves a project by raising its version
  // and deletes it by removing the entry.
  const versions = new Map(ids.map((id) => [id, 1]));
  const waiting = new Map<string, () => void>();
  const getProject = vi.fn(async (id: string) => {
    // The entry set by the test only marks the id; the request puts the function that really
    // answers in its place. A test must therefore wait for the request before it calls that
    // function.
    if (waiting.has(id)) await new Promise<void>((answer) => waiting.set(id, answer));
    const version = versions.get(id);
    if (!version) return null;
    const schedule = { ...exampleProject({ A: {} }), projectCode: `${id} v${version}`, sourceXer: { TASK: [] } };
    return { project: { schedule } as unknown as ProjectFile, version };
  });
  const listProjects = vi.fn(async () => [...versions].map(([id, version]) => ({ id, version }) as ProjectListEntry));
  return { place: makeId('place'), versions, waiting, getProject, listProjects };
}

const wanted = (...ids: string[]) => ({ ids, withRows: false, openId: null as string | null });

/** All that is shown until the reading ends. */
async function shown(place: ReturnType<typeof placeWith>, wants = wanted(), before = nothingRead) {
  // Collects each state passed to `show`, so an empty list means that the reading found nothing
  // new to show.
  const states: StoredProjects[] = [];
  await readProjects(place, wants, before, { isLatest: () => true, show: (state) => states.push(state) });
  return states;
}

const codes = ({ schedules }: StoredProjects) => [...schedules].map(([id, schedule]) => [id, schedule?.projectCode]);

test('each project is shown as it arrives, and read again only after it has been saved', async () => {
  const place = placeWith('a', 'b');
  // The repeated `a` is read once, and the unknown `gone` still gets an entry, without a schedule:
  // three states, not four.
  const states = await shown(place, wanted('a', 'b', 'a', 'gone'));
  expect(states.map(({ schedules }) => schedules.size)).toEqual([1, 2, 3]);
  const first = states.at(-1)!;
  expect(codes(first)).toEqual([
    ['a', 'a v1'],
    ['b', 'b v1'],
    ['gone', undefined],
  ]);
  expect(first.schedules.get('a')).not.toHaveProperty('sourceXer');

  place.getProject.mockClear();
  place.versions.set('b', 2);
  const second = (await shown(place, wanted('a', 'b'), first)).at(-1)!;
  expect(place.getProject.mock.calls).toEqual([['b']]);
  // The very same object, not an equal one: an unchanged project keeps its identity.
  expect(second.schedules.get('a')).toBe(first.schedules.get('a'));
  expect(codes(second)[1]).toEqual(['b', 'b v2']);
  // What is as it was gives no reason to draw anything.
  expect(await shown(place, wanted('a', 'b'), second)).toEqual([]);
});

test('what is shown stays while the place fails, and goes once it is deleted', async () => {
  const place = placeWith('a', 'b');
  // Fails the first request only, which is the one for `a`; `b` is still read after it.
  place.getProject.mockRejectedValueOnce(new Error('Offline'));
  const first = (await shown(place, wanted('a', 'b'))).at(-1)!;
  expect(codes(first)).toEqual([
    ['a', undefined],
    ['b', 'b v1'],
  ]);

  // The newer version cannot be read, so the older schedule stays and no state is shown.
  place.versions.set('b', 2);
  place.getProject.mockRejectedValueOnce(new Error('Offline'));
  expect(await shown(place, wanted('b'), first)).toEqual([]);
  // Now the list fails, not a project. `a`, which has no schedule yet, is read all the same, while
  // `b` stays at version 1 although the place holds version 2.
  place.listProjects.mockRejectedValueOnce(new Error('Offline'));
  const second = (await shown(place, wanted('a', 'b'), first)).at(-1)!;
  expect(codes(second)).toEqual([
    ['a', 'a v1'],
    ['b', 'b v1'],
  ]);

  // A list that arrives without `b` is proof that it is gone, unlike a failure, so its schedule is
  // dropped.
  place.versions.delete('b');
  expect(codes((await shown(place, wanted('a', 'b'), second)).at(-1)!)[1]).toEqual(['b', undefined]);
});

test('the answer to an earlier choice is not shown, and nothing more is read for it', async () => {
  const place = placeWith('slow', 'next', 'other');
  place.waiting.set('slow', () => {});
  let isLatest = true;
  const show = vi.fn();
  // Not awaited, as it hangs on `slow` until the test lets it go.
  const overtaken = readProjects(place, wanted('slow', 'next'), nothingRead, { isLatest: () => isLatest, show });
  await vi.waitFor(() => expect(place.getProject).toHaveBeenCalledOnce());
  isLatest = false;
  expect(codes((await shown(place, wanted('other'))).at(-1)!)).toEqual([['other', 'other v1']]);
  place.waiting.get('slow')!();
  await overtaken;
  expect(show).not.toHaveBeenCalled();
  // `next` is missing here: once overtaken, the first reading asks for nothing further.
  expect(place.getProject.mock.calls).toEqual([['slow'], ['other']]);
});

test('the lines of all projects are shown at once; of each, only the latest version is read, and once', async () => {
  const place = placeWith('a', 'open', 'b');
  // `b` is wanted as a schedule and as a line, `a` only as a line, and `open` is the project now
  // open.
  const wants = { ids: ['b'], withRows: true, openId: 'open' };
  const lines = ({ rows }: StoredProjects) => rows && [...rows].map(([id, row]) => [id, row?.code]);
  const states = await shown(place, wants);
  // The first state brings the schedule of `b` with no lines yet; the second brings all lines
  // together. The open project has an entry without a line.
  expect(states.map(lines)).toEqual([
    null,
    [
      ['a', 'a v1'],
      ['open', undefined],
      ['b', 'b v1'],
    ],
  ]);
  // `b` serves both purposes with one request, and `open` is not read at all.
  expect(place.getProject.mock.calls).toEqual([['b'], ['a']]);

  place.getProject.mockClear();
  place.versions.set('a', 2);
  const [later] = await shown(place, wants, states[1]);
  expect(lines(later)![0]).toEqual(['a', 'a v2']);
  expect(place.getProject.mock.calls).toEqual([['a']]);
  // Without a list the lines stay as they were, so there is no new state.
  place.listProjects.mockRejectedValueOnce(new Error('Offline'));
  expect(await shown(place, wants, later)).toEqual([]);
});
