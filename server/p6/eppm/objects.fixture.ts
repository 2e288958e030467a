import { formatClockTime, type Time, timeToDateInput } from '../../../src/basics/time';
import type { Span } from '../../../src/core/calendar/calendar';
import { readP6CalendarData } from '../../../src/core/calendar/p6-calendar';
import type { XerRow, XerTables } from '../../../src/core/schedule/schedule';
import { rootWbs } from '../../../src/interchange/xer/read-schedule';
import { firstText, numberOf, parseXerNumber, rowsOf } from '../../../src/interchange/xer/rows';
import * as names from './names';

/** A record of the web services. */
export type P6Object = Record<string, unknown>;

/** All records of a kind, as the web services give them; null when they have no such kind. */
export function p6Objects(tables: XerTables, kind: string): P6Object[] | null {
  if (!Object.hasOwn(kinds, kind)) return null;
  const { table, record } = kinds[kind];
  const records = rowsOf(tables, table).map((row) => record(row, tables));
  return records.filter((one) => one !== null);
}

const date = (text: string | undefined) => (text ? `${text.replace(' ', 'T')}:00` : null);
const id = (text: string | undefined) => parseXerNumber(text);

const kinds: Record<string, { table: string; record: (row: XerRow, tables: XerTables) => P6Object | null }> = {
  project: {
    table: 'PROJECT',
    record: (row, tables) => ({
      ObjectId: id(row.proj_id),
      Id: row.proj_short_name,
      Name: rootWbs(tables, row.proj_id)?.wbs_name ?? row.proj_short_name,
      DataDate: date(row.last_recalc_date),
      PlannedStartDate: date(row.plan_start_date),
      MustFinishByDate: date(row.plan_end_date),
      WBSObjectId: id(rootWbs(tables, row.proj_id)?.wbs_id),
      ActivityDefaultCalendarObjectId: id(row.clndr_id),
    }),
  },
  wbs: {
    table: 'PROJWBS',
    record: (row, tables) => {
      const root = rootWbs(tables, row.proj_id);
      if (row === root) return null;
      return {
        ObjectId: id(row.wbs_id),
        ProjectObjectId: id(row.proj_id),
        ParentObjectId: row.parent_wbs_id === root?.wbs_id ? null : id(row.parent_wbs_id),
        Code: row.wbs_short_name,
        Name: row.wbs_name,
        SequenceNumber: id(row.seq_num),
      };
    },
  },
  activity: {
    table: 'TASK',
    record: (row, tables) => ({
      ObjectId: id(row.task_id),
      ProjectObjectId: id(row.proj_id),
      Id: row.task_code,
      Name: row.task_name,
      WBSObjectId: row.wbs_id === rootWbs(tables, row.proj_id)?.wbs_id ? null : id(row.wbs_id),
      CalendarObjectId: id(row.clndr_id),
      Type: names.activityTypeNames[row.task_type] ?? 'Task Dependent',
      Status: names.statusNames[row.status_code] ?? 'Not Started',
      StartDate: date(firstText(row, 'act_start_date', 'early_start_date', 'restart_date', 'target_start_date')),
      FinishDate: date(firstText(row, 'act_end_date', 'early_end_date', 'reend_date', 'target_end_date')),
      ActualStartDate: date(row.act_start_date),
      ActualFinishDate: date(row.act_end_date),
      PlannedStartDate: date(row.target_start_date),
      PlannedFinishDate: date(row.target_end_date),
      ExpectedFinishDate: date(row.expect_end_date),
      SuspendDate: date(row.suspend_date),
      ResumeDate: date(row.resume_date),
      PlannedDuration: parseXerNumber(row.target_drtn_hr_cnt),
      RemainingDuration: parseXerNumber(row.remain_drtn_hr_cnt),
      TotalFloat: parseXerNumber(row.total_float_hr_cnt),
      IsLongestPath: row.driving_path_flag === 'Y',
      PercentComplete: numberOf(row, 'phys_complete_pct') / 100,
      PhysicalPercentComplete: numberOf(row, 'phys_complete_pct') / 100,
      PercentCompleteType: names.percentTypeNames[row.complete_pct_type] ?? 'Physical',
      PrimaryConstraintType: names.constraintNames[row.cstr_type] ?? null,
      PrimaryConstraintDate: date(row.cstr_date),
      LevelingPriority: names.priorityNames[row.priority_type] ?? 'Normal',
    }),
  },
  relationship: {
    table: 'TASKPRED',
    record: (row) => ({
      ObjectId: id(row.task_pred_id),
      PredecessorActivityObjectId: id(row.pred_task_id),
      SuccessorActivityObjectId: id(row.task_id),
      SuccessorProjectObjectId: id(row.proj_id),
      Type: names.linkTypeNames[row.pred_type],
      Lag: parseXerNumber(row.lag_hr_cnt),
    }),
  },
  calendar: { table: 'CALENDAR', record: calendarRecord },
  resource: {
    table: 'RSRC',
    record: (row) => ({
      ObjectId: id(row.rsrc_id),
      Id: row.rsrc_short_name,
      Name: row.rsrc_name,
      ResourceType: names.resourceTypeNames[row.rsrc_type],
      CalendarObjectId: id(row.clndr_id),
    }),
  },
  resourceAssignment: {
    table: 'TASKRSRC',
    record: (row) => ({
      ObjectId: id(row.taskrsrc_id),
      ProjectObjectId: id(row.proj_id),
      ActivityObjectId: id(row.task_id),
      ResourceObjectId: id(row.rsrc_id),
      PlannedUnits: numberOf(row, 'target_qty'),
      ActualUnits: numberOf(row, 'act_reg_qty') + numberOf(row, 'act_ot_qty'),
      RemainingUnits: numberOf(row, 'remain_qty'),
      PlannedCost: numberOf(row, 'target_cost'),
      ActualCost: numberOf(row, 'act_reg_cost') + numberOf(row, 'act_ot_cost'),
      RemainingCost: numberOf(row, 'remain_cost'),
    }),
  },
};

