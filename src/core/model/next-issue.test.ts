/*
 * Checks how a project's parts are carried from one issue of a model to the next. Most tests call
 * inNextIssue twice: the first call has nothing kept and only records the names and landmarks, and
 * its modelIssue is then given to the second call with other elements. Two tables try the
 * geometry: where sections end up, and where the last origin is found again. Heights run along y,
 * and all places are in metres.
 */
import { expect, test } from 'vitest';
import { type IssueParts, inNextIssue, type ModelInFile, originIn, type Standing } from './next-issue';
import type { ModelElement, ModelIssue, Point3, SectionState } from './records';
import { splitEvenly } from './segments';

/** Elements that go by their place, or by an id of their own after a "!". */
const elementsOf = (file: string, ...names: string[]): ModelElement[] =>
  names.map((name, place) => {
    // An id made from the place goes to another element as soon as the order changes, which is
    // what these tests rely on.
    const element = { expressId: place, ifcType: 'Mesh', name, properties: { Name: name } };
    return name.startsWith('!') ? { ...element, id: name } : { ...element, id: `${file}#${place}`, foundBy: name };
  });
const link = (elementId: string) => ({ elementId, activityId: 'A', profileId: 'install' });
const group = (...elementIds: string[]) => ({ id: 'g', name: 'Group', color: '#7c3aed', elementIds });
const none: IssueParts = {
  ...{ segments: [], links: [], groups: [], paths: [] },
  ...{ presentation: { viewpoints: [], animations: [] }, view3d: { cuts: [], box: null } },
};
/**
 * A box 10 m wide and deep, whose foot can lie below the origin.
 */
const standing = (height: number, origin: Point3 = [0, 0, 0], foot = 0): Standing => ({
  ...{ origin, box: { min: [0, foot, 0], max: [10, foot + height, 10] } },
});
/**
 * No element has a place here, so no landmarks are recorded and the origins alone decide whether
 * two issues stand near each other.
 */
const taken = (parts: IssueParts, kept: ModelIssue | null, elements: ModelElement[], stands = standing(10)) =>
  inNextIssue(parts, kept, { ...stands, elements, places: new Map() });

test('elements without ids are found by their names, those of one name in their order', () => {
  const first = elementsOf('a.glb', 'Wall', 'Wall', '!Door', '', 'Slab');
  const made = {
    ...none,
    ...{ segments: splitEvenly('a.glb#1', 'x', 2), links: ['a.glb#1#x2of2', '!Door', 'a.glb#3', 'a.glb#4'].map(link) },
    groups: [group('a.glb#0', 'a.glb#4')],
  };
  const { parts } = taken(made, null, first);
  // The second Wall was at place 1 and is now at place 4. Its link and its splits follow, with the
  // end of the part's id unchanged, and even the element with an empty name is found.
  const next = taken(parts, parts.modelIssue, elementsOf('b.obj', '!Door', 'Slab', 'Wall', 'Roof', 'Wall', ''));
  expect(next.parts.links.map(({ elementId }) => elementId)).toEqual(['b.obj#4#x2of2', '!Door', 'b.obj#5', 'b.obj#1']);
  expect(next.parts.segments.map(({ parentId }) => parentId)).toEqual(['b.obj#4', 'b.obj#4']);
  expect(next.parts.groups[0].elementIds).toEqual(['b.obj#2', 'b.obj#1']);
  expect(next.lost).toBe('');
});

test('an element that is gone loses its links, but not its place in a group, where nobody else takes it', () => {
  const first = elementsOf('a.glb', 'Wall', 'Slab');
  const { parts } = taken({ ...none, links: first.map(({ id }) => link(id)), groups: [group('a.glb#0')] }, null, first);
  const without = taken(parts, parts.modelIssue, elementsOf('a.glb', 'Slab'));
  expect(without.lost).toBe('1 of 2 links');
  // This is the link of the Slab, which now has the id that the Wall had.
  expect(without.parts.links).toEqual([link('a.glb#0')]);
  // Left as it was, the group's old id would now take in the Slab.
  expect(without.parts.groups[0].elementIds).not.toContain('a.glb#0');
  // With the Wall back, the group names it again as if it had never gone.
  const again = taken(without.parts, without.parts.modelIssue, first);
  expect(again.parts.groups).toEqual(parts.groups);
});

