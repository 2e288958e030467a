import type { XerRow, XerTables } from '../../../src/core/schedule/schedule';
import { decimalText, encoded } from '../../../src/interchange/values';
import { formatXerDate, formatXerFlag, parseXerDate } from '../../../src/interchange/xer/rows';
import { calendarData } from './calendar-data';
import * as names from './names';
import { type P6Record, type Question, readRecords, withIds } from './objects';
import type { P6Session } from './session';

const ofProject: Question = {
  kind: 'project',
  called: 'project',
  fields: ['Id', 'Name', 'DataDate'],
  extras: ['PlannedStartDate', 'MustFinishByDate', 'WBSObjectId', 'ActivityDefaultCalendarObjectId'],
};
const ofWbs: Question = {
  kind: 'wbs',
  called: 'WBS',
  fields: ['Code', 'Name', 'ParentObjectId', 'SequenceNumber'],
};
const ofActivities: Question = {
  kind: 'activity',
  called: 'activities',
  fields: (
    'Id Name WBSObjectId CalendarObjectId Type Status StartDate FinishDate ActualStartDate ActualFinishDate ' +
    'PlannedDuration RemainingDuration TotalFloat PhysicalPercentComplete PercentCompleteType ' +
    'PrimaryConstraintType PrimaryConstraintDate'
  ).split(' '),
  extras:
    'PlannedStartDate PlannedFinishDate ExpectedFinishDate SuspendDate ResumeDate IsLongestPath LevelingPriority'.split(
      ' ',
    ),
};
const ofRelationships: Question = {
  kind: 'relationship',
  called: 'relationships',
  fields: ['PredecessorActivityObjectId', 'SuccessorActivityObjectId', 'Type', 'Lag'],
};
const ofAssignments: Question = {
  kind: 'resourceAssignment',
  called: 'resource assignments',
  fields:
    'ActivityObjectId ResourceObjectId PlannedUnits ActualUnits RemainingUnits PlannedCost ActualCost RemainingCost'.split(
      ' ',
    ),
};
const ofResources: Question = {
  kind: 'resource',
  called: 'resources',
  fields: ['Id', 'Name', 'ResourceType'],
  extras: ['CalendarObjectId'],
};
const ofCalendars: Question = {
  kind: 'calendar',
  called: 'calendars',
  fields: ['Name', 'Type', 'HoursPerDay', 'BaseCalendarObjectId', 'StandardWorkWeek', 'HolidayOrExceptions'],
  extras: ['IsDefault'],
};

/**
 * The tables of a project, put together from its single records. These know no codes, user fields, notebooks, steps,
 * roles, prices, expenses or scheduling options.
 */
