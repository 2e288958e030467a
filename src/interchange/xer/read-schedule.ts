/*
 * Turns the tables of an XER file into a schedule. Bytes are decoded and parsed into tables by
 * openXerFileInSteps, which refuses a file without a project or without its end; from these tables
 * a caller can list the projects, get one proposed, and have one read by readXerScheduleInSteps.
 * The generators do the work, and the plain functions beside them run the same generators to their
 * end through resultOf. The tables are handed on to each reader and end up in the schedule itself,
 * so both share them.
 */
import { resultOf, type Steps, stages } from '../../basics/steps';
import type { WorkCalendar } from '../../core/calendar/calendar';
import { byId } from '../../core/schedule/lookups';
import type { Schedule, WbsNode, XerRow, XerTables } from '../../core/schedule/schedule';
import { projectCodeIn, rootWbs, rowsOf } from '../../core/schedule/xer-source';
import { compact, decoded, nonEmpty, nonZero } from '../values';
import { readCalendars } from './calendars';
import { codeNames } from './code-names';
import { activityCodeTables, wbsStatuses } from './codes';
import {
  criticalTest,
  readActivities,
  readRelationships,
  readUserFieldDefinitions,
  readXerCodeTypes,
} from './read-activities';
import {
  readBudgetChanges,
  readCostAccounts,
  readExpenseCategories,
  readExpenses,
  readFunding,
  readFundingSources,
  readObs,
  readSpendingPlan,
} from './read-costs';
import {
  readAssignments,
  readCurves,
  readProjectCodes,
  readResourceCodeTypes,
  readResources,
  readRoles,
  readShifts,
} from './read-resources';
import { identified, numberOf, parseXerDate, parseXerNumber } from './rows';
import { readScheduleOptions } from './schedule-options';
import { decodeXerBytesInSteps, hasXerEnd, headerTable, parseXerTables, parseXerTablesInSteps } from './tables';

export interface XerProjectEntry {
  /**
   * This is the value that XerReadOptions takes as projectId.
   */
  id: string;
  code: string;
  name: string;
}

interface XerReadOptions {
  /** The project to read; without one, the first of the file. */
  projectId?: string;
}

/** A file that holds no schedule to read; the message is for the planner. */
export class XerError extends Error {}

/**
 * Both openXerFileInSteps and readXerScheduleInSteps throw this, since readXerText brings tables
 * to the latter without the former.
 */
const noProject = 'No PROJECT table found. Is this a P6 XER export?';

/** The tables of an XER file. Throws when it holds no project, or when it was cut off and so holds half of one. */
export function openXerFile(bytes: Uint8Array): XerTables {
  return resultOf(openXerFileInSteps(bytes));
}

/** The same in short steps. */
export function* openXerFileInSteps(bytes: Uint8Array): Steps<XerTables> {
  const [decoding, parsing] = stages([1, 3]);
  const parts = yield* decoding(decodeXerBytesInSteps(bytes));
  const tables = yield* parsing(parseXerTablesInSteps(parts));
  // Tested before the end of the file is, so that a file of another kind is told that it has no
  // project, not that it was cut off.
  if (rowsOf(tables, 'PROJECT').length === 0) throw new XerError(noProject);
  // The search runs from the last part backwards, as the end mark is expected there. Parts that
  // follow the mark without holding one do not matter.
  if (!parts.findLast(hasXerEnd)) {
    throw new XerError('The file ends too early, so a part of it is missing. Export or copy it again.');
  }
  return tables;
}

/** The projects of a file, in its order. */
export function listXerProjects(tables: XerTables): XerProjectEntry[] {
  return rowsOf(tables, 'PROJECT').map((row) => {
    const code = projectCodeIn(row);
    // The name is taken from the root WBS row. The code stands in for it when there is no such row
    // or the row has no such field.
    return { id: row.proj_id ?? '', code, name: rootWbs(tables, row.proj_id)?.wbs_name ?? code };
  });
}

/**
 * The place among the projects of the one that a file is most likely about. Files also hold empty projects, and such
 * that were not exported themselves and are only the far end of some links.
 */
