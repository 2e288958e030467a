import { expect, test } from 'vitest';
import { patchActivity } from '../edits/change-activities';
import { changeWbsElement, indentWbsElement, moveWbsElement } from '../edits/wbs';
import { exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { wantsNoRun } from './run-inputs';

test('of the WBS, only the tree can move a date', () => {
  const element = { parentId: null, code: '', name: '' };
  const project = exampleProject({}, [], {
    wbs: [
      { ...element, id: 'A', seq: 1 },
      { ...element, id: 'B', seq: 2 },
    ],
  });
  const isIdle = (edit: (schedule: Schedule) => Schedule) => wantsNoRun(project, edit(project));
  expect(isIdle((schedule) => changeWbsElement(schedule, 'A', { name: 'Roof' }))).toBe(true);
  expect(isIdle((schedule) => moveWbsElement(schedule, 'A', 1))).toBe(true);
  expect(isIdle((schedule) => indentWbsElement(schedule, 'B'))).toBe(false);
});

test.each([
  ['another name', true, { name: 'Roof' }],
  ['other baseline dates', true, { baselineStart: 1, baselineFinish: 2 }],
  ['another name and an actual start', false, { name: 'Roof', actualStart: 1 }],
])('an activity with %s wants no run: %s', (_, isIdle, patch) => {
  const project = exampleProject({ A: {}, B: {} });
  expect(wantsNoRun(project, patchActivity(project, 'id-B', patch))).toBe(isIdle);
});
