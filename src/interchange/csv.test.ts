import { expect, test } from 'vitest';
import { at, exampleProject } from '../core/schedule/example-project.fixture';
import { writeScheduleCsv } from './csv';

test('a row holds plain values, and names that look like formulas stay text', () => {
  const project = exampleProject(
    {
      A: { name: 'Pour "B",\r\nthen\vcure', wbsId: 'w', hours: 7.999, percentComplete: 33.333, totalFloatHours: -16 },
      '+B': { name: '\t=cmd|calc', start: at('2026-03-09 08:00'), critical: true },
    },
    [],
    { wbs: [{ id: 'w', parentId: null, code: '@1', name: '', seq: 0 }] },
  );
  const [header, ...rows] = writeScheduleCsv(project).split('\r\n');
  expect(header.split(',')).toHaveLength(17);
  expect(rows).toEqual([
    `A,"Pour ""B"",\nthen cure",'@1,task,not-started,33.333,,,,,,,-16,,No,8,8`,
    `'+B,' =cmd|calc,,task,not-started,0,2026-03-09 08:00,,,,,,,,Yes,40,40`,
  ]);
});
