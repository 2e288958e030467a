/*
 * Checks how quantities are read from element properties, shared among the parts of split
 * elements, and counted as installed while the linked activities proceed. Small builders make the
 * elements and links, and the expected figures follow from the few numbers in each test.
 */
import { expect, test } from 'vitest';
import { standardProfiles } from '../../model/profiles';
import type { ElementLink, ModelElement } from '../../model/records';
import { applySegments, splitGrid } from '../../model/segments';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import type { DateSource } from '../../schedule/span';
import {
  countKey,
  elementQuantity,
  installation,
  installedQuantities,
  linkedQuantities,
  quantityCurve,
  quantityPropertyKeys,
  totalQuantity,
} from './quantities';

const element = (id: string, ifcType: string, properties: Record<string, string> = {}): ModelElement => ({
  id,
  expressId: 0,
  ifcType,
  name: id,
  properties,
});
const profileFor = (action: string) => standardProfiles.find((profile) => profile.action === action)!.id;
/**
 * The id has to match the form that `exampleProject` gives its activities; a code that is not in
 * the schedule makes a link that leads nowhere.
 */
const link = (elementId: string, code: string, action = 'install'): ElementLink => ({
  elementId,
  activityId: `id-${code}`,
  profileId: profileFor(action),
});

// A comma is read as the decimal sign, so "1,234.5" ends at the point and gives 1.234. Text
// without a number counts as 0, and so does one too large to be finite.
test.each([
  ['  12,5 m3', 12.5],
  ['-3e2', -300],
  ['1,234.5', 1.234],
  ['n/a', 0],
  ['1e999', 0],
])('a property that reads "%s" holds %d', (text, quantity) => {
  expect(elementQuantity(element('e', 'IfcWall', { Volume: text }), 'Volume')).toBe(quantity);
});

test('the parts of a split element hold no more than the whole', () => {
  const slab = element('slab', 'IfcSlab', { Volume: '120 m3' });
  const pours = applySegments([slab], splitGrid('slab', 2, 1, 2));
  // Two by one by two makes four parts of 120 / 4 = 30 each, yet by count every part is a full 1.
  expect(pours.map((pour) => elementQuantity(pour, 'Volume'))).toEqual([30, 30, 30, 30]);
  expect(pours.map((pour) => elementQuantity(pour, countKey))).toEqual([1, 1, 1, 1]);
  // Splitting must not add keys to choose from, even where the id contains a "$".
  expect(quantityPropertyKeys(applySegments([{ ...slab, id: '2O2Fr$' }], splitGrid('2O2Fr$', 2, 1, 1)))).toEqual([
    'Volume',
  ]);
});

test('properties are worth adding up when most of their values are numbers; volumes come first', () => {
  // Element number n takes the n-th value of each row. GrossArea passes with two numbers out of
  // three, Length fails with exactly half, and Width fails with a single value.
  const rows: Record<string, string[]> = {
    'Qto.NetVolume': ['1', '2'],
    Ärea: ['1', '1', '1'],
    Zone: ['1', '2', '3'],
    GrossArea: ['1', 'n/a', '3'],
    Length: ['1', '2', 'n/a', 'n/a'],
    Width: ['7'],
  };
  const elements = [0, 1, 2, 3].map((place) =>
    element(
      `e${place}`,
      'IfcWall',
      Object.fromEntries(
        Object.entries(rows).flatMap(([key, values]) => (values[place] ? [[key, values[place]]] : [])),
      ),
    ),
  );
  // Ärea stands before Zone, although plain code unit order would put it after.
  expect(quantityPropertyKeys(elements)).toEqual(['Qto.NetVolume', 'GrossArea', 'Ärea', 'Zone']);
});

test('quantities are installed as their activities proceed, by the current dates or by the baseline', () => {
  const week = { start: at('2026-03-09'), finish: at('2026-03-13') };
  const schedule = exampleProject({
    A: week,
    B: { ...week, baselineStart: at('2026-03-02'), baselineFinish: at('2026-03-06') },
  });
  const elements = [
    element('wall', 'IfcWall', { Volume: '10' }),
    element('other wall', 'IfcWall', { Volume: '4' }),
    element('slab', 'IfcSlab', { Volume: '20' }),
    element('loose', 'IfcWall', { Volume: '1' }),
    element('lost', 'IfcWall', { Volume: '2' }),
    element('nothing', 'IfcDoor'),
  ];
  // The wall counts for B, which installs it, not for A, which removes it. The other wall has only
  // a removal and stays with A. The slab is installed by both and goes to the first, A.
  const links = [
    link('wall', 'A', 'remove'),
    link('wall', 'B'),
    link('other wall', 'A', 'remove'),
    link('slab', 'A'),
    link('slab', 'B'),
    link('lost', 'Gone'),
  ];
  const quantities = linkedQuantities(schedule, elements, links, standardProfiles, 'Volume');
  expect(totalQuantity(quantities)).toBe(37);
  // The loose wall has no link and the lost one a link to a missing activity: 1 + 2.
  expect(totalQuantity(quantities.filter(({ activity }) => !activity))).toBe(3);

  const halfway = at('2026-03-11');
  const groups = (by: 'type' | 'activity', source?: DateSource) =>
    installedQuantities(quantities, by, source).map(({ label, elements, quantity, installedAt }) => [
      label,
      elements,
      quantity,
      installedAt(halfway),
    ]);
  // Of the 17 in walls, 3 have no activity, so halfway gives half of 14. The door has no volume
  // and forms no group.
  expect(groups('type')).toEqual([
    ['IfcSlab', 1, 20, 10],
    ['IfcWall', 4, 17, 7],
  ]);
  // B is finished by its baseline, hence all 10, while A has none and goes by its current dates:
  // half of 4 + 20.
  expect(groups('activity', 'baseline')).toEqual([
    ['A Activity A', 2, 24, 12],
    ['B Activity B', 1, 10, 10],
  ]);
  expect([week.start - 1, week.finish].map(installation(quantities))).toEqual([0, 34]);
  const curve = quantityCurve(schedule, quantities, 2).map(({ points }) => points.map(({ v }) => v));
  // Two steps give three points. By the baseline, the curve starts with the 10 of B and adds half
  // of A's 24 at each step.
  expect(curve).toEqual([
    [0, 17, 34],
    [10, 22, 34],
  ]);
  expect(quantityCurve(exampleProject({}), quantities, 2)[0].points).toEqual([]);
});
