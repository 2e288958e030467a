import type { XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { listRows, type XerExport } from './export-state';
import { goneIds, removeXerRows } from './row-edits';
import { namedIds } from './rows';

/** The tables that only tell more of the records of another one. */
const details: Record<string, readonly string[]> = {
  TASK: 'TASKACTV TASKDOC TASKFDBK TASKFIN TASKMEMO TASKNOTE TASKPRED TASKPROC TASKRISK TASKRSRC TRSRCFIN PROJCOST'.split(
    ' ',
  ),
  TASKRSRC: ['TRSRCFIN'],
  PROJWBS: ['TASKDOC', 'WBSMEMO', 'WBSSTEP'],
  RSRC: ['RSRCLEVELLIST', 'RSRCRATE', 'RSRCRCAT', 'RSRCROLE'],
  ROLES: ['ROLERATE'],
};

/** Takes records out of a table, with all that is told of them elsewhere. */
export function removeRecords(tables: XerTables, table: string, idField: string, ids: ReadonlySet<string>): void {
  if (ids.size === 0) return;
  for (const one of [table, ...(details[table] ?? [])]) removeXerRows(tables, one, (row) => ids.has(row[idField]));
  const fields = rowsOf(tables, 'UDFTYPE').filter((row) => row.table_name === table);
  const fieldIds = new Set(fields.map((row) => row.udf_type_id));
  removeXerRows(tables, 'UDFVALUE', (row) => fieldIds.has(row.udf_type_id) && ids.has(row.fk_id));
}

/**
 * Takes out what was deleted here of the records that all projects share. What another project still needs stays, and
 * so does what has something below it: P6 would move that to the top for everybody.
 */
export function removeSharedRecords(work: XerExport): void {
  const { tables } = work;
  for (const list of ['calendars', 'resources', 'roles', 'curves', 'costAccounts', 'obs', 'fundingSources'] as const) {
    const { table, idField, ...records } = listRows(work, list);
    const gone = goneIds(records);
    if (gone.size === 0) continue;
    const ownTables = new Set([table, ...(details[table] ?? [])]);
    const others = Object.entries(tables).filter(([name]) => !ownTables.has(name));
    const needed = namedIds(Object.fromEntries(others), idField);
    const parents = new Map(
      rowsOf(tables, table).map((row) => [row[idField], row[`parent_${idField}`] ?? row.base_clndr_id]),
    );
    for (const id of parents.keys()) if (!gone.has(id)) needed.add(id);
    // A set also goes through what is added on the way, so this climbs to the top.
    for (const id of needed) needed.add(parents.get(id) ?? '');
    for (const id of needed) gone.delete(id);
    removeRecords(tables, table, idField, gone);
  }
}
