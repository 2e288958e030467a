import type { XerRow, XerTables } from '../../../src/core/schedule/schedule';
import { rootWbs, rowsOf } from '../../../src/core/schedule/xer-source';
import { numberOf, parseXerNumber } from '../../../src/interchange/xer/rows';

/** A record of the web services. */
export type P6Object = Record<string, unknown>;

/** All records of a kind, as the web services give them; null when this stand-in has no such kind. */
export function p6Objects(tables: XerTables, kind: string): P6Object[] | null {
  if (kind === 'project') return rowsOf(tables, 'PROJECT').map((row) => projectObject(row, tables));
  if (kind === 'activity') return rowsOf(tables, 'TASK').map(activityObject);
  return null;
}

function projectObject(row: XerRow, tables: XerTables): P6Object {
  return {
    ObjectId: Number(row.proj_id),
    Id: row.proj_short_name,
    Name: rootWbs(tables, row.proj_id)?.wbs_name ?? row.proj_short_name,
    DataDate: date(row.last_recalc_date),
  };
}

const types: Record<string, string> = {
  TT_Rsrc: 'Resource Dependent',
  TT_LOE: 'Level of Effort',
  TT_Mile: 'Start Milestone',
  TT_FinMile: 'Finish Milestone',
  TT_WBS: 'WBS Summary',
};
const percentTypes: Record<string, string> = { CP_Drtn: 'Duration', CP_Units: 'Units' };

function activityObject(row: XerRow): P6Object {
  return {
    ObjectId: Number(row.task_id),
    ProjectObjectId: Number(row.proj_id),
    Id: row.task_code,
    Type: types[row.task_type] ?? 'Task Dependent',
    ActualStartDate: date(row.act_start_date),
    ActualFinishDate: date(row.act_end_date),
    RemainingDuration: parseXerNumber(row.remain_drtn_hr_cnt),
    PhysicalPercentComplete: numberOf(row, 'phys_complete_pct') / 100,
    PercentCompleteType: percentTypes[row.complete_pct_type] ?? 'Physical',
  };
}

function date(text: string | undefined): string | null {
  return text ? `${text.replace(' ', 'T')}:00` : null;
}

/** Writes progress that was sent into the tables. Gives it back with the Activity ID. */
export function takeProgress(tables: XerTables, sent: P6Object): P6Object {
  const row = rowsOf(tables, 'TASK').find((one) => one.task_id === String(sent.ObjectId))!;
  const xerDate = (value: unknown) => (typeof value === 'string' ? value.slice(0, 16).replace('T', ' ') : '');
  if ('ActualStartDate' in sent) row.act_start_date = xerDate(sent.ActualStartDate);
  if ('ActualFinishDate' in sent) row.act_end_date = xerDate(sent.ActualFinishDate);
  // A milestone has one date, which P6 shows at both ends.
  if (row.task_type === 'TT_Mile') row.act_end_date = row.act_start_date;
  if (row.task_type === 'TT_FinMile') row.act_start_date = row.act_end_date;
  if ('RemainingDuration' in sent) row.remain_drtn_hr_cnt = String(sent.RemainingDuration ?? '');
  if ('PhysicalPercentComplete' in sent) row.phys_complete_pct = String(Number(sent.PhysicalPercentComplete) * 100);
  row.status_code = row.act_end_date ? 'TK_Complete' : row.act_start_date ? 'TK_Active' : 'TK_NotStart';
  return { Id: row.task_code, ...sent };
}
