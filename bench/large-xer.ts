/*
 * Writes a schedule out as P6 tables, and as the XER text of those same tables. Ids of the
 * schedule go into the rows unchanged, so tasks, links and assignments still find each other by
 * them. Missing values become empty strings, since a row holds text only. The tables for activity
 * codes and for costs are built by two helpers, which return nothing at all when the schedule has
 * no such data, and are then merged with the rest.
 */
import { entryOf } from '../src/basics/grouping';
import { writeP6CalendarData } from '../src/core/calendar/p6-calendar';
import { byId } from '../src/core/schedule/lookups';
import type { Schedule, XerRow, XerTables } from '../src/core/schedule/schedule';
import { xerText } from '../src/interchange/xer/example-file.fixture';

/**
 * Looked up by the status of an activity, so a further status needs an entry here, or its
 * status_code would be undefined.
 */
const statusCodes = { 'not-started': 'TK_NotStart', 'in-progress': 'TK_Active', complete: 'TK_Complete' };

/** The tables of a project with the fields that P6 writes for activities, links and assignments, and its XER text. */
export function makeLargeXer(schedule: Schedule): { tables: XerTables; text: string } {
  // Cuts the ISO form down to minutes, in UTC: 08:00 on 5 January 2026 becomes "2026-01-05 08:00".
  // The loose comparison catches null and undefined but lets the time 0 through.
  const date = (time: number | null | undefined) =>
    time == null ? '' : new Date(time).toISOString().slice(0, 16).replace('T', ' ');
  // Zero has to stay "0": an activity with no float left differs from one whose float is unknown.
  const number = (value: number | null | undefined) => (value == null ? '' : String(value));
  // Indexed once, because datesOf looks up an activity for each assignment, and searching the list
  // each time would grow with assignments × activities.
  const activities = byId(schedule.activities);
  // An assignment has no dates of its own here and takes those of its activity. One that names an
  // activity outside the schedule throws at the first date.
  const datesOf = (activityId: string): XerRow => {
    const activity = activities.get(activityId)!;
    return {
      act_start_date: date(activity.actualStart),
      act_end_date: date(activity.actualFinish),
      restart_date: date(activity.start),
      reend_date: date(activity.finish),
      target_start_date: date(activity.baselineStart),
      target_end_date: date(activity.baselineFinish),
      rem_late_start_date: date(activity.lateStart),
      rem_late_end_date: date(activity.lateFinish),
    };
  };
  // Some values hold only for schedules that come from makeLargeProject: the project's calendar is
  // always "5d", whatever the default calendar is, and each constraint is written as CS_MSOA, for
  // the start-on-or-after kind made there. WBS nodes without a parent, and activities without a
  // WBS node, hang under the added "root", so no node of the schedule may have that id. ROLES
  // appears only if the schedule has roles, as spreading undefined adds no key.
  const tables: XerTables = {
    PROJECT: [{ proj_id: '1', proj_short_name: 'LARGE', clndr_id: '5d', last_recalc_date: date(schedule.dataDate) }],
    CALENDAR: schedule.calendars.map((calendar) => ({
      clndr_id: calendar.id,
      clndr_name: calendar.name,
      clndr_type: 'CA_Base',
      day_hr_cnt: '8',
      clndr_data: writeP6CalendarData(calendar),
    })),
    PROJWBS: [
      {
        wbs_id: 'root',
        proj_id: '1',
        parent_wbs_id: '',
        proj_node_flag: 'Y',
        wbs_short_name: 'LARGE',
        wbs_name: 'Large',
      },
      ...schedule.wbs.map((node) => ({
        wbs_id: node.id,
        proj_id: '1',
        parent_wbs_id: node.parentId ?? 'root',
        proj_node_flag: 'N',
        wbs_short_name: node.code,
        wbs_name: node.name,
        seq_num: String(node.seq),
        obs_id: node.obsId ?? '',
      })),
    ],
    OBS: (schedule.obs ?? []).map(({ id, parentId, name }) => ({
      obs_id: id,
      parent_obs_id: parentId ?? '',
      obs_name: name,
    })),
    TASK: schedule.activities.map(
      (activity): XerRow => ({
        task_id: activity.id,
        proj_id: '1',
        wbs_id: activity.wbsId ?? 'root',
        clndr_id: activity.calendarId ?? '',
        phys_complete_pct: number(activity.percentComplete),
        rev_fdbk_flag: 'N',
        est_wt: '1',
        lock_plan_flag: 'N',
        auto_compute_act_flag: 'Y',
        complete_pct_type: 'CP_Drtn',
        task_type: 'TT_Task',
        duration_type: 'DT_FixedDUR2',
        status_code: statusCodes[activity.status],
        task_code: activity.code,
        task_name: activity.name,
        rsrc_id: '',
        total_float_hr_cnt: number(activity.totalFloatHours),
        free_float_hr_cnt: number(activity.freeFloatHours),
        remain_drtn_hr_cnt: number(activity.remainingDurationHours),
        act_work_qty: '0',
        remain_work_qty: '0',
        target_work_qty: '0',
        target_drtn_hr_cnt: number(activity.originalDurationHours),
        target_equip_qty: '0',
        act_equip_qty: '0',
        remain_equip_qty: '0',
        cstr_date: date(activity.constraint?.date),
        act_start_date: date(activity.actualStart),
        act_end_date: date(activity.actualFinish),
        late_start_date: date(activity.lateStart),
        late_end_date: date(activity.lateFinish),
        expect_end_date: '',
        early_start_date: date(activity.start),
        early_end_date: date(activity.finish),
        restart_date: date(activity.start),
        reend_date: date(activity.finish),
        target_start_date: date(activity.baselineStart),
        target_end_date: date(activity.baselineFinish),
        cstr_type: activity.constraint ? 'CS_MSOA' : '',
        priority_type: 'PT_Normal',
        suspend_date: '',
        resume_date: '',
        float_path: '',
        float_path_order: '',
        guid: `guid-${activity.id}-0000`,
        driving_path_flag: activity.longestPath ? 'Y' : 'N',
        create_date: '2026-01-05 08:00',
        update_date: '2026-03-09 08:00',
        create_user: 'planner',
        update_user: 'planner',
      }),
    ),
    TASKPRED: schedule.relationships.map((relationship) => ({
      task_pred_id: relationship.id,
      task_id: relationship.successorId,
      pred_task_id: relationship.predecessorId,
      proj_id: '1',
      pred_proj_id: '1',
      pred_type: `PR_${relationship.type}`,
      lag_hr_cnt: String(relationship.lagHours),
      comments: '',
    })),
    RSRC: schedule.resources.map(({ id, code, name }) => ({ rsrc_id: id, rsrc_short_name: code, rsrc_name: name })),
    TASKRSRC: schedule.assignments.map((assignment, index) => ({
      ...datesOf(assignment.activityId),
      taskrsrc_id: String(2_000_000 + index),
      task_id: assignment.activityId,
      proj_id: '1',
      cost_qty_link_flag: 'Y',
      role_id: assignment.roleId ?? '',
      acct_id: assignment.costAccountId ?? '',
      rsrc_id: assignment.resourceId,
      remain_qty: number(assignment.remainingQty),
      target_qty: number(assignment.budgetQty),
      remain_qty_per_hr: '1',
      target_qty_per_hr: '1',
      act_ot_qty: '0',
      act_reg_qty: number(assignment.actualQty),
      cost_per_qty: '50.0000',
      target_cost: assignment.budgetCost.toFixed(4),
      act_reg_cost: assignment.actualCost.toFixed(4),
      act_ot_cost: '0.0000',
      remain_cost: assignment.remainingCost.toFixed(4),
      rollup_dates_flag: 'Y',
      guid: `guid-${assignment.id}-00`,
      rate_type: 'COST_PER_QTY',
      curv_id: '',
      rsrc_type: 'RT_Labor',
      cost_per_qty_source_type: 'ST_Rsrc',
    })),
    ...(schedule.roles && {
      ROLES: schedule.roles.map(({ id, code, name }) => ({ role_id: id, role_short_name: code, role_name: name })),
    }),
    ...codeTables(schedule),
    ...costTables(schedule),
  };
  // The text is made from the finished tables, so the two results hold the same rows.
  return { tables, text: xerText(tables) };
}

