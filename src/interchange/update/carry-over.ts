import { mapActivities, withPatch } from '../../core/edits/change-activities';
import { withRowIds } from '../../core/portfolio/merge';
import { byId } from '../../core/schedule/lookups';
import type { Schedule, StoredBaseline, UdfDefinition } from '../../core/schedule/schedule';
import { compact, nonEmpty } from '../values';
import { readExpenses } from '../xer/read-costs';
import { readXerSchedule } from '../xer/read-schedule';
import { rowsOf } from '../xer/rows';
import { xerSourceOf } from '../xer/write-schedule';
import { counterparts, goByUid } from './counterparts';
import { type OlderIssue, withEntered } from './entered';
import { withEnteredWork } from './entered-work';
import { joinRecords, type Rename, type Renames } from './renames';

/**
 * A newer issue of a schedule with all that the open project has and the file lacks: baselines, registers, stored
 * periods, options and so on. What these say of an activity goes to the same activity in the file.
 */
export function withCarriedOver(open: Schedule, imported: Schedule): Schedule {
  const { to, dictionaries } = joinRecords(open, imported);
  const { sourceXer, sourceFormat, p6Source, ...own } = repointed(open, imported, to);
  if (imported.sourceFormat === 'mspdi') {
    // Such a file always tells these; it is the usual choice that leaves them absent.
    if (own.scheduleFrom === 'finish') delete own.mustFinishBy;
    delete own.scheduleFrom;
    delete own.newTaskMode;
  }
  const older = olderIssue(open, imported, to);
  const updated = compact<Schedule>({
    ...own,
    ...imported,
    ...dictionaries,
    ...withEntered({ own, older, imported, to }),
    scheduleOptions:
      own.scheduleOptions || imported.scheduleOptions
        ? { ...own.scheduleOptions, ...imported.scheduleOptions }
        : undefined,
    baselines: united(own.baselines, imported.baselines, ({ id }) => id),
    notebookTopics: united(own.notebookTopics, imported.notebookTopics, (topic) => topic),
    udfDefs: united(own.udfDefs, imported.udfDefs, ({ name }) => name, withComputation),
  });
  const whole = withEnteredWork(updated, { open, imported, older: older?.records, to });
  return withAssignedBaseline(whole, open);
}

/**
 * Null when the imported schedule is no XER file: a connection to P6 reads less than that holds, and what it leaves out was
 * not removed. Of a project that came from elsewhere, P6 knew nothing.
 */
function olderIssue(open: Schedule, imported: Schedule, to: Renames): OlderIssue | null {
  if (imported.sourceFormat !== 'xer') return null;
  const source = xerSourceOf(open);
  if (!source) return { records: {}, accountOf: () => undefined };
  const { projectId, activities } = open;
  // Reading the activities takes longest, and they are not asked for.
  const records = readXerSchedule({ ...source, TASK: [] }, { projectId });
  const expenses = readExpenses(source, projectId, new Set(activities.map(({ id }) => id)));
  const accounts = new Map(rowsOf(source, 'TASKRSRC').map((row) => [row.taskrsrc_id, row.acct_id || undefined]));
  return {
    records: repointed({ ...records, registers: compact({ expenses: nonEmpty(expenses) }) }, imported, to),
    accountOf: (id) => accounts.get(id),
  };
}