const weekdays = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

function calendarRecord(row: XerRow): P6Object {
  const { week, holidays, workdays = [] } = readP6CalendarData('', '', row.clndr_data ?? '');
  const dayTime = (day: Time) => `${timeToDateInput(day)}T00:00:00`;
  return {
    ObjectId: id(row.clndr_id),
    Name: row.clndr_name,
    Type: names.calendarTypeNames[row.clndr_type] ?? 'Global',
    IsDefault: row.default_flag === 'Y',
    HoursPerDay: parseXerNumber(row.day_hr_cnt),
    BaseCalendarObjectId: id(row.base_clndr_id),
    StandardWorkWeek: {
      StandardWorkHours: week.map((spans, day) => ({ DayOfWeek: weekdays[day], WorkTime: workTimes(spans) })),
    },
    HolidayOrExceptions: {
      HolidayOrException: [
        ...holidays.map((day) => ({ Date: dayTime(day), WorkTime: null })),
        ...workdays.map((day) => ({ Date: dayTime(day.date), WorkTime: workTimes(day.spans) })),
      ],
    },
  };
}

/** P6 says of a shift the last minute that belongs to it. */
function workTimes(spans: readonly Span[]) {
  return spans.map(([from, to]) => ({
    Start: `${formatClockTime(from)}:00`,
    Finish: `${formatClockTime(to - 1 / 60)}:00`,
  }));
}

/** Writes progress that was sent into the tables. Gives it back with the Activity ID. */
export function takeProgress(tables: XerTables, sent: P6Object): P6Object {
  const row = rowsOf(tables, 'TASK').find((one) => one.task_id === String(sent.ObjectId))!;
  const xerDate = (value: unknown) => (typeof value === 'string' ? value.slice(0, 16).replace('T', ' ') : '');
  if ('ActualStartDate' in sent) row.act_start_date = xerDate(sent.ActualStartDate);
  if ('ActualFinishDate' in sent) row.act_end_date = xerDate(sent.ActualFinishDate);
  if ('RemainingDuration' in sent) row.remain_drtn_hr_cnt = String(sent.RemainingDuration ?? '');
  if ('PhysicalPercentComplete' in sent) row.phys_complete_pct = String(Number(sent.PhysicalPercentComplete) * 100);
  row.status_code = row.act_end_date ? 'TK_Complete' : row.act_start_date ? 'TK_Active' : 'TK_NotStart';
  return { Id: row.task_code, ...sent };
}
