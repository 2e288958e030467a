import type { XerRow, XerTables } from '../../../src/core/schedule/schedule';
import type { P6ProjectRow } from '../../../src/interchange/team/connections';
import { namedIds } from '../../../src/interchange/xer/rows';
import { headerRow, headerTable } from '../../../src/interchange/xer/tables';
import { P6Failure } from '../failure';
import { projectRow } from '../source';
import type { P6Tables } from './tables';

/** The table of projects also holds the nodes of the EPS, and the baselines. */
const isProject = "project_flag = 'Y' and orig_proj_id is null";

/** Makes sure that this is the database of a P6, and that the user may read it. */
export async function expectP6Tables(p6: P6Tables): Promise<void> {
  const missing: string[] = [];
  for (const table of ['PROJECT', 'PROJWBS', 'CALENDAR', 'TASK', 'TASKPRED', 'TASKRSRC', 'RSRC']) {
    if (!(await p6.has(table))) missing.push(table);
  }
  if (missing.length === 0) return;
  throw new P6Failure(
    `This database lacks tables of P6, or does not show them: ${missing.join(', ')}.`,
    'Check that it is the right database and schema. The user needs the right to SELECT from all tables of P6.',
  );
}

export async function listProjects(p6: P6Tables): Promise<P6ProjectRow[]> {
  const projects = await p6.rows('PROJECT', isProject, {}, ['proj_id', 'proj_short_name', 'last_recalc_date']);
  const roots = await p6.rows('PROJWBS', "proj_node_flag = 'Y'", {}, ['proj_id', 'wbs_name']);
  const names = new Map(roots.map((row) => [row.proj_id, row.wbs_name]));
  return projects.map((row) =>
    projectRow(row.proj_id, row.proj_short_name, names.get(row.proj_id) ?? '', row.last_recalc_date),
  );
}

/** The tables whose rows name their project. */
const tablesOfProject =
  'PROJWBS PROJPCAT PROJFUND PROJCOST BUDGCHNG WBSBUDG ACTVTYPE TASK TASKPRED TASKRSRC TASKPROC TASKMEMO TASKACTV UDFVALUE';

/** The tables of which only those rows are read that others name, by this field. Each stands after the ones that do. */
const referredTables = {
  rsrc_id: 'RSRC RSRCRATE RSRCROLE RSRCRCAT',
  role_id: 'ROLES ROLERATE',
  shift_id: 'SHIFT SHIFTPER',
  unit_id: 'UMEASURE',
  curv_id: 'RSRCCURVDATA',
  clndr_id: 'CALENDAR',
  obs_id: 'OBS',
  acct_id: 'ACCOUNT',
  cost_type_id: 'COSTTYPE',
  fund_id: 'FUNDSRC',
  memo_type_id: 'MEMOTYPE',
  udf_type_id: 'UDFTYPE',
  actv_code_type_id: 'ACTVTYPE ACTVCODE',
  proj_catg_type_id: 'PCATTYPE PCATVAL',
  rsrc_catg_type_id: 'RCATTYPE RCATVAL',
};

/** The tables in the order of the files that P6 writes, in case that the project goes back to P6 as one. */
const fileOrder = `CURRTYPE MEMOTYPE OBS PCATTYPE RCATTYPE RSRCCURVDATA SHIFT UDFTYPE UMEASURE ACCOUNT COSTTYPE FUNDSRC
  PCATVAL RCATVAL ROLES SHIFTPER PROJECT ROLERATE CALENDAR PROJFUND PROJPCAT SCHEDOPTIONS PROJWBS RSRC ACTVTYPE BUDGCHNG
  RSRCRATE RSRCRCAT RSRCROLE TASK WBSBUDG ACTVCODE PROJCOST TASKMEMO TASKPRED TASKPROC TASKRSRC TASKACTV UDFVALUE`;

/** A project with all that belongs to it, as the tables of an XER file that P6 writes of it. */
export async function readProject(p6: P6Tables, projectId: string): Promise<XerTables> {
  const values = { project: projectId };
  const ofProject = 'proj_id = :project';
  const project = await p6.rows('PROJECT', `${isProject} and ${ofProject}`, values);
  if (project.length === 0) throw new P6Failure('This project is no longer in P6.', 'List its projects again.');

  const tables: XerTables = Object.fromEntries(fileOrder.split(/\s+/).map((table) => [table, []]));
  tables.PROJECT = project;
  for (const table of tablesOfProject.split(' ')) tables[table] = await p6.rows(table, ofProject, values);
  await addFarEnds(p6, tables);
  // Of the calendars of resources, of which there may be thousands, only those in use follow below.
  tables.CALENDAR = await p6.rows('CALENDAR', `${ofProject} or (proj_id is null and clndr_type = 'CA_Base')`, values);
  for (const [field, names] of Object.entries(referredTables)) {
    for (const table of names.split(' ')) await addReferred(p6, tables, table, field);
  }

  const [options] = await p6.rows('PROJPROP', `${ofProject} and prop_name = 'scheduling'`, values);
  if (options) {
    tables.SCHEDOPTIONS = [{ schedoptions_id: '1', proj_id: projectId, ...propertiesIn(options.prop_value) }];
  }
  // Costs are kept in one currency, the first; the others are only for looking at them.
  tables.CURRTYPE = await p6.rows('CURRTYPE', 'curr_id = 1');
  tables[headerTable] = [headerRow(tables.CURRTYPE[0]?.curr_short_name ?? '')];
  return tables;
}

/** Adds the activities of other projects from which links lead into this one, with what there is of these projects. */
async function addFarEnds(p6: P6Tables, tables: XerTables): Promise<void> {
  const own = new Set(tables.PROJECT);
  await addReferred(p6, tables, 'TASK', 'task_id');
  await addReferred(p6, tables, 'PROJECT', 'proj_id');
  for (const { proj_id: project } of tables.PROJECT.filter((row) => !own.has(row)))
    tables.PROJWBS.push(...(await p6.rows('PROJWBS', 'proj_id = :project', { project })));
}

/** Databases take only so many parameters at once. */
const idsAtOnce = 500;

/** Adds the rows of a table that others name, with their parents. */
async function addReferred(p6: P6Tables, tables: XerTables, table: string, field: string): Promise<void> {
  const rows = tables[table];
  const seen = new Set(['', ...rows.map((row) => row[field])]);
  for (;;) {
    const wanted = [...namedIds(tables, field)].filter((id) => !seen.has(id));
    if (wanted.length === 0) break;
    for (let from = 0; from < wanted.length; from += idsAtOnce) {
      const values = Object.fromEntries(wanted.slice(from, from + idsAtOnce).map((id, index) => [`id${index}`, id]));
      const marks = Object.keys(values).map((name) => `:${name}`);
      for (const row of await p6.rows(table, `${field} in (${marks.join(', ')})`, values)) rows.push(row);
    }
    for (const id of wanted) seen.add(id);
  }
  rows.sort((a, b) => Number(a[field]) - Number(b[field]));
}

/** The names and values in the nested text that P6 keeps options in: "(0||Options(name|value|name|value)())". */
function propertiesIn(text: string): XerRow {
  return Object.fromEntries(
    [...text.matchAll(/(?<=[(|])([a-z_]+)\|([^|()]*)/g)].map(([, name, value]) => [name, value]),
  );
}
