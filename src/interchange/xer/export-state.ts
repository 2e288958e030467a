import type { Steps } from '../../basics/steps';
import type { Activity } from '../../core/schedule/activity';
import { byId } from '../../core/schedule/lookups';
import type { Schedule, XerTables } from '../../core/schedule/schedule';
import { readXerScheduleInSteps, rootWbs } from './read-schedule';
import { type Records, type XerId, xerIdAllocator } from './row-edits';

/** The lists whose records are asked for by their ids, with the table and the field of these. */
const tablesOfLists = {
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
} as const;

type ReferredList = keyof typeof tablesOfLists;
export const referredLists = Object.keys(tablesOfLists) as ReferredList[];
type RecordOf<List extends ReferredList> = NonNullable<Schedule[List]>[number];

/** What the steps of one export share. */
export interface XerExport {
  /** The tables as they will be written. */
  tables: XerTables;
  schedule: Schedule;
  /** The schedule as the tables held it before the export. */
  asRead: Schedule;
  ids: Record<ReferredList, XerId>;
  /** The activities with the ids of their rows, and as they were read. */
  tasks: { id: string; activity: Activity; asRead: Activity | undefined }[];
}

/** Begins to write a schedule into tables that hold its project. */
export function* startXerExport(source: XerTables, schedule: Schedule): Steps<XerExport> {
  const asRead = yield* readXerScheduleInSteps(source, { projectId: schedule.projectId });
  const allocators = referredLists.map((list) => {
    const [table, idField] = tablesOfLists[list];
    const records = { now: schedule[list] ?? [], asRead: asRead[list] ?? [] };
    return [list, xerIdAllocator(source, { table, idField, ...records })];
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
export function listRows<List extends ReferredList>({ schedule, asRead, ids }: XerExport, list: List) {
  const [table, idField] = tablesOfLists[list];
  const records: Records<RecordOf<List>> = { now: schedule[list] ?? [], asRead: asRead[list] ?? [] };
  return { table, idField, xerId: ids[list], ...records };
}
