import type { Time } from '../../basics/time';
import type { WorkCalendar } from '../calendar/calendar';
import type { ActivityCost } from '../cost/activity-costs';
import type { Activity, ActivityPatch } from '../schedule/activity';
import type { Schedule, StoredBaseline } from '../schedule/schedule';
import { parseFigure } from '../schedule/typed-text';
import { type DurationUnit, formatDate, formatMoney, formatNumber } from './display';
import type { LabelTable } from './labels';

export type ColumnGroup =
  | 'General'
  | 'Status'
  | 'Durations'
  | 'Dates'
  | 'Float'
  | 'Relationships'
  | 'Costs'
  | 'Units'
  | 'Activity Codes'
  | 'User Defined Fields';

/** Decides how values are read from text, compared and printed. */
export type ColumnType = 'text' | 'enum' | 'duration' | 'date' | 'percent' | 'number' | 'bool';

export type CellValue = string | number | boolean | null;

/** What a column goes by wherever it is kept. */
export interface ColumnIds {
  id: string;
  /** Of a code type or user field that has had other names: the id of today, then those under which it may be kept. */
  ids?: readonly string[] | undefined;
}

/** One field of an activity, for everything that shows, filters, sorts, edits, imports or exports it. */
export interface ColumnDef extends ColumnIds {
  label: string;
  /** Stands behind the label at the head of the column: how its figures are read, where others of the kind are read otherwise. */
  reading?: string;
  /**
   * What tells it from a column of P6 that has the same label but says something else: in a table from outside, the label
   * alone counts as that one's.
   */
  ownTitle?: string;
  /** What P6 calls the column, where that is something else. */
  titleInP6?: string;
  group: ColumnGroup;
  type: ColumnType;
  width: number;
  align?: 'right' | 'center';
  /** The choices of an "enum" column. */
  options?: readonly string[];
  /** The choices by the values that are stored for them, and that plain exports name them by. */
  labels?: LabelTable<string>;
  /** Durations come in the unit shown, dates as times. */
  get: (activity: Activity, context: ColumnContext) => CellValue;
  /** Of a duration in the unit of the preferences: what it would be in a given one. */
  inUnit?: (activity: Activity, context: ColumnContext, unit: DurationUnit) => number | null;
  /** Of a field that keeps texts, but holds figures: the text. Where it cannot be read, `get` gives it too. */
  kept?: (activity: Activity) => string;
  /** The value before it was rounded to be shown; calculations start from it. */
  exact?: (activity: Activity, context: ColumnContext) => number | null;
  /** The text of a cell where it differs from the usual one of its type. */
  text?: (activity: Activity, context: ColumnContext) => string;
  /** Whether a text says what the cell shows, where its writer may have had other preferences, projects or words for it. */
  isTextOf?: (activity: Activity, text: string, context: ColumnContext) => boolean;
  /**
   * What changes when a value is typed in; null when the activity cannot take it. A column without it is read-only.
   * That an Activity ID stays unique is up to the caller.
   */
  set?: (activity: Activity, value: unknown, context: ColumnContext) => ActivityPatch | null;
  /** Of a date: the time that is meant where only its day is given, be it typed over another date or not. */
  onDay?: (activity: Activity, day: Time, context: ColumnContext, typedOver?: CellValue) => Time;
  /** Why an activity takes no value here, as a sentence for the planner; null when that lies in the value. */
  refusal?: (activity: Activity, context: ColumnContext) => string | null;
}

/** Whether a column is meant by an id that is kept somewhere. */
export function hasId({ id, ids = [id] }: ColumnIds, kept: string): boolean {
  return ids.includes(kept);
}

/** What a column is and was called, if it has had other names. */
export function namesHad({ ids = [] }: ColumnIds): string[] {
  return ids.map((id) => id.slice(id.indexOf(':') + 1));
}

/** What stands at the head of a column, in tables and in the files made of them. */
export function columnHead({ label, reading }: ColumnDef): string {
  return reading ? `${label} (${reading})` : label;
}

/** What the columns of one schedule share. The parts that cost time are made when a column first asks for them. */
export interface ColumnContext {
  s: Schedule;
  /** The calendar of an activity; none in a schedule without calendars. */
  cal: (activity: Activity) => WorkCalendar | undefined;
  wbsPath: (wbsId: string | null) => string;
  /** Texts for the relationships, by activity id. */
  readonly preds: ReadonlyMap<string, string[]>;
  readonly succs: ReadonlyMap<string, string[]>;
  /** The codes of the resources at work, by activity id. */
  readonly resNames: ReadonlyMap<string, string[]>;
  /** By activity id; none for an activity without assignments and expenses. */
  readonly cost: ReadonlyMap<string, ActivityCost>;
  /** The baselines shown as baselines 2 and 3. */
  bl2: StoredBaseline | undefined;
  bl3: StoredBaseline | undefined;
}

/** What a setter takes to give another activity the same value. */
export function exactValue(column: ColumnDef, activity: Activity, context: ColumnContext): CellValue {
  return (column.exact ?? column.get)(activity, context);
}

export function isMoney({ type, group }: ColumnDef): boolean {
  return type === 'number' && group === 'Costs';
}

/** A typed figure as the cells of a column take it; null for what is none. */
export function typedFigure(column: ColumnDef, text: string): number | null {
  return parseFigure(text, isMoney(column));
}

/** What a cell shows. */
export function cellText(column: ColumnDef, activity: Activity, context: ColumnContext): string {
  if (column.text) return column.text(activity, context);
  const value = column.get(activity, context);
  if (value === null) return '';
  if (column.type === 'bool') return value === true ? 'Yes' : '';
  if (typeof value !== 'number') return String(value);
  switch (column.type) {
    case 'date':
      return formatDate(value);
    case 'percent':
      return `${value}%`;
    case 'number':
      return isMoney(column) ? formatMoney(value) : formatNumber(value);
    default:
      return String(value);
  }
}
