/*
 * Merges two projects that each hold their own record of one person, and checks that she counts as
 * one wherever her time is added up, levelled or shown, while each project keeps its own record
 * and price. The merge leaves the first record the id 1 and calls the second p2~1, so most tests
 * look at which of the two ids comes out. All of them share one merged schedule, so the functions
 * under test must return new schedules and leave it as it is.
 */
import { expect, test } from 'vitest';
import { topDownEstimate } from '../../cost/top-down';
import { usageByPeriod } from '../../cost/usage';
import { copyActivitySet, pasteActivitySet } from '../../edits/activity-sets';
import { assignResource } from '../../edits/assigning';
import { withResourceLimit } from '../../edits/schedule-settings';
import { levelResources } from '../../engine/leveling';
import { summarizeOverloads } from '../../engine/overloads';
import { scheduleProject } from '../../engine/schedule-project';
import { mergeProjects } from '../../merged-projects/merge';
import { splitProjects } from '../../merged-projects/split';
import { resourceProfile, resourceTotals } from '../../reports/analysis/resource-profile';
import { exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import { byId } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { resourceRows, withResourceRows } from '../information/resource-rows';
import { resourceUsageRows } from '../usage/resource-usage';
import { assignToTask } from './assign-resource';
import { handWorkTo } from './handed-work';
import { overallocatedDays, overallocationAfter } from './overallocations';
import { applyResourceNames } from './task-assignments';
import { barsOfWorker } from './team-plan';

/** One of several projects in which Ann works for a week, and for which she is paid differently. */
function projectOfAnn(projectCode: string, pricePerUnit: number): Schedule {
  const ann = exampleResource('1', { code: 'W-1', name: 'Ann', pricePerUnit, maxUnitsPerHour: 1 });
  // B has nobody assigned, which leaves it free for the tests that add work. The WBS element
  // becomes p2~w in the merged schedule, where tasks are pasted or moved to.
  return exampleProject({ A: {}, B: {} }, [], {
    projectCode,
    wbs: [{ id: 'w', parentId: null, code: 'W', name: '', seq: 0 }],
    resources: [ann],
    assignments: [exampleAssignment('A', '1', { budgetQty: 40, remainingQty: 40 })],
  });
}

const projects = [projectOfAnn('NORTH', 0), projectOfAnn('SOUTH', 40)];
const merged = scheduleProject(mergeProjects(projects.map((schedule) => ({ schedule })))).schedule;

test('somebody whom two projects pay differently works in one after the other', () => {
  // Each project asks for 8 hours a day, 16 together, against a capacity of 8: the limits of her
  // two records are not added up.
  expect(summarizeOverloads(merged)).toEqual([{ resourceId: '1', peak: 16, capacity: 8, days: 5 }]);
  const { schedule, delayed, warnings } = levelResources(merged);
  const starts = schedule.activities.map(({ start }) => new Date(start!).getUTCDate());
  // The starts are those of A and B of the first project, then of the second. Only the second A
  // moves, from the 9th to the 16th, after her week in the first.
  expect([delayed, warnings, starts]).toEqual([1, [], [9, 9, 16, 9]]);
  expect(summarizeOverloads(schedule)).toMatchObject([{ peak: 8, days: 0 }]);
  // Naming just her second record is enough to level the work of both.
  expect(levelResources(merged, { resourceIds: ['p2~1'] }).delayed).toBe(1);
});

test('the first limit holds, and another one that is typed is that of both projects', () => {
  const limits = ({ resources }: Schedule) => resources.map(({ maxUnitsPerHour }) => maxUnitsPerHour);
  // Without a limit on the first record, that of the second one applies, so the five days stay
  // overloaded.
  const { maxUnitsPerHour: _, ...unlimited } = merged.resources[0];
  expect(summarizeOverloads({ ...merged, resources: [unlimited, merged.resources[1]] })).toMatchObject([{ days: 5 }]);
  const two = withResourceLimit(merged, '1', 2);
  // A limit of 2 gives 16 hours a day, exactly what is asked, and that is no overload.
  expect([limits(two), summarizeOverloads(two)]).toMatchObject([[2, 2], [{ capacity: 16, days: 0 }]]);
  expect(summarizeOverloads(withResourceLimit(merged, '1', null))).toEqual([]);
});

test('what both ask of her is added up, under one name', () => {
  const { bars, series } = resourceProfile(merged, {});
  // The 80 hours are 40 from each project, under the id of the first record.
  expect([series.map(({ label }) => label), bars.map(({ values }) => [...values])]).toEqual([['W-1'], [[['1', 80]]]]);
  expect(resourceTotals(merged)).toMatchObject([{ assignments: 2, budgetQty: 80, prices: [0, 40] }]);
  const sheet = usageByPeriod(merged, { by: 'resource', measure: 'units', step: 'month' });
  expect(sheet.rows.map(({ label, total }) => [label, total])).toEqual([['W-1', 80]]);
  // Both ids lead to the same five days, so a lookup by either record finds them.
  expect([...overallocatedDays(merged)].map(([id, days]) => [id, days.length])).toEqual([
    ['1', 5],
    ['p2~1', 5],
  ]);
  expect(overallocationAfter(merged, null)).toMatchObject({ resourceId: '1', taskId: 'p1~id-A' });
  expect(resourceUsageRows(merged).map(({ label, total }) => [label, total])).toEqual([
    ['Ann', 80],
    ['Activity A', 40],
    ['Activity A', 40],
  ]);
  // Both tasks fall in the same week, so their bars need a lane each.
  expect(barsOfWorker(merged, '1').map(({ lane }) => lane)).toEqual([0, 1]);
});

const taskId = 'p2~id-B';
/**
 * The record of the first project is passed on purpose: its price of 0 would show in the cost if
 * it were assigned as it is.
 */
const north = byId(merged.resources).get('1')!;

// Each case takes another way to assign her and names the id 1. The estimate asks for 80 hours
// over the second project, of which A already has 40, so B gets the other 40.
test.each<[string, (schedule: Schedule) => Schedule]>([
  ['typed', (schedule) => applyResourceNames(schedule, taskId, 'Ann')],
  ['assigned to a selection', (schedule) => assignResource(schedule, [taskId, 'p2~id-A'], north).schedule],
  ['assigned to a task', (schedule) => assignToTask(schedule, taskId, '1', 1)],
  [
    'chosen in a form',
    (schedule) => withResourceRows(schedule, taskId, [], [{ id: 'x', resourceId: '1', units: '100%' }]),
  ],
  ['dragged', (schedule) => handWorkTo(schedule, { taskId, assignmentId: null }, '1')],
  [
    'estimated from above',
    (schedule) => topDownEstimate(schedule, { resourceId: '1', weights: { 'p2~__root': 1 }, totalUnits: 80 }).schedule,
  ],
])('whoever is %s works for the project of the task, at its price', (_, assign) => {
  const changed = assign(merged);
  // The first two assignments came with the merge. The match also demands that just one follows,
  // so the selection must not give A, where she already works, a second one.
  const added = changed.assignments.slice(2);
  expect(added).toMatchObject([{ activityId: taskId, resourceId: 'p2~1', remainingQty: 40, remainingCost: 1600 }]);
  const [, south] = splitProjects(changed);
  // After the split her second record is as it was before the merge, without a trace of the first.
  expect(south.schedule.resources).toEqual(projects[1].resources);
});

test('her own record is no other one to choose', () => {
  // The second assignment is hers on A of the second project. Handing it to the id 1 changes
  // nobody, so the same schedule comes back.
  const [, { id }] = merged.assignments;
  expect(handWorkTo(merged, { taskId: 'p2~id-A', assignmentId: id }, '1')).toBe(merged);
  const opened = resourceRows(merged, 'p2~id-A');
  expect(withResourceRows(merged, 'p2~id-A', opened, [{ ...opened[0], resourceId: '1' }])).toBe(merged);
});

test('work that is copied into another project, or moves there, is done by the one whom that has', () => {
  // The copy may come from the merged schedule or from a project on its own; in both cases the
  // target decides which record is used.
  for (const source of [merged, projects[0]]) {
    const copied = copyActivitySet(source, [source.activities[0].id]);
    const { schedule } = pasteActivitySet(merged, copied, 'p2~w');
    expect(schedule.assignments.at(-1)?.resourceId).toBe('p2~1');
  }
  const all = copyActivitySet(
    merged,
    merged.activities.map(({ id }) => id),
  );
  // Pasted into a project that does not know her, her two records become one.
  expect(pasteActivitySet(exampleProject({}), all).schedule.resources).toHaveLength(1);
  // Only the WBS element changes, so the task still has the first record assigned when the split
  // puts it into the second project.
  const activities = merged.activities.with(0, { ...merged.activities[0], wbsId: 'p2~w' });
  const [, { schedule: south }] = splitProjects({ ...merged, activities });
  expect(south.resources).toEqual(projects[1].resources);
  // The split also takes the prefix off again, so both assignments point to the one record left.
  expect(south.assignments.map(({ resourceId }) => resourceId)).toEqual(['1', '1']);
});
