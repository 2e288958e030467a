import { expect, test } from 'vitest';
import { defaultRiskMatrix } from '../checks/risk';
import { exampleProject } from '../schedule/example-project.fixture';
import { changeRiskMatrix, resetRiskMatrix, withLabel, withScore } from './risk-matrix';

test('the first change gives the project a matrix of its own, until it is reset', () => {
  const project = exampleProject({});
  expect(changeRiskMatrix(project, (matrix) => withScore(matrix, 0, 0, 1))).toEqual(project);
  const changed = changeRiskMatrix(project, (matrix) => withScore(matrix, 4, 0, 20));
  expect(changed.riskMatrix?.scores.at(-1)).toEqual([20, 10, 15, 20, 25]);
  expect(defaultRiskMatrix.scores.at(-1)).toEqual([5, 10, 15, 20, 25]);
  expect(resetRiskMatrix(changed)).toEqual(project);
});

test('a matrix from a file, with missing scores and a shorter scale, can be edited', () => {
  const short = { ...defaultRiskMatrix, impact: defaultRiskMatrix.impact.slice(0, 2), scores: [] };
  expect(withScore(short, 1, 1, 7).scores).toEqual([
    [0, 0],
    [0, 7],
    [0, 0],
    [0, 0],
    [0, 0],
  ]);
  const { probability, impact } = withLabel(short, 3, 'Likely');
  expect([probability[3].label, impact]).toEqual(['Likely', short.impact]);
});