/** The cost accounts, and the expenses that name them with their categories. */
function costTables({ costAccounts = [], expenseCategories = [], registers }: Schedule): XerTables {
  // Without accounts the expenses and their categories are left out too, even if the schedule has
  // some.
  if (costAccounts.length === 0) return {};
  // An expense names its account by code, while the table refers to it by id. Should two accounts
  // share a code, the later one wins.
  const accountIds = new Map(costAccounts.map(({ code, id }) => [code, id]));
  // With the accounts of the planning benchmark, an expense booked to code 1003 gets acct_id 4; a
  // code that no account has gives an empty one. Categories have no ids, so the name serves as
  // both key and label and must be unique. The budgeted cost is passed on as the text it is,
  // thousands separators included.
  return {
    ACCOUNT: costAccounts.map(({ id, parentId, code, name }) => ({
      acct_id: id,
      parent_acct_id: parentId ?? '',
      acct_short_name: code,
      acct_name: name,
    })),
    COSTTYPE: expenseCategories.map((name) => ({ cost_type_id: name, cost_type: name })),
    PROJCOST: (registers?.expenses ?? []).map(({ id, activityId, values }) => ({
      cost_item_id: id,
      proj_id: '1',
      task_id: activityId ?? '',
      cost_name: values['Expense Item'],
      cost_type_id: values.Category,
      acct_id: accountIds.get(values['Cost Account']) ?? '',
      target_cost: values['Budgeted Cost'],
    })),
  };
}

