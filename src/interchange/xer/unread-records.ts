import { counted } from '../../basics/texts';
import type { Schedule, XerTables } from '../../core/schedule/schedule';
import { rowsOf, xerSourceOf } from '../../core/schedule/xer-source';
import { userFieldText } from './read-activities';
import { projectRows, stripMemoHtml } from './rows';

interface UnreadTable {
  table: string;
  name: readonly [one: string, many?: string];
  /** P6 also writes rows without a text, which say nothing. */
  textField?: string;
}

/** What planners would miss of a file: other tables that are not read only tell more of these, or hold lists to choose from. */
const unreadTables: readonly UnreadTable[] = [
  { table: 'PROJRISK', name: ['risk'] },
  { table: 'PROJISSU', name: ['issue'] },
  { table: 'PROJTHRS', name: ['threshold'] },
  { table: 'DOCUMENT', name: ['document'] },
  { table: 'FINDATES', name: ['financial period'] },
  { table: 'WBSSTEP', name: ['WBS milestone'] },
  { table: 'WBSMEMO', name: ['WBS note'], textField: 'wbs_memo' },
  { table: 'TASKNOTE', name: ['note to resources', 'notes to resources'], textField: 'task_notes' },
  { table: 'TASKFDBK', name: ['note from resources', 'notes from resources'], textField: 'task_fdbk' },
];

/** Whose user fields P6 has besides those of activities. */
const otherOwners: Readonly<Record<string, string>> = {
  PROJECT: 'project',
  PROJWBS: 'WBS',
  RSRC: 'resource',
  TASKRSRC: 'assignment',
  TASKPROC: 'step',
  PROJCOST: 'expense',
};

/** A sentence on what a file of P6 holds of the project that is not read, if there is anything. Exports write it back. */
export function unreadRecordsNote(schedule: Schedule): string[] {
  const tables = xerSourceOf(schedule);
  if (!tables) return [];
  const counts = [...countRecords(tables, schedule.projectId), ...countUserFields(tables, schedule.projectId)];
  return counts.length > 0 ? [`Not shown here, but kept for the export: ${counts.join(', ')}.`] : [];
}

function countRecords(tables: XerTables, projectId: string): string[] {
  return unreadTables.flatMap(({ table, name, textField }) => {
    const rows = projectRows(tables, table, projectId);
    const { length } = textField ? rows.filter((row) => stripMemoHtml(row[textField] ?? '') !== '') : rows;
    return length > 0 ? counted(length, ...name) : [];
  });
}

/** Counts the fields in which something is entered, not how often. */
function countUserFields(tables: XerTables, projectId: string): string[] {
  const fields = rowsOf(tables, 'UDFTYPE').filter((row) => Object.hasOwn(otherOwners, row.table_name ?? ''));
  // Activities can have so many values that they are gone through only for the others.
  if (fields.length === 0) return [];
  const values = projectRows(tables, 'UDFVALUE', projectId).filter(userFieldText);
  const used = new Set(values.map((row) => row.udf_type_id));
  return Object.entries(otherOwners).flatMap(([table, owner]) => {
    const { length } = fields.filter((row) => row.table_name === table && used.has(row.udf_type_id));
    return length > 0 ? counted(length, `${owner} user field`) : [];
  });
}
