/*
 * Exercises the edits of the organisation tree: moving an element, indenting, outdenting, and
 * deleting one with a successor. Small trees are written as strings, edited, and compared as
 * indented rows. Where an edit has no effect, the tests ask for the very same object back, so
 * callers can tell by identity that nothing changed.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import { obsTree } from '../schedule/obs';
import type { ObsNode, Schedule, WbsNode } from '../schedule/schedule';
import { indentedObs, mergeObs, moveObs, outdentedObs, setProjectObs } from './obs';

/** An organisation written as "boss" for the top and "boss>site" for what is below it; the ids are the names. */
const organisation = (...places: string[]): ObsNode[] =>
  places.map((place) => {
    // Reversed, "firm>site" gives the name site and the parent firm; a lone "firm" leaves the
    // parent at null.
    const [name, parentId = null] = place.split('>').reverse();
    return { id: name, parentId, name };
  });
const owned = (id: string, obsId?: string) => ({ id, parentId: null, code: id, name: id, seq: 1, obsId }) as WbsNode;
const project = (obs: ObsNode[], rest: Partial<Schedule> = {}) => exampleProject({}, [], { obs, ...rest });
const shown = (schedule: Schedule) => obsTree(schedule).map(({ node, depth }) => '-'.repeat(depth) + node.name);

const firm = organisation('firm', 'firm>office', 'firm>site', 'site>crane', 'zone', 'zone>gate');

test('an element moves anywhere but below itself', () => {
  const start = project(firm);
  // Siblings are shown by name, not in list order: gate comes before site, though site is earlier
  // in the list.
  expect(shown(moveObs(start, 'site', 'zone'))).toEqual(['firm', '-office', 'zone', '-gate', '-site', '--crane']);
  expect(shown(moveObs(start, 'site', null))).toEqual(['firm', '-office', 'site', '-crane', 'zone', '-gate']);
  // In turn: below itself, below its own descendant, below an unknown parent, an unknown element,
  // and a place it already has.
  for (const [id, parentId] of [
    ['firm', 'firm'],
    ['firm', 'crane'],
    ['site', 'gone'],
    ['gone', 'site'],
    ['site', 'firm'],
  ])
    expect(moveObs(start, id, parentId)).toBe(start);
});

test('moving in goes below the nearest element above of the same depth, whoever its parent is', () => {
  expect(indentedObs(firm, 'site')).toEqual({ parentId: 'office' });
  // Both lie at depth 1, so gate leaves zone for site, which is under firm.
  expect(indentedObs(firm, 'gate')).toEqual({ parentId: 'site' });
  expect([indentedObs(firm, 'firm'), indentedObs(firm, 'crane')]).toEqual([undefined, undefined]);
  // Null is a real target, the top; undefined means that there is no level to move out to.
  expect(['crane', 'site', 'firm'].map((id) => outdentedObs(firm, id)?.parentId)).toEqual(['firm', null, undefined]);
});

test('whoever takes over from a deleted element gets all it was responsible for, and its children move up', () => {
  const start = project(firm, { obsId: 'site', wbs: [owned('1', 'site'), owned('2', 'crane'), owned('3')] });
  const merged = mergeObs(start, 'site', 'office');
  expect(shown(merged)).toEqual(['firm', '-crane', '-office', 'zone', '-gate']);
  // Only exact holders of site are handed over; the element owned by crane keeps it, although
  // crane lay below site.
  expect([merged.obsId, ...merged.wbs.map(({ obsId }) => obsId)]).toEqual(['office', 'office', 'crane', undefined]);
  const cleared = mergeObs(start, 'site', null);
  expect([cleared.obsId, cleared.wbs[0].obsId]).toEqual([null, null]);
});

test('what names nobody is not written to', () => {
  const start = project(firm, { wbs: [owned('1')] });
  const left = mergeObs(start, 'crane', null);
  // A key added with null would already make the project differ from one that never named anybody.
  expect('obsId' in left).toBe(false);
  expect(left.wbs).toBe(start.wbs);
  expect(setProjectObs(start, null)).toBe(start);
});

test('elements that a file has put below each other can be parted', () => {
  // Here a and b are each other's parent, so neither has a top above it; both are shown at the
  // top.
  const start = project(organisation('b>a', 'a>b', 'b>c'));
  expect(shown(start)).toEqual(['a', 'b', '-c']);
  // Changing only a would leave b still below a, so the shown parents are written for all.
  expect(shown(moveObs(start, 'a', 'b'))).toEqual(['b', '-a', '-c']);
  expect(shown(mergeObs(start, 'a', null))).toEqual(['b', '-c']);
});
