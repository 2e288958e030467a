/*
 * Checks that earned value stays the same when a resource leaves an activity that is under way.
 * Each case changes one shared site by edits of the schedule, then compares the project's earned
 * value with a known sum and with the figures of the WBS table, the task sheet and two progress
 * reports.
 */
import { expect, test } from 'vitest';
import { assignResource } from '../edits/assigning';
import { reassignResource } from '../edits/assignments';
import { setBaseline } from '../edits/baselines';
import { patchActivity } from '../edits/change-activities';
import { deleteResource } from '../edits/resources';
import { projectProgress } from '../reports/metrics/project-figures';
import { groupProgress } from '../reports/progress/group-progress';
import { exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { summaryFigures } from '../tasks/sheet/task-rows';
import { projectEvMetrics, wbsEvTable } from './earned-value';

const [fitters, masons, crane] = ['fitters', 'masons', 'crane'].map((id) => exampleResource(id, { pricePerUnit: 50 }));
const work = (resourceId: string, hours: number, price: number) =>
  exampleAssignment('A', resourceId, {
    ...{ budgetQty: hours, actualQty: hours / 4, remainingQty: (hours * 3) / 4 },
    ...{ budgetCost: hours * price, actualCost: (hours * price) / 4, remainingCost: (hours * price * 3) / 4 },
  });
/**
 * The hours are a quarter done, as are both assignments: 176 of 704 are worked and 528 remain.
 */
const underWay = { status: 'in-progress', hours: 704, remainingDurationHours: 528, percentComplete: 25 } as const;
/** Of 35,200 and 10,000, a quarter is earned. */
const site = exampleProject({ A: { ...underWay, wbsId: 'w' } }, [], {
  wbs: [{ id: 'w', code: 'W', name: '', parentId: null }] as unknown as Schedule['wbs'],
  resources: [fitters, masons, crane],
  assignments: [work('fitters', 704, 50), work('crane', 200, 50)],
});

const without = (schedule: Schedule) => deleteResource(schedule, 'fitters');
const withMasons = (schedule: Schedule) => assignResource(schedule, ['id-A'], masons).schedule;
/**
 * The order matters: a baseline set before the fitters leave still counts their whole 35,200, one
 * set afterwards only the 8,800 they had done.
 */
const agreed = (schedule: Schedule) => setBaseline(schedule, null);
const inHands = (schedule: Schedule) => reassignResource(schedule, 'A fitters', 'masons');
/**
 * Only the crane is left to progress: 8,800 of the fitters stay earned and half of 10,000 is
 * added, which makes 13,800.
 */
const halfDone = { remainingDurationHours: 352, percentComplete: 50 };

// The fitters' 8,800 and a quarter of the crane's 10,000 make the 11,300 of the other cases.
test.each<[string, (schedule: Schedule) => Schedule, earned: number]>([
  ['leaves', without, 11_300],
  ['leaves, and the others go on', (one) => patchActivity(without(one), 'id-A', halfDone), 13_800],
  ['leaves, and others come for the rest', (one) => withMasons(without(one)), 11_300],
  ['hands on his work', inHands, 11_300],
  ['leaves work that a baseline counts', (one) => without(agreed(one)), 11_300],
  ['leaves before a baseline is set', (one) => agreed(without(one)), 11_300],
])('nothing that was earned is lost or won when somebody %s, wherever that is told', (_, change, earned) => {
  const schedule = change(site);
  const { ev, bac } = projectEvMetrics(schedule);
  expect(ev).toBeCloseTo(earned, 0);
  expect(wbsEvTable(schedule)[0].metrics.ev).toBeCloseTo(ev, 6);
  expect(summaryFigures(schedule).project.bcwp).toBeCloseTo(ev, 6);
  // Progress is a share of the budget, so it is multiplied by the budget to compare it with earned
  // value.
  expect(projectProgress(schedule, 'cost') * bac).toBeCloseTo(ev, 6);
  expect(groupProgress(schedule, { dimension: 'wbs1', basis: 'cost' }).total.actual * bac).toBeCloseTo(ev, 6);
});

test('hours of labour are earned alike', () => {
  // A quarter of 704 and of 200 hours is 176 + 50.
  expect(projectEvMetrics(without(site), 'hours').ev).toBeCloseTo(226, 6);
});
