import { writeP6CalendarData } from '../src/core/calendar/p6-calendar';
import type { Schedule, XerRow, XerTables } from '../src/core/schedule/schedule';
import { xerText } from '../src/interchange/xer/example-file';

const statusCodes = { 'not-started': 'TK_NotStart', 'in-progress': 'TK_Active', complete: 'TK_Complete' };

/** The tables of a project with the fields that P6 writes for activities and links, and its XER text. */
export function makeLargeXer(schedule: Schedule): { tables: XerTables; text: string } {
  const date = (time: number | null | undefined) =>
    time == null ? '' : new Date(time).toISOString().slice(0, 16).replace('T', ' ');
  const number = (value: number | null | undefined) => (value == null ? '' : String(value));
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
      })),
    ],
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
  };
  return { tables, text: xerText(tables) };
}
