import { entryOf, groupedBy } from '../../basics/grouping';
import type { Time } from '../../basics/time';
import { type Activity, isMilestone } from '../../core/schedule/activity';
import { byId, defaultCalendar } from '../../core/schedule/lookups';
import type { Schedule, XerRow, XerTables } from '../../core/schedule/schedule';
import { encoded } from '../values';
import { activityStatuses, activityTypes, constraintTypes, levelingPriorities, linkTypes } from './codes';
import { listRows, type XerExport } from './export-state';
import { userFieldNames } from './read-activities';
import { blankXerRow, goneIds, KeyedRows, mergeXerRow, removeXerRows, xerRowCounter } from './row-edits';
import { formatXerDate, formatXerFlag, formatXerHours, rowsOf } from './rows';

/** Writes every activity with its dates, and takes those that were deleted out of all tables. */
export function writeActivities(work: XerExport): void {
  const { tables, schedule, asRead: source, ids, tasks } = work;
  const { projectId } = schedule;
  const blank = blankXerRow(tables, 'TASK');
  removeActivities(tables, goneIds(listRows(work, 'activities')));

  const usualCalendar = ids.calendars(defaultCalendar(schedule).id) || ids.calendars(source.defaultCalendarId);
  const date = dateTexts();
  const keyOf = (row: XerRow) => (row.proj_id === projectId ? row.task_id : undefined);
  const rows = new KeyedRows(tables, { table: 'TASK', keyOf, counts: 'first' });
  for (const { id, activity, asRead } of tasks) {
    const old =
      rows.find(id) ??
      rows.put(id, {
        ...blank,
        task_id: id,
        proj_id: projectId,
        clndr_id: usualCalendar,
        guid: '',
        duration_type: 'DT_FixedDUR2',
        complete_pct_type: 'CP_Phys',
        target_start_date: date(activity.baselineStart ?? activity.start),
        target_end_date: date(activity.baselineFinish ?? activity.finish),
      });
    const values = taskFields(activity, ids.wbs(activity.wbsId), old, date);
    if (activity.calendarId !== asRead?.calendarId) {
      values.clndr_id = ids.calendars(activity.calendarId) || usualCalendar;
    }
    if (activity.levelingPriority !== asRead?.levelingPriority) {
      values.priority_type = encoded(levelingPriorities, activity.levelingPriority) ?? 'PT_Normal';
    }
    rows.put(id, values, { asRead: asRead && impliedDates(activity, asRead) });
  }
}

/** A complete milestone that P6 dated at one end only was read with both; the other end stays empty until it moves. */
function impliedDates(activity: Activity, asRead: Activity): XerRow | undefined {
  if (!isMilestone(activity) || activity.status !== 'complete' || activity.type !== asRead.type) return undefined;
  return { act_start_date: formatXerDate(asRead.actualStart), act_end_date: formatXerDate(asRead.actualFinish) };
}

type DateText = (time: Time | null | undefined) => string;

/** Late dates and free float are not read; until the project is scheduled here, those of P6 stay. */
function taskFields(activity: Activity, wbsId: string, old: XerRow, date: DateText): XerRow {
  const { start, finish, lateStart, lateFinish, freeFloatHours, actualStart, constraint } = activity;
  const isComplete = activity.status === 'complete';
  return {
    wbs_id: wbsId,
    task_code: activity.code,
    task_name: activity.name,
    task_type: encoded(activityTypes, activity.type) ?? '',
    status_code: encoded(activityStatuses, activity.status) ?? '',
    phys_complete_pct: String(Math.round(activity.percentComplete)),
    target_drtn_hr_cnt: formatXerHours(activity.originalDurationHours),
    remain_drtn_hr_cnt: formatXerHours(isComplete ? 0 : activity.remainingDurationHours),
    total_float_hr_cnt: formatXerHours(activity.totalFloatHours),
    free_float_hr_cnt: freeFloatHours === undefined ? (old.free_float_hr_cnt ?? '') : formatXerHours(freeFloatHours),
    act_start_date: date(actualStart),
    act_end_date: date(activity.actualFinish),
    early_start_date: date(start),
    early_end_date: date(finish),
    late_start_date: lateStart === undefined ? (old.late_start_date ?? '') : date(lateStart),
    late_end_date: lateFinish === undefined ? (old.late_end_date ?? '') : date(lateFinish),
    restart_date: actualStart !== null && !isComplete ? date(start) : (old.restart_date ?? ''),
    reend_date: isComplete ? (old.reend_date ?? '') : date(finish),
    driving_path_flag: formatXerFlag(activity.critical),
    cstr_type: encoded(constraintTypes, constraint?.type) ?? '',
    cstr_date: date(constraint?.date),
  };
}

