import { changedAt } from '../../basics/lists';
import { withFields } from '../../basics/unchanged';
import { cellScore, riskMatrixOf } from '../checks/risk';
import type { RiskMatrix, Schedule } from '../schedule/schedule';

/** The schedule with a change to the matrix in force. The first one gives the project a matrix of its own. */
export function changeRiskMatrix(schedule: Schedule, change: (matrix: RiskMatrix) => RiskMatrix): Schedule {
  const matrix = riskMatrixOf(schedule);
  const changed = change(matrix);
  return changed === matrix ? schedule : { ...schedule, riskMatrix: changed };
}

/** The schedule with the matrix of projects that have none of their own. */
export function resetRiskMatrix(schedule: Schedule): Schedule {
  if (!schedule.riskMatrix) return schedule;
  const { riskMatrix, ...others } = schedule;
  return others;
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
