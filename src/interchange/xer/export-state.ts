import type { Steps } from '../../basics/steps';
import type { Activity } from '../../core/schedule/activity';
import { byId } from '../../core/schedule/lookups';
import type { RegisterRow, Schedule, XerTables } from '../../core/schedule/schedule';
import { rootWbs } from '../../core/schedule/xer-source';
import { readXerScheduleInSteps } from './read-schedule';
import { type XerId, xerIdAllocator } from './row-edits';

/** The lists whose records are asked for by their ids, with the table and the field of these. */
export const tablesOfLists = {
  activities: ['TASK', 'task_id'],
  wbs: ['PROJWBS', 'wbs_id'],
  calendars: ['CALENDAR', 'clndr_id'],
  obs: ['OBS', 'obs_id'],
  roles: ['ROLES', 'role_id'],
  shifts: ['SHIFT', 'shift_id'],
  curves: ['RSRCCURVDATA', 'curv_id'],
  costAccounts: ['ACCOUNT', 'acct_id'],
  resources: ['RSRC', 'rsrc_id'],
  fundingSources: ['FUNDSRC', 'fund_id'],
  assignments: ['TASKRSRC', 'taskrsrc_id'],
  expenses: ['PROJCOST', 'cost_item_id'],
  budgetChanges: ['BUDGCHNG', 'budg_chng_id'],
  funding: ['PROJFUND', 'proj_fund_id'],
} as const;

type WrittenList = keyof typeof tablesOfLists;
export const writtenLists = Object.keys(tablesOfLists) as WrittenList[];

interface Lists extends Schedule {
  expenses?: RegisterRow[] | undefined;
}
type RecordOf<List extends WrittenList> = NonNullable<Lists[List]>[number];

function recordsOf<List extends WrittenList>(work: Pick<XerExport, 'schedule' | 'asRead'>, list: List) {
  const [now, asRead] = [work.schedule, work.asRead].map((schedule): RecordOf<List>[] => {
    const lists: Lists = { ...schedule, expenses: schedule.registers?.expenses };
    return lists[list] ?? [];
  });
  return { now, asRead };
}

/** What the steps of one export share. */
export interface XerExport {
  /** The tables as they will be written. */
  tables: XerTables;
  schedule: Schedule;
  /** The schedule as the tables held it before the export. */
  asRead: Schedule;
  ids: Record<WrittenList, XerId>;
  /** The activities with the ids of their rows, and as they were read. */
  tasks: { id: string; activity: Activity; asRead: Activity | undefined }[];
}

/** Begins to write a schedule into tables that hold its project. */
export function* startXerExport(source: XerTables, schedule: Schedule): Steps<XerExport> {
  const asRead = yield* readXerScheduleInSteps(source, { projectId: schedule.projectId });
  const allocators = writtenLists.map((list) => {
    const [table, idField] = tablesOfLists[list];
    return [list, xerIdAllocator(source, { table, idField, ...recordsOf({ schedule, asRead }, list) })];
  });
  const ids: XerExport['ids'] = Object.fromEntries(allocators);
  const rootId = rootWbs(source, schedule.projectId)?.wbs_id ?? '';
  const readActivities = byId(asRead.activities);
  return {
    tables: { ...source },
    schedule,
    asRead,
    ids: { ...ids, wbs: (id) => ids.wbs(id) || rootId },
    tasks: schedule.activities.map((activity) => ({
      id: ids.activities(activity.id),
      activity,
      asRead: readActivities.get(activity.id),
    })),
  };
}

/** A list of the schedule with where its records stand in the file. */
export function listRows<List extends WrittenList>(work: XerExport, list: List) {
  const [table, idField] = tablesOfLists[list];
  return { table, idField, xerId: work.ids[list], ...recordsOf(work, list) };
}