test('a model that lacks a split element leaves it whole in groups, for when it is loaded again', () => {
  const segments = [...splitEvenly('!Wall', 'x', 2), ...splitEvenly('!Slab', 'x', 2)];
  const ids = segments.map(({ id }) => id);
  const { parts, lost } = taken({ ...none, segments, links: ids.map(link), groups: [group(...ids)] }, null, [
    ...elementsOf('a.ifc', '!Slab'),
  ]);
  // Splits are counted by the element that is divided, not by its parts. The links of the two Wall
  // parts go with the Wall.
  expect(lost).toBe('2 of 4 links and 1 of 2 splits');
  expect(parts.segments.map(({ id }) => id)).toEqual(ids.slice(2));
  expect(parts.groups[0].elementIds).toEqual(['!Wall', ...ids.slice(2)]);
});

/**
 * Only the height is cut. The box is whole along x and z, so these fractions stay 0 and 1.
 */
const sections = (pos: number, least: number, most: number): SectionState => ({
  cuts: [{ id: 'c', axis: 'y', pos, flip: false, on: true }],
  box: { on: true, min: [0, least, 0], max: [1, most, 1] },
});

// The last model is 10 m high, so its cut lies at 5 m and its box goes from 2 to 10 m. With 10 m
// more below, the cut is at (5 + 10) / 20 = 0.75. In a building of 4 m it is at 5 / 4 = 1.25:
// fractions may pass 1 and are not held back. A model 5000 m away keeps the fractions untouched.
test.each([
  ['more below', standing(20, [0, 0, 0], -10), sections(0.75, 0.6, 1)],
  ['another origin nearby', standing(20, [0, -10, 0]), sections(0.75, 0.6, 1)],
  ['a lower building', standing(4), sections(1.25, 0.5, 2.5)],
  ['more above', standing(20), sections(0.25, 0.1, 0.5)],
  ['another place', standing(20, [5000, 0, 0]), sections(0.5, 0.2, 1)],
])('sections cut the building where they did, with %s', (_what, next, expected) => {
  const view3d = sections(0.5, 0.2, 1);
  const kept = { ...standing(10), names: [], landmarks: [] };
  const { parts } = taken({ ...none, view3d }, kept, elementsOf('a.ifc', '!Wall'), next);
  expect(parts.view3d).toEqual(expected);
});

type Column = [name: string, x: number, y?: number, height?: number];
/**
 * Columns are 1 m wide and deep, and 3 m high unless told otherwise. The file's origin is at the
 * first one's x, so the order of the columns matters.
 */
const columns = (...of: Column[]): ModelInFile => {
  const elements = elementsOf('a.glb', ...of.map(([name]) => name));
  const boxes = of.map(([, x, y = 0, height = 3]) => ({
    min: [x, y, 0] as Point3,
    max: [x + 1, y + height, 1] as Point3,
  }));
  return { elements, places: new Map(elements.map(({ id }, place) => [id, boxes[place]])), origin: [of[0][1], 0, 0] };
};
const row = (...places: number[]) => places.map((x): Column => ['Column', x]);
/**
 * Gives each letter a column of its own name, 5 m after the one before.
 */
const named = (names: string, x: number, y = 0) => [...names].map((name, place): Column => [name, x + 5 * place, y]);

// At least 0.8 of the matched landmarks must have moved alike: five of six do, three of six do
// not. Without such agreement, the origins must lie within 1000 m on the ground, so 900 keeps the
// old one and 9000 gives null. In the row of equal names, pairing by order alone would look like a
// move of 5 m. The deeper column moves at its foot but not at its top, so it says nothing.
test.each<[string, Column[], Column[], Point3 | null]>([
  ['nearly all have moved', named('ABCDEF', 0), [['A', 0], ...named('BCDEF', 5, 200)], [0, 200, 0]],
  ['half of them have moved', named('ABCDEF', 0), [...named('ABC', 0), ...named('DEF', 15, 50)], [0, 0, 0]],
  ['all stand where they were, and more far from them', named('ABC', 0), [['D', 9000], ...named('ABC', 0)], [0, 0, 0]],
  ['there is one more at the head of a row', row(0, 5, 10, 15), row(-5, 0, 5, 10, 15), [0, 0, 0]],
  ['the only one reaches deeper', [['A', 0]], [['A', 0, -10, 13]], [0, 0, 0]],
  ['others stand near by', named('ABC', 0), named('DEF', 900), [0, 0, 0]],
  ['others stand far away', named('ABC', 0), named('DEF', 9000), null],
])('when %s, the model tells where the origin of the last one is', (_what, last, next, expected) => {
  // The last model's origin is set to zero here, so an expected point is also the move itself.
  const { modelIssue } = inNextIssue(none, null, { ...columns(...last), ...standing(10) }).parts;
  expect(originIn(columns(...next), modelIssue)).toEqual(expected);
});
