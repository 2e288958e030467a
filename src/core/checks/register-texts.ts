/*
 * Decides whether a typed text in a register can be used in the computations that read its column.
 * The rules are kept by register and column, and isReadableText looks one up and applies it to the
 * trimmed text. Most rules ask the same parser or lookup that the computation depends on and take
 * null or undefined as unreadable.
 */
import { parseDateText } from '../../basics/dates';
import { accountOf } from '../schedule/cost-accounts';
import type { RegisterKind, RegisterRow, Schedule } from '../schedule/schedule';
import { parseMoney } from '../schedule/typed-text';
import { impactLevel, probabilityLevel, riskMatrixOf } from './risk';
import { isReadableBound, thresholdParameters, watchedWbs } from './thresholds';

/**
 * The text arrives trimmed and not empty. Rules that look something up in the project take the row
 * instead.
 */
type Rule = (text: string, schedule: Schedule, row: RegisterRow) => boolean;

const isAmount: Rule = (text) => parseMoney(text) !== null;
const isDate: Rule = (text) => parseDateText(text) !== null;

/** The columns from which something is computed. All others take any text. */
const rules: Partial<Record<RegisterKind, Partial<Record<string, Rule>>>> = {
  risks: {
    // The row decides which project's matrix applies, so the same text can be readable in one open
    // project and not in another.
    Probability: (text, schedule, row) => probabilityLevel(text, riskMatrixOf(schedule, row)) !== null,
    'Impact (Schedule)': (text, schedule, row) =>
      impactLevel(text, riskMatrixOf(schedule, row), 'scheduleDays') !== null,
    'Impact (Cost)': (text, schedule, row) => impactLevel(text, riskMatrixOf(schedule, row), 'cost') !== null,
  },
  expenses: {
    'Budgeted Cost': isAmount,
    'Actual Cost': isAmount,
    'Remaining Cost': isAmount,
    'Cost Account': (_text, schedule, row) => accountOf(schedule, row) !== undefined,
  },
  thresholds: {
    // The name has to be complete: "Float" is refused although "Total Float" is a parameter.
    Parameter: (text) => thresholdParameters.has(text),
    'Lower Threshold': isReadableBound,
    'Upper Threshold': isReadableBound,
    WBS: (_text, schedule, row) => watchedWbs(schedule, row) !== null,
    'From Date': isDate,
    'To Date': isDate,
  },
};

/** Whether a text of a row says what its column is read for. One that does not is kept, but counts for nothing. */
export function isReadableText(schedule: Schedule, kind: RegisterKind, row: RegisterRow, column: string): boolean {
  // A column that the row lacks is treated like an empty one. Where no rule is found for the
  // register or the column, the answer falls back to true.
  const text = (row.values[column] ?? '').trim();
  return text === '' || (rules[kind]?.[column]?.(text, schedule, row) ?? true);
}
