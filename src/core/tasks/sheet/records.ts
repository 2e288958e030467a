import type { Time } from '../../../basics/time';
import type { RowRef } from '../../edits/row-places';
import type { Activity, Relationship } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import type { TaskEditKey } from '../cells/shown-texts';

/** What the figure columns and the bars of every row read. Work is in hours. An amount that nobody knows is NaN. */
export interface MspFigures {
  start: Time | null;
  finish: Time | null;
  durationH: number;
  /** Percent complete. */
  pct: number;
  cost: number;
  /** Nothing for a task that was added since the baseline, while `bac` counts what it is planned to cost. */
  baselineCost: number;
  actualCost: number;
  remainingCost: number;
  work: number;
  baselineWork: number;
  actualWork: number;
  remainingWork: number;
  baselineStart: Time | null;
  baselineFinish: Time | null;
  actualStart: Time | null;
  actualFinish: Time | null;
  /** What there is to spend, and the planned and the earned value of it at the status date. */
  bac: number;
  bcws: number;
  bcwp: number;
}

/** A row of the task sheet and its chart. */
export interface MspSheetRow {
  /** A summary task is a node of the WBS. */
  kind: 'task' | 'wbs' | 'group' | 'project';
  /** Unique in the list, and the same from one list to the next. A task has a row with its id. */
  key: string;
  depth: number;
  /** Of the activity or the WBS node; null for group headings and the project. */
  id: string | null;
  fig: MspFigures;
  /** On task rows. */
  a?: Activity;
  /** On all other rows. */
  name?: string;
  /** On group headings, while several projects are open: that by whose days they are counted. */
  projectId?: string | undefined;
  /** On summary tasks: what lies under it is hidden. */
  collapsed?: boolean;
}

/** What the texts of cells need of the project beside the row. */
export interface MspSheetContext {
  s: Schedule;
  /** The task ID of a row; none for a task outside the outline. */
  rowNo: (row: RowRef) => number | undefined;
  /** The outline number of a row, such as "1.2.3". */
  outline: (row: RowRef) => string | undefined;
  /** The links into a task, and those out of it, in the order of the project. */
  preds: (taskId: string) => readonly Relationship[];
  succs: (taskId: string) => readonly Relationship[];
  /** The resources of a task as they are typed: "Crew A,Crane[50%]". */
  resNames: (taskId: string) => string;
  /** The currency symbol, which may be empty. */
  cur: string;
  calName: (calendarId: string) => string | undefined;
}

export interface MspColumn {
  key: string;
  label: string;
  /** In pixels. */
  width: number;
  /** Absent: left. */
  align?: 'right' | 'center';
  /** What a filter can compare its cells with; absent: texts. That of a custom field depends on the project. */
  holds?: 'dates' | 'numbers';
  /** What stands in the cell of a row. */
  text: (row: MspSheetRow, context: MspSheetContext) => string;
  /** The rule by which a typed text changes the task; absent where nothing can be typed. */
  edit?: TaskEditKey;
  /** Summary tasks can be typed into, too. */
  editSummary?: true;
  /** The name of the custom field that the column shows. */
  udf?: string;
}

export type MspFilterTest = 'eq' | 'ne' | 'gt' | 'ge' | 'lt' | 'le' | 'within' | 'contains' | 'not-contains';

/** A condition of a custom filter. */
export interface MspFilterRow {
  /** How it joins the rows before it. */
  join: 'and' | 'or';
  /** The key of a column. */
  field: string;
  /** The key that the custom field had before. Earlier builds gave filters the new one and kept this beside it. */
  formerField?: string;
  test: MspFilterTest;
  value: string;
  /** The upper bound of "within". */
  value2?: string;
}

export interface MspCustomFilter {
  name: string;
  rows: MspFilterRow[];
}

/** What decides which rows the sheet has. */
export interface MspRowOptions {
  collapsed: ReadonlySet<string>;
  filter: MspFilterId;
  /** Takes the place of the built-in filter. */
  custom: MspCustomFilter | null;
  dateRange: readonly [from: Time, to: Time] | null;
  /** The id of a task that is listed whatever these filters say. */
  keptTask?: string | null;
  group: MspGroupId;
  sort: MspSort;
  projectSummary: boolean;
  summaryTasks: boolean;
}

export interface MspSort {
  by: MspSortId;
  desc: boolean;
}

export type MspFilterId =
  | 'all'
  | 'active'
  | 'completed'
  | 'critical'
  | 'date-range'
  | 'incomplete'
  | 'late'
  | 'manual'
  | 'milestones'
  | 'slipping'
  | 'summary'
  | 'deadline';

export type MspGroupId =
  'none' | 'task-mode' | 'critical' | 'duration' | 'milestones' | 'priority' | 'resource' | 'status';

export type MspSortId = 'id' | 'start' | 'finish' | 'priority' | 'duration' | 'name' | 'cost';

export type MspTableId = 'entry' | 'schedule' | 'tracking' | 'cost' | 'variance' | 'work' | 'summary' | 'earned';
