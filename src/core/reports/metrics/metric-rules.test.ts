/*
 * Compares, for each figure that the schedule check and the reports share, the rule that either
 * side states, and expects two texts that are not the same.
 */
import { expect, test } from 'vitest';
import { checkSchedule } from '../../checks/schedule-check';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { metricValue } from './metric-value';

/** The figures that the schedule check and the reports have under one name, by the ids of both. */
const twins = {
  logic: 'missingLogic',
  leads: 'leads',
  lags: 'lags',
  relTypes: 'fsPct',
  hardConstraints: 'hardConstraints',
  highFloat: 'highFloat',
  highDuration: 'longDuration',
  invalidDates: 'invalidDates',
  cpli: 'cpli',
  bei: 'bei',
};

test('where the schedule check and the reports judge by different rules, both say their own', () => {
  const due = { baselineStart: at('2026-03-02'), baselineFinish: at('2026-03-06') };
  const project = exampleProject({ A: due, B: { finish: at('2026-04-10') } }, ['A FS B']);
  const { metrics } = checkSchedule(project);
  for (const [checked, reported] of Object.entries(twins)) {
    // A key that the check does not return makes this destructuring throw, so the keys above must
    // be ids of the check.
    const { rule } = metrics.find(({ id }) => id === checked)!;
    const other = metricValue(project, reported).rule;
    // Both rules are compared in one array so that a failure shows the pair, and the message names
    // the figure.
    expect([rule, other], checked).toEqual([expect.stringMatching(/\w/), expect.stringMatching(/\w/)]);
    expect(rule).not.toBe(other);
  }
});