/** The activity codes, each type with the values that are in use. */
function codeTables({ activities }: Schedule): XerTables {
  const typeIds = new Map<string, string>();
  const valueIds = new Map<string, string>();
  // Numbers count up from 1 in the order in which keys are first met. The size checks below rely
  // on entryOf putting a new key into the map.
  const numberOf = (ids: Map<string, string>, key: string) => entryOf(ids, key, () => String(ids.size + 1));
  // The lists start empty because their lengths are compared with the sizes of the maps.
  const tables: XerTables = { ACTVTYPE: [], ACTVCODE: [], TASKACTV: [] };
  for (const { id, codes } of activities) {
    for (const [type, value] of Object.entries(codes)) {
      const actv_code_type_id = numberOf(typeIds, type);
      // The type is part of the key, so that the same value under two types gets two ids. The line
      // break keeps the two parts apart.
      const actv_code_id = numberOf(valueIds, `${type}\n${value}`);
      // More ids than rows means that this type has just been met for the first time. If the first
      // activity has Area A0 and Zone Z0, types 1 and 2 and values 1 and 2 are added; a second
      // with A1 and Z1 adds only values 3 and 4.
      if (typeIds.size > tables.ACTVTYPE.length) {
        tables.ACTVTYPE.push({
          actv_code_type_id,
          actv_code_type: type,
          actv_code_type_scope: 'AS_Project',
          proj_id: '1',
        });
      }
      if (valueIds.size > tables.ACTVCODE.length) {
        tables.ACTVCODE.push({ actv_code_id, actv_code_type_id, short_name: value, actv_code_name: value });
      }
      // Outside both checks, as each activity needs a row for each of its codes, new or not.
      tables.TASKACTV.push({ task_id: id, actv_code_type_id, actv_code_id, proj_id: '1' });
    }
  }
  // An empty result keeps three tables without rows out of the file.
  return typeIds.size > 0 ? tables : {};
}
