/*
 * Checks how a typed list is split into resources and their units, and how the figure beside a
 * material is read, printed or refused. The lists are read against one set of resources whose
 * names and codes hold separators, brackets or what looks like a quantity, so the rows settle
 * where a name ends and its units begin.
 */
import { expect, it } from 'vitest';
import { exampleResource } from '../../schedule/example-project.fixture';
import { parseResourceNames, parseUnits, resourceNameText, unitsIn } from './resource-names';

const material = (name: string, unit: string) => exampleResource(name, { name, type: 'material', unit });

/**
 * The order counts: a test below takes the fourth one by its place. "C;2" is a code, as codes are
 * recognised in a list like names.
 */
const known = [
  exampleResource('ENG', { name: 'Engineer, Senior' }),
  exampleResource('C;2', { name: 'Crane [50]' }),
  exampleResource('M', { name: 'Mason' }),
  // Made by builds that took a quantity for a part of the name.
  exampleResource('S1', { name: 'Sand[80 m3]' }),
  exampleResource('S2', { name: 'Sand [washed]' }),
  material('Sand', 'm3'),
  material('Paint [red, matt]', 'tins [5 l]'),
];

/** Each name with what is said of its units. */
it.each<[text: string, entries: Record<string, string | null>]>([
  ['Mason[50%]; Crane', { Mason: '50%', Crane: null }],
  ['Crane [ 150 ],Welder[0%]', { Crane: ' 150 ', Welder: '0%' }],
  ['Crane [50 t],A[x]', { 'Crane [50 t]': null, 'A[x]': null }],
  [', ,;', {}],
  ['Mason, engineer, senior[50%],Engineer', { Mason: null, 'engineer, senior': '50%', Engineer: null }],
  ['Crane [50]', { 'Crane [50]': null }],
  ['Crane [50][25%],c;2', { 'Crane [50]': '25%', 'c;2': null }],
  ['Sand[80 m3],Mason', { Sand: '80 m3', Mason: null }],
  ['Sand [80,5 t];sand [washed]', { Sand: '80,5 t', 'sand [washed]': null }],
  ['Paint [red, matt][12 tins [5 l]],Mason[50,5%]', { 'Paint [red, matt]': '12 tins [5 l]', Mason: '50,5%' }],
])('reads the resources "%s", also those whose names hold commas and brackets', (text, entries) => {
  // Pairs keep the order of the entries. In "Mason, engineer, senior[50%],Engineer" the reader
  // first tries "Mason, engineer", finds no such name and falls back to "Mason"; "engineer,
  // senior" is known and stays whole.
  const read = parseResourceNames(text, known).map(({ name, units }) => [name, units]);
  expect(read).toEqual(Object.entries(entries));
});

it('knows somebody on the task by a name that could be a quantity', () => {
  // Passed as already on the task, this one wins by its full name; without it the same text gives
  // 80 m3 of Sand, as in a row above.
  const [, , , sandOfEarlierBuild] = known;
  const read = parseResourceNames('Sand[80 m3],Mason', known, [sandOfEarlierBuild]);
  expect(read.map(({ name }) => name)).toEqual(['Sand[80 m3]', 'Mason']);
});

it.each([
  ['m3', ['80', '80 m3', '80m3', ' 80 m³ ', '80 M3'], 80, 'Sand[80 m3]'],
  ['m³', ['80,5 m3', '80.5'], 80.5, 'Sand[80.5 m³]'],
  ['t', ['1,200 t', '1200', '1 200 t'], 1200, 'Sand[1,200 t]'],
  ['25 kg bags', ['12', '12 25 kg bags'], 12, 'Sand[12 25 kg bags]'],
  ['25', ['125', '125 25'], 125, 'Sand[125 25]'],
  // What the sheet calls a material without a label.
  ['unit', ['3', '3 unit'], 3, 'Sand[3]'],
])('a material in %s has its quantity beside it, with or without that', (unit, texts, quantity, shown) => {
  const sand = material('Sand', unit);
  // A label that begins with a digit is cut off only after a space: with "25", the text "125"
  // stays 125, while "125 25" loses its label.
  expect(texts.map((text) => parseUnits(sand, text))).toEqual(texts.map(() => quantity));
  expect(resourceNameText(sand, quantity)).toBe(shown);
});

// "1225 kg bags" has no space before its label, so nothing is cut off and the whole is no number.
it.each([
  ['m3', '80 t'],
  ['m3', '80%'],
  ['m3', '-5'],
  ['m3', 'm3'],
  ['25 kg bags', '1225 kg bags'],
])('a material in %s has no quantity of "%s"', (unit, text) => {
  const sentence = `"${text}" is not a quantity of Sand: its Material Label is "${unit}".`;
  expect(() => unitsIn(material('Sand', unit), text)).toThrow(sentence);
});
