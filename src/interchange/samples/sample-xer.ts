/*
 * Writes a sample schedule as XER tables, deriving what the spec leaves out: status, durations,
 * quantities, costs and numeric ids. buildSampleXer first maps codes to ids, then adds one table
 * after another to a growing text; taskCells and assignmentCells compute the larger rows, both
 * measuring time through wholeHours. Cells are matched to field names by position alone, so the
 * order of a field list and of its row must change together.
 */
import type { WorkCalendar } from '../../core/calendar/calendar';
import { writeP6CalendarData } from '../../core/calendar/p6-calendar';
import { workHoursBetween } from '../../core/calendar/work-time';
import { decimalText } from '../values';
import { formatXerFlag, parseXerDate } from '../xer/rows';
import { xerHeader, xerTable } from '../xer/write-text';

/** A sample schedule. Dates are texts such as "2026-10-19 07:00"; activities and resources go by their codes. */
interface SampleXerSpec {
  projId: string;
  projCode: string;
  dataDate: string;
  calendar: WorkCalendar;
  currency?: string;
  /** Work under way needs the time from the data date to its finish, not what its percentage leaves. */
  remainingFromDataDate?: boolean;
  /** The first node stands for the project. */
  wbs: readonly (readonly [id: string, parentId: string, code: string, name: string])[];
  tasks: readonly SampleTask[];
  /** The descriptions of activity codes by type and value. */
  codeNames: Record<string, Record<string, string>>;
  resources: readonly (readonly [id: string, ...SampleResource])[];
  /**
   * By activity code, then by resource code. An activity missing here has no assignments; a
   * resource code that resources lacks makes the build fail.
   */
  loading: Record<string, SampleLoading>;
  /** By how much some activities use more than their budget. */
  overrun?: Record<string, number>;
  rels: readonly SampleLink[];
  /** A text field of activities, and its texts. */
  udfLabel?: string;
  /**
   * Texts by activity code, written only when udfLabel is given too.
   */
  udf?: Record<string, string>;
  /**
   * Names by abbreviation. Each unit that a resource uses needs an entry, as its id comes from
   * here.
   */
  units: Record<string, string>;
}

export interface SampleTask {
  id: string;
  code: string;
  name: string;
  wbs: string;
  start: string;
  finish: string;
  /** At 0 an activity has not started, at 100 it is complete. */
  pct: number;
  /** Total float in hours. */
  float: number;
  type?: 'TT_Task' | 'TT_Mile' | 'TT_FinMile';
  /** Baseline dates, where they are not the current ones. */
  bStart?: string | undefined;
  bFinish?: string | undefined;
  /**
   * One value for each type. A value that codeNames does not list, such as a blank, gives the
   * activity no code.
   */
  codes?: Record<string, string>;
}

export type SampleResource = [
  code: string,
  name: string,
  type: 'RT_Labor' | 'RT_Equip' | 'RT_Mat',
  unit: string,
  rate: number,
];

/** Units per working hour by resource, or the total for the activity. Of materials it is always the total. */
export type SampleLoading = Record<string, number | { total: number }>;

/**
 * Without type and lag it runs from finish to start with no lag.
 */
export type SampleLink = readonly [predecessor: string, successor: string, type?: 'FS' | 'SS' | 'FF', lagDays?: number];

type Cell = string | number;

