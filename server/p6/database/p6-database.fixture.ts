/*
 * Writes SQLite files for the tests, from tables in the form of an XER file. `asP6KeepsThem` first
 * adds what a real database holds beyond such a file: deleted rows, a project with project_flag N,
 * a baseline, options as nested text and a second currency. `writeDatabase` then creates a table
 * for each entry and derives the column types from the field names.
 */
import { writeFile } from 'node:fs/promises';
import load, { type SqlValue } from 'sql.js';
import type { XerRow, XerTables } from '../../../src/core/schedule/schedule';
import { rowsOf } from '../../../src/core/schedule/xer-source';
import { headerTable } from '../../../src/interchange/xer/tables';

/** Writes the file of a P6 Professional that holds the projects of an XER file, and what such a file never shows. */
export function writeP6Database(file: string, tables: XerTables): Promise<void> {
  return writeDatabase(file, asP6KeepsThem(tables));
}

export async function writeDatabase(file: string, tables: XerTables): Promise<void> {
  const { Database } = await load();
  const database = new Database();
  for (const [table, rows] of Object.entries(tables)) {
    // A table without rows names no fields, so it is not created at all.
    if (rows.length === 0) continue;
    // Rows may have different fields. The columns are the union of them, and a field that a row
    // lacks becomes null through `cell`.
    const fields = [...new Set(rows.flatMap((row) => Object.keys(row)))];
    const columns = fields.map((field) => `${field.toUpperCase()} ${columnType(field)}`);
    database.run(`create table ${table} (${columns.join(', ')})`);
    const insertion = database.prepare(`insert into ${table} values (${fields.map(() => '?').join(', ')})`);
    for (const row of rows) insertion.run(fields.map((field) => cell(field, row[field])));
    insertion.free();
  }
  await writeFile(file, database.export());
  database.close();
}

const deleted = { delete_session_id: '77', delete_date: '2026-01-31 12:00' };

function asP6KeepsThem(tables: XerTables): XerTables {
  const { [headerTable]: header, SCHEDOPTIONS: options = [], ...kept } = tables;
  const projectOf = new Map(rowsOf(tables, 'TASK').map((row) => [row.task_id, row.proj_id]));
  const all: XerTables = {};
  for (const [table, rows] of Object.entries(kept)) {
    const [idField] = Object.keys(rows[0] ?? {});
    const own = rows.map((row) => {
      // Rows that do not name their project get it through their activity, by `task_id` or else by
      // `fk_id`.
      const projectId = row.proj_id || projectOf.get(row.task_id || row.fk_id);
      return projectId ? { ...row, proj_id: projectId } : row;
    });
    // A row that was deleted keeps its values, with an id of its own.
    const gone = own.slice(0, 1).map((row) => ({ ...row, [idField]: '999999', ...deleted }));
    all[table] = [...gone, ...own];
  }
  const [first] = rowsOf(tables, 'PROJECT');
  const project = (id: string, row: XerRow) => ({ ...first, proj_id: id, proj_short_name: id, ...row });
  all.PROJECT = [
    ...all.PROJECT.map((row) => ({ ...row, project_flag: 'Y' })),
    project('900001', { project_flag: 'N' }),
    project('900002', { project_flag: 'Y', orig_proj_id: first.proj_id }),
  ];
  // Options such as sched_retained_logic N and sched_progress_override Y become
  // "(0||Options(sched_retained_logic|N|sched_progress_override|Y)())". The layout row checks that
  // the reader picks by `prop_name`.
  all.PROJPROP = options.flatMap(({ proj_id, schedoptions_id, ...row }) => [
    { proj_id, prop_name: 'layout', prop_value: '(0||Layout()())' },
    { proj_id, prop_name: 'scheduling', prop_value: `(0||Options(${Object.entries(row).flat().join('|')})())` },
  ]);
  const currency = header?.[0]?.currency;
  if (currency) {
    all.CURRTYPE = [
      { curr_id: '1', curr_short_name: currency },
      { curr_id: '2', curr_short_name: 'XXX' },
    ];
  }
  return all;
}

const bytes = /^(clndr_data|task_memo|prop_value)$/;
/**
 * SQLite turns text in a numeric column into a number, so "1250.50" comes back as 1250.5.
 */
const numbers = /(_id|_cnt|_qty|_cost|_num|_pct|_wt|_per_qty\d?|_hr)$/;

function columnType(field: string): string {
  if (bytes.test(field)) return 'blob';
  if (field.endsWith('_date')) return 'datetime';
  return numbers.test(field) ? 'numeric' : 'varchar(255)';
}

function cell(field: string, text = ''): SqlValue {
  if (text === '') return null;
  if (bytes.test(field)) return new TextEncoder().encode(text);
  // XER dates end with the minutes, so "2026-01-31 12:00" is stored as "2026-01-31 12:00:00".
  return field.endsWith('_date') ? `${text}:00` : text;
}
