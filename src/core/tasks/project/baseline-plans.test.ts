/*
 * Checks how plans are labelled in a list: a bare name when nothing is saved, otherwise with a
 * day, or "on file" where no usable moment is known.
 */
import { expect, test } from 'vitest';
import { at, exampleBaseline, exampleProject } from '../../schedule/example-project.fixture';
import { baselineLabel } from './baseline-plans';

test('a plan is listed with the day on which it was last saved, if that is known', () => {
  const stored = (name: string, createdAt: string) => exampleBaseline({}, { id: name, name, createdAt });
  const noon = '2024-03-05T12:00:00Z';
  // Number 0 counts as saved through the baseline date of task A; the others are looked up by name
  // among the stored baselines. A creation time of 0, as Baseline 5 has, is treated as unknown.
  const fromFile = exampleProject({ A: { baselineStart: at('2026-03-09') } }, [], {
    baselines: [
      stored('Baseline 4', noon),
      stored('Baseline 5', new Date(0).toISOString()),
      stored('Interim plan 10', noon),
    ],
  });
  const labels = ([0, 4, 5, 6] as const).map((number) => baselineLabel(fromFile, number, false));
  expect(labels).toEqual([
    'Baseline (last saved on file)',
    'Baseline 4 (last saved on 05-Mar-24)',
    'Baseline 5 (last saved on file)',
    'Baseline 6',
  ]);
  expect(baselineLabel(fromFile, 1, true)).toBe('Start1/Finish1');
  // The label says Start10/Finish10, yet the plan is found under its stored name, "Interim plan
  // 10".
  expect(baselineLabel(fromFile, 10, true)).toBe('Start10/Finish10 (last saved on 05-Mar-24)');
  const baselineInfo = { name: 'Baseline', dataDate: null, assignedAt: noon, matched: 1, missing: 0 };
  expect(baselineLabel({ ...fromFile, baselineInfo }, 0, false)).toBe('Baseline (last saved on 05-Mar-24)');
});
