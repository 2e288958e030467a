/*
 * Runs splitting, joining and the checks around them on one small model, in which a wall is linked
 * to two activities and a slab to one. `split` and `join` look up the whole element behind an id
 * in the segments of the model they are given, so a part's id works as well as the whole's. Each
 * returns a new model that the next step takes as its input. Links are compared as texts in list
 * order, so a changed order fails too.
 */
import { expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import { applySegments, knownElements } from './segments';
import {
  builtInParts,
  joinElements,
  type ModelParts,
  partsOf,
  type Split,
  splitElements,
  typedCuts,
  wholesOf,
} from './splitting';

const halves: Split = { type: 'equal', axis: 'x', count: 2 };
const thirds: Split = { type: 'equal', axis: 'y', count: 3 };

/** "wall A install" is a link of the wall to activity A under the profile "install". */
const linksOf = (...texts: string[]) =>
  texts.map((text) => {
    const [elementId, activityId, profileId] = text.split(' ');
    return { elementId, activityId, profileId };
  });
/**
 * Relies on the key order elementId, activityId, profileId, which `{ ...link, elementId }` keeps
 * when a split renames the element.
 */
const asTexts = ({ links }: ModelParts) => links.map((link) => Object.values(link).join(' '));

const model: ModelParts = {
  segments: [],
  links: linksOf('wall A install', 'slab A install', 'wall B remove'),
  groups: [{ id: 'g', name: 'Zone', color: '', elementIds: ['slab', 'wall'] }],
  paths: [{ id: 'p', name: 'Lift', activityId: 'A', elementIds: ['wall'], points: [], orient: false }],
};
const split = (from: ModelParts, id: string, by: Split) =>
  resultOf(splitElements(from, wholesOf(from.segments, [id]), by, 'Pour'));
const join = (from: ModelParts, id: string) => resultOf(joinElements(from, wholesOf(from.segments, [id])));

test('the parts of an element take over its links, its groups and its paths, and give them back', () => {
  const inHalves = split(model, 'wall', halves);
  const [west, east] = inHalves.segments.map(({ id }) => id);
  expect(asTexts(inHalves)).toEqual([
    `${west} A install`,
    `${east} A install`,
    'slab A install',
    `${west} B remove`,
    `${east} B remove`,
  ]);
  // The parts stand where the wall stood, after the slab.
  expect(inHalves.groups[0].elementIds).toEqual(['slab', west, east]);
  expect(inHalves.paths[0].elementIds).toEqual([west, east]);
  // Both halves bring a link to A and one to B; the second of each pair is dropped, so the wall
  // ends with two links, not four.
  expect(join(inHalves, east)).toEqual({
    ...model,
    links: linksOf('wall A install', 'slab A install', 'wall B remove'),
  });
});

test('a new split by one of the parts replaces all, and what was linked to a single part is linked to every new one', () => {
  const inHalves = split(split(model, 'slab', halves), 'wall', halves);
  const [west, east] = inHalves.segments.filter(({ parentId }) => parentId === 'wall').map(({ id }) => id);
  const links = linksOf(`${west} A install`, `${east} A remove`, `${east} C install`, 'slab#x1of2 A install');
  const isMixed = (links: ModelParts['links']) =>
    builtInParts({ ...inHalves, links }, new Set(['wall', 'slab', 'roof']));
  // An element is mixed when it has fewer links than activities times parts: the wall has 3 of 2 ×
  // 2, the slab 1 of 1 × 2. The roof has no parts, so 0 < 0 leaves it out.
  expect([isMixed(inHalves.links), isMixed(links)]).toEqual([[], ['wall', 'slab']]);
  const inThirds = split({ ...inHalves, links }, east, thirds);
  expect(inThirds.segments.map(({ id }) => id)).toEqual([
    'slab#x1of2',
    'slab#x2of2',
    'wall#y1of3',
    'wall#y2of3',
    'wall#y3of3',
  ]);
  // The first link of each pair wins.
  expect(asTexts(inThirds)).toEqual([
    ...[1, 2, 3].map((part) => `wall#y${part}of3 A install`),
    ...[1, 2, 3].map((part) => `wall#y${part}of3 C install`),
    'slab#x1of2 A install',
  ]);
  expect(asTexts(join(inThirds, 'wall#y2of3'))).toEqual(['wall A install', 'wall C install', 'slab#x1of2 A install']);
});

test.each([
  ['30, 60', [0.3, 0.6, 1]],
  ['30;30 60', [0.3, 0.6, 1]],
  ['0, 100', [1]],
  ['0.05 a', [1]],
])('cuts typed as "%s" make parts that end at %j', (text, ends) => {
  // `typedCuts` drops 0, 1 and NaN but keeps the second 0.3 and 0.0005, so these must go when the
  // parts are made.
  expect(partsOf('wall', { type: 'at', axis: 'x', cuts: typedCuts(text) }).map(({ to }) => to)).toEqual(ends);
});

test('of kept ids, those stay that the model has, with the parts in the place of a split element', () => {
  const { segments } = split(model, 'wall', halves);
  const whole = { expressId: 1, ifcType: 'IfcWall', name: '', properties: {} };
  const elements = applySegments([{ ...whole, id: 'wall' }], segments);
  const known = (...ids: string[]) => [...knownElements({ elements, segments }, new Set(ids))];
  expect(known('wall', 'gone', 'wall#x1of2')).toEqual(['wall#x1of2', 'wall#x2of2']);
  // Without elements, an unknown id cannot be told from a missing one and stays.
  const withoutModel = knownElements({ elements: [], segments }, new Set(['gone', 'wall']));
  expect([...withoutModel]).toEqual(['gone', 'wall#x1of2', 'wall#x2of2']);
});
