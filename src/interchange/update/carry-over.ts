import { mapActivities, withPatch } from '../../core/edits/change-activities';
import { freeId } from '../../core/portfolio/members';
import { withRowIds } from '../../core/portfolio/merge';
import { byId, wbsPaths } from '../../core/schedule/lookups';
import type { FundingEntry, RegisterRow, Schedule, StoredBaseline, UdfDefinition } from '../../core/schedule/schedule';
import { compact, nonEmpty } from '../values';
import { projectRows } from '../xer/read-costs';
import { counterparts, goByUid } from './counterparts';

/** Gives the id that a record of the open schedule has in the imported one; undefined when it is not there. */
type Rename = (id: string | null | undefined) => string | undefined;

interface Renames {
  activity: Rename;
  wbs: Rename;
  calendar: Rename;
  resource: Rename;
  costAccount: Rename;
  fundingSource: (id: string) => string;
}

/**
 * A newer issue of a schedule with all that the open project has and the file lacks: baselines, registers, stored
 * periods, options and so on. What these say of an activity goes to the same activity in the file.
 */
export function withCarriedOver(open: Schedule, imported: Schedule): Schedule {
  const { sourceXer, sourceFormat, p6Source, ...own } = repointed(
    imported.sourceFormat === 'xer' ? withoutWhatXerGave(open) : open,
    imported,
  );
  if (imported.sourceFormat === 'mspdi') {
    // Such a file always tells these; it is the usual choice that leaves them absent.
    if (own.scheduleFrom === 'finish') delete own.mustFinishBy;
    delete own.scheduleFrom;
    delete own.newTaskMode;
  }
  const updated = compact<Schedule>({
    ...own,
    ...imported,
    registers: combinedRegisters(own, imported),
    scheduleOptions:
      own.scheduleOptions || imported.scheduleOptions
        ? { ...own.scheduleOptions, ...imported.scheduleOptions }
        : undefined,
    baselines: united(own.baselines, imported.baselines, ({ id }) => id),
    udfDefs: united(own.udfDefs, imported.udfDefs, ({ name }) => name, withComputation),
    fundingSources: united(own.fundingSources, imported.fundingSources, ({ id }) => id),
    funding: imported.funding ? [...imported.funding, ...wbsFunding(own)] : own.funding,
  });
  return withAssignedBaseline(updated, open);
}

/**
 * The open schedule without what its XER file had and a newer one may have no more. Where the older file had nothing
 * of a kind, what is there was entered here: the newer file has not emptied it, but never knew of it.
 */
function withoutWhatXerGave(open: Schedule): Schedule {
  const { sourceXer, projectId } = open;
  if (!sourceXer) return open;
  const had = (table: string, field?: string) =>
    projectRows(sourceXer, table, projectId).some((row) => !field || row[field]);
  const expenses = nonEmpty(projectExpenses(open));
  return compact<Schedule>({
    ...open,
    mustFinishBy: had('PROJECT', 'plan_end_date') ? undefined : open.mustFinishBy,
    budgetChanges: had('BUDGCHNG') ? undefined : open.budgetChanges,
    funding: had('PROJFUND') ? nonEmpty(wbsFunding(open)) : open.funding,
    spendingPlan: had('WBSBUDG') ? undefined : open.spendingPlan,
    projectCodes: had('PROJPCAT') ? undefined : open.projectCodes,
    registers: had('PROJCOST') ? compact({ ...open.registers, expenses }) : open.registers,
  });
}

/** A file has the funding of the whole project only. */
function wbsFunding({ funding = [] }: Schedule): FundingEntry[] {
  return funding.filter(({ wbsId }) => wbsId);
}

/** A file has the expenses of activities only. */
function projectExpenses({ registers }: Schedule): RegisterRow[] {
  return (registers?.expenses ?? []).filter(({ activityId }) => activityId === null);
}

function combinedRegisters(own: Schedule, { registers }: Schedule): Schedule['registers'] {
  const expenses = registers?.expenses && [...registers.expenses, ...projectExpenses(own)];
  return own.registers || registers ? { ...own.registers, ...registers, ...(expenses && { expenses }) } : undefined;
}

