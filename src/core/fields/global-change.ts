import { timeWritten, typedDateIn, type WrittenDate } from '../../basics/dates';
import { roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { eachInSteps, type Steps } from '../../basics/steps';
import { dayMs, utcDayStart } from '../../basics/time';
import { withList } from '../../basics/unchanged';
import { mapActivities, withPatch } from '../edits/change-activities';
import type { Activity, ActivityPatch } from '../schedule/activity';
import { ActivityIds } from '../schedule/activity-ids';
import { byId } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import {
  type CellValue,
  type ColumnContext,
  type ColumnDef,
  type ColumnType,
  cellText,
  exactValue,
  typedFigure,
} from './column';
import { columnContext } from './column-context';
import { columnsById } from './columns';
import { type ActivityFilter, isReadableRule, matchesFilter } from './filters';
import { optionOf } from './sheet-values';

/** Changes to many activities by rule: what is done where a condition holds, and what is done elsewhere. */
export interface GlobalChangeSpec {
  id: string;
  name: string;
  when: ActivityFilter;
  then: GlobalChangeAction[];
  else?: GlobalChangeAction[];
}

export interface GlobalChangeAction {
  field: string;
  op: 'set' | 'add' | 'subtract' | 'multiply' | 'divide' | 'append' | 'prepend';
  /** As typed: durations in the unit shown, days to move dates by. */
  value: string;
}

type Operator = GlobalChangeAction['op'];

const onTexts: readonly Operator[] = ['set', 'append', 'prepend'];
const onFigures: readonly Operator[] = ['set', 'add', 'subtract', 'multiply', 'divide'];

/** What can be done to the values of a column: "North × 1.1" and "12.5 with a B behind it" mean nothing. */
const operatorsByType: Record<ColumnType, readonly Operator[]> = {
  text: onTexts,
  enum: onTexts,
  bool: onTexts,
  date: ['set', 'add', 'subtract'],
  duration: onFigures,
  number: onFigures,
  percent: onFigures,
};

/** The operators to choose from in an action on a column. Its own is among them, even where the column cannot take it. */
export function changeOperators({ op }: GlobalChangeAction, column: ColumnDef | undefined): readonly Operator[] {
  const offered = operatorsByType[column?.type ?? 'text'];
  return offered.includes(op) ? offered : [...offered, op];
}

/** What an action becomes when another column is chosen for it. */
export function actionOn(column: ColumnDef, action: GlobalChangeAction): GlobalChangeAction {
  const op = operatorsByType[column.type].includes(action.op) ? action.op : 'set';
  return { ...action, field: column.id, op };
}

/** The signs and words that planners see for operators. */
export const changeOperatorLabels: Readonly<Record<Operator, string>> = {
  set: '=',
  add: '+',
  subtract: '−',
  multiply: '×',
  divide: '÷',
  append: 'append',
  prepend: 'prepend',
};

/** One value that changed, as shown before and after. */
export interface GlobalChangeEntry {
  activityId: string;
  /** The Activity ID before the change. */
  code: string;
  field: string;
  label: string;
  before: string;
  after: string;
}

export interface GlobalChangeResult {
  schedule: Schedule;
  changes: GlobalChangeEntry[];
  /** Actions left out because they do not suit what their column holds, as "<column label>: <value>". */
  unreadable: string[];
  /** What its activity cannot take, as "<Activity ID>, <column label>". */
  refused: string[];
}

/** Whether every rule of the condition can be read. One that cannot would let the change reach all activities. */
export function hasReadableCondition(schedule: Schedule, { when }: GlobalChangeSpec): boolean {
  const columns = columnsById(schedule);
  return when.rules.every((rule) => isReadableRule(rule, columns.get(rule.field), schedule.dataDate));
}

/** Changes all activities that meet the condition, or with ids those of them. */
export function* applyGlobalChangeInSteps(
  schedule: Schedule,
  spec: GlobalChangeSpec,
  activityIds?: Iterable<string>,
): Steps<GlobalChangeResult> {
  const context = columnContext(schedule);
  const columns = columnsById(schedule);
  const ids = activityIds && new Set(activityIds);
  const codes = new ActivityIds(schedule.activities);
  const changes: GlobalChangeEntry[] = [];
  const refused: string[] = [];
  const changedActivity = (activity: Activity): Activity => {
    if (ids && !ids.has(activity.id)) return activity;
    const actions = matchesFilter(spec.when, activity, columns, context) ? spec.then : (spec.else ?? []);
    // A start that would lie past the old finish, or take it along, has to wait for the new one, and the other way round.
    const movesOthers = (action: GlobalChangeAction, current: Activity, patch: ActivityPatch) =>
      actions.some(({ field }) => {
        const other = field === action.field ? undefined : columns.get(field);
        return other?.type === 'date' && other.get(current, context) !== other.get(withPatch(current, patch), context);
      });
    const waiting: GlobalChangeAction[] = [];
    const take = (current: Activity, action: GlobalChangeAction, isWaiting: boolean): Activity => {
      const column = columns.get(action.field);
      const patch = column && applyGlobalChangeAction(action, column, current, context);
      if (column?.type === 'date' && !isWaiting && (!patch || movesOthers(action, current, patch))) {
        waiting.push(action);
        return current;
      }
      if (!patch || !codes.allows(current, patch)) {
        if (column?.set && operands(action)(column)) refused.push(`${activity.code}, ${column.label}`);
        return current;
      }
      const changed = withPatch(current, patch);
      if (changed === current) return current;
      changes.push({
        activityId: activity.id,
        code: activity.code,
        field: column.id,
        label: column.label,
        before: cellText(column, current, context),
        after: cellText(column, changed, context),
      });
      return changed;
    };
    const changed = actions.reduce((current, action) => take(current, action, false), activity);
    return waiting.reduce((current, action) => take(current, action, true), changed);
  };
  const activities: Activity[] = [];
  yield* eachInSteps(schedule.activities, (activity) => {
    activities.push(changedActivity(activity));
  });
  const unreadable = [...spec.then, ...(spec.else ?? [])].flatMap((action) => {
    const column = columns.get(action.field);
    if (!column || operands(action)(column) !== undefined) return [];
    const sign = operatorsByType[column.type].includes(action.op) ? '' : `${changeOperatorLabels[action.op]} `;
    return `${column.label}: ${sign}${action.value || '(empty)'}`;
  });
  return { schedule: withList(schedule, 'activities', activities), changes, unreadable, refused };
}

/** What an action changes in an activity; null when it cannot be done or its value cannot be read. */
function applyGlobalChangeAction(
  action: GlobalChangeAction,
  column: ColumnDef,
  activity: Activity,
  context: ColumnContext,
): ActivityPatch | null {
  const operand = operands(action)(column);
  if (operand === undefined || !column.set) return null;
  const current = exactValue(column, activity, context);
  const value =
    'date' in operand
      ? timeWritten(operand.date, (day) => column.onDay!(activity, day, context, current))
      : changedValue(action.op, current, operand, column);
  return value === undefined ? null : column.set(activity, value, context);
}

/** The values of actions as their columns take them, read once for all activities; undefined for an unreadable one. */
const operands = remembered(({ op, value }: GlobalChangeAction) =>
  remembered((column: ColumnDef): { value: CellValue } | { date: WrittenDate } | undefined => {
    const { type } = column;
    if (!operatorsByType[type].includes(op)) return undefined;
    if (type === 'enum') {
      const choice = optionOf(column, value);
      return choice === undefined ? undefined : { value: choice };
    }
    if (type === 'text' || type === 'bool') return { value };
    if (op === 'set' && value.trim() === '') return { value: null };
    if (type === 'date' && op === 'set') {
      const date = typedDateIn(value);
      return date ? { date } : undefined;
    }
    const read = typedFigure(column, value);
    return read === null ? undefined : { value: read };
  }),
);

function changedValue(
  op: Operator,
  current: CellValue,
  { value }: { value: CellValue },
  column: ColumnDef,
): CellValue | undefined {
  const { type } = column;
  // A choice cannot be lengthened, only replaced.
  if (type === 'enum') return value;
  if (type === 'text' || type === 'bool') {
    if (op === 'append') return `${current ?? ''}${value}`;
    return op === 'prepend' ? `${value}${current ?? ''}` : value;
  }
  if (typeof value !== 'number') return value;
  // What is empty in a user field stays so, and a text in the place of a figure cannot be calculated with.
  if (column.kept && op !== 'set' && typeof current !== 'number') return current === null ? null : undefined;
  if (type === 'date') {
    return typeof current === 'number' ? current + (op === 'subtract' ? -value : value) * dayMs : undefined;
  }
  if (op === 'set') return type === 'number' ? value : roundTo(value, 3);
  const result = calculated(op, typeof current === 'number' ? current : 0, value);
  // Calculated durations are rounded as hours, by their column.
  return type === 'duration' ? result : roundTo(result, type === 'number' ? 6 : 3);
}

function calculated(op: Operator, current: number, value: number): number {
  switch (op) {
    case 'add':
      return current + value;
    case 'subtract':
      return current - value;
    case 'multiply':
      return current * value;
    case 'divide':
      return value === 0 ? current : current / value;
    default:
      return value;
  }
}

/** Gives activities the value that the first of them has in a column. */
export function fillDownValues(
  schedule: Schedule,
  activityIds: readonly string[],
  columnId: string,
): { schedule: Schedule; changed: number } {
  const column = columnsById(schedule).get(columnId);
  const first = byId(schedule.activities).get(activityIds[0]);
  if (activityIds.length < 2 || !column?.set || !first) return { schedule, changed: 0 };
  const context = columnContext(schedule);
  const value = exactValue(column, first, context);
  // A day is meant on which another activity may work at other hours.
  const isDay = typeof value === 'number' && column.onDay?.(first, utcDayStart(value), context) === value;
  const valueFor = (activity: Activity) => (isDay ? column.onDay!(activity, utcDayStart(value), context) : value);
  const targets = new Set(activityIds.slice(1));
  const codes = new ActivityIds(schedule.activities);
  let changed = 0;
  const next = mapActivities(schedule, (activity) => {
    const patch = targets.has(activity.id) ? column.set?.(activity, valueFor(activity), context) : null;
    if (!patch || !codes.allows(activity, patch)) return activity;
    changed++;
    return withPatch(activity, patch);
  });
  return { schedule: next, changed };
}
