/*
 * Checks that renaming the levels of the risk matrix rewrites the level names typed in risks and
 * leaves their scores alone. Each rename is a commit of its own, after which the scores are
 * compared, and undo must bring back the typed texts exactly.
 */
import { expect, test } from 'vitest';
import { riskMatrixOf, scoreRisk } from '../core/checks/risk';
import { changeRiskMatrix, isFreeLabel, resetRiskMatrix, withLabel } from '../core/edits/risk-matrix';
import { exampleProject } from '../core/schedule/example-project.fixture';
import { projectStore } from '../state/project-store';
import { commitSchedule } from './commit-schedule';

const schedule = () => projectStore.getState().schedule!;
const scores = () => schedule().registers!.risks!.map((risk) => scoreRisk(risk, riskMatrixOf(schedule(), risk)).score);
/**
 * The order of the texts is that of the keys in values, so an edit has to keep that order.
 */
const texts = () => schedule().registers!.risks!.map(({ values }) => Object.values(values).join(', '));

function rename(names: readonly string[]): void {
  for (const [level, name] of names.entries()) {
    expect(isFreeLabel(riskMatrixOf(schedule()), level, name)).toBe(true);
    commitSchedule((now) => changeRiskMatrix(now, (matrix) => withLabel(matrix, level, name)), 'Risk matrix');
    expect(scores()).toEqual([12, 9, 10, 16, 4]);
  }
}

test('risks keep their scores whatever the levels are called, and what was typed comes back by undo', () => {
  const risks = [
    ['High', '20', ''],
    ['m', 'low', 'Medium'],
    ['VH', 'L', '5,000'],
    ['55%', '', 'high '],
    ['2', 'Low', ''],
  ].map(([Probability, delay, cost], place) => ({
    id: String(place),
    activityId: null,
    values: { Probability, 'Impact (Schedule)': delay, 'Impact (Cost)': cost },
  }));
  const project = exampleProject({}, [], { registers: { risks } });
  projectStore.getState().setSchedule(project);
  // High passes from the fourth level to the fifth. That works only in this order: the fourth is
  // called Major by then, in the matrix and in the risks, so the name is free and no old High
  // moves up with it.
  rename(['Rare', 'Minor', 'Level 3', 'Major', 'High']);
  expect(texts()).toEqual([
    'Major, 20, ',
    'Level 3, Minor, Level 3',
    'High, Minor, 5,000',
    '55%, , Major',
    '2, Minor, ',
  ]);
  commitSchedule(resetRiskMatrix, 'Default risk matrix');
  expect(scores()).toEqual([12, 9, 10, 16, 4]);
  // This was typed as VH and L. The reset writes the full default names, and only undo brings the
  // short forms back.
  expect(texts()[2]).toBe('Very High, Low, 5,000');

  // Five renames and one reset make six steps.
  for (let steps = 0; steps < 6; steps++) {
    projectStore.getState().undo();
    expect(scores()).toEqual([12, 9, 10, 16, 4]);
  }
  expect(schedule()).toEqual(project);
});
