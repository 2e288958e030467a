/*
 * Tests the functions that link model elements to activities: rules make links, which are then
 * merged or removed with one link kept for each pair, and suggestions name rules that would find
 * something. The cases share a small schedule and three elements, and none of them changes these.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import {
  activityFieldOptions,
  applyLinkRules,
  mergeLinks,
  suggestLinkRules,
  unlinkElements,
  valueMatches,
} from './links';
import type { ElementLink, LinkRule, ModelElement } from './records';

/**
 * The zones N and "n " are equal once trimmed and in lower case, so the rule on Area links two
 * elements to two activities. The loe activity gets no links, though the tag of e2 names it.
 */
const schedule = exampleProject(
  { 'C-4030': { codes: { Zone: 'N' }, wbsId: 'w' }, 'C-40': { codes: { Zone: 'n ' } }, LOE: { type: 'loe' } },
  [],
  { wbs: [{ id: 'w', parentId: null, code: 'CIV', name: 'Civil', seq: 0 }] },
);

const element = (id: string, name: string, properties: Record<string, string>): ModelElement => ({
  id,
  expressId: 0,
  ifcType: 'IfcWall',
  name,
  properties,
});
const elements = [
  element('e1', 'Wall C-4030/A', { Tag: ' c-4030 ', Area: 'N' }),
  element('e2', 'C-40 slab', { Tag: 'LOE', Area: 'n', Trade: 'civ' }),
  element('e3', 'C-4', { Tag: ' ' }),
];

const rule = (elementProperty: string, activityField: string, special: Partial<LinkRule> = {}): LinkRule => ({
  id: 'r',
  elementProperty,
  activityField,
  match: 'equals',
  caseSensitive: false,
  profileId: 'install',
  ...special,
});
const texts = (links: ElementLink[]) => links.map((link) => `${link.elementId} ${link.activityId} ${link.profileId}`);

// With contains, e1 links to C-40 as well: the finder counts each code that stands in the name,
// even C-40 within C-4030.
test.each([
  [rule('Tag', 'code'), 'e1 id-C-4030'],
  [rule('Tag', 'code', { caseSensitive: true }), ''],
  [rule('Name', 'code', { match: 'contains' }), 'e1 id-C-4030, e1 id-C-40, e2 id-C-40'],
  [rule('Name', 'code', { match: 'startsWith' }), 'e2 id-C-40'],
  [rule('Area', 'code:Zone'), 'e1 id-C-4030, e1 id-C-40, e2 id-C-4030, e2 id-C-40'],
  [rule('Trade', 'wbs'), 'e2 id-C-4030'],
  [rule('constructor', 'user:constructor', { match: 'contains' }), ''],
])('rule %# links what matches, in the order of the schedule', (one, expected) => {
  expect(
    texts(applyLinkRules([one], elements, schedule))
      .join(', ')
      .replaceAll(' install', ''),
  ).toBe(expected);
});

test('single values match as they do in rules', () => {
  expect(valueMatches('  Wall-01 ', 'wall-01', 'equals', false)).toBe(true);
  // The activity's value has to stand within the element's, not the other way round.
  expect(valueMatches('C-40', 'C-4030', 'contains', false)).toBe(false);
  // A blank activity value is removed before the search; otherwise the empty text would count as
  // the start of any value.
  expect(valueMatches('C-40', ' ', 'startsWith', false)).toBe(false);
});

test('a pair has one link: of two rules the first, of an old and a new link the new', () => {
  const links = applyLinkRules(
    [rule('Tag', 'code'), rule('Name', 'code', { match: 'contains', profileId: 'remove' })],
    elements,
    schedule,
  );
  expect(texts(links)).toEqual(['e1 id-C-4030 install', 'e1 id-C-40 remove', 'e2 id-C-40 remove']);
  const added = [
    { ...links[0], elementId: 'e3' },
    { ...links[1], profileId: 'temporary' },
  ];
  // The replacement keeps the second place, that of the link it replaces, and the new pair goes
  // last.
  expect(mergeLinks(links, added)).toEqual([links[0], added[1], links[2], added[0]]);
  expect(unlinkElements(links, new Set(['e1']), 'id-C-40')).toEqual([links[0], links[2]]);
  expect(unlinkElements(links, new Set(['e1']))).toEqual([links[2]]);
});

test('properties that hold values of the schedule are suggested, the widest first', () => {
  expect(activityFieldOptions(schedule).at(-1)).toEqual({ value: 'code:Zone', label: 'Activity Code: Zone' });
  // Trade and the WBS code also match one to one, but Tag sorts before Trade and the limit is 2.
  expect(suggestLinkRules(elements, schedule, 2)).toEqual([
    { elementProperty: 'Area', activityField: 'code:Zone', elementMatches: 2, activityMatches: 2 },
    { elementProperty: 'Tag', activityField: 'code', elementMatches: 1, activityMatches: 1 },
  ]);
});
