/*
 * Checks how the steps of an activity turn into percentages, and when these may replace what the
 * activity already holds. Step edits and template additions both go through the same calculation,
 * which writes a physical percentage only once a step has progress or a known step has another
 * percentage than before. The percentage of the activity itself follows only with the type
 * Physical and work in progress. The fixtures therefore vary status, type and earlier steps one
 * against the other.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import { recorded } from './progress';
import { addStepsFromTemplate, percentTypeChange, stepsChange, weightedPercent, withStepTemplate } from './steps';

test('steps come from a template and count by their weight', () => {
  const stepTemplates = [{ name: 'Wall', steps: [{ name: 'Formwork', weight: 2 }] }];
  const schedule = exampleProject({ A: {} }, [], { stepTemplates });
  expect(addStepsFromTemplate(schedule, 'Wall', ['id-A']).schedule.activities[0].steps).toMatchObject([
    { name: 'Formwork', pct: 0 },
  ]);
  // An unknown template hands back the schedule as it was and counts no activity as changed.
  expect(addStepsFromTemplate(schedule, 'Roof', ['id-A'])).toEqual({ schedule, changed: 0 });
  const step = (weight: number, pct: number) => ({ id: '', name: '', weight, pct });
  // A negative weight counts as 0, so this is (2 × 100 + 1 × 0) / 3, rounded to 66.7.
  expect(weightedPercent([step(2, 100), step(1, 0), step(-5, 100)])).toBe(66.7);
  // With no weight at all the plain mean holds, (50 + 0) / 2; an empty list gives 0 rather than a
  // division by zero.
  expect([weightedPercent([step(0, 50), step(0, 0)]), weightedPercent([])]).toEqual([25, 0]);
});

test('with the type Physical, an activity in progress is as far as its steps', () => {
  const steps = [100, 0, 0].map((pct, place) => ({ id: `${place}`, name: '', weight: 0, pct }));
  const { activities } = exampleProject({
    open: { steps },
    begun: { steps, status: 'in-progress', pctType: 'physical' },
  });
  const [open, begun] = activities;
  expect(stepsChange(open, steps)).toEqual({ steps, physicalPercent: 33.3 });
  expect(stepsChange(begun, steps)).toEqual({ steps, physicalPercent: 33.3, percentComplete: 33.3 });
  // Without steps there is nothing to measure, so no percentage is returned and the earlier ones
  // stay.
  expect(stepsChange(begun, [])).toEqual({ steps: [] });
  expect(percentTypeChange(open, 'physical')).toEqual({ pctType: 'physical' });
  // The type being changed to decides, not the one that the activity still has.
  expect(percentTypeChange({ ...begun, pctType: 'units' }, 'physical')).toMatchObject({ percentComplete: 33.3 });
  expect(percentTypeChange({ ...begun, steps: [] }, 'physical')).toEqual({ pctType: 'physical' });
});

test('steps tell nothing of complete work until it goes on', () => {
  const done = { status: 'complete', percentComplete: 100, actualStart: 0, actualFinish: 0 } as const;
  const steps = [{ id: '', name: 'Pour', weight: 1, pct: 100 }];
  const stepTemplates = [{ name: 'Records', steps: [{ name: 'As-built drawings', weight: 1 }] }];
  const project = exampleProject({ A: { ...done, pctType: 'physical', steps } }, [], { stepTemplates });
  const { schedule } = addStepsFromTemplate(project, 'Records', ['id-A']);
  const [activity] = schedule.activities;
  // The added step brings the steps down to (100 + 0) / 2 = 50, but a complete activity keeps its
  // 100 until its status goes back to in progress.
  expect(activity).toMatchObject({ steps: [{ pct: 100 }, { pct: 0 }], percentComplete: 100 });
  expect(percentTypeChange({ ...activity, pctType: 'duration' }, 'physical')).toEqual({ pctType: 'physical' });
  expect(recorded(schedule, activity, { status: 'in-progress' })).toMatchObject({ percentComplete: 50 });
});

test('what was measured without steps stays until a percentage is typed for one', () => {
  const steps = [0, 0].map((pct, place) => ({ id: `${place}`, name: '', weight: 1, pct }));
  const stepTemplates = [{ name: 'Wall', steps: [{ name: 'Formwork', weight: 2 }] }];
  const measured = { status: 'in-progress', pctType: 'physical', percentComplete: 90 } as const;
  const schedule = exampleProject({ A: measured, B: { ...measured, steps } }, [], { stepTemplates });
  const [plain, stepped] = schedule.activities;
  // The same steps, one fewer, and one renamed with another weight: none of these changes a
  // percentage, so the measured 90 must survive.
  for (const changed of [steps, steps.slice(1), [{ ...steps[0], name: 'Pour', weight: 3 }]]) {
    expect(stepsChange(plain, changed)).toEqual({ steps: changed });
    expect(stepsChange(stepped, changed)).toEqual({ steps: changed });
  }
  expect(percentTypeChange({ ...stepped, pctType: 'duration' }, 'physical')).toEqual({ pctType: 'physical' });
  // The copy leaves the original steps at 0, so they can serve below as the edit that takes the 50
  // back.
  const half = steps.with(0, { ...steps[0], pct: 50 });
  expect(stepsChange(stepped, half)).toMatchObject({ percentComplete: 25 });
  // A typed zero is an answer too, and more steps make less of what is done.
  expect(stepsChange({ ...stepped, steps: half }, steps)).toMatchObject({ percentComplete: 0 });
  // No percentage is typed here, but the 50 already counts as progress: with weights 1, 1 and 2
  // that makes 50 / 4 = 12.5.
  const grown = addStepsFromTemplate({ ...schedule, activities: [{ ...stepped, steps: half }] }, 'Wall', ['id-B']);
  expect(grown.schedule.activities[0]).toMatchObject({ physicalPercent: 12.5, percentComplete: 12.5 });
});

test('a step template takes the place of its namesake, at the end', () => {
  const templates = ['Wall', 'Roof'].map((name) => ({ name, steps: [] }));
  const schedule = exampleProject({}, [], { stepTemplates: templates });
  // Only name and weight go into a template; the id and the 50 percent belong to the activity.
  const { stepTemplates } = withStepTemplate(schedule, 'Wall', [{ id: '', name: 'Pour', weight: 2, pct: 50 }]);
  expect(stepTemplates).toEqual([templates[1], { name: 'Wall', steps: [{ name: 'Pour', weight: 2 }] }]);
});
