/*
 * Checks which edits `wantsNoRun` lets pass without another scheduling run. Each test builds a
 * small project, applies one edit to a copy and compares the two states. True means that the edit
 * touched nothing a run reads, false that dates may have to move. The cases go from the WBS over
 * activities to resources with their assignments, where prices count only if costs are
 * recalculated.
 */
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
  // Indenting B changes its `parentId`, one of the two WBS fields that are compared. A new name or
  // place among its siblings changes neither.
  expect(isIdle((schedule) => indentWbsElement(schedule, 'B'))).toBe(false);
});

test.each([
  ['another name', true, { name: 'Roof' }],
  ['other baseline dates', true, { baselineStart: 1, baselineFinish: 2 }],
  ['another name and an actual start', false, { name: 'Roof', actualStart: 1 }],
])('an activity with %s wants no run: %s', (_, isIdle, patch) => {
  // B is the second activity, so the comparison has to get past an unchanged A before it meets the
  // patch.
  const project = exampleProject({ A: {}, B: {} });
  expect(wantsNoRun(project, patchActivity(project, 'id-B', patch))).toBe(isIdle);
});

test('of resources and their work, what a run asks is when and how much', () => {
  const crew = { id: 'crew', code: 'CREW', name: 'Crew', type: 'labor', unit: 'h', pricePerUnit: 50 } as const;
  const work = { id: 'work', activityId: 'id-A', resourceId: 'crew', budgetQty: 80, actualQty: 0, remainingQty: 80 };
  const assignment = { ...work, budgetCost: 4000, actualCost: 0, remainingCost: 4000 };
  const project = exampleProject({ A: {} }, [], { resources: [crew], assignments: [assignment] });
  const isIdle = (edit: Partial<Schedule>) => wantsNoRun(project, { ...project, ...edit });
  expect(isIdle({ resources: [{ ...crew, name: 'Gang', pricePerUnit: 60 }] })).toBe(true);
  expect(isIdle({ resources: [{ ...crew, calendarId: 'nights' }] })).toBe(false);
  const priced = { ...project, scheduleOptions: { recalcCosts: true } };
  // The same price edit that was idle above asks for a run here, because `recalcCosts` is on and
  // the crew has work.
  expect(wantsNoRun(priced, { ...priced, resources: [{ ...crew, pricePerUnit: 60 }] })).toBe(false);
  expect(wantsNoRun(priced, { ...priced, resources: [{ ...crew, name: 'Gang' }] })).toBe(true);
  // No assignment names this resource, so it is filtered out before the lists are compared.
  // Otherwise its `maxUnitsPerHour` would ask for a run.
  expect(isIdle({ resources: [crew, { ...crew, id: 'without work', maxUnitsPerHour: 1 }] })).toBe(true);
  expect(isIdle({ assignments: [{ ...assignment, costAccountId: 'civil', remainingCost: 4800 }] })).toBe(true);
  expect(isIdle({ assignments: [{ ...assignment, remainingQty: 90 }] })).toBe(false);
});
