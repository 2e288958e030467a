import { eachInSteps, type Steps, stages } from '../../basics/steps';
import { withSettings } from '../../basics/unchanged';
import { datedRates } from '../../core/cost/rates';
import { withPatch } from '../../core/edits/change-activities';
import { withRegisterText } from '../../core/edits/registers';
import type { Activity, ActivityPatch } from '../../core/schedule/activity';
import { accountOf, bookedTo } from '../../core/schedule/cost-accounts';
import { byId } from '../../core/schedule/lookups';
import { percentByDuration } from '../../core/schedule/percent-complete';
import type { Assignment, Resource } from '../../core/schedule/resources';
import type { RegisterRow, Schedule, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { compact } from '../values';
import { activityCodeTables, progressDates, projectCodeTables, resourceCodeTables } from './codes';
import { codesOfToday } from './earlier-codes';
import { withRulesOfToday } from './earlier-rules';
import { withRunsOfToday } from './earlier-runs';
import { codesReadTwice, textsNow, userFieldsReadTwice } from './earlier-texts';
import { withExternalLinks } from './external-links';
import { readResources } from './read-resources';
import { readXerScheduleInSteps } from './read-schedule';
import { numberOf } from './rows';
import { headerRow, headerTable, withTypedQuotes } from './tables';
import { typeNames } from './type-names';
import { withTypesCalledAnew } from './types-called-anew';

/*
 * A schedule is written back by what differs from its XER tables. One that was stored when these were read with less
 * understanding would so be full of edits that nobody has made. It is opened as if it had been read today: whatever is
 * still as the reader of its day gave it, is what the reader gives now.
 */

/** The schedule, which an earlier build may have stored, as of today. */
export function* caughtUpWithXer(schedule: Schedule): Steps<Schedule> {
  const { sourceXer } = schedule;
  if (!sourceXer || isOfToday(sourceXer)) return schedule;
  const [header = {}] = rowsOf(sourceXer, headerTable);
  const [ofTexts, ofRuns, ofLinks] = stages([header.quotes ? 0 : 6, header.runs ? 0 : 2, 1]);
  let known = schedule;
  if (!header.quotes) known = yield* ofTexts(withTextsOfToday(schedule, sourceXer));
  else if (!header.names) {
    known = withTypesCalledAnew(schedule, typeNames(sourceXer, activityCodeTables, schedule.projectId, true));
  }
  if (!header.limits) known = { ...known, resources: withLimits(known.resources, sourceXer) };
  if (!header.runs) known = yield* ofRuns(withRunsOfToday(known));
  if (!header.links) known = yield* ofLinks(withExternalLinks(known));
  if (!header.rules) known = withRulesOfToday(known);
  return { ...known, sourceXer: { ...known.sourceXer, [headerTable]: [{ ...headerRow(), ...header }] } };
}

/** Whether a schedule that is stored with these tables was read from them as it would be today; also one without any is. */
export function isOfToday(tables: XerTables | null | undefined): boolean {
  if (!tables) return true;
  const [header] = rowsOf(tables, headerTable);
  return Boolean(header?.limits && header.names && header.runs && header.links && header.rules);
}

/**
 * The limit of a resource was read only where the file says that it is levelled. The others get theirs, up to where another
 * one was typed.
 */
function withLimits(resources: readonly Resource[], tables: XerTables): Resource[] {
  const read = byId(readResources(tables, new Set()));
  const known = new Set(rowsOf(tables, 'RSRC').flatMap((row) => (row.level_flag === 'Y' ? row.rsrc_id : [])));
  return resources.map((resource) => {
    const asRead = read.get(resource.id);
    if (!asRead || known.has(resource.id) || resource.maxUnitsPerHour !== undefined) return resource;
    const { maxUnitsPerHour, notLeveled } = asRead;
    const rates = datedRates(resource);
    const typed = rates.findIndex((rate) => rate.maxUnitsPerHour !== undefined);
    const limits = new Map(asRead.rates?.map((rate) => [rate.from, rate.maxUnitsPerHour]));
    const limited = rates.map((rate, place) =>
      typed < 0 || place < typed ? withSettings(rate, { maxUnitsPerHour: limits.get(rate.from) }) : rate,
    );
    return withSettings(resource, {
      maxUnitsPerHour,
      ...(typed < 0 && { notLeveled }),
      ...(resource.rates && { rates: limited }),
    });
  });
}

/** The schedule as the first builds read it, with the texts and the progress of today. */
function* withTextsOfToday(schedule: Schedule, sourceXer: XerTables): Steps<Schedule> {
  const { projectId } = schedule;
  const isInTables = rowsOf(sourceXer, 'PROJECT').some((row) => row.proj_id === projectId);
  const [ofTables, ofTexts, reading, ofActivities, ofAssignments] = stages([1, 1, 4, 2, 1]);
  const tables = yield* ofTables(withTypedQuotes(sourceXer));
  const hadDoubled = Object.entries(sourceXer).some(
    ([name, rows]) => name !== headerTable && rows.some((row, place) => row !== tables[name][place]),
  );
  const stored = { ...(hadDoubled ? yield* ofTexts(withoutDoubledQuotes(schedule)) : schedule), sourceXer: tables };
  if (!isInTables) return stored;
  const now = yield* reading(readXerScheduleInSteps(tables, { projectId }));
  const known = Object.hasOwn(sourceXer, headerTable) ? stored : withPassedOver(stored, now);
  const codes = codesReadTwice(tables, activityCodeTables, 'task_id', projectId);
  const { types, codesOf } = codesOfToday(known.codeTypes, now.codeTypes, codes);
  return {
    ...withRecordsOfToday(known, now),
    ...(types && { codeTypes: types }),
    activities: yield* ofActivities(
      activitiesOfToday(known, now, ({ id, codes: kept }) => codesOf(kept, codes.byOwner.get(id))),
    ),
    assignments: yield* ofAssignments(assignmentsOfToday(known, now)),
  };
}

/** What P6 doubles in its files stood so in all texts. */
function* withoutDoubledQuotes({ sourceXer: _, ...schedule }: Schedule): Steps<Schedule> {
  const typed = (value: unknown): unknown => {
    const json = JSON.stringify(value);
    return json.includes(doubledInJson) ? JSON.parse(json.replaceAll(doubledInJson, '\\"')) : value;
  };
  const parts: [string, unknown][] = Object.entries(schedule);
  const typing = stages(parts.map(([, part]) => (Array.isArray(part) ? part.length : 1)));
  const typedParts: typeof parts = [];
  for (const [index, [name, part]] of parts.entries()) {
    const records: unknown[] = [];
    if (Array.isArray(part)) yield* typing[index](eachInSteps(part, (record) => records.push(typed(record))));
    typedParts.push([name, Array.isArray(part) ? records : typed(part)]);
  }
  return Object.fromEntries(typedParts) as unknown as Schedule;
}

const doubledInJson = '\\"\\"';

/** What the first builds passed over: an export would take its absence for an edit. */
function withPassedOver(stored: Schedule, { activities, mustFinishBy, scheduleOptions }: Schedule): Schedule {
  const read = byId(activities);
  const datesOf = (id: string) =>
    compact<Partial<Activity>>(Object.fromEntries(progressDates.map(([name]) => [name, read.get(id)?.[name]])));
  return compact<Schedule>({
    ...stored,
    activities: stored.activities.map((activity) => withPatch(activity, { ...datesOf(activity.id), ...activity })),
    mustFinishBy: stored.mustFinishBy ?? mustFinishBy,
    scheduleOptions: scheduleOptions ? { ...scheduleOptions, ...stored.scheduleOptions } : stored.scheduleOptions,
  });
}

function* activitiesOfToday(
  stored: Schedule,
  now: Schedule,
  codesOf: (activity: Activity) => Activity['codes'],
): Steps<Activity[]> {
  const tables = now.sourceXer!;
  const userFields = userFieldsReadTwice(tables);
  const physical = new Map(rowsOf(tables, 'TASK').map((row) => [row.task_id, numberOf(row, 'phys_complete_pct')]));
  const read = byId(now.activities);
  const activities: Activity[] = [];
  yield* eachInSteps(stored.activities, (activity) => {
    const { id, notebook } = activity;
    const asRead = read.get(id);
    const patch: ActivityPatch = { codes: codesOf(activity) };
    const fields = textsNow(activity.userFields, userFields.get(id), (field) => field);
    patch.userFields = Object.keys(fields).length > 0 ? fields : undefined;
    if (notebook && asRead?.notebook) patch.notebook = withoutStrayMarks(notebook, asRead.notebook);
    if (asRead) Object.assign(patch, progressOfToday(activity, asRead, physical.get(id) ?? 0));
    activities.push(withPatch(activity, patch));
  });
  return activities;
}

/** The type of percent complete was not read: every percentage counted as physical, even before the work began. */
function progressOfToday(stored: Activity, now: Activity, physical: number): ActivityPatch {
  const { pctType, physicalPercent } = now;
  if (stored.pctType || !pctType) return {};
  if (pctType === 'physical') return { pctType };
  const typed = { pctType, ...(physicalPercent !== undefined && { physicalPercent }) };
  if (stored.status === 'complete') return typed;
  if (stored.status === 'not-started') return { ...typed, percentComplete: 0 };
  if (stored.percentComplete !== physical) return { ...typed, pctType: 'physical' };
  return { ...typed, percentComplete: percentByDuration({ ...stored, pctType, percentComplete: now.percentComplete }) };
}

/** P6 may put such a mark before a text that is HTML. */
function withoutStrayMark(stored: string | undefined, now: string | undefined): string | undefined {
  return now !== undefined && stored?.startsWith('?') && stored.slice(1).trim() === now ? now : stored;
}

function withoutStrayMarks(texts: Record<string, string>, now: Record<string, string>): Record<string, string> {
  const read = new Map(Object.entries(now));
  return Object.fromEntries(
    Object.entries(texts).map(([name, text]) => [name, withoutStrayMark(text, read.get(name))!]),
  );
}

function* assignmentsOfToday(stored: Schedule, now: Schedule): Steps<Assignment[]> {
  const read = byId(now.assignments);
  const assignments: Assignment[] = [];
  yield* eachInSteps(stored.assignments, (assignment) => {
    const { remainingPerHour, pacedDurationHours, drivesDates } = read.get(assignment.id) ?? {};
    const paced = compact({ remainingPerHour, pacedDurationHours, drivesDates, ...assignment });
    assignments.push(withSettings(assignment, paced));
  });
  return assignments;
}

function withRecordsOfToday(stored: Schedule, now: Schedule): Schedule {
  const { projectId } = stored;
  const tables = now.sourceXer!;
  const roles = byId(now.roles ?? []);
  const obs = byId(now.obs ?? []);
  const changes = byId(now.budgetChanges ?? []);
  const inResources = codesReadTwice(tables, resourceCodeTables, 'rsrc_id', projectId);
  const ofResources = codesOfToday(stored.resourceCodeTypes, now.resourceCodeTypes, inResources);
  const inProjects = codesReadTwice(tables, projectCodeTables, 'proj_id', projectId);
  const ofProjects = codesOfToday(stored.projectCodeTypes, now.projectCodeTypes, inProjects);
  return compact<Schedule>({
    ...stored,
    resources: stored.resources.map((resource) => {
      const codes = ofResources.codesOf(resource.codes, inResources.byOwner.get(resource.id));
      return resource.codes || Object.keys(codes).length > 0 ? withSettings(resource, { codes }) : resource;
    }),
    projectCodes: stored.projectCodes && ofProjects.codesOf(stored.projectCodes, inProjects.byOwner.get(projectId)),
    resourceCodeTypes: ofResources.types,
    projectCodeTypes: ofProjects.types,
    roles: stored.roles?.map((role) =>
      withSettings(role, {
        responsibilities: withoutStrayMark(role.responsibilities, roles.get(role.id)?.responsibilities),
      }),
    ),
    obs: stored.obs?.map((node) =>
      withSettings(node, { description: withoutStrayMark(node.description, obs.get(node.id)?.description) }),
    ),
    budgetChanges: stored.budgetChanges?.map((change) =>
      changes.get(change.id)?.reason === '' && /^\d+$/.test(change.reason) ? { ...change, reason: '' } : change,
    ),
    registers: stored.registers?.expenses
      ? { ...stored.registers, expenses: expensesOfToday(stored, now) }
      : stored.registers,
  });
}

/** Expenses named their account by a code that others may have as well. */
function expensesOfToday(stored: Schedule, now: Schedule): RegisterRow[] {
  const read = byId(now.registers?.expenses ?? []);
  const [accounts, accountsInFile] = [stored, now].map(({ costAccounts = [] }) => byId(costAccounts));
  return stored.registers!.expenses!.map((expense) => {
    const id = read.get(expense.id)?.costAccountId ?? '';
    // A new code of an account was followed only where no other account had the old one.
    const codes = [accounts.get(id)?.code, accountsInFile.get(id)?.code];
    if (!codes.includes(expense.values['Cost Account'])) return expense;
    if (accounts.has(id)) return bookedTo(stored, expense, id);
    // It has been deleted since. Another one with that code is not meant.
    return accountOf(stored, expense) ? withRegisterText(expense, 'Cost Account', '') : expense;
  });
}