/** A sample as the text of an XER file, so that it arrives by the same road as a planner's own project. */
export function buildSampleXer(spec: SampleXerSpec): string {
  const { projId, projCode, dataDate, calendar, wbs, tasks, resources, rels, udfLabel, udf } = spec;
  let file = xerHeader(dataDate, 'admin', spec.currency);
  // Adds to file straight away, so the order of the calls below is the order of the tables in the
  // text.
  const table = (name: string, fieldList: string, rows: readonly (readonly Cell[])[]) => {
    const fields = fieldList.split(' ');
    // Numbers are formatted with 2 as the number of decimals; ids given as text pass through
    // unchanged.
    const text = (cell: Cell) => (typeof cell === 'number' ? decimalText(cell, 2) : cell);
    file += xerTable(
      name,
      fields,
      rows.map((cells) => Object.fromEntries(fields.map((field, at) => [field, text(cells[at])]))),
    );
  };
  const taskIds = new Map(tasks.map(({ code, id }) => [code, id]));
  const unitIds = new Map(Object.keys(spec.units).map((unit, at) => [unit, at + 1]));
  // Type ids count from 1 in the order of codeNames and must agree with those in ACTVTYPE, which
  // are counted again from the same keys. Value ids run on from 20 across all types, so two types
  // may share a value without sharing an id.
  const codes = Object.entries(spec.codeNames)
    .flatMap(([type, names], at) =>
      Object.entries(names).map(([value, name]) => ({ type, typeId: at + 1, value, name })),
    )
    .map((code, at) => ({ ...code, id: 20 + at }));

  table('CALENDAR', 'clndr_id default_flag clndr_name proj_id clndr_type day_hr_cnt clndr_data', [
    [calendar.id, 'Y', calendar.name, '', 'CA_Base', calendar.hoursPerDay, writeP6CalendarData(calendar)],
  ]);
  table('PROJECT', 'proj_id proj_short_name clndr_id last_recalc_date', [[projId, projCode, calendar.id, dataDate]]);
  table(
    'PROJWBS',
    'wbs_id proj_id parent_wbs_id wbs_short_name wbs_name seq_num proj_node_flag',
    wbs.map(([id, parentId, code, name], at) => [id, projId, parentId, code, name, at, formatXerFlag(!parentId)]),
  );
  table(
    'ACTVTYPE',
    'actv_code_type_id actv_code_type',
    Object.keys(spec.codeNames).map((type, at) => [at + 1, type]),
  );
  table(
    'ACTVCODE',
    'actv_code_id actv_code_type_id short_name actv_code_name',
    codes.map(({ id, typeId, value, name }) => [id, typeId, value, name]),
  );
  // The field list is joined from three texts, and the space at the end of the first two keeps the
  // neighbouring names apart. Its 19 fields are in the order in which taskCells returns its cells.
  table(
    'TASK',
    'task_id proj_id wbs_id clndr_id task_code task_name task_type status_code phys_complete_pct total_float_hr_cnt ' +
      'target_drtn_hr_cnt remain_drtn_hr_cnt act_start_date act_end_date early_start_date early_end_date ' +
      'target_start_date target_end_date driving_path_flag',
    tasks.map((task) => taskCells(spec, task)),
  );
  table(
    'TASKACTV',
    'task_id actv_code_type_id actv_code_id proj_id',
    tasks.flatMap((task) =>
      codes
        .filter(({ type, value }) => task.codes?.[type] === value)
        .map(({ typeId, id }) => [task.id, typeId, id, projId]),
    ),
  );
  table(
    'RSRC',
    'rsrc_id rsrc_short_name rsrc_name rsrc_type unit_id',
    resources.map(([id, code, name, type, unit]) => [id, code, name, type, unitIds.get(unit)!]),
  );
  table(
    'UMEASURE',
    'unit_id unit_abbrev unit_name',
    Object.entries(spec.units).map(([unit, name]) => [unitIds.get(unit)!, unit, name]),
  );
  // There is one rate for each resource, so the resource id serves as the id of the rate too.
  table(
    'RSRCRATE',
    'rsrc_rate_id rsrc_id cost_per_qty',
    resources.map(([id, , , , , rate]) => [id, id, rate]),
  );
  // The rows of all activities are flattened before they are numbered; numbering within each
  // activity would repeat the ids.
  table(
    'TASKRSRC',
    'taskrsrc_id task_id rsrc_id proj_id target_qty act_reg_qty remain_qty target_cost act_reg_cost remain_cost',
    tasks.flatMap((task) => assignmentCells(spec, task)).map((cells, at) => [800 + at, ...cells]),
  );
  if (udfLabel && udf) {
    table('UDFTYPE', 'udf_type_id table_name udf_type_name udf_type_label logical_data_type', [
      [900, 'TASK', 'user_field_1', udfLabel, 'FT_TEXT'],
    ]);
    const values = Object.entries(udf).map(([code, text]) => [900, taskIds.get(code)!, projId, text]);
    table('UDFVALUE', 'udf_type_id fk_id proj_id udf_text', values);
  }
  table(
    'TASKPRED',
    'task_pred_id task_id pred_task_id proj_id pred_proj_id pred_type lag_hr_cnt',
    rels.map(([predecessor, successor, type = 'FS', lagDays = 0], at) => {
      // The successor comes first, because task_id is the activity that waits and pred_task_id the
      // one it waits for.
      const ends = [taskIds.get(successor)!, taskIds.get(predecessor)!];
      return [500 + at, ...ends, projId, projId, `PR_${type}`, lagDays * calendar.hoursPerDay];
    }),
  );
  // An XER file ends with this mark.
  return `${file}%E`;
}