export async function readProjectTables(p6: P6Session, objectId: string): Promise<XerTables | null> {
  const [project] = await readRecords(p6, { ...ofProject, filters: withIds([objectId]) });
  if (!project) return null;
  const filters = [`ProjectObjectId:eq:${objectId}`];
  const wbs = await readRecords(p6, { ...ofWbs, filters });
  const activities = await readRecords(p6, { ...ofActivities, filters });
  const relationships = await readRecords(p6, {
    ...ofRelationships,
    filters: [`SuccessorProjectObjectId:eq:${objectId}`],
  });
  const assignments = await readRecords(p6, { ...ofAssignments, filters });
  const resources = await readRecords(p6, { ...ofResources, filters: withIds(idsIn(assignments, 'ResourceObjectId')) });
  const calendarIds = idsIn([...activities, ...resources], 'CalendarObjectId');
  for (const id of idsIn([project], 'ActivityDefaultCalendarObjectId')) calendarIds.add(id);
  const calendars = await readRecords(p6, { ...ofCalendars, filters: withIds(calendarIds) });

  const whole = wholePercentage(activities);
  const root = rootOf(project, wbs);
  return {
    PROJECT: [
      {
        proj_id: objectId,
        proj_short_name: text(project.Id),
        clndr_id: text(project.ActivityDefaultCalendarObjectId),
        last_recalc_date: date(project.DataDate),
        plan_start_date: date(project.PlannedStartDate),
        plan_end_date: date(project.MustFinishByDate),
        export_flag: 'Y',
      },
    ],
    CALENDAR: calendars.map((calendar) => calendarRow(calendar, objectId)),
    PROJWBS: [root, ...wbs.filter((node) => text(node.ObjectId) !== root.wbs_id).map((node) => wbsRow(node, root))],
    RSRC: resources.map((resource) => ({
      rsrc_id: text(resource.ObjectId),
      clndr_id: text(resource.CalendarObjectId),
      rsrc_short_name: text(resource.Id),
      rsrc_name: text(resource.Name),
      rsrc_type: code(names.resourceTypeNames, resource.ResourceType),
    })),
    TASK: activities.map((activity) => ({
      task_id: text(activity.ObjectId),
      proj_id: objectId,
      wbs_id: text(activity.WBSObjectId) || root.wbs_id,
      clndr_id: text(activity.CalendarObjectId),
      task_code: text(activity.Id),
      task_name: text(activity.Name),
      task_type: code(names.activityTypeNames, activity.Type),
      complete_pct_type: code(names.percentTypeNames, activity.PercentCompleteType),
      priority_type: code(names.priorityNames, activity.LevelingPriority),
      status_code: code(names.statusNames, activity.Status),
      phys_complete_pct: decimalText((Number(activity.PhysicalPercentComplete) / whole) * 100, 6),
      target_drtn_hr_cnt: text(activity.PlannedDuration),
      remain_drtn_hr_cnt: text(activity.RemainingDuration),
      total_float_hr_cnt: text(activity.TotalFloat),
      act_start_date: date(activity.ActualStartDate),
      act_end_date: date(activity.ActualFinishDate),
      early_start_date: date(activity.StartDate),
      early_end_date: date(activity.FinishDate),
      target_start_date: date(activity.PlannedStartDate),
      target_end_date: date(activity.PlannedFinishDate),
      expect_end_date: date(activity.ExpectedFinishDate),
      suspend_date: date(activity.SuspendDate),
      resume_date: date(activity.ResumeDate),
      driving_path_flag: formatXerFlag(text(activity.IsLongestPath) === 'true'),
      cstr_type: code(names.constraintNames, activity.PrimaryConstraintType),
      cstr_date: date(activity.PrimaryConstraintDate),
    })),
    TASKPRED: relationships.map((link) => ({
      task_pred_id: text(link.ObjectId),
      task_id: text(link.SuccessorActivityObjectId),
      pred_task_id: text(link.PredecessorActivityObjectId),
      proj_id: objectId,
      pred_type: code(names.linkTypeNames, link.Type),
      lag_hr_cnt: text(link.Lag),
    })),
    TASKRSRC: assignments.map((assignment) => ({
      taskrsrc_id: text(assignment.ObjectId),
      task_id: text(assignment.ActivityObjectId),
      proj_id: objectId,
      rsrc_id: text(assignment.ResourceObjectId),
      target_qty: text(assignment.PlannedUnits),
      act_reg_qty: text(assignment.ActualUnits),
      remain_qty: text(assignment.RemainingUnits),
      target_cost: text(assignment.PlannedCost),
      act_reg_cost: text(assignment.ActualCost),
      remain_cost: text(assignment.RemainingCost),
    })),
  };
}

/** What stands for 100%. P6 counts percentages from 0 to 1; should one be larger, they go to 100. */
export function wholePercentage(activities: readonly P6Record[]): 1 | 100 {
  return activities.some(({ PhysicalPercentComplete }) => Number(PhysicalPercentComplete) > 1) ? 100 : 1;
}

/** The row that stands for the project in its WBS. Not every version of P6 lists it, or tells its id. */
function rootOf(project: P6Record, wbs: readonly P6Record[]): XerRow {
  const ids = idsIn(wbs, 'ObjectId');
  const tops = wbs.filter((node) => !ids.has(text(node.ParentObjectId)));
  const listed = tops.length === 1 && tops[0].Code === project.Id ? text(tops[0].ObjectId) : '';
  return {
    wbs_id: text(project.WBSObjectId) || listed || '0',
    proj_id: text(project.ObjectId),
    parent_wbs_id: '',
    proj_node_flag: 'Y',
    wbs_short_name: text(project.Id),
    wbs_name: text(project.Name),
    seq_num: '',
  };
}

function wbsRow(node: P6Record, root: XerRow): XerRow {
  return {
    wbs_id: text(node.ObjectId),
    proj_id: root.proj_id,
    parent_wbs_id: text(node.ParentObjectId) || root.wbs_id,
    proj_node_flag: 'N',
    wbs_short_name: text(node.Code),
    wbs_name: text(node.Name),
    seq_num: text(node.SequenceNumber),
  };
}

function calendarRow(calendar: P6Record, projectId: string): XerRow {
  const type = code(names.calendarTypeNames, calendar.Type);
  return {
    clndr_id: text(calendar.ObjectId),
    default_flag: formatXerFlag(text(calendar.IsDefault) === 'true'),
    clndr_name: text(calendar.Name),
    proj_id: type === 'CA_Project' ? projectId : '',
    base_clndr_id: text(calendar.BaseCalendarObjectId),
    clndr_type: type,
    day_hr_cnt: text(calendar.HoursPerDay),
    clndr_data: calendarData(calendar),
  };
}

const text = (value: unknown) => (value === null || value === undefined ? '' : String(value));
const date = (value: unknown) => formatXerDate(parseXerDate(text(value)));
const code = (codes: Record<string, string>, name: unknown) => encoded(codes, text(name)) ?? '';

function idsIn(records: readonly P6Record[], field: string): Set<string> {
  return new Set(records.map((record) => text(record[field])).filter(Boolean));
}
