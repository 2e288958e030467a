/*
 * Compares the rule texts of the schedule check with those of the report metrics, on a project
 * where the two ways of counting can part.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { checkRule } from './check-rule';
import { metricValue } from './metric-value';

test('the schedule check and the reports say by which rules they go, where these tell different figures', () => {
  const baselineFinish = at('2026-03-06 17:00');
  // The start-on constraints are not mandatory ones, C leads only to a level of effort, and B is
  // complete without a baseline finish being given.
  const project = exampleProject(
    {
      A: { baselineFinish },
      B: { status: 'complete', constraint: { type: 'start-on', date: null } },
      C: { constraint: { type: 'start-on', date: null } },
      L: { type: 'loe' },
    },
    ['A FS B', 'B FS C', 'C FS L'],
  );
  // Pairs the id of each check with that of its metric, as the two can differ; a metric without a
  // rule reads as an empty text.
  const said = (schedule: typeof project) =>
    Object.entries({ hardConstraints: 'hardConstraints', logic: 'missingLogic', bei: 'bei', leads: 'leads' }).map(
      ([checked, reported]) => [checkRule(schedule, checked), metricValue(schedule, reported).rule ?? ''],
    );
  expect(said(project)).toEqual([
    ['mandatory, on, on or before', 'mandatory only'],
    ['all links count', 'only links to work count'],
    ['finished of those due', 'all finished ÷ due'],
    ['', ''],
  ]);
});