function taskCells(spec: SampleXerSpec, task: SampleTask): Cell[] {
  // Without baseline dates of its own an activity was planned for its current ones, so its target
  // dates show no slip.
  const { id, wbs, code, name, type = 'TT_Task', pct, float, start, finish, bStart = start, bFinish = finish } = task;
  const status = pct === 100 ? 'TK_Complete' : pct > 0 ? 'TK_Active' : 'TK_NotStart';
  const hours = wholeHours(spec, start, finish);
  // ST-210 in the RC sample is 70 % done over 120 hours, which leaves 36. Counting from the data
  // date instead stops at 0, as an activity may be due to finish before it.
  const remaining =
    status === 'TK_Active' && spec.remainingFromDataDate
      ? Math.max(0, wholeHours(spec, spec.dataDate, finish))
      : Math.round(hours * (1 - pct / 100));
  const identity = [id, spec.projId, wbs, spec.calendar.id, code, name, type];
  // Actual dates depend on progress: a start needs more than 0 %, a finish needs 100 %. The other
  // four are filled in for any progress.
  const dates = [pct > 0 ? start : '', pct === 100 ? finish : '', start, finish, bStart, bFinish];
  return [...identity, status, pct, float, hours, remaining, ...dates, formatXerFlag(float === 0)];
}

function assignmentCells(spec: SampleXerSpec, task: SampleTask): Cell[][] {
  const done = task.pct / 100;
  // The overrun raises what is used and what is still needed, but not the budget, so that the cost
  // ends above plan.
  const overrun = spec.overrun?.[task.code] ?? 1;
  return Object.entries(spec.loading[task.code] ?? {}).map(([code, load]) => {
    const [id, , , type, , rate] = spec.resources.find(([, resource]) => resource === code)!;
    // A material counts as one hour, which makes its number the total. For the others the number
    // is multiplied by the length of the activity, unless a total is given.
    const hours = type === 'RT_Mat' ? 1 : wholeHours(spec, task.start, task.finish);
    const budget = typeof load === 'number' ? load * hours : load.total;
    // For GANG on ST-210 the budget is 6 × 120 = 720. At 70 % and an overrun of 1.08 that gives
    // 544.32 used and 233.28 remaining, together 777.6.
    const quantities = [budget, budget * done * overrun, budget * (1 - done) * overrun];
    return [task.id, id, spec.projId, ...quantities, ...quantities.map((quantity) => quantity * rate)];
  });
}

function wholeHours({ calendar }: SampleXerSpec, from: string, to: string): number {
  // Rounded so that durations and the quantities based on them start from whole hours. Both texts
  // must be dates that parseXerDate can read.
  return Math.round(workHoursBetween(calendar, parseXerDate(from)!, parseXerDate(to)!));
}