export function proposedXerProject(tables: XerTables): number {
  // Gathered once, so that the activities are not gone through again for each project.
  const withActivities = new Set(rowsOf(tables, 'TASK').map((row) => row.proj_id));
  const projects = rowsOf(tables, 'PROJECT');
  const filled = projects.filter((row) => withActivities.has(row.proj_id));
  // An exported project with activities wins, then the first with activities, then the first of
  // all. With A exported but empty, B filled but not exported, and C both, the result is 2;
  // without C it is 1. With no projects at all it is -1.
  return projects.indexOf(filled.find((row) => row.export_flag === 'Y') ?? filled[0] ?? projects[0]);
}

/** One project of the tables as a schedule, which keeps all of them for writing it back. */
export function readXerSchedule(tables: XerTables, options?: XerReadOptions): Schedule {
  return resultOf(readXerScheduleInSteps(tables, options));
}

/** The same in short steps. */
export function* readXerScheduleInSteps(
  tables: XerTables,
  { projectId: wanted }: XerReadOptions = {},
): Steps<Schedule> {
  const projects = rowsOf(tables, 'PROJECT');
  if (projects.length === 0) throw new XerError(noProject);
  // An empty id counts as none and gives the first project, while an id that is not in the file is
  // an error and never falls back to another project.
  const project = wanted ? projects.find((row) => row.proj_id === wanted) : projects[0];
  if (!project) throw new XerError(`Project ${wanted} not found in XER`);
  const projectId = project.proj_id ?? '';
  const root = rootWbs(tables, projectId);

  const [ofActivities, ofLinks, ofAssignments] = stages([2, 1, 1]);
  // The WBS and the calendars are read first, because the readers of activities, resources, budget
  // changes and the spending plan are given the sets of their ids. The root is not among the WBS
  // ids.
  const wbs = readWbs(tables, projectId, root);
  const wbsIds = new Set(wbs.map((node) => node.id));
  const calendars = readCalendars(tables, projectId);
  const calendarIds = new Set(calendars.map((calendar) => calendar.id));
  const activityCodes = codeNames(tables, activityCodeTables, projectId);
  const activities = yield* ofActivities(
    readActivities(tables, { projectId, wbsIds, calendarIds, codeNames: activityCodes }),
  );
  const { relationships, externalRelationships } = yield* ofLinks(readRelationships(tables, { projectId, activities }));
  const scheduleOptions = readScheduleOptions(tables, project);
  // The test takes the options and the relationships, so it can be made only after both are read.
  // The flag is then set on the activity objects that readActivities made, before the assignments
  // are read from them.
  const isCritical = criticalTest(scheduleOptions, relationships);
  for (const activity of activities) activity.critical = isCritical(activity);
  const resources = readResources(tables, calendarIds);
  const roles = readRoles(tables);
  const curves = readCurves(tables);
  const costAccounts = readCostAccounts(tables);
  // This needs the activities, resources, roles, curves and cost accounts, so it has to stay below
  // all of them.
  const assignments = yield* ofAssignments(
    readAssignments(tables, { activities, resources, roles, curves, costAccounts }),
  );
  const expenses = readExpenses(tables, projectId, byId(activities));
  const projectCodes = readProjectCodes(tables, projectId);
  // Each topic is kept once, however many activities have notes on it. The names are sorted below,
  // so their order does not hang on that of the activities.
  const topics = new Set<string>();
  for (const { notebook } of activities) if (notebook) for (const topic of Object.keys(notebook)) topics.add(topic);

  // The data date is the last recalculation date, and next_data_date counts only where that gives
  // none. What the root row tells, such as name, status and budget, goes to the project, because
  // the root is not in the WBS list.
  return compact<Schedule>({
    projectId,
    projectCode: projectCodeIn(project),
    projectName: root?.wbs_name ?? projectCodeIn(project),
    strategicPriority: nonZero(parseXerNumber(project.strgy_priority_num)),
    dataDate: parseXerDate(project.last_recalc_date) ?? parseXerDate(project.next_data_date),
    activities,
    wbs,
    relationships,
    externalRelationships: nonEmpty(externalRelationships),
    calendars,
    defaultCalendarId: defaultCalendarId(tables, project, calendars),
    resources,
    assignments,
    roles: nonEmpty(roles),
    shifts: nonEmpty(readShifts(tables)),
    curves: nonEmpty(curves),
    costAccounts: nonEmpty(costAccounts),
    obs: nonEmpty(readObs(tables)),
    expenseCategories: nonEmpty(readExpenseCategories(tables)),
    registers: expenses.length > 0 ? { expenses } : undefined,
    resourceCodeTypes: nonEmpty(readResourceCodeTypes(tables)),
    codeTypes: nonEmpty(readXerCodeTypes(tables, projectId, activityCodes)),
    notebookTopics: nonEmpty([...topics].sort()),
    udfDefs: nonEmpty(readUserFieldDefinitions(tables)),
    plannedStart: parseXerDate(project.plan_start_date) ?? undefined,
    mustFinishBy: parseXerDate(project.plan_end_date) ?? undefined,
    anticipatedStart: parseXerDate(project.anticip_start_date) ?? undefined,
    anticipatedFinish: parseXerDate(project.anticip_end_date) ?? undefined,
    projectCodeTypes: nonEmpty(projectCodes.types),
    projectCodes: projectCodes.codes.size > 0 ? Object.fromEntries(projectCodes.codes) : undefined,
    projectStatus: statusOf(root),
    obsId: root?.obs_id || undefined,
    originalBudget: nonZero(parseXerNumber(root?.orig_cost)),
    currencyCode: rowsOf(tables, headerTable)[0]?.currency || undefined,
    budgetChanges: nonEmpty(readBudgetChanges(tables, projectId, wbsIds)),
    fundingSources: nonEmpty(readFundingSources(tables)),
    funding: nonEmpty(readFunding(tables, projectId)),
    spendingPlan: nonEmpty(readSpendingPlan(tables, projectId, wbsIds)),
    scheduleOptions,
    sourceXer: tables,
    sourceFormat: 'xer',
  });
}

