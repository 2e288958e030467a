/*
 * Tests how typed texts become levels, scores and heat map counts. The first tests read single
 * texts against the default matrix, the later ones change its labels, thresholds or size, and the
 * last one merges two projects with different matrices. Expected levels count from 0, so "High" is
 * 3.
 */
import { expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { exampleProject } from '../schedule/example-project.fixture';
import type { RegisterRow, RiskMatrix } from '../schedule/schedule';
import { defaultRiskMatrix, riskHeatMap, riskMatrixOf, scoreRisk } from './risk';

const row = (values: Record<string, string>): RegisterRow => ({ id: 'row', activityId: null, values });

// A bare number up to the count of levels is a level number from 1, so "4" gives 3. Above that it
// is a percentage: "60" passes the thresholds 0, 10, 30 and 50 but not 70, which also gives 3.
// "0%" is a percentage and reaches the lowest level, while a bare "0" is no level number.
test.each([
  ['High', 3],
  ['h', 3],
  ['4', 3],
  ['55%', 3],
  ['60', 3],
  ['35 %', 2],
  ['0%', 0],
  ['0', null],
  ['', null],
  ['soon', null],
])('a probability of "%s" is level %s', (text, level) => {
  expect(scoreRisk(row({ Probability: text }), defaultRiskMatrix).probability).toBe(level);
});

// A number without a unit is in days: 20 reaches the threshold 15 but not 30, so level 2. Eight
// weeks are 56 days, level 3. With both texts filled in the higher level wins: "Low" is 1, but
// $300,000 reaches 250,000 and gives 3.
test.each([
  ['20', '', 2],
  ['8 weeks', '', 3],
  ['vh', '', 4],
  ['Low', '$300,000', 3],
  ['', '$2M', 4],
  ['', '60k EUR', 2],
  ['5 apples', '3 pieces', null],
])('an impact of "%s" and "%s" is level %s', (delay, cost, level) => {
  const risk = row({ 'Impact (Schedule)': delay, 'Impact (Cost)': cost });
  expect(scoreRisk(risk, defaultRiskMatrix).impact).toBe(level);
});

test('levels can be named in any language', () => {
  // The space after the second name is deliberate: it must neither spoil the comparison of names
  // nor add an initial.
  const names = ['Très faible', 'Élevé ', 'Критический'];
  const probability = names.map((label) => ({ label, from: 0 }));
  for (const [text, level] of [
    ['tf', 0],
    ['É', 1],
    ['élevé', 1],
    ['к', 2],
  ] as const)
    expect(scoreRisk(row({ Probability: text }), { ...defaultRiskMatrix, probability }).probability).toBe(level);
});

// "50%" matches the third label and gives 2, though as a percentage it would reach level 3. For
// impacts a size goes first: "5" is five days and gives level 1, not level 0, which carries that
// label.
test('levels that are called by percentages or numbers are named by these, where they are no size of an impact', () => {
  const called = <Level extends object>(scale: Level[], names: string[]) =>
    scale.map((level, place) => ({ ...level, label: names[place] }));
  const { probability, impact } = defaultRiskMatrix;
  const matrix = {
    ...defaultRiskMatrix,
    probability: called(probability, ['10%', '30%', '50%', '70%', '90%']),
    impact: called(impact, ['5', '4', '3', '2', '1']),
  };
  const levels = scoreRisk(row({ Probability: '50%', 'Impact (Schedule)': '5' }), matrix);
  expect(levels).toMatchObject({ probability: 2, impact: 1 });
});

// Scores are (probability + 1) × (impact + 1): 4 × 4 = 16 reaches 12 and is high, 2 × 2 = 4 stays
// below 5 and is low, and 5 × 1 = 5 just reaches medium.
test('probability and impact give the score, and the heat map counts them', () => {
  const risk = (Probability: string, impact: string) => row({ Probability, 'Impact (Schedule)': impact });
  const risks = [risk('High', 'High'), risk('Low', 'Low'), risk('5', 'Very Low'), risk('', 'High')];
  const scores = risks.map((one) => scoreRisk(one, defaultRiskMatrix));
  expect(scores.map(({ score, band }) => [score, band])).toEqual([
    [16, 'high'],
    [4, 'low'],
    [5, 'medium'],
    [null, null],
  ]);
  const map = riskHeatMap(exampleProject({}, [], { registers: { risks } }));
  expect([map.counts[3][3], map.counts[4][0], map.unscored]).toEqual([1, 1, 1]);
});

test('a matrix from a file may lack scores and levels', () => {
  const risks = [row({ Probability: '60%', 'Impact (Schedule)': '20' })];
  const heat = (riskMatrix: RiskMatrix) => riskHeatMap(exampleProject({}, [], { riskMatrix, registers: { risks } }));
  // Two impact levels remain, with thresholds 0 and 5, so 20 days end up in the last one, level 1.
  // Without scores the cell counts as 0.
  const small = { ...defaultRiskMatrix, impact: defaultRiskMatrix.impact.slice(0, 2), scores: [] };
  expect(heat(small).counts[3]).toEqual([0, 1]);
  expect(scoreRisk(risks[0], small)).toMatchObject({ score: 0, band: 'low' });
  // Without levels no text can be placed, so the risk is unscored instead of causing an error.
  expect(heat({ ...small, probability: [], impact: [] })).toEqual({ counts: [], unscored: 1 });
});

test('of projects that are open together, each has its risks scored by its own matrix', () => {
  const registers = { risks: [row({ Probability: '50%', 'Impact (Schedule)': 'Low' })] };
  // Halved thresholds are 0, 5, 15, 25 and 35. The same "50%" is then level 4, where the default
  // matrix gives 3, so the two risks land in different rows.
  const probability = defaultRiskMatrix.probability.map(({ label, from }) => ({ label, from: from / 2 }));
  const riskMatrix = { ...defaultRiskMatrix, probability };
  const projects = [exampleProject({}, [], { registers }), exampleProject({}, [], { registers, riskMatrix })];
  const together = mergeProjects(projects.map((schedule) => ({ schedule })));
  expect(together.registers!.risks!.map((risk) => riskMatrixOf(together, risk))).toEqual([
    defaultRiskMatrix,
    riskMatrix,
  ]);
  expect(riskHeatMap(together).counts.map((impacts) => impacts[1])).toEqual([0, 0, 0, 1, 1]);
});
