/*
 * Tests how links between model elements and activities are made by rules, merged, removed,
 * suggested and checked, and what the legend shows of them. One small schedule and three elements
 * serve several cases, while those about ties, large amounts or missing ends build their own data.
 * Rule results are compared as short texts in a list, so the order of the links is tested too.
 */
import { expect, test } from 'vitest';
import { resultOf } from '../../../basics/steps';
import { exampleProject } from '../../schedule/example-project.fixture';
import { legendItems } from '../playback/legend';
import { standardProfiles, visiblePhase } from '../profiles';
import { defaultSimSettings, type ElementLink, type LinkRule, type ModelElement } from '../records';
import { mergeLinks, unlinkElements } from './element-links';
import { elementsWhere, propertyValues } from './element-properties';
import { checkLinks } from './link-check';
import { activityFieldOptions, applyLinkRules, suggestLinkRulesInSteps } from './link-rules';

/**
 * C-40 begins both other codes, so a search by parts has to tell them apart. The zones N and "n "
 * become equal once trimmed and put in lower case. The loe activity gets no links, but its code
 * still counts as known.
 */
const schedule = exampleProject(
  { 'C-4030': { codes: { Zone: 'N' }, wbsId: 'w' }, 'C-40': { codes: { Zone: 'n ' } }, 'C-40 LOE': { type: 'loe' } },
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
  element('e1', 'Wall C-4030/A', { Tag: ' c-4030 ', Area: 'N', Marks: 'C-4030 to C-40' }),
  element('e2', 'C-40 slab', { Tag: 'C-40 LOE', Area: 'n', Trade: 'civ', Marks: '(C-40)' }),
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

// In the fifth case e2 has the tag C-40 LOE. The finder meets that whole code first, which leads
// to no activity that can be linked, and then drops C-40 as a part of it, so e2 gets no link. The
// last case uses a name that objects inherit, which must not be read as a property of the element.
test.each([
  [rule('Tag', 'code'), 'e1 id-C-4030'],
  [rule('Tag', 'code', { caseSensitive: true }), ''],
  [rule('Name', 'code', { match: 'contains' }), 'e1 id-C-4030, e2 id-C-40'],
  [rule('Marks', 'code', { match: 'contains' }), 'e1 id-C-4030, e1 id-C-40, e2 id-C-40'],
  [rule('Tag', 'code', { match: 'contains' }), 'e1 id-C-4030'],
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

test('a pair has one link: of two rules the first, of an old and a new link the new', () => {
  const links = applyLinkRules(
    [rule('Tag', 'code'), rule('Marks', 'code', { match: 'contains', profileId: 'remove' })],
    elements,
    schedule,
  );
  expect(texts(links)).toEqual(['e1 id-C-4030 install', 'e1 id-C-40 remove', 'e2 id-C-40 remove']);
  const added = [
    { ...links[0], elementId: 'e3' },
    { ...links[1], profileId: 'temporary' },
  ];
  // A Map keeps the position of a key that is set again, so the replaced link stays second and the
  // new pair comes last.
  expect(mergeLinks(links, added)).toEqual([links[0], added[1], links[2], added[0]]);
  expect(unlinkElements(links, new Set(['e1']), 'id-C-40')).toEqual([links[0], links[2]]);
  expect(unlinkElements(links, new Set(['e1']))).toEqual([links[2]]);
});

test('properties that hold values of the schedule are suggested, the widest first', () => {
  expect(activityFieldOptions(schedule).at(-1)).toEqual({ value: 'code:Zone', label: 'Activity Code: Zone' });
  // Both areas become n, which two activities have as their zone. Trade and the WBS code match one
  // to one, just as Tag and the code do, but Tag sorts first and the limit of 2 cuts Trade.
  expect(resultOf(suggestLinkRulesInSteps(elements, schedule, 2))).toEqual([
    { elementProperty: 'Area', activityField: 'code:Zone', elementMatches: 2, activityMatches: 2 },
    { elementProperty: 'Tag', activityField: 'code', elementMatches: 1, activityMatches: 1 },
  ]);
});

test('equal suggestions go by property and field; ids, hidden properties and blanks suggest nothing', () => {
  const alike = exampleProject({ X: { name: 'x', codes: { Empty: ' ' } } });
  // The built-in name Wall hides the property Name, so the x in that property must not count.
  const model = [element('x', 'Wall', { b: 'X', Name: 'x', A: 'x', GlobalId: 'x', Blank: ' ' })];
  const pairs = resultOf(suggestLinkRulesInSteps(model, alike)).map(
    (one) => `${one.elementProperty} ${one.activityField}`,
  );
  expect(pairs).toEqual(['A code', 'A name', 'b code', 'b name']);
});

test('looking parts up finds what comparing every pair would: what stands anywhere but within a longer value', () => {
  // Numbers in base 3 use only three digits, so these words often contain one another, and joining
  // two of them makes further overlaps.
  const words = Array.from({ length: 60 }, (_, n) => (n * n + 2).toString(3));
  const project = exampleProject(Object.fromEntries(words.map((name, n) => [`A${n}`, { name }])));
  const model = words.map((word, n) => element(`e${n}`, word + words[(n * 7) % 60], {}));
  for (const match of ['contains', 'startsWith'] as const) {
    const expected = model.flatMap(({ id, name }) => {
      const starts = match === 'contains' ? [...name].map((_, start) => start) : [0];
      const finds = words.flatMap((word) =>
        starts
          .filter((start) => name.startsWith(word, start))
          .map((start) => ({ word, start, end: start + word.length })),
      );
      const isWithinLonger = ({ word, start, end }: (typeof finds)[0]) =>
        finds.some((one) => one.word.length > word.length && one.start <= start && one.end >= end);
      // A word counts if it stands outside a longer find at least once. In 101220 the finds are
      // 10, 1220, 20 and 2; the last two lie within 1220, so 10 and 1220 are meant. With
      // startsWith it is 10 alone.
      const meant = new Set(finds.filter((find) => !isWithinLonger(find)).map(({ word }) => word));
      return project.activities.filter((one) => meant.has(one.name)).map((one) => `${id} ${one.id} install`);
    });
    expect(texts(applyLinkRules([rule('Name', 'name', { match })], model, project))).toEqual(expected);
  }
});

test('of very many values the first are offered, and a value selects exactly its holders', () => {
  const tagged = Array.from({ length: 1000 }, (_, n) => element(`e${n}`, '', { Tag: `T${999 - n}` }));
  const { values, isCut } = propertyValues(tagged, 'Tag');
  // A value is added as long as the set holds no more than 300, so 301 are kept, T999 down to
  // T699, before the next one causes the cut.
  expect([values.length, values[0], isCut]).toEqual([301, 'T699', true]);
  expect(propertyValues(elements, 'Area')).toEqual({ values: ['N', 'n'], isCut: false });
  expect([...elementsWhere(elements, 'Area', 'n')]).toEqual(['e2']);
});

/** Links from texts such as "e1 A install". */
const linksOf = (...lines: string[]): ElementLink[] =>
  lines.map((line) => {
    const [elementId, code, profileId = 'install'] = line.split(' ');
    return { elementId, activityId: `id-${code}`, profileId };
  });

test('the check counts only links with both ends, and only plain installs as double', () => {
  const project = exampleProject({ A: {}, B: { type: 'resource-dependent' }, C: {}, D: {}, M: { type: 'milestone' } });
  // e2 installs A twice, which is still one activity, and has B under another profile, so only e1
  // is double. C stays unlinked because its one link names a missing element.
  const links = linksOf('e1 B', 'e1 A', 'e2 A', 'e2 A', 'e2 B install-pour', 'gone C', 'e3 gone', 'gone gone');
  const [a, b, c, d] = project.activities;
  expect(checkLinks(project, elements, links)).toEqual({
    unlinkedActivities: [c, d],
    unlinkedElements: [elements[2]],
    orphanActivityLinks: [links[6], links[7]],
    orphanElementLinks: [links[5], links[7]],
    duplicateInstalls: [{ element: elements[0], activities: [b, a] }],
    coverage: { activities: 0.5, elements: 2 / 3 },
  });
  // Without a loaded model no link is an orphan for want of its element, and the share of no
  // elements is null, not 0.
  expect(checkLinks(project, [], links)).toMatchObject({
    orphanElementLinks: [],
    coverage: { activities: 0, elements: null },
  });
});

test('the legend names the profiles in use, in the order of their list', () => {
  const profiles = standardProfiles.with(1, { ...standardProfiles[1], active: visiblePhase() });
  // Remove is linked first but listed second, and the id gone, which fits no profile, brings no
  // item.
  const links = linksOf('e1 A remove', 'e2 A', 'e3 A gone');
  expect(legendItems(defaultSimSettings, profiles, links, schedule)).toEqual([
    { label: 'Install', color: '#2e9d4f' },
    { label: 'Remove', color: '#9aa5b1' },
  ]);
  expect(legendItems({ ...defaultSimSettings, colorMode: 'status' }, profiles, [], schedule)).toHaveLength(5);
});
