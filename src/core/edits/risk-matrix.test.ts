/*
 * Checks that editing a risk matrix keeps the risks on their levels although they store only a
 * level's name. Helpers such as withScore and withLabel derive a new matrix, and changeRiskMatrix
 * then translates the stored names from the matrix in force to the new one. The cases share the
 * default matrix, so an edit must never write into it.
 */
import { expect, test } from 'vitest';
import { defaultRiskMatrix } from '../checks/risk';
import { mergeProjects } from '../merged-projects/merge';
import { exampleProject } from '../schedule/example-project.fixture';
import { asOneProject } from './one-project';
import { changeRiskMatrix, isFreeLabel, resetRiskMatrix, withLabel, withScore } from './risk-matrix';

test('the first change gives the project a matrix of its own, until it is reset', () => {
  const project = exampleProject({});
  // The cell already scores 1, so withScore hands back the same matrix and the project gets none
  // of its own.
  expect(changeRiskMatrix(project, (matrix) => withScore(matrix, 0, 0, 1))).toEqual(project);
  const changed = changeRiskMatrix(project, (matrix) => withScore(matrix, 4, 0, 20));
  expect(changed.riskMatrix?.scores.at(-1)).toEqual([20, 10, 15, 20, 25]);
  expect(defaultRiskMatrix.scores.at(-1)).toEqual([5, 10, 15, 20, 25]);
  expect(resetRiskMatrix(changed)).toEqual(project);
});

test('a matrix from a file, with missing scores and a shorter scale, can be edited', () => {
  const short = { ...defaultRiskMatrix, impact: defaultRiskMatrix.impact.slice(0, 2), scores: [] };
  // A missing cell counts as 0, and the table is rebuilt as five probabilities by the two impacts
  // that are left.
  expect(withScore(short, 1, 1, 7).scores).toEqual([
    [0, 0],
    [0, 7],
    [0, 0],
    [0, 0],
    [0, 0],
  ]);
  // Place 3 lies beyond the two impact levels, so only the probability scale takes the name.
  const { probability, impact } = withLabel(short, 3, 'Likely');
  expect([probability[3].label, impact]).toEqual(['Likely', short.impact]);
});

test('names that levels swap are followed all at once, each scale by its own', () => {
  const named = <Level extends object>(scale: Level[], ...labels: string[]) =>
    labels.map((label, place) => ({ ...scale[place], label }));
  const { probability, impact } = defaultRiskMatrix;
  const risk = (...[Probability, delay, cost]: string[]) => ({
    id: Probability,
    activityId: null,
    values: { Probability, 'Impact (Schedule)': delay, 'Impact (Cost)': cost },
  });
  const risks = [risk('Rare', 'Small', 'Rare'), risk('Often', 'Large', 'Huge')];
  const own = {
    ...defaultRiskMatrix,
    probability: named(probability, 'Rare', 'Often'),
    impact: named(impact, 'Small', 'Large', 'Huge'),
  };
  const changed = changeRiskMatrix(exampleProject({}, [], { riskMatrix: own, registers: { risks } }), (matrix) => ({
    ...matrix,
    probability: named(probability, 'Often', 'Rare'),
    impact: named(impact, 'Large', 'Small'),
  }));
  // Both swaps are read against the old scales, so Rare becomes Often without turning back. The
  // cost "Rare" names no impact level and stays. Huge was at place 2, which the new scale lacks,
  // so it falls to the top one, Small.
  expect(changed.registers!.risks!.map(({ values }) => Object.values(values))).toEqual([
    ['Often', 'Large', 'Rare'],
    ['Rare', 'Small', 'Small'],
  ]);
});

test('once several projects are one, the risks of all name levels as the first project does', () => {
  const registers = { risks: [{ id: 'risk', activityId: null, values: { Probability: 'High' } }] };
  const riskMatrix = withLabel(withLabel(defaultRiskMatrix, 4, 'High'), 3, 'Major');
  const projects = [exampleProject({}, [], { riskMatrix, registers }), exampleProject({}, [], { registers })];
  const whole = asOneProject(mergeProjects(projects.map((schedule) => ({ schedule }))));
  // The second project scored by the default matrix, where High is at place 3; the first calls
  // that place Major.
  expect(whole.registers!.risks!.map(({ values }) => values.Probability)).toEqual(['High', 'Major']);
});

// The level's own name is free to it in any case, while another level's is refused despite case
// and outer spaces.
test.each([
  ['Major', true],
  ['high', true],
  [' very high', false],
  ['', false],
  ['4', false],
  ['50%', false],
  ['> 60 days', false],
  ['1M', false],
  ['5 - Certain', true],
  ['Level 4', true],
])('the fourth level can be called "%s": %s', (label, isFree) => {
  expect(isFreeLabel(defaultRiskMatrix, 3, label)).toBe(isFree);
});
