import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { progressToDate, removeProgress } from './progress';
import { addStepsFromTemplate, percentTypeChange, stepsChange, weightedPercent, withStepTemplate } from './steps';

test('progress as planned, up to a date', () => {
  const week = { start: at('2026-03-09 08:00'), finish: at('2026-03-20 17:00'), hours: 80 };
  const schedule = exampleProject({
    half: week,
    ahead: { ...week, status: 'in-progress', percentComplete: 70, actualStart: week.start },
    done: { ...week, finish: at('2026-03-13 17:00') },
    later: { ...week, start: at('2026-03-16 08:00') },
    effort: { ...week, type: 'loe' },
  });
  const date = at('2026-03-13 17:00');
  const result = progressToDate(schedule, date);
  expect(result).toMatchObject({ started: 2, finished: 1, progressed: 2, schedule: { dataDate: date } });
  expect(result.schedule.activities.map(({ percentComplete }) => percentComplete)).toEqual([50, 70, 100, 0, 0]);
  expect(result.schedule.activities[0].remainingDurationHours).toBe(40);
  expect(progressToDate(result.schedule, date).schedule).toBe(result.schedule);
  const undone = removeProgress(result.schedule, ['id-half', 'id-later']);
  expect([undone.changed, undone.schedule.activities[0]]).toMatchObject([
    1,
    { status: 'not-started', remainingDurationHours: 80 },
  ]);
});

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