/** The open schedule with the ids of the imported one in all that may be carried over. */
function repointed(open: Schedule, imported: Schedule): Schedule {
  const { registers, periods, scheduleOptions, levelingOptions, projectDefaults } = open;
  const to = renames(open, imported);
  const inWbs = <Entry extends { wbsId: string | null }>(entries: Entry[] | undefined) =>
    entries?.map((entry) => ({ ...entry, wbsId: to.wbs(entry.wbsId) ?? null }));
  const floatPaths = scheduleOptions?.floatPaths;
  const endActivityId = to.activity(floatPaths?.endActivityId);
  return compact<Schedule>({
    ...open,
    registers:
      registers &&
      Object.fromEntries(
        Object.entries(registers).map(([kind, rows]) => [
          kind,
          rows.map((row) => withRowIds(row, row.id, to.activity, to.wbs)),
        ]),
      ),
    baselines: goByUid(open, imported) ? underNewCodes(open, imported, to.activity) : open.baselines,
    periods: periods?.map((period) => ({ ...period, actuals: rekeyed(period.actuals, to.activity) })),
    budgetChanges: inWbs(open.budgetChanges),
    fundingSources: open.fundingSources?.map((source) => ({
      ...source,
      id: to.fundingSource(source.id),
      parentId: source.parentId && to.fundingSource(source.parentId),
    })),
    funding: inWbs(open.funding)?.map((entry) => ({ ...entry, sourceId: to.fundingSource(entry.sourceId) })),
    spendingPlan: inWbs(open.spendingPlan),
    externalRelationships: open.externalRelationships?.flatMap((link) => {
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
    defaultCostAccountId: to.costAccount(open.defaultCostAccountId),
  });
}

/** Another database numbers the same records differently, so they are known by what planners call them. */
function renames(open: Schedule, imported: Schedule): Renames {
  const activities = counterparts(open, imported);
  const byPath = namesakes(open.wbs, imported.wbs, ({ id }, wbs) => wbsPaths(wbs).get(id));
  const sameNode: Rename = (id) => byId(imported.wbs).get(id ?? '')?.id;
  const isSameSource = open.projectId === imported.projectId;
  const fundingSources = fundingSourceIds(open, imported);
  return {
    activity: (id) => activities.get(id ?? '')?.id,
    wbs: goByUid(open, imported) ? sameNode : (id) => byPath(id) ?? (isSameSource ? sameNode(id) : undefined),
    calendar: namesakes(open.calendars, imported.calendars, ({ name }) => name),
    resource: namesakes(open.resources, imported.resources, ({ code, name }) => `${code}\t${name}`),
    costAccount: namesakes(open.costAccounts, imported.costAccounts ?? open.costAccounts, ({ code }) => code),
    fundingSource: (id) => fundingSources.get(id) ?? id,
  };
}

/** The sources of funding that only the open project has stay, under ids that the file leaves free. */
function fundingSourceIds(open: Schedule, imported: Schedule): Map<string, string> {
  const { fundingSources: before = [] } = open;
  const { fundingSources: after = [] } = imported;
  const namesake = namesakes(before, after, ({ name }) => name);
  const used = new Set(after.map(({ id }) => id));
  // Another name under the same id is another source, unless both come from one database.
  const isRenamed = (id: string) => open.projectId === imported.projectId && used.has(id);
  return new Map(before.map(({ id }) => [id, namesake(id) ?? (isRenamed(id) ? id : freeId(id, used))]));
}

function namesakes<Item extends { id: string }>(
  before: readonly Item[] = [],
  after: readonly Item[] = [],
  nameOf: (record: Item, list: readonly Item[]) => string | undefined,
): Rename {
  const ids = new Map(after.map((record) => [nameOf(record, after), record.id]));
  return (id) => {
    const record = byId(before).get(id ?? '');
    return record && ids.get(nameOf(record, before));
  };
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
