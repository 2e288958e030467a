import { remembered } from '../../basics/remembered';
import type { Activity } from './activity';
import type { EarlierExport, Schedule, XerRow, XerTables } from './schedule';

/** The tables of files of P6. They are larger than all the rest of a project, and no edit changes them. */
export interface FileTables {
  sourceXer?: XerTables;
  sentXer?: XerTables;
  sentBefore?: EarlierExport;
}

/** Those of its exports, which belong together. */
export type SentTables = Pick<Schedule, 'sentXer' | 'sentBefore'>;

export function fileTablesOf({ sourceXer, sentXer, sentBefore }: Pick<Schedule, keyof FileTables>): FileTables {
  return { ...(sourceXer && { sourceXer }), ...(sentXer && { sentXer }), ...(sentBefore && { sentBefore }) };
}

/** A project without them, as it travels and is compared. */
export function withoutFileTables(schedule: Schedule): Schedule {
  const { sourceXer: _came, sentXer: _sent, sentBefore: _earlier, ...others } = schedule;
  return others;
}

/** What tells which file of P6 a project came with. */
type Imported = Partial<Pick<Schedule, 'sourceXer' | 'projectId'>>;

/** The tables that a schedule can be written back into: those it came with, while they hold its project. */
export function xerSourceOf({ sourceXer, projectId }: Imported): XerTables | null {
  return sourceXer?.PROJECT?.some((row) => (row.proj_id ?? '') === projectId) ? sourceXer : null;
}

/** The rows of a table; none when the file has no such table. */
export function rowsOf(tables: XerTables, table: string): XerRow[] {
  return Object.hasOwn(tables, table) ? tables[table] : [];
}

/** The Project ID in a row of the table of projects. */
export function projectCodeIn(row: XerRow): string {
  return row.proj_short_name ?? row.proj_id ?? '';
}

/** The row that stands for the project itself in its WBS, and has its name. */
export function rootWbs(tables: XerTables, projectId: string): XerRow | undefined {
  return rootWbsRows(tables).get(projectId);
}

/** The root of each project's WBS; of several, the first. */
const rootWbsRows = remembered((tables: XerTables) => {
  const roots = rowsOf(tables, 'PROJWBS').filter((row) => row.proj_node_flag === 'Y');
  return new Map(roots.reverse().map((row) => [row.proj_id, row]));
});

const codesIn = remembered(
  (tables: XerTables): ReadonlyMap<string, string> =>
    new Map((tables.TASK ?? []).map(({ task_id, task_code }) => [task_id, task_code])),
);

/** The Activity ID that the file of a project has for an activity; none for one that was added here. */
export function codeInSource(project: Imported, activityId: string): string | undefined {
  const source = xerSourceOf(project);
  return source ? codesIn(source).get(activityId) : undefined;
}

export type CodeOf = (activity: Activity) => string | undefined;

export const codeHere: CodeOf = ({ code }) => code;

/**
 * Tells what the files that a project is updated from call its activities: P6 may know them by other Activity IDs than they
 * have here. One that was added here has its own, if no other has that there.
 */
export const codeInFiles = remembered((schedule: Schedule): CodeOf => {
  const source = xerSourceOf(schedule);
  if (!source) return codeHere;
  const codes = codesIn(source);
  if (schedule.activities.every(({ id, code }) => (codes.get(id) ?? code) === code)) return codeHere;
  const taken = new Set(codes.values());
  return ({ id, code }) => codes.get(id) ?? (taken.has(code) ? undefined : code);
});

/** The activities of a project by what its files call them. */
export const byCodeInFiles = remembered((schedule: Schedule): ReadonlyMap<string | undefined, Activity> => {
  const codeOf = codeInFiles(schedule);
  const activities = new Map(schedule.activities.map((activity) => [codeOf(activity), activity]));
  activities.delete(undefined);
  return activities;
});
