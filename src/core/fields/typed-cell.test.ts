import { expect, test } from 'vitest';
import { at } from '../schedule/example-project.fixture';
import { activityColumnCatalogue } from './catalogue';
import { typedCellValue } from './typed-cell';

const column = (id: string) => activityColumnCatalogue.find((one) => one.id === id)!;

test.each([
  ['actualStart', null, '2026-03-02', at('2026-03-02 08:00')],
  ['actualFinish', null, '2026-03-06', at('2026-03-06 17:00')],
  ['finish', at('2026-03-02 12:30'), '2026-03-06', at('2026-03-06 12:30')],
  ['start', null, '0026-03-05', at('2026-03-05 08:00')],
  ['start', null, '0202-03-05', undefined],
  ['start', null, '20266-03-05', undefined],
  ['actualStart', at('2026-03-02'), '', null],
  ['od', 5, '2.5', 2.5],
  ['pct', 50, '', null],
  ['name', 'Old', '', ''],
])('%s: over %s, "%s" is read as %s', (id, old, text, expected) => {
  expect(typedCellValue(column(id), old, { text, isBadInput: false })).toBe(expected);
});

test.each(['actualStart', 'od'])('a half-typed %s does not clear the cell', (id) => {
  expect(typedCellValue(column(id), 5, { text: '', isBadInput: true })).toBeUndefined();
});
