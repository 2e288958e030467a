import { roundTo } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { ActivityCost } from '../cost/activity-costs';
import type { Activity, ActivityPatch } from '../schedule/activity';
import { onOtherDay, startOn } from '../schedule/day-edges';
import { dayHours } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import type { ColumnContext, ColumnDef, ColumnGroup } from './column';
import { type DurationUnit, durationToHours, durationValue, formatDate } from './display';
import { type LabelTable, valueOfLabel } from './labels';

type Getter<Value> = (activity: Activity, context: ColumnContext) => Value;
/** What a column can do beyond showing a value. */
interface Editable<Value> {
  set?: Setter<Value>;
}

type Setter<Value> = (activity: Activity, value: Value, context: ColumnContext) => ActivityPatch | null;

/** A typed value as a number; null for an empty one, undefined for what is no usable number. */
export function typedNumber(value: unknown): number | null | undefined {
  if (value == null || (typeof value === 'string' && value.trim() === '')) return null;
  const number = Number(value);
  return Number.isFinite(number) ? number : undefined;
}

/** A setter of numbers, which refuses everything that is neither a number nor empty. */
export function numberSetter(set: Setter<number | null>): Setter<unknown> {
  return (activity, value, context) => {
    const number = typedNumber(value);
    return number === undefined ? null : set(activity, number, context);
  };
}

export function textColumn(
  id: string,
  label: string,
  group: ColumnGroup,
  width: number,
  get: Getter<string>,
  { set }: Editable<string> = {},
): ColumnDef {
  const column: ColumnDef = { id, label, group, type: 'text', width, get };
  if (set) column.set = (activity, value, context) => set(activity, value == null ? '' : String(value), context);
  return column;
}

/** Stored hours, shown and typed in the unit of the preferences. */
export function durationColumn(
  id: string,
  label: string,
  width: number,
  get: Getter<number | null | undefined>,
  { set }: Editable<number | null> = {},
): ColumnDef {
  const inUnit = (activity: Activity, context: ColumnContext, unit?: DurationUnit) =>
    durationValue(get(activity, context), dayHours(context.s, activity), unit);
  const column: ColumnDef = {
    id,
    label,
    group: 'Durations',
    type: 'duration',
    width,
    align: 'right',
    get: (activity, context) => inUnit(activity, context),
    inUnit,
  };
  if (set) {
    column.exact = (activity, context) => {
      const hours = get(activity, context);
      return hours == null ? null : hours / durationToHours(1, dayHours(context.s, activity));
    };
    // Rounding takes away what the way through the unit shown adds to the last decimals.
    column.set = numberSetter((activity, value, context) => {
      const hours = value === null ? null : durationToHours(Math.max(0, value), dayHours(context.s, activity));
      return set(activity, hours === null ? null : roundTo(hours, 6), context);
    });
  }
  return column;
}

export function floatColumn(id: string, label: string, get: (activity: Activity) => number | null | undefined) {
  return { ...durationColumn(id, label, 52, get), group: 'Float' } satisfies ColumnDef;
}

interface DateOptions extends Editable<Time | null> {
  /** Whether the date has happened; it is then marked with an "A". */
  isActual?: (activity: Activity) => boolean;
  refusal?: ColumnDef['refusal'];
  /** Which end of a day is meant; the beginning, unless it is told. */
  edge?: (schedule: Schedule, day: Time, activity: Activity) => Time;
  /** Whether a date that is typed over keeps its hour. */
  keepsHour?: boolean;
}

/** The furthest time that a date can hold. */
const lastTime = 8.64e15;

export function dateColumn(
  id: string,
  label: string,
  get: Getter<Time | null | undefined>,
  { set, isActual, refusal, edge = startOn, keepsHour = true }: DateOptions = {},
): ColumnDef {
  const column: ColumnDef = {
    id,
    label,
    group: 'Dates',
    type: 'date',
    width: 84,
    get: (activity, context) => get(activity, context) ?? null,
    onDay: (activity, day, { s }, typedOver) =>
      onOtherDay(edge, s, day, keepsHour && typeof typedOver === 'number' ? typedOver : null, activity),
  };
  if (isActual) {
    column.text = (activity, context) => {
      const time = get(activity, context);
      return time == null ? '' : formatDate(time) + (isActual(activity) ? ' A' : '');
    };
  }
  if (set) {
    column.set = numberSetter((activity, time, context) =>
      time !== null && Math.abs(time) > lastTime ? null : set(activity, time, context),
    );
    if (refusal) column.refusal = refusal;
  }
  return column;
}

export function percentColumn(
  id: string,
  label: string,
  get: (activity: Activity) => number | null,
  { set }: Editable<number | null> = {},
): ColumnDef {
  const column: ColumnDef = {
    id,
    label,
    group: 'Status',
    type: 'percent',
    width: 66,
    get: (activity) => {
      const percent = get(activity);
      return percent === null ? null : roundTo(percent, 1);
    },
    text: (activity) => {
      const percent = get(activity);
      return percent === null ? '' : `${roundTo(roundTo(percent, 1), 0)}%`;
    },
  };
  if (set) {
    column.exact = get;
    column.set = numberSetter(set);
  }
  return column;
}

/** A field with a fixed set of values, shown and typed as their labels; other texts are refused. */
export function choiceColumn<Value extends string>(
  id: string,
  label: string,
  group: ColumnGroup,
  width: number,
  labels: LabelTable<Value>,
  get: (activity: Activity) => Value,
  { set }: Editable<Value> = {},
): ColumnDef {
  const column: ColumnDef = {
    id,
    label,
    group,
    type: 'enum',
    width,
    options: Object.values(labels),
    labels,
    get: (activity) => labels[get(activity)] ?? get(activity),
  };
  if (set) {
    column.set = (activity, typed, context) => {
      const value = valueOfLabel(labels, typed);
      if (value === undefined) return null;
      return value === get(activity) ? {} : set(activity, value, context);
    };
  }
  return column;
}

export function numberColumn(
  id: string,
  label: string,
  group: ColumnGroup,
  width: number,
  get: Getter<number | null | undefined>,
): ColumnDef {
  return {
    id,
    label,
    group,
    type: 'number',
    width,
    align: 'right',
    get: (activity, context) => get(activity, context) ?? null,
  };
}

/** A sum over the assignments and expenses of an activity. */
export function costColumn(
  id: string,
  label: string,
  group: 'Costs' | 'Units',
  width: number,
  read: (cost: ActivityCost) => number,
): ColumnDef {
  return numberColumn(id, label, group, width, ({ id: activityId }, context) => {
    const cost = context.cost.get(activityId);
    return cost && roundTo(read(cost), 2);
  });
}

export function flagColumn(id: string, label: string, width: number, get: (activity: Activity) => boolean): ColumnDef {
  return { id, label, group: 'Float', type: 'bool', width, align: 'center', get };
}
