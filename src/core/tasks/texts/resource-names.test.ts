import { expect, it } from 'vitest';
import { parseResourceNames } from './resource-names';

const known = [
  { code: 'ENG', name: 'Engineer, Senior' },
  { code: 'C;2', name: 'Crane [50]' },
  { code: 'M', name: 'Mason' },
];

/** Each name with its units. */
it.each<[text: string, entries: Record<string, number>]>([
  ['Mason[50%]; Crane', { Mason: 0.5, Crane: 1 }],
  ['Crane [ 150 ],Welder[0%]', { Crane: 1.5, Welder: 0 }],
  ['A[x]', { 'A[x]': 1 }],
  [', ,;', {}],
  ['Mason, engineer, senior[50%],Engineer', { Mason: 1, 'engineer, senior': 0.5, Engineer: 1 }],
  ['Crane [50]', { 'Crane [50]': 1 }],
  ['Crane [50][25%],c;2', { 'Crane [50]': 0.25, 'c;2': 1 }],
])('reads the resources "%s", also those whose names hold commas and brackets', (text, entries) => {
  const read = parseResourceNames(text, known).map(({ name, units }) => [name, units]);
  expect(read).toEqual(Object.entries(entries));
});
