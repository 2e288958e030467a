import { changedById } from '../../basics/lists';
import { roundTo } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { sameItems, withFields } from '../../basics/unchanged';
import { expenseAmounts } from '../cost/expenses';
import { withProjectOfActivity } from '../merged-projects/members';
import type { RegisterKind, RegisterRow, ResponseStep, Schedule } from '../schedule/schedule';
import { parseMoney } from '../schedule/typed-text';

/** The schedule with a new, empty row at the end of a register. It is linked to the selected activity, if one is. */
export function addRegisterRow(
  schedule: Schedule,
  kind: RegisterKind,
  id: string,
  selectedId: string | null,
): Schedule {
  const linked = withProjectOfActivity(schedule, { id, activityId: selectedId, values: {} });
  // A threshold watches many activities, so it takes only the project of the selected one.
  const row = kind === 'thresholds' ? { ...linked, activityId: null } : linked;
  return withRows(schedule, kind, [...(schedule.registers?.[kind] ?? []), row]);
}

/** Links a row to an activity, in the place of none or of one that is gone. */
export function linkRegisterRow(schedule: Schedule, kind: RegisterKind, id: string, activityId: string): Schedule {
  return changeRegisterRow(schedule, kind, id, (row) => withProjectOfActivity(schedule, { ...row, activityId }));
}

export function removeRegisterRow(schedule: Schedule, kind: RegisterKind, id: string): Schedule {
  const rows = schedule.registers?.[kind] ?? [];
  const others = rows.filter((row) => row.id !== id);
  return others.length === rows.length ? schedule : withRows(schedule, kind, others);
}

/** The schedule with one row of a register changed; the very same schedule when the change gives the row back. */
export function changeRegisterRow(
  schedule: Schedule,
  kind: RegisterKind,
  id: string,
  change: (row: RegisterRow) => RegisterRow,
): Schedule {
  const rows = schedule.registers?.[kind] ?? [];
  const changed = changedById(rows, id, change);
  return changed === rows ? schedule : withRows(schedule, kind, changed);
}

/** The schedule with a text in a column of some rows of a register. */
export function withTextInRows(
  schedule: Schedule,
  kind: RegisterKind,
  ids: ReadonlySet<string>,
  column: string,
  text: string,
): Schedule {
  return mapRegister(schedule, kind, (row) => (ids.has(row.id) ? withRegisterText(row, column, text) : row));
}

/** The schedule with a change of the rows of a register; the very same schedule when it gives all of them back. */
export function mapRegister(
  schedule: Schedule,
  kind: RegisterKind,
  change: (row: RegisterRow) => RegisterRow,
): Schedule {
  const rows = schedule.registers?.[kind] ?? [];
  const changed = sameItems(rows, rows.map(change));
  return changed === rows ? schedule : withRows(schedule, kind, changed);
}

function withRows(schedule: Schedule, kind: RegisterKind, rows: RegisterRow[]): Schedule {
  return { ...schedule, registers: { ...schedule.registers, [kind]: rows } };
}

/** The row with another text under a column title. An emptied text is kept, as it may hide one under an older title. */
export function withRegisterText(row: RegisterRow, column: string, text: string): RegisterRow {
  if (row.values[column] === text) return row;
  const changed = { ...row, values: { ...row.values, [column]: text } };
  // An account that is typed is the one that the text names.
  if (column === 'Cost Account') delete changed.costAccountId;
  return changed;
}

/**
 * The expense with a typed text. What remains of the budget follows the budget and the actual cost, unless somebody has given
 * another amount for it. That is told by the expense as it was before the typing.
 */
export function withExpenseText(expense: RegisterRow, column: string, text: string, before = expense): RegisterRow {
  const typed = withRegisterText(expense, column, text);
  if (column !== 'Budgeted Cost' && column !== 'Actual Cost') return typed;
  const remaining = before.values['Remaining Cost'] ?? '';
  const isGiven = remaining.trim() !== '' && parseMoney(remaining) !== leftOfBudget(before);
  return isGiven ? typed : withRegisterText(typed, 'Remaining Cost', String(leftOfBudget(typed)));
}

/** Nothing once the budget, or a credit, is used up. */
function leftOfBudget(expense: RegisterRow): number {
  const { budget, actual } = expenseAmounts(expense);
  const left = roundTo(budget - actual, 2);
  return left * budget > 0 ? left : 0;
}

/** The issue with an entry in its history, unless the text of a column is still what it was before. */
export function withChangeNoted(issue: RegisterRow, column: string, before: string, now: Time): RegisterRow {
  const text = issue.values[column] ?? '';
  return text === before ? issue : withNote(issue, `${column}: ${before || '(empty)'} → ${text || '(empty)'}`, now);
}

export function withNote(issue: RegisterRow, text: string, now: Time): RegisterRow {
  return { ...issue, history: [...(issue.history ?? []), { at: new Date(now).toISOString(), text }] };
}

/** The risk with another step at the end of its response plan. */
export function addResponseStep(risk: RegisterRow, id: string): RegisterRow {
  const { responsePlan = [] } = risk;
  const step: ResponseStep = {
    id,
    step: `Step ${responsePlan.length + 1}`,
    owner: '',
    start: null,
    finish: null,
    cost: 0,
    status: 'proposed',
  };
  return { ...risk, responsePlan: [...responsePlan, step] };
}

export function changeResponseStep(risk: RegisterRow, id: string, fields: Partial<ResponseStep>): RegisterRow {
  const { responsePlan = [] } = risk;
  const changed = changedById(responsePlan, id, (step) => withFields(step, fields));
  return changed === responsePlan ? risk : { ...risk, responsePlan: changed };
}

export function removeResponseStep(risk: RegisterRow, id: string): RegisterRow {
  return { ...risk, responsePlan: (risk.responsePlan ?? []).filter((step) => step.id !== id) };
}

/** What a response plan costs without the steps that were rejected, and how many of its steps are done. */
export function responseTotals(plan: readonly ResponseStep[]): { cost: number; done: number } {
  const cost = plan.reduce((sum, step) => sum + (step.status === 'rejected' ? 0 : step.cost), 0);
  return { cost, done: plan.filter(({ status }) => status === 'done').length };
}
