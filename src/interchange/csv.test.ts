/*
 * Checks the table for spreadsheets from three sides: a whole schedule as rows, chosen texts with
 * their guarded forms, and a run through short texts made of the signs that matter. Guarding must
 * both keep formulas out and be undone exactly on reading.
 */
import { expect, test } from 'vitest';
import { textRows } from '../basics/tab-text';
import { at, exampleProject } from '../core/schedule/example-project.fixture';
import { inertText, toCsv, withoutGuard, writeScheduleCsv } from './csv';

test('a row holds plain values, and names that look like formulas stay text', () => {
  const project = exampleProject(
    {
      A: { name: 'Pour "B",\r\nthen\vcure', wbsId: 'w', hours: 7.999, percentComplete: 33.333, totalFloatHours: -16 },
      '+B': { name: '\t=cmd|calc', start: at('2026-03-09 08:00'), critical: true },
    },
    [],
    {
      wbs: [
        { id: 'top', parentId: null, code: '@1', name: '', seq: 0 },
        { id: 'w', parentId: 'top', code: '3', name: '', seq: 0 },
      ],
    },
  );
  // Splitting at \r\n is sound because the line break inside the first name is written as \n
  // alone. The float of -16 gets no apostrophe, being a number and not somebody's text.
  const [header, ...rows] = writeScheduleCsv(project).split('\r\n');
  expect(header.split(',')).toHaveLength(17);
  expect(rows).toEqual([
    `A,"Pour ""B"",\nthen cure",'@1.3,task,not-started,33.333,,,,,,,-16,,No,8,8`,
    `'+B,' =cmd|calc,,task,not-started,0,2026-03-09 08:00,,,,,,,,Yes,40,40`,
  ]);
});

test.each([
  ['=40+4', "'=40+4"],
  [';=40+4;', ";'=40+4;"],
  ['Beam; -2 level', "Beam;' -2 level"],
  [';"=1&";', `;'"=1&";`],
  ['Works\n+5.20 slab', "Works\n'+5.20 slab"],
  ["'-5", "''-5"],
  [";'@a;=b", ";''@a;'=b"],
  ['Pour; cure; 2-3 days = 1 shift\nand "rest"', 'Pour; cure; 2-3 days = 1 shift\nand "rest"'],
])('%j is written as %j, and read back as it was', (text, written) => {
  expect([inertText(text), withoutGuard(written)]).toEqual([written, text]);
});

test('no cell begins like a formula, whether a list is separated by commas or semicolons', () => {
  const signs = ['=', '-', ';', '"', "'", ' ', '\n', 'a', ','];
  // Counts through the texts without repeating one: 0 is empty, 1 is "=", 9 is "," and 10 is "==".
  // The loop thus covers all texts of up to four signs and many of five.
  const textOf = (n: number): string => (n === 0 ? '' : textOf(Math.floor((n - 1) / 9)) + signs[(n - 1) % 9]);
  for (let n = 0; n < 9 ** 5; n++) {
    const text = textOf(n);
    const written = inertText(text);
    if (withoutGuard(written) !== text) expect.fail(`${JSON.stringify(text)} is read as ${withoutGuard(written)}`);
    const [[, asTold]] = [...textRows(toCsv([['A', written, 'x']]), ',')].map(([row]) => row);
    // Read at semicolons, the row falls apart in other places, so all its cells are looked at.
    const elsewhere = [...textRows(toCsv([['A', written, 'x']]), ';')].flatMap(([row]) => row);
    const risky = [asTold, ...elsewhere].find((cell) => /^\s*[=-]/.test(cell));
    if (risky !== undefined) expect.fail(`${JSON.stringify(text)} gives the cell ${JSON.stringify(risky)}`);
  }
});