/** The schedule of an XER text: the project that the options name, or its first. */
export function readXerText(text: string, options?: XerReadOptions): Schedule {
  return readXerSchedule(parseXerTables(text), options);
}

function readWbs(tables: XerTables, projectId: string, root: XerRow | undefined): WbsNode[] {
  // The root stands for the project itself and is left out. When there is no root, no row is
  // dropped for it.
  const rows = rowsOf(tables, 'PROJWBS').filter((row) => row.proj_id === projectId && row.wbs_id !== root?.wbs_id);
  const nodes = identified(rows, 'wbs_id');
  // The ids are gathered before the nodes are made, so a child may come before its parent in the
  // table. A parent that is not among them becomes null: with root 1, element 2 below it and
  // element 3 below 2, element 2 gets null and element 3 gets 2.
  const ids = new Set(nodes.map((row) => row.wbs_id));
  return nodes.map((row) =>
    compact<WbsNode>({
      id: row.wbs_id,
      parentId: ids.has(row.parent_wbs_id) ? row.parent_wbs_id : null,
      code: row.wbs_short_name ?? '',
      name: row.wbs_name ?? '',
      seq: numberOf(row, 'seq_num'),
      obsId: row.obs_id || undefined,
      originalBudget: nonZero(parseXerNumber(row.orig_cost)),
      status: statusOf(row),
      anticipatedStart: parseXerDate(row.anticip_start_date) ?? undefined,
      anticipatedFinish: parseXerDate(row.anticip_end_date) ?? undefined,
    }),
  );
}

/** Projects and elements are active unless they have another status. */
function statusOf(row: XerRow | undefined): WbsNode['status'] {
  const status = decoded(wbsStatuses, row?.status_code);
  // Active is expressed by leaving the status out, for WBS nodes and for the project alike. A
  // project without a root row has no status code to decode.
  return status === 'active' ? undefined : status;
}

/**
 * The result is an id from the calendars that were read, or null when there are none. If the
 * project names 7 but only 3 and 5 were read, the answer is 5 when its row is marked as default,
 * and otherwise 3, the first in the list.
 */
function defaultCalendarId(tables: XerTables, project: XerRow, calendars: readonly WorkCalendar[]): string | null {
  const ids = new Set(calendars.map((calendar) => calendar.id));
  if (ids.has(project.clndr_id)) return project.clndr_id;
  // A marked calendar counts only if it was read too, so the search goes on past marked rows that
  // are not in the schedule.
  const marked = rowsOf(tables, 'CALENDAR').find((row) => row.default_flag === 'Y' && ids.has(row.clndr_id));
  return marked?.clndr_id ?? calendars[0]?.id ?? null;
}
