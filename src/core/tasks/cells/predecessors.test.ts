/*
 * Types predecessor lists into task D and compares the links that result. Lists replace the links
 * into D, while links to other tasks and those from tasks without a row are left alone. Links that
 * an entry still stands for keep their ids, and a list that changes nothing gives back the same
 * project.
 */
import { expect, test } from 'vitest';
import { exampleProject, linkTexts } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { applyPredecessorText } from './predecessors';

/** Tasks A, B, C and D in the rows 1 to 4, and summary S in row 5. X has no row, as its summary task is missing. */
function project(...links: string[]): Schedule {
  const wbs = [{ id: 'S', parentId: null, code: 'S', name: 'Summary', seq: 1 }];
  return exampleProject({ A: { hours: 36 }, B: {}, C: {}, D: {}, X: { wbsId: 'gone' } }, links, { wbs });
}

function typed(schedule: Schedule, text: string): Schedule {
  return applyPredecessorText(schedule, 'id-D', text);
}

test('a typed list makes all the links into a task', () => {
  // A has 36 hours, so a lag of 50% below becomes 18.
  const schedule = project('A FS D', 'B FS D', 'A FS B');
  expect(linkTexts(typed(schedule, '3ss+1d; 1'))).toEqual(['C SS+8 D', 'A FS D', 'A FS B']);
  expect(linkTexts(typed(schedule, ''))).toEqual(['A FS B']);
  expect(linkTexts(typed(schedule, '1FS+50%'))).toEqual(['A FS+18 D', 'A FS B']);
});

// An hour is 0.125 of a day and shows as 0.13. Typed back, it must stay 1 and not become 1.04. B
// may be listed twice because it is linked twice already.
test('links that are listed as they were stay, with lags that the cell rounds and links that it cannot show', () => {
  const schedule = project('X FS D', 'A FS+1 D', 'B SS D', 'B FF D');
  expect(typed(schedule, '1FS+0.13 days,2SS,2FF')).toBe(schedule);
  // Entries are matched by type first, so the swapped order does not mix up the two links from B:
  // the FF link gains 8 hours and keeps its id.
  const longer = typed(schedule, '1FS+0.13 days,2FF+1d,2SS,3');
  expect(linkTexts(longer)).toEqual(['X FS D', 'A FS+1 D', 'B FF+8 D', 'B SS D', 'C FS D']);
  expect(longer.relationships.slice(0, 4).map(({ id }) => id)).toEqual(['X FS D', 'A FS+1 D', 'B FF D', 'B SS D']);
});

test('an elapsed lag is kept as it is shown, and gives way to one of working time', () => {
  // An elapsed day counts 24 hours, a working day 8: 2ed is 48 and 2d is 16.
  const drying = typed(project('A FS D'), '1FS+2ed');
  expect(drying.relationships).toMatchObject([{ id: 'A FS D', lagHours: 48, elapsedLag: true }]);
  expect(typed(drying, '1FS+2 edays')).toBe(drying);
  expect(typed(drying, '1FS+2d').relationships).toEqual([{ ...project('A FS D').relationships[0], lagHours: 16 }]);
});

test.each([
  ['x', '"x" is not a valid predecessor. Use a task ID, e.g. 3, 3SS or 3FS+2d.'],
  ['3S', '"3S": the lag must look like +2d, -1w or +50%.'],
  ['3FS 2d', '"3FS 2d": the lag must look like +2d, -1w or +50%.'],
  ['3+2x', '"3+2x": the lag unit is not recognised.'],
  ['0', 'There is no task 0.'],
  ['5', 'Row 5 is a summary task. Link the tasks under it instead.'],
  ['4', 'A task cannot be its own predecessor.'],
  ['1,1SS', 'Task 1 is listed twice.'],
])('refuses "%s"', (text, sentence) => {
  // An `Error` is compared by its whole message, where a plain string would match a part.
  expect(() => typed(project('A FS D'), text)).toThrow(new Error(sentence));
});
