import { expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { splitProjects } from '../merged-projects/split';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { statusDateOf } from '../schedule/own-project';
import { withDataDate, withoutStatusDate } from './data-date';

test('projects that are open as one each take the data date, and keep their imported tables', () => {
  const latest = at('2026-04-06 08:00');
  const sourceXer = { PROJECT: [{ proj_id: '1' }] };
  const merged = mergeProjects(
    [
      exampleProject({ A: {} }, [], { projectCode: 'ONE', sourceXer }),
      exampleProject({ B: {} }, [], { projectCode: 'TWO', dataDate: latest }),
    ].map((schedule) => ({ schedule })),
  );
  // The date that the merged schedule shows already is still new to the first project.
  for (const dataDate of [at('2026-05-04 08:00'), latest]) {
    const moved = withDataDate(merged, dataDate);
    const [one, two] = splitProjects(moved).map(({ schedule }) => schedule);
    expect([moved.dataDate, one.dataDate, two.dataDate]).toEqual([dataDate, dataDate, dataDate]);
    expect(one.sourceXer).toBe(sourceXer);
    expect(withDataDate(moved, dataDate)).toBe(moved);
  }
});

test('of several projects, those lose their status dates that can do without', () => {
  const datesWithout = (...formats: ('mspdi' | 'xer')[]) => {
    const members = formats.map((sourceFormat) => ({ schedule: exampleProject({ A: {} }, [], { sourceFormat }) }));
    return splitProjects(withoutStatusDate(mergeProjects(members))).map(({ schedule }) => statusDateOf(schedule));
  };
  expect(datesWithout('mspdi', 'mspdi')).toEqual([null, null]);
  expect(datesWithout('mspdi', 'xer')).toEqual([null, at('2026-03-09 08:00')]);
});
