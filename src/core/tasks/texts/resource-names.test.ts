import { expect, it } from 'vitest';
import { parseResourceNames } from './resource-names';

it('reads a list of resources with their units, and finds names with commas and brackets among the known ones', () => {
  const known = [
    { code: 'ENG', name: 'Engineer, Senior' },
    { code: 'C;2', name: 'Crane [50]' },
    { code: 'M', name: 'Mason' },
  ];
  const cases: [text: string, entries: [name: string, units: number][]][] = [
    [
      'Mason[50%]; Crane',
      [
        ['Mason', 0.5],
        ['Crane', 1],
      ],
    ],
    [
      'Crane [ 150 ],Welder[0%]',
      [
        ['Crane', 1.5],
        ['Welder', 0],
      ],
    ],
    ['A[x]', [['A[x]', 1]]],
    [', ,;', []],
    [
      'Mason, engineer, senior[50%],Engineer',
      [
        ['Mason', 1],
        ['engineer, senior', 0.5],
        ['Engineer', 1],
      ],
    ],
    [
      'Crane [50],Crane [50][25%],c;2',
      [
        ['Crane [50]', 1],
        ['Crane [50]', 0.25],
        ['c;2', 1],
      ],
    ],
  ];
  for (const [text, entries] of cases) {
    const read = parseResourceNames(text, known).map(({ name, units }) => [name, units]);
    expect(read, text).toEqual(entries);
  }
});
