/*
 * Checks the titles and rows of drill-down lists, and that metrics without a list give null and
 * cannot be clicked.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { drillDownList, isDrillable } from './metric-activities';

test('the list behind a figure shows activities once, in the order of the project', () => {
  // B follows two links with a lag but is listed once, after A, as in the project; L is a level of
  // effort and is dropped. C already runs, so it is not starting soon.
  const project = exampleProject(
    {
      A: { start: at('2026-03-20') },
      B: { start: at('2026-03-10') },
      C: { start: at('2026-03-10'), status: 'in-progress' },
      L: { type: 'loe' },
    },
    ['C SS+8 B', 'A FF+8 B', 'B SS+8 A', 'B SS+8 L'],
  );
  const shown = (id: string, days?: number) => {
    const list = drillDownList(project, id, { days });
    return list && [list.title, ...list.rows.map(({ code }) => code)];
  };
  expect(shown('lags')).toEqual(['Successors of relationships with a lag', 'A', 'B']);
  expect(shown('startingSoon')).toEqual(['Starting in the next 14 days', 'A', 'B']);
  expect(shown('startingSoon', 3)).toEqual(['Starting in the next 3 days', 'B']);
  // "toString" stands for names that every object inherits: they must not pass for metrics.
  expect(['spi', 'percentComplete', 'toString'].map((id) => [shown(id), isDrillable(id)])).toEqual(
    Array(3).fill([null, false]),
  );
});
