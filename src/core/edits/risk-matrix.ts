import { changedAt } from '../../basics/lists';
import { withFields } from '../../basics/unchanged';
import {
  canNameLevel,
  cellScore,
  defaultRiskMatrix,
  impactNamed,
  isSameName,
  levelNamed,
  type RiskScale,
  riskMatrixOf,
} from '../checks/risk';
import type { RiskMatrix, Schedule } from '../schedule/schedule';
import { mapRegister, withRegisterText } from './registers';

/**
 * The schedule with a change to the matrix in force, and with its risks on the same levels as before. The first change gives
 * the project a matrix of its own.
 */
export function changeRiskMatrix(schedule: Schedule, change: (matrix: RiskMatrix) => RiskMatrix): Schedule {
  const matrix = riskMatrixOf(schedule);
  const changed = change(matrix);
  return changed === matrix ? schedule : { ...withLevelsNamedBy(schedule, changed), riskMatrix: changed };
}

/** The schedule with the matrix of projects that have none of their own. */
export function resetRiskMatrix(schedule: Schedule): Schedule {
  if (!schedule.riskMatrix) return schedule;
  const { riskMatrix, ...others } = changeRiskMatrix(schedule, () => defaultRiskMatrix);
  return others;
}

/**
 * The schedule whose risks name their levels as the matrix does by which all of them will be scored: that of the first project,
 * unless another one is given. Until now they have named them as in their own projects, or by one matrix.
 */
export function withLevelsNamedBy(
  schedule: Schedule,
  { probability, impact }: RiskMatrix = riskMatrixOf(schedule),
  before?: RiskMatrix,
): Schedule {
  return mapRegister(schedule, 'risks', (risk) => {
    const own = before ?? riskMatrixOf(schedule, risk);
    const scales = [
      ['Probability', levelNamed, own.probability, probability],
      ['Impact (Schedule)', impactNamed, own.impact, impact],
      ['Impact (Cost)', impactNamed, own.impact, impact],
    ] as const;
    return scales.reduce((row, [column, levelIn, before, after]) => {
      const text = row.values[column];
      return text === undefined ? row : withRegisterText(row, column, inScale(text, levelIn, before, after));
    }, risk);
  });
}

/** What a text that names a level of one scale is in another. All other texts stay. */
function inScale(text: string, levelIn: typeof levelNamed, before: RiskScale, after: RiskScale): string {
  const level = levelIn(text, before);
  if (level === null) return text;
  // What is above the top of a shorter scale is at its top.
  const label = (after[level] ?? after.at(-1))?.label;
  // "M" for Medium is no longer clear once a lower level is called Minor.
  const stays = label === before[level].label && levelIn(text, after) === level;
  return stays || !label ? text : label;
}

/** Whether a level can be called so: risks know it by its name alone. */
export function isFreeLabel({ probability, impact }: RiskMatrix, level: number, label: string): boolean {
  const isTaken = (scale: RiskScale) => scale.some((other, place) => place !== level && isSameName(other.label, label));
  return canNameLevel(label) && !isTaken(probability) && !isTaken(impact);
}

export function withScore(matrix: RiskMatrix, probability: number, impact: number, score: number): RiskMatrix {
  const scores = matrix.probability.map((_, p) => matrix.impact.map((_, i) => cellScore(matrix, p, i)));
  scores[probability][impact] = score;
  return withFields(matrix, { scores });
}

/** The matrix with another name for the levels at a place of both scales. */
export function withLabel(matrix: RiskMatrix, level: number, label: string): RiskMatrix {
  return withProbability(withImpact(matrix, level, { label }), level, { label });
}

export function withProbability(
  matrix: RiskMatrix,
  level: number,
  fields: Partial<RiskMatrix['probability'][number]>,
): RiskMatrix {
  return withFields(matrix, { probability: changedLevel(matrix.probability, level, fields) });
}

export function withImpact(
  matrix: RiskMatrix,
  level: number,
  fields: Partial<RiskMatrix['impact'][number]>,
): RiskMatrix {
  return withFields(matrix, { impact: changedLevel(matrix.impact, level, fields) });
}

/** A scale from a file may end before the other one. */
function changedLevel<Level>(scale: Level[], level: number, fields: Partial<Level>): Level[] {
  return level < scale.length ? changedAt(scale, level, fields) : scale;
}