/** A schedule with the ids of the imported one in all that may be carried over, but for the ids of its WBS itself. */
function repointed(schedule: Schedule, imported: Schedule, to: Renames): Schedule {
  const { wbs, obsId, registers, periods, scheduleOptions, levelingOptions, projectDefaults } = schedule;
  const inWbs = <Entry extends { wbsId: string | null }>(entries: Entry[] | undefined) =>
    entries?.map((entry) => ({ ...entry, wbsId: to.wbs(entry.wbsId) ?? null }));
  const floatPaths = scheduleOptions?.floatPaths;
  const endActivityId = to.activity(floatPaths?.endActivityId);
  return compact<Schedule>({
    ...schedule,
    wbs: wbs.map((element) => (element.obsId ? { ...element, obsId: to.obs(element.obsId) ?? null } : element)),
    obsId: to.obs(obsId) ?? obsId,
    registers:
      registers &&
      Object.fromEntries(
        Object.entries(registers).map(([kind, rows]) => [
          kind,
          rows.map((row) => withRowIds(row, row.id, to.activity, to.wbs)),
        ]),
      ),
    baselines: goByUid(schedule, imported) ? underNewCodes(schedule, imported, to.activity) : schedule.baselines,
    periods: periods?.map((period) => ({ ...period, actuals: rekeyed(period.actuals, to.activity) })),
    budgetChanges: inWbs(schedule.budgetChanges),
    funding: inWbs(schedule.funding)?.map((entry) => ({
      ...entry,
      sourceId: to.fundingSource(entry.sourceId) ?? entry.sourceId,
    })),
    spendingPlan: inWbs(schedule.spendingPlan),
    externalRelationships: schedule.externalRelationships?.flatMap((link) => {
      const successorId = to.activity(link.successorId);
      return successorId ? { ...link, successorId } : [];
    }),
    scheduleOptions: floatPaths?.endActivityId
      ? { ...scheduleOptions, floatPaths: endActivityId ? { ...floatPaths, endActivityId } : null }
      : scheduleOptions,
    levelingOptions: levelingOptions?.resourceIds
      ? { ...levelingOptions, resourceIds: levelingOptions.resourceIds.flatMap((id) => to.resource(id) ?? []) }
      : levelingOptions,
    projectDefaults: projectDefaults?.calendarId
      ? { ...projectDefaults, calendarId: to.calendar(projectDefaults.calendarId) ?? null }
      : projectDefaults,
    defaultCostAccountId: to.costAccount(schedule.defaultCostAccountId),
  });
}

/** Stored baselines keep dates by Activity ID, and so have to follow where these are row numbers. */
function underNewCodes(open: Schedule, imported: Schedule, newId: Rename): StoredBaseline[] | undefined {
  const codes = new Map(
    open.activities.map(({ id, code }) => [code, byId(imported.activities).get(newId(id) ?? '')?.code]),
  );
  return open.baselines?.map((baseline) => ({
    ...baseline,
    dates: rekeyed(baseline.dates, (code) => codes.get(code)),
  }));
}

function rekeyed<Value>(
  record: Record<string, Value>,
  newKey: (key: string) => string | undefined,
): Record<string, Value> {
  const entries = Object.entries(record).map(([key, value]) => [newKey(key), value] as const);
  return Object.fromEntries(entries.filter(([key]) => key !== undefined));
}

/** The records of the file, then those that only the project has. */
function united<Item>(
  own: Item[] | undefined,
  imported: Item[] | undefined,
  keyOf: (record: Item) => string,
  combine = (_older: Item, newer: Item) => newer,
): Item[] | undefined {
  if (!own || !imported) return own ?? imported;
  const older = new Map(own.map((record) => [keyOf(record), record]));
  const keys = new Set(imported.map(keyOf));
  const combined = imported.map((record) => combine(older.get(keyOf(record)) ?? record, record));
  return [...combined, ...own.filter((record) => !keys.has(keyOf(record)))];
}

/** A file holds the values of a user field, but not how they are worked out. */
function withComputation({ formula, indicatorRule }: UdfDefinition, newer: UdfDefinition): UdfDefinition {
  return compact<UdfDefinition>({ ...newer, formula, indicatorRule });
}

/** A baseline that the planner assigned stays in force, instead of giving way to the planned dates of the file. */
function withAssignedBaseline(updated: Schedule, open: Schedule): Schedule {
  if (!open.baselineInfo) return updated;
  const earlier = counterparts(updated, open);
  const schedule = mapActivities(updated, (activity) => {
    const { baselineStart = null, baselineFinish = null } = earlier.get(activity.id) ?? {};
    return withPatch(activity, { baselineStart, baselineFinish });
  });
  const missing = schedule.activities.filter((one) => one.baselineStart === null && one.baselineFinish === null).length;
  return {
    ...schedule,
    baselineInfo: { ...open.baselineInfo, matched: schedule.activities.length - missing, missing },
  };
}