/** The texts of dates, each made once: a large project has few dates for its many activities. */
function dateTexts(): DateText {
  const texts = new Map<Time, string>();
  return (time) => (time == null ? '' : entryOf(texts, time, () => formatXerDate(time)));
}

function removeActivities(tables: XerTables, ids: ReadonlySet<string>): void {
  if (ids.size === 0) return;
  for (const table of ['TASK', 'TASKRSRC', 'TASKACTV', 'TASKMEMO', 'TASKPROC', 'PROJCOST', 'TASKPRED']) {
    removeXerRows(tables, table, (row) => ids.has(row.task_id) || ids.has(row.pred_task_id));
  }
  const fields = userFieldNames(tables);
  removeXerRows(tables, 'UDFVALUE', (row) => fields.has(row.udf_type_id) && ids.has(row.fk_id));
}

/** Writes the links of the project after those of the other projects. Links into it from other projects are let go. */
export function writeRelationships({ tables, schedule, asRead, ids }: XerExport): void {
  const { projectId, relationships } = schedule;
  const source = asRead.sourceXer!;
  const blank = blankXerRow(source, 'TASKPRED');
  const nextId = xerRowCounter(rowsOf(source, 'TASKPRED'), 'task_pred_id');
  const readActivities = byId(asRead.activities);
  const rows: XerRow[] = [];
  const own: XerRow[] = [];
  for (const row of rowsOf(tables, 'TASKPRED')) {
    const isOwn =
      row.proj_id === projectId || (readActivities.has(row.task_id) && readActivities.has(row.pred_task_id));
    (isOwn ? own : rows).push(row);
  }

  const oldRow = oldLinkRows(own, schedule);
  const activities = byId(schedule.activities);
  for (const { id, predecessorId, successorId, type, lagHours } of relationships) {
    if (!activities.has(predecessorId) || !activities.has(successorId)) continue;
    const values = {
      task_id: ids.activities(successorId),
      pred_task_id: ids.activities(predecessorId),
      proj_id: projectId,
      pred_proj_id: projectId,
      pred_type: encoded(linkTypes, type) ?? '',
      lag_hr_cnt: formatXerHours(lagHours),
    };
    const old = oldRow(id, values);
    rows.push(old ? mergeXerRow(old, values) : { ...blank, task_pred_id: nextId(), ...values });
  }
  tables.TASKPRED = rows;
}

/** Finds the row that a link was read from; for a link made anew, a row that has become free and says the same. */
function oldLinkRows(rows: readonly XerRow[], { relationships }: Schedule) {
  const read = new Map(rows.map((row) => [row.task_pred_id, row]));
  const keyOf = (row: XerRow) => `${row.pred_task_id}\t${row.task_id}\t${row.pred_type}`;
  let free: Map<string, XerRow[]> | undefined;
  return (id: string, values: XerRow): XerRow | undefined => {
    const row = read.get(id);
    if (row) return row;
    free ??= groupedBy(
      rows.filter((one) => !byId(relationships).has(one.task_pred_id)),
      keyOf,
    );
    return free.get(keyOf(values))?.shift();
  };
}
