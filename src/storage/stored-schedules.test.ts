/*
 * Checks when stored projects are read again and when what is known suffices, by counting what a
 * place is asked for. A test starts a reading against a place that holds back its answers, looks
 * at what is shown at once, then lets them arrive. What has been read outlives a test in the
 * module's memory, so each makes a place of its own.
 */
import { expect, test, vi } from 'vitest';
import { makeId } from '../basics/ids';
import { exampleProject } from '../core/schedule/example-project.fixture';
import type { Schedule } from '../core/schedule/schedule';
import type { ProjectFile } from '../interchange/project-file';
import {
  type FiguresRead,
  keepSaved,
  knownFigures,
  projectFigures,
  quickFigures,
  readFigures,
} from './stored-schedules';

type Listed = { id: string; version: number };

/** A place whose projects are read when `answer` is called; those in `broken` cannot be read. */
function slowPlace() {
  const broken = new Set<string>();
  const asked: string[] = [];
  const waiting: (() => void)[] = [];
  const getProject = async (id: string) => {
    asked.push(id);
    await new Promise<void>((go) => waiting.push(go));
    // Looked up after the wait: what counts is whether the id is in the set when the answer comes,
    // not when it was asked for.
    if (broken.has(id)) throw new Error('Offline');
    const schedule = id === 'empty' ? null : { ...exampleProject({ A: {} }), projectCode: id };
    return { project: { schedule } as unknown as ProjectFile, version: 1 };
  };
  /** Lets all that is asked for arrive, until nothing more is. */
  const answer = async () => {
    while (waiting.length > 0) {
      // The queue is emptied before the first is let go. The pause then lets those readings go on
      // and ask for the next, which the loop finds waiting.
      for (const go of waiting.splice(0)) go();
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
  };
  return { place: makeId('place'), getProject, broken, asked, answer };
}

const projects = (ids: string, version = 1): Listed[] => ids.split(' ').map((id) => ({ id, version }));
/**
 * A throw leaves no figure, so 'odd' counts as failed although it could be read.
 */
const codes = projectFigures(({ projectCode }) => {
  if (projectCode === 'odd') throw new Error('No figures can be made of it.');
  return projectCode;
});

async function read(place: ReturnType<typeof slowPlace>, listed: Listed[], kind = codes) {
  const shown: FiguresRead<string>[] = [];
  place.asked.length = 0;
  const reading = readFigures(place, listed, kind, { isLatest: () => true, show: (now) => shown.push(now) });
  // The first call of `show` comes before the reading waits for anything, so this is what was
  // known without it.
  const first = shown[0];
  await place.answer();
  await reading;
  return { first, last: shown.at(-1)!, asked: [...place.asked] };
}

test('what is known is shown at once; only what is new, saved since or has failed is read', async () => {
  const place = slowPlace();
  place.broken.add('b');
  const first = await read(place, projects('a b c empty odd'));
  expect(first.first).toMatchObject({ left: 5, failed: 0 });
  expect(first.last).toEqual({
    figures: new Map([
      ['a', 'a'],
      ['c', 'c'],
      ['empty', null],
    ]),
    left: 0,
    failed: 2,
  });

  place.broken.clear();
  const second = await read(place, [...projects('a b empty'), ...projects('c', 2)]);
  // Those of the version before stand in.
  expect(second.first).toEqual({ figures: first.last.figures, left: 2, failed: 0 });
  // b had failed and c has a newer version. The null of 'empty' counts as known.
  expect(second.asked).toEqual(['b', 'c']);
  expect(second.last).toMatchObject({ left: 0, failed: 0 });
  // The same id in another place is another project.
  expect((await read(slowPlace(), projects('a'))).asked).toEqual(['a']);
});

test('three are read at once, whoever asks; what is overtaken reads nothing more', async () => {
  const place = slowPlace();
  let isLatest = true;
  const show = vi.fn();
  const overtaken = readFigures(place, projects('a b c d e f'), codes, { isLatest: () => isLatest, show });
  const next = readFigures(place, projects('c x y'), codes, { isLatest: () => true });
  await Promise.resolve();
  expect(place.asked).toEqual(['a', 'b', 'c']);
  // A place that does not answer holds up no other.
  expect((await read(slowPlace(), projects('a'))).last.left).toBe(0);
  // Set before any answer comes: a, b and c hold the three turns and still finish, while d, e and
  // f ask for nothing. The second reading then finds c known.
  isLatest = false;
  await place.answer();
  await overtaken;
  expect([...(await next).figures.keys()]).toEqual(['c', 'x', 'y']);
  expect(place.asked).toEqual(['a', 'b', 'c', 'x', 'y']);
  expect(show).toHaveBeenCalledOnce();
});

test('one reading gives the figures of every kind', async () => {
  // Made before the first reading, which works out just the kinds that exist by then.
  const names = projectFigures(({ projectName }) => projectName);
  const place = slowPlace();
  await read(place, projects('a b'));
  const { asked, first } = await read(place, projects('a b'), names);
  expect([asked, first.left]).toEqual([[], 0]);
});

test('what this page has saved is not read: quick figures are there at once, others are worked out when asked for', async () => {
  const workOut = vi.fn(({ projectCode }: Schedule) => projectCode);
  const slow = projectFigures(workOut);
  const quick = quickFigures(({ projectCode }) => projectCode);
  const place = slowPlace();
  const [listed] = projects('a', 2);
  // It is kept by a weak reference alone. Its use in the last line holds it until the slow figure
  // is made.
  const saved = exampleProject({ A: {} }, [], { projectCode: 'new' });
  keepSaved(place, listed, saved);
  expect(knownFigures(place, [listed], quick)).toEqual({ figures: new Map([['a', 'new']]), left: 0, failed: 0 });
  expect(workOut).not.toHaveBeenCalled();
  const { asked, last } = await read(place, [listed], slow);
  expect([asked, last.figures.get('a')]).toEqual([[], saved.projectCode]);
});
