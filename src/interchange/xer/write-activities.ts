import { entryOf, groupedBy } from '../../basics/grouping';
import { eachInSteps, type Steps } from '../../basics/steps';
import type { Time } from '../../basics/time';
import { whereCalendarReaches } from '../../core/calendar/work-clock';
import { addWorkHours, nextWorkTime } from '../../core/calendar/work-time';
import {
  type Activity,
  type Constraint,
  durationTypeOf,
  hoursToDo,
  isSummaryLike,
  type PercentType,
  type Relationship,
} from '../../core/schedule/activity';
import { activityCalendar, byId, defaultCalendar } from '../../core/schedule/lookups';
import { durationPercent, physicalPercentOf } from '../../core/schedule/percent-complete';
import type { Schedule, XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { encoded } from '../values';
import { activityUnits, unitsPercentIn } from './activity-units';
import {
  activityStatuses,
  activityTypes,
  constraintTypes,
  linkTypes,
  percentTypes,
  progressDates,
  xerDurationTypes,
  xerLevelingPriorities,
} from './codes';
import { listRows, type XerExport } from './export-state';
import { sameExternalLinks } from './external-links';
import { linkIdOf } from './read-activities';
import { removeRecords } from './remove-records';
import { blankXerRow, goneIds, KeyedRows, mergeXerRow, removeXerRows, xerRowCounter } from './row-edits';
import { formatXerAmount, formatXerDate, formatXerFlag, formatXerHours } from './rows';
import { usualTexts } from './usual-texts';

/** The columns that P6 expects in the table of activities, even where no activity has anything to say in them. */
const taskColumns = (
  'task_id proj_id wbs_id clndr_id guid task_code task_name task_type duration_type complete_pct_type priority_type ' +
  'status_code phys_complete_pct target_drtn_hr_cnt remain_drtn_hr_cnt total_float_hr_cnt free_float_hr_cnt ' +
  'act_start_date act_end_date early_start_date early_end_date late_start_date late_end_date restart_date reend_date ' +
  'target_start_date target_end_date driving_path_flag cstr_type cstr_date cstr_type2 cstr_date2 ' +
  'float_path float_path_order'
).split(' ');

/** Writes every activity with its dates, and takes those that were deleted out of all tables. */
export function* writeActivities(work: XerExport): Steps {
  const { tables, schedule, asRead: source, ids, tasks } = work;
  const { projectId } = schedule;
  const blank = blankXerRow(tables, 'TASK', taskColumns);
  removeActivities(tables, goneIds(listRows(work, 'activities')));

  const usualCalendar = ids.calendars(defaultCalendar(schedule).id) || ids.calendars(source.defaultCalendarId);
  const date = dateTexts();
  const unitsOf = activityUnits(schedule, work.asRead);
  const keyOf = (row: XerRow) => (row.proj_id === projectId ? row.task_id : undefined);
  const rows = new KeyedRows(tables, { table: 'TASK', keyOf, counts: 'first' });
  /** The project's own calendar is no edit of an activity whose calendar the file lacks. */
  const isOnOtherCalendar = (activity: Activity, read: Activity | undefined) =>
    !read || activityCalendar(schedule, activity).id !== activityCalendar(source, read).id;
  yield* eachInSteps(tasks, ({ id, activity: entered, asRead }) => {
    const read = rows.find(id);
    const pctType = percentTypeInP6(entered, () => ({ ...read, ...unitsOf(entered, asRead, read) }));
    const activity = pctType === entered.pctType ? entered : { ...entered, pctType };
    const old =
      read ??
      rows.put(id, {
        ...blank,
        ...usualTexts.TASK,
        task_id: id,
        proj_id: projectId,
        clndr_id: usualCalendar,
        target_start_date: date(activity.baselineStart ?? activity.start),
        target_end_date: date(activity.baselineFinish ?? activity.finish),
      });
    const values = Object.assign(
      enteredFields(activity, ids.wbs(activity.wbsId), date),
      editedFields(activity, asRead),
      !schedule.baselineInfo && correctedPlan(activity, asRead, date),
    );
    if (isOnOtherCalendar(activity, asRead)) {
      values.clndr_id = ids.calendars(activityCalendar(schedule, activity).id) || usualCalendar;
    }
    // What was read depends on the type and the status: a complete milestone gets both actual dates from one, say.
    const isComparable = asRead && asRead.type === activity.type && asRead.status === activity.status;
    rows.put(id, values, { asRead: isComparable ? enteredFields(asRead, ids.wbs(asRead.wbsId), date) : undefined });
    rows.put(id, unitsOf(activity, asRead, old));
    // P6 shows the dates of what is left for whatever has no actual ones, but files of others may lack them.
    const isWhole = asRead?.status === 'complete' || old.restart_date;
    if (isComparable && isWhole && isAsScheduled(activity, asRead)) return;
    rows.put(id, scheduledFields(schedule, activity, date));
  });
  // A table is written with the columns of all its rows.
  if (tables.TASK.length > 0) tables.TASK[0] = { ...blank, ...tables.TASK[0] };
}

type DateText = (time: Time | null | undefined) => string;

/** What planners say of an activity. */
function enteredFields(activity: Activity, wbsId: string, date: DateText): XerRow {
  const fields: XerRow = {
    wbs_id: wbsId,
    task_code: activity.code,
    task_name: activity.name,
    task_type: encoded(activityTypes, activity.type) ?? '',
    status_code: encoded(activityStatuses, activity.status) ?? '',
    target_drtn_hr_cnt: formatXerHours(activity.originalDurationHours),
    remain_drtn_hr_cnt: formatXerHours(activity.status === 'complete' ? 0 : activity.remainingDurationHours),
    act_start_date: date(activity.actualStart),
    act_end_date: date(activity.actualFinish),
    duration_type: encoded(xerDurationTypes, durationTypeOf(activity)) ?? '',
    cstr_type: constraintCode(activity.constraint),
    cstr_date: date(activity.constraint?.date),
    cstr_type2: constraintCode(activity.secondaryConstraint),
    cstr_date2: date(activity.secondaryConstraint?.date),
  };
  for (const [name, field] of progressDates) fields[field] = date(activity[name]);
  return fields;
}

/** What is written only if it has changed here, as P6 may have more to say there. */
function editedFields(activity: Activity, asRead: Activity | undefined): XerRow {
  const fields: XerRow = {};
  if (activity.levelingPriority !== asRead?.levelingPriority) {
    fields.priority_type = encoded(xerLevelingPriorities, activity.levelingPriority) ?? 'PT_Normal';
  }
  const physical = physicalPercentOf(activity) ?? 0;
  if (!asRead || physical !== (physicalPercentOf(asRead) ?? 0)) {
    fields.phys_complete_pct = formatXerAmount(physical, 2);
  }
  if (activity.pctType !== asRead?.pctType) fields.complete_pct_type = encoded(percentTypes, activity.pctType) ?? '';
  return fields;
}

/** Planned dates that were corrected here. Those of an assigned baseline are not P6's. */
function correctedPlan(activity: Activity, asRead: Activity | undefined, date: DateText): XerRow {
  const { baselineStart, baselineFinish } = activity;
  const fields: XerRow = {};
  if (!asRead) return fields;
  if (baselineStart !== asRead.baselineStart && baselineStart) fields.target_start_date = date(baselineStart);
  if (baselineFinish !== asRead.baselineFinish && baselineFinish) fields.target_end_date = date(baselineFinish);
  return fields;
}

const scheduledValues = (activity: Activity) => [
  activity.remainingDurationHours,
  activity.totalFloatHours,
  activity.freeFloatHours,
  activity.lateStart,
  activity.lateFinish,
  activity.longestPath === true,
  activity.floatPath,
  activity.floatPathOrder,
];

/** Whether an activity still has what P6 worked out for it, wherever the data date is by now. */
function isAsScheduled(activity: Activity, asRead: Activity): boolean {
  if (activity.start !== asRead.start || activity.finish !== asRead.finish) return false;
  // A run here takes the late dates of complete work away, which P6 keeps.
  if (activity.status === 'complete') return true;
  const read = scheduledValues(asRead);
  return scheduledValues(activity).every((value, place) => (value ?? null) === (read[place] ?? null));
}

const constraintCode = (constraint: Constraint | null | undefined) => encoded(constraintTypes, constraint?.type) ?? '';

/** What a scheduling run works out. Where it says nothing, what P6 has worked out stays. */
function scheduledFields(schedule: Schedule, activity: Activity, date: DateText): XerRow {
  const { status, start, finish, floatPath, floatPathOrder } = activity;
  const floats = {
    total_float_hr_cnt: formatXerHours(activity.totalFloatHours),
    free_float_hr_cnt: formatXerHours(activity.freeFloatHours),
  };
  if (status === 'complete') {
    return { ...floats, early_start_date: '', early_end_date: '', restart_date: '', reend_date: '' };
  }
  const begin = date(status === 'in-progress' ? restartOf(schedule, activity) : start);
  const end = date(finish);
  const dates = { early_start_date: begin, early_end_date: end, restart_date: begin, reend_date: end };
  if (isSummaryLike(activity)) return dates;
  const hasPaths = (floatPath ?? floatPathOrder ?? schedule.scheduleOptions?.floatPaths) != null;
  return {
    ...floats,
    ...dates,
    late_start_date: date(activity.lateStart),
    late_end_date: date(activity.lateFinish),
    driving_path_flag: formatXerFlag(activity.longestPath === true),
    ...(hasPaths && { float_path: formatXerAmount(floatPath), float_path_order: formatXerAmount(floatPathOrder) }),
  };
}

/** When work under way goes on: from the data date on, or later where its predecessors hold it. */
function restartOf(schedule: Schedule, activity: Activity): Time | null {
  const { finish, start } = activity;
  const dataDate = schedule.noStatusDate ? start : (schedule.dataDate ?? start);
  if (finish === null || dataDate === null) return dataDate;
  const calendar = activityCalendar(schedule, activity);
  return whereCalendarReaches(() => {
    const begin = isSummaryLike(activity) ? dataDate : addWorkHours(calendar, finish, -hoursToDo(activity));
    // Of projects written as one, some ended their work before the data date of all.
    return nextWorkTime(calendar, finish < dataDate ? begin : Math.max(begin, dataDate));
  }, dataDate);
}

/** How a row measures progress: as the activity does, unless P6 would then work out another percentage than it has. */
function percentTypeInP6(activity: Activity, unitsInRow: () => XerRow): PercentType {
  const { pctType = 'duration', status, percentComplete } = activity;
  if (status !== 'in-progress' || pctType === 'physical') return pctType;
  const workedOut = pctType === 'units' ? unitsPercentIn(unitsInRow()) : durationPercent(activity);
  return Math.abs(workedOut - percentComplete) < 1 ? pctType : 'physical';
}

/** The texts of dates, each made once: a large project has few dates for its many activities. */
function dateTexts(): DateText {
  const texts = new Map<Time, string>();
  return (time) => (time == null ? '' : entryOf(texts, time, () => formatXerDate(time)));
}

function removeActivities(tables: XerTables, ids: ReadonlySet<string>): void {
  if (ids.size === 0) return;
  removeRecords(tables, 'TASK', 'task_id', ids);
  removeXerRows(tables, 'TASKPRED', (row) => ids.has(row.pred_task_id));
  tables.PROJISSU = rowsOf(tables, 'PROJISSU').map((row) => (ids.has(row.task_id) ? { ...row, task_id: '' } : row));
}

/**
 * Writes the links within the project after all others. Those from other projects are changed and removed as they were here;
 * those into other projects stay as long as their end in this one does.
 */
export function* writeRelationships({ tables, schedule, asRead, ids }: XerExport): Steps {
  const { projectId, relationships } = schedule;
  const source = asRead.sourceXer!;
  const blank = blankXerRow(source, 'TASKPRED');
  const nextId = xerRowCounter(rowsOf(source, 'TASKPRED'), 'task_pred_id');
  const readActivities = byId(asRead.activities);
  const rows: XerRow[] = [];
  const own: XerRow[] = [];
  const { externalRelationships: fromElsewhere = [] } = asRead;
  const present = sameExternalLinks(fromElsewhere, schedule.externalRelationships);
  const byRow = new Map(fromElsewhere.map((link) => [link.id, link]));
  for (const row of rowsOf(tables, 'TASKPRED')) {
    const isInto = readActivities.has(row.task_id);
    const isOwn = isInto && readActivities.has(row.pred_task_id);
    const read = isInto && !isOwn && byRow.get(linkIdOf(row));
    const link = read && present.get(read);
    if (isOwn) own.push(row);
    else if (!read) rows.push(row);
    else if (link) rows.push(mergeXerRow(row, kindOfLink(link), kindOfLink(read)));
  }

  const oldRow = oldLinkRows(own, schedule);
  const activities = byId(schedule.activities);
  const fields = (link: Relationship): XerRow => ({
    task_id: ids.activities(link.successorId),
    pred_task_id: ids.activities(link.predecessorId),
    proj_id: projectId,
    pred_proj_id: projectId,
    ...kindOfLink(link),
  });
  yield* eachInSteps(relationships, (link) => {
    if (!activities.has(link.predecessorId) || !activities.has(link.successorId)) return;
    const values = fields(link);
    const old = oldRow(link.id, values);
    if (!old) rows.push({ ...blank, task_pred_id: nextId(), ...values });
    else if (mergeXerRow(old, values) === old) rows.push(old);
    else {
      const read = byId(asRead.relationships).get(old.task_pred_id);
      rows.push(mergeXerRow(old, values, read && fields(read)));
    }
  });
  tables.TASKPRED = rows;
}

const kindOfLink = ({ type, lagHours }: Pick<Relationship, 'type' | 'lagHours'>): XerRow => ({
  pred_type: encoded(linkTypes, type) ?? '',
  lag_hr_cnt: formatXerHours(lagHours),
});

/** Finds the row that a link was read from; for a link made anew, a row that has become free and says the same. */
function oldLinkRows(rows: readonly XerRow[], { relationships }: Schedule) {
  let read: Map<string, XerRow> | undefined;
  const keyOf = (row: XerRow) => `${row.pred_task_id}\t${row.task_id}\t${row.pred_type}`;
  let free: Map<string, XerRow[]> | undefined;
  let next = 0;
  return (id: string, values: XerRow): XerRow | undefined => {
    // Most links still stand in the order of the rows.
    if (rows[next]?.task_pred_id === id) return rows[next++];
    read ??= new Map(rows.map((row) => [row.task_pred_id, row]));
    const row = read.get(id);
    if (row) return row;
    free ??= groupedBy(
      rows.filter((one) => !byId(relationships).has(one.task_pred_id)),
      keyOf,
    );
    return free.get(keyOf(values))?.shift();
  };
}
