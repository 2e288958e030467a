/*
 * Checks that applyThresholds raises an issue for an activity outside its bounds, and that running
 * it again on its own result adds nothing. Threshold rows are plain texts placed in the registers
 * of a fixture schedule. Two of the tests merge projects first, because known issue names are then
 * kept apart by project and a WBS path may begin with a project code.
 */
import { expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { splitProjects } from '../merged-projects/split';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { RegisterRow } from '../schedule/schedule';
import { applyThresholds } from './thresholds';

const row = (values: Record<string, string>): RegisterRow => ({ id: 'row', activityId: null, values });

test('activities outside a threshold become issues, once', () => {
  const node = (id: string, code: string) => ({ id, parentId: null, code, name: '', seq: 0 });
  // B sits at 1.10, which begins with the text 1.1 but is not below it, and C starts the day after
  // the To Date. That leaves A and D to be compared, and D's 900 hours are fine because "n/a" sets
  // no upper bound.
  const activities = {
    A: { wbsId: 'x', totalFloatHours: -28, start: at('2026-03-12 08:00') },
    B: { wbsId: 'y', totalFloatHours: -28 },
    C: { wbsId: 'x', totalFloatHours: -28, start: at('2026-03-13 08:00') },
    D: { wbsId: 'x', totalFloatHours: 900 },
  };
  const threshold = {
    Parameter: 'Total Float',
    'Lower Threshold': '-2 d',
    'Upper Threshold': 'n/a',
    WBS: '1.1',
    'To Date': '2026-03-12',
  };
  // The disabled row is dropped before its texts are read, so just the last two are reported as
  // unreadable.
  const thresholds = [
    threshold,
    { ...threshold, Status: 'Disabled' },
    { ...threshold, 'To Date': 'Easter' },
    { ...threshold, WBS: '1.2' },
  ].map(row);
  const schedule = exampleProject(activities, [], {
    wbs: [node('x', '1.1'), node('y', '1.10')],
    registers: { thresholds },
  });
  const result = applyThresholds(schedule);
  expect(result).toMatchObject({ created: 1, checked: 2, unreadable: ['To Date: Easter', 'WBS: 1.2'] });
  // -28 hours at 8 a day make -3.5 days, which is below -2.
  expect(result.schedule.registers?.issues?.[0].values).toMatchObject({
    'Issue Name': 'Total Float -3.5 on A',
    Notes: 'Raised by threshold: Total Float outside -2 … +∞',
  });
  // With no new issue the input object itself comes back, so toBe holds.
  expect(applyThresholds(result.schedule).schedule).toBe(result.schedule);
});

test('of projects that are open together, each gets an issue for its own activity of the same name', () => {
  const thresholds = [row({ Parameter: 'Total Float', 'Lower Threshold': '0' })];
  const project = (projectId: string) => ({
    schedule: exampleProject({ A: { totalFloatHours: -8 } }, [], { projectId, projectCode: projectId }),
  });
  const first = project('1');
  first.schedule = applyThresholds({ ...first.schedule, registers: { thresholds } }).schedule;
  // Project 2 has no threshold, but the row of project 1 names no WBS and so watches both. Project
  // 1 brings its issue along, which leaves one to create.
  const merged = applyThresholds(mergeProjects([first, project('2')]));
  expect(merged.created).toBe(1);
  const names = splitProjects(merged.schedule).map(({ schedule }) =>
    schedule.registers?.issues?.map(({ activityId, values }) => [activityId, values['Issue Name']]),
  );
  expect(names).toEqual([[['id-A', 'Total Float -1 on A']], [['id-A', 'Total Float -1 on A']]]);
  expect(applyThresholds(merged.schedule).created).toBe(0);
});

test('a threshold watches the same WBS element while its project is open with others', () => {
  const wbs = [{ id: 'w', parentId: null, code: 'CIV', name: '', seq: 0 }];
  const project = (projectCode: string, thresholds: RegisterRow[]) => ({
    schedule: exampleProject({ A: { wbsId: 'w' } }, [], {
      projectId: projectCode,
      projectCode,
      wbs,
      registers: { thresholds },
    }),
  });
  const watching = (WBS: string) => project('GIS', [row({ Parameter: '% Complete', 'Lower Threshold': '1', WBS })]);
  for (const WBS of ['CIV', 'GIS.CIV']) {
    expect(applyThresholds(watching(WBS).schedule).checked).toBe(1);
    const merged = applyThresholds(mergeProjects([project('ROAD', []), watching(WBS)])).schedule;
    // ROAD has a CIV element too, and its activity must stay out.
    expect(merged.registers?.issues?.map(({ activityId }) => activityId)).toEqual(['p2~id-A']);
  }
});
