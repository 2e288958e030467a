import { expect, test } from 'vitest';
import { at } from '../schedule/example-project.fixture';
import { activityColumnCatalogue } from './catalogue';
import { typedCellValue } from './typed-cell';

const column = (id: string) => activityColumnCatalogue.find((one) => one.id === id)!;

test.each([
  ['actualStart', null, '2026-03-02', at('2026-03-02 08:00')],
  ['actualFinish', null, '06-Mar-26', at('2026-03-06 17:00')],
  ['finish', at('2026-03-02 12:30'), '6 Mar 2026', at('2026-03-06 12:30')],
  ['start', at('2026-03-02 12:30'), '05/03/2026 07:15', at('2026-03-05 07:15')],
  ['start', null, '0202-03-05', undefined],
  ['start', null, '03/2026', undefined],
  ['actualStart', at('2026-03-02'), '', null],
  ['od', 5, '2.5', 2.5],
  ['od', 5, '1,250', 1250],
  ['od', 5, '12,5', 12.5],
  ['od', 5, '2,5d', 2.5],
  ['od', 5, '1250,500', undefined],
  ['pct', 5, '0,125', 0.125],
  ['od', 5, '16h', 2],
  ['pct', 50, '', null],
  ['pct', 50, '45%', 45],
  ['name', 'Old', '', ''],
])('%s: over %s, "%s" is read as %s', (id, old, text, expected) => {
  expect(typedCellValue(column(id), old, text, 8)).toBe(expected);
});
