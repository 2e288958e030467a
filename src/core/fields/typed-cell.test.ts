/*
 * Covers typing over a cell in both directions: typedCellValue turns text into a value, and
 * inputText gives the text that editing starts from. Both depend on the activity, since its
 * present value or its column supplies the hour that a bare day lacks.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../schedule/activity';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { columnContext } from './column-context';
import { columnsById } from './columns';
import { inputText, typedCellValue } from './typed-cell';

// A day without an hour keeps that of the date it replaces, such as 12:30, or else takes 08:00 for
// a start and 17:00 for a finish. Durations are in days here, so "16h" gives 16 / 8 = 2.
test.each<[column: string, special: Partial<Activity>, text: string, expected: unknown]>([
  ['actualStart', {}, '2026-03-02', at('2026-03-02 08:00')],
  ['actualFinish', {}, '06-Mar-26', at('2026-03-06 17:00')],
  ['finish', { finish: at('2026-03-02 12:30') }, '6 Mar 2026', at('2026-03-06 12:30')],
  ['start', { start: at('2026-03-02 12:30') }, '05/03/2026 07:15', at('2026-03-05 07:15')],
  ['start', {}, '0202-03-05', undefined],
  ['start', {}, '03/2026', undefined],
  ['actualStart', { actualStart: at('2026-03-02') }, '', null],
  ['od', {}, '2.5', 2.5],
  ['od', {}, '1,250', 1250],
  ['od', {}, '12,5', 12.5],
  ['od', {}, '2,5d', 2.5],
  ['od', {}, '1250,500', undefined],
  ['pct', {}, '0,125', 0.125],
  ['od', {}, '16h', 2],
  ['pct', {}, '', null],
  ['pct', {}, '45%', 45],
  ['name', {}, '', ''],
])('%s: over %s, "%s" is read as %s', (id, special, text, expected) => {
  const project = exampleProject({ A: special });
  const column = columnsById(project).get(id)!;
  expect(typedCellValue(column, project.activities[0], text, columnContext(project))).toBe(expected);
});

test('a date is typed over with its hour where its day alone would change that', () => {
  const text = (id: string, hour: string) => {
    const date = at(`2026-03-06 ${hour}`);
    const project = exampleProject({ A: { start: date, constraint: { type: 'finish-on', date } } });
    return inputText(columnsById(project).get(id)!, project.activities[0], columnContext(project));
  };
  // A bare day means 17:00 for this finish constraint, so only another hour, like 08:00 below, has
  // to be written out.
  expect(text('constraintDate', '17:00')).toBe('06-Mar-26');
  expect(text('constraintDate', '08:00')).toBe('06-Mar-26 08:00');
  expect(text('start', '10:00')).toBe('06-Mar-26');
});
