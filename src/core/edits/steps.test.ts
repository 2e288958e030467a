import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import { addStepsFromTemplate, percentTypeChange, stepsChange, weightedPercent, withStepTemplate } from './steps';

test('steps come from a template and count by their weight', () => {
  const stepTemplates = [{ name: 'Wall', steps: [{ name: 'Formwork', weight: 2 }] }];
  const schedule = exampleProject({ A: {} }, [], { stepTemplates });
  expect(addStepsFromTemplate(schedule, 'Wall', ['id-A']).schedule.activities[0].steps).toMatchObject([
    { name: 'Formwork', pct: 0 },
  ]);
  expect(addStepsFromTemplate(schedule, 'Roof', ['id-A'])).toEqual({ schedule, changed: 0 });
  const step = (weight: number, pct: number) => ({ id: '', name: '', weight, pct });
  expect(weightedPercent([step(2, 100), step(1, 0), step(-5, 100)])).toBe(66.7);
  expect([weightedPercent([step(0, 50), step(0, 0)]), weightedPercent([])]).toEqual([25, 0]);
});

test('with the type Physical, a started activity is as far as its steps', () => {
  const steps = [100, 0, 0].map((pct, place) => ({ id: `${place}`, name: '', weight: 0, pct }));
  const { activities } = exampleProject({ open: { steps }, done: { steps, status: 'complete', pctType: 'physical' } });
  const [open, done] = activities;
  expect(stepsChange(open, steps)).toEqual({ steps, physicalPercent: 33.3 });
  expect(stepsChange(done, steps)).toEqual({ steps, physicalPercent: 33.3, percentComplete: 33.3 });
  expect(stepsChange(done, [])).toEqual({ steps: [], physicalPercent: 0, percentComplete: 0 });
  expect(percentTypeChange(open, 'physical')).toEqual({ pctType: 'physical' });
  expect(percentTypeChange({ ...done, pctType: 'units' }, 'physical')).toMatchObject({ percentComplete: 33.3 });
  expect(percentTypeChange({ ...done, steps: [] }, 'physical')).toEqual({ pctType: 'physical' });
});

test('a step template takes the place of its namesake, at the end', () => {
  const templates = ['Wall', 'Roof'].map((name) => ({ name, steps: [] }));
  const schedule = exampleProject({}, [], { stepTemplates: templates });
  const { stepTemplates } = withStepTemplate(schedule, 'Wall', [{ id: '', name: 'Pour', weight: 2, pct: 50 }]);
  expect(stepTemplates).toEqual([templates[1], { name: 'Wall', steps: [{ name: 'Pour', weight: 2 }] }]);
});
