import { rowMember } from '../merged-projects/members';
import { memberProject } from '../schedule/own-project';
import type { RegisterRow, RiskMatrix, Schedule } from '../schedule/schedule';
import { parseMoney, parseNumber, parseQuantity } from '../schedule/typed-text';

const labels = ['Very Low', 'Low', 'Medium', 'High', 'Very High'];
const [percents, days, costs] = [
  [0, 10, 30, 50, 70],
  [0, 5, 15, 30, 60],
  [0, 10_000, 50_000, 250_000, 1_000_000],
];

/** The scales of projects that have none of their own. */
export const defaultRiskMatrix: RiskMatrix = {
  probability: labels.map((label, level) => ({ label, from: percents[level] })),
  impact: labels.map((label, level) => ({ label, scheduleDays: days[level], cost: costs[level] })),
  scores: labels.map((_, probability) => labels.map((_, impact) => (probability + 1) * (impact + 1))),
  high: 12,
  medium: 5,
};

/**
 * The scales that a risk is scored by: those of its project, also while several are open as one. Without a risk, they are
 * those of the first.
 */
export function riskMatrixOf(schedule: Schedule, risk?: RegisterRow): RiskMatrix {
  const member = risk ? rowMember(schedule, risk) : schedule.projects?.[0]?.key;
  return memberProject(schedule, member).riskMatrix ?? defaultRiskMatrix;
}

type RiskBand = 'high' | 'medium' | 'low';

/** The score of a cell. Those that a matrix from a file leaves out count as 0. */
export function cellScore({ scores }: RiskMatrix, probability: number, impact: number): number {
  return scores[probability]?.[impact] ?? 0;
}

export function riskBand({ high, medium }: RiskMatrix, score: number): RiskBand {
  return score >= high ? 'high' : score >= medium ? 'medium' : 'low';
}

interface RiskScore {
  /** Levels of the matrix, from 0; null when the texts name none. */
  probability: number | null;
  impact: number | null;
  score: number | null;
  band: RiskBand | null;
}

/** Places a risk in the matrix by what planners typed about it. The worse of its two impacts counts. */
export function scoreRisk({ values }: RegisterRow, matrix: RiskMatrix): RiskScore {
  const probability = probabilityLevel(values.Probability ?? '', matrix);
  const impacts = [
    impactLevel(values['Impact (Schedule)'] ?? '', matrix, 'scheduleDays'),
    impactLevel(values['Impact (Cost)'] ?? '', matrix, 'cost'),
  ].filter((level) => level !== null);
  const impact = impacts.length === 0 ? null : Math.max(...impacts);
  const score = probability === null || impact === null ? null : cellScore(matrix, probability, impact);
  return { probability, impact, score, band: score === null ? null : riskBand(matrix, score) };
}

/** The level of a probability as planners type it: by its name, its number from 1, or a percentage. Null when it is none. */
export function probabilityLevel(text: string, { probability }: RiskMatrix): number | null {
  const named = levelNamed(text, probability);
  const number = parsePercentage(text);
  if (named !== null || number === null) return named;
  if (text.trim().endsWith('%') || number > probability.length) {
    return lastReached(
      probability.map(({ from }) => from),
      number,
    );
  }
  return number >= 1 ? Math.round(number) - 1 : null;
}

/** The same for an impact on the schedule or on the costs: by the name of a level, or by a delay or an amount. */
export function impactLevel(text: string, { impact }: RiskMatrix, scale: 'scheduleDays' | 'cost'): number | null {
  const named = impactNamed(text, impact);
  const size = parseRiskNumber(text, scale);
  if (named !== null || size === null) return named;
  return lastReached(
    impact.map((level) => level[scale]),
    size,
  );
}

export type RiskScale = readonly { label: string }[];

/** The level of a scale of impacts that a text names; null when it names none. */
export function impactNamed(text: string, scale: RiskScale): number | null {
  return isSize(text) ? null : levelNamed(text, scale);
}

/** Whether a text is always a delay or an amount, such as "30 days" and "50k". */
function isSize(text: string): boolean {
  const size = parseRiskNumber(text, 'scheduleDays') ?? parseRiskNumber(text, 'cost');
  return size !== null && /^\P{L}*\d/u.test(text);
}

/** The level that a text names, in full or by the initials of its name; null when it names none. */
export function levelNamed(text: string, scale: RiskScale): number | null {
  if (text.trim() === '') return null;
  const named = scale.findIndex(({ label }) => isSameName(label, text));
  if (named >= 0) return named;
  const typed = text.toLowerCase().replace(/\s/g, '');
  const initials = /^[\p{L}\p{M}]+$/u.test(typed) ? scale.findIndex(({ label }) => initialsOf(label) === typed) : -1;
  return initials < 0 ? null : initials;
}

/** Whether a text can be the name of a level. Percentages and sizes are read for what they are. */
export function canNameLevel(text: string): boolean {
  return text.trim() !== '' && parsePercentage(text) === null && !isSize(text);
}

export function isSameName(label: string, other: string): boolean {
  return label.trim().toLowerCase() === other.trim().toLowerCase();
}

function parsePercentage(text: string): number | null {
  return parseNumber(text.replaceAll('%', ''));
}

export function initialsOf(name: string): string {
  const words = name.toLowerCase().split(/\s+/);
  return words.map((word) => word.charAt(0)).join('');
}

/** The last level whose threshold a value reaches; the lowest when it reaches none. Null when there are no levels. */
function lastReached(thresholds: readonly number[], value: number): number | null {
  if (thresholds.length === 0) return null;
  return Math.max(
    0,
    thresholds.findLastIndex((threshold) => threshold <= value),
  );
}

const daysPerUnit: readonly (readonly [RegExp, number])[] = [
  [/^(d|days?)?$/, 1],
  [/^(w|wks?|weeks?)$/, 7],
  [/^(mo|mths?|months?)$/, 30],
];

/** A delay in days or an amount of money; null in a unit that neither is counted in. */
function parseRiskNumber(text: string, scale: 'scheduleDays' | 'cost'): number | null {
  if (scale === 'cost') return parseMoney(text);
  const quantity = parseQuantity(text);
  const unit = quantity && daysPerUnit.find(([name]) => name.test(quantity.unit));
  return unit ? quantity.value * unit[1] : null;
}

interface RiskHeatMap {
  /** The number of risks by probability level, then impact level. */
  counts: number[][];
  /** Risks without a probability or an impact. */
  unscored: number;
}

export function riskHeatMap(schedule: Schedule): RiskHeatMap {
  const matrix = riskMatrixOf(schedule);
  const map: RiskHeatMap = { counts: matrix.probability.map(() => matrix.impact.map(() => 0)), unscored: 0 };
  for (const risk of schedule.registers?.risks ?? []) {
    const { probability, impact } = scoreRisk(risk, riskMatrixOf(schedule, risk));
    if (probability === null || impact === null) map.unscored++;
    // The matrix of another project can have more levels than the one that is shown.
    else if (map.counts[probability]?.[impact] !== undefined) map.counts[probability][impact]++;
  }
  return map;
}
