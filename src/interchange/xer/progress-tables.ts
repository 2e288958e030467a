import { eachInSteps, type Steps } from '../../basics/steps';
import type { Schedule, XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from './rows';
import { headerTable } from './tables';
import { xerSourceOf } from './write-schedule';

/** All that the reader asks about the progress of an activity. */
const fields = [
  ...['task_id', 'proj_id', 'task_code', 'task_type', 'status_code', 'complete_pct_type', 'phys_complete_pct'],
  ...['act_start_date', 'act_end_date', 'target_drtn_hr_cnt', 'remain_drtn_hr_cnt'],
  ...['act_work_qty', 'act_equip_qty', 'remain_work_qty', 'remain_equip_qty'],
];

/** Of the tables that a project came with, what tells how far its work was then: a small part of them. */
export function* progressTables(schedule: Schedule): Steps<XerTables | null> {
  const source = xerSourceOf(schedule);
  if (!source) return null;
  const tasks: XerRow[] = [];
  yield* eachInSteps(rowsOf(source, 'TASK'), (row) => {
    if (row.proj_id !== schedule.projectId) return;
    tasks.push(Object.fromEntries(fields.flatMap((field) => (row[field] ? [[field, row[field]]] : []))));
  });
  return { [headerTable]: rowsOf(source, headerTable), PROJECT: [{ proj_id: schedule.projectId }], TASK: tasks };
}
