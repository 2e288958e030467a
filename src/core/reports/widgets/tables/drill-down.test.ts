/*
 * Checks the list behind a figure: how it is counted and cut, when there is none, and how float
 * reads in days.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../../../calendar/calendar';
import { exampleProject } from '../../../schedule/example-project.fixture';
import { drillDownContent } from './drill-down';

test('the activities behind a figure are counted in full, but only the first 500 are listed', () => {
  // One more than the limit, the smallest list that leaves a row out.
  const codes = Array.from({ length: 501 }, (_, i) => `A${i}`);
  const details = drillDownContent(exampleProject(Object.fromEntries(codes.map((code) => [code, {}]))), {
    metric: 'activities',
  });
  expect(details).toMatchObject({ subtitle: '501 activities · EX', table: { leftOut: 1 } });
  expect(details!.table.rows).toHaveLength(500);
  expect(drillDownContent(exampleProject({ A: {} }), { metric: 'activities' })).toMatchObject({
    subtitle: '1 activity · EX',
    table: { leftOut: 0 },
  });
  // A metric without a list gives null, not an empty table.
  expect(drillDownContent(exampleProject({ A: {} }), { metric: 'spi' })).toBeNull();
});

test('float is told in days, and a negative one stands out', () => {
  // Ten hours a day makes 45 days of 450 hours; eight would make 56.25, so the calendar's own day
  // has to be used.
  const project = exampleProject({ A: { totalFloatHours: 450 }, B: { totalFloatHours: -20 }, C: {} }, [], {
    calendars: [{ ...standardCalendar(), hoursPerDay: 10 }],
  });
  const { columns, rows } = drillDownContent(project, { metric: 'activities' })!.table;
  const float = columns.find(({ id }) => id === 'totalFloat')!;
  // `toEqual` passes over undefined properties, so cells without a tone match a bare `text`.
  expect(rows.map((row) => 'id' in row && float.cell(row))).toEqual([
    { text: '45' },
    { text: '-2', tone: 'bad' },
    { text: '' },
  ]);
});
