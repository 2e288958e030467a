/*
 * Turns the resource tables of a file into resources, roles, shifts, curves, assignments and the
 * codes of resources and projects. Rate rows are grouped and put in order of date first, and the
 * readers of resources, roles and shifts then take prices and limits from those groups.
 * Assignments come last, since they need the activities, resources, roles, curves and accounts
 * already read and drop references to anything else. Codes go through one dictionary of names,
 * which serves both kinds.
 */
import { entryOf } from '../../basics/grouping';
import { eachInSteps, type Steps } from '../../basics/steps';
import { sameContent } from '../../basics/unchanged';
import { unitOfType } from '../../core/edits/resources';
import type { Activity } from '../../core/schedule/activity';
import { byId } from '../../core/schedule/lookups';
import type { Assignment, RateEntry, Resource, ResourceCurve, Role, WorkShift } from '../../core/schedule/resources';
import type { CodeType, Schedule, XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { compact, decoded, nonEmpty, nonZero } from '../values';
import { type CodeNames, codeNames } from './code-names';
import { type CodeTables, projectCodeTables, rateSources, rateTypes, resourceCodeTables, resourceTypes } from './codes';
import {
  areInOrder,
  firstText,
  identified,
  numberOf,
  ownDescription,
  parseXerDate,
  parseXerNumber,
  rowsBy,
} from './rows';

/** The prices at the levels 1 to 5 of a rate row; nothing when only the first level is priced. */
function xerPriceLevels(row: XerRow | undefined): number[] | undefined {
  // Costs of 50, 60, 0, 0 and 0 give all five numbers; 50 followed by zeros gives undefined, as
  // pricePerUnit already tells the first level.
  const [first, ...others] = ['', '2', '3', '4', '5'].map((level) => numberOf(row, `cost_per_qty${level}`));
  return others.some((price) => price !== 0) ? [first, ...others] : undefined;
}

/** The rate rows of each resource or role, in order of their dates. */
export function ratesBy(rows: readonly XerRow[], field: string): Map<string, XerRow[]> {
  const groups = rowsBy(rows, field);
  for (const group of groups.values()) {
    // A row without a date counts as 0 and so comes before those dated after 1970. Callers rely on
    // this order when they take the first row as the one for the basic price.
    group.sort((a, b) => (parseXerDate(a.start_date) ?? 0) - (parseXerDate(b.start_date) ?? 0));
  }
  return groups;
}

/**
 * A rate without a date holds from 0 on, the same value by which ratesBy sorts it.
 */
function readRate(row: XerRow): RateEntry {
  return compact<RateEntry>({
    from: parseXerDate(row.start_date) ?? 0,
    pricePerUnit: numberOf(row, 'cost_per_qty'),
    maxUnitsPerHour: nonZero(parseXerNumber(row.max_qty_per_hr)),
    prices: xerPriceLevels(row),
  });
}

/** From when on a price holds that has no date. A row that says so may stand before those with one. */
export const longAgo = Date.UTC(2000, 0, 1);

/** The rates without one from long ago that the next only repeats. */
function withoutRepeated(rates: RateEntry[]): RateEntry[] {
  // Needs at least two rates; the caller makes sure of that.
  const [first, next] = rates;
  // With 50 from long ago and 50 from March 2026, only the second remains. If the price, its
  // levels or the limit differ, both stay, as the first then says something of its own.
  return first.from === longAgo && sameContent({ ...first, from: next.from }, next) ? rates.slice(1) : rates;
}

/** What a unit of measure is called. */
export const unitText = (row: XerRow) => firstText(row, 'unit_abbrev', 'unit_name');

/**
 * The result follows the order of the RSRC rows. Calendars that are not among the given ids are
 * left out, so that no resource points to one that was not read.
 */
export function readResources(tables: XerTables, calendarIds: ReadonlySet<string>): Resource[] {
  const rates = ratesBy(rowsOf(tables, 'RSRCRATE'), 'rsrc_id');
  const units = new Map(rowsOf(tables, 'UMEASURE').map((row) => [row.unit_id, unitText(row)]));
  const roles = rowsBy(rowsOf(tables, 'RSRCROLE'), 'rsrc_id');
  const codes = readResourceCodes(tables);

  return identified(rowsOf(tables, 'RSRC'), 'rsrc_id').map((row) => {
    const id = row.rsrc_id;
    const own = rates.get(id) ?? [];
    // Rates of shift periods are read by readShifts and would not tell the resource's own price
    // over time. Undated rows give no point in time for a change either.
    const dated = own.filter((rate) => !rate.shift_period_id && parseXerDate(rate.start_date) !== null);
    const type = decoded(resourceTypes, row.rsrc_type) ?? 'labor';
    // The role on the resource's own row joins those of RSRCROLE. The set keeps a role named in
    // both from appearing twice, and the filter drops empty ids.
    const roleIds = new Set([...(roles.get(id) ?? []).map((role) => role.role_id), row.role_id].filter(Boolean));
    const ownCodes = codes.get(id);
    return compact<Resource>({
      id,
      code: firstText(row, 'rsrc_short_name', 'rsrc_id'),
      name: firstText(row, 'rsrc_name', 'rsrc_short_name', 'rsrc_id'),
      type,
      unit: units.get(row.unit_id) || unitOfType(type, 'h'),
      pricePerUnit: numberOf(own[0], 'cost_per_qty'),
      prices: xerPriceLevels(own[0]),
      rates: dated.length > 1 ? withoutRepeated(dated.map(readRate)) : undefined,
      maxUnitsPerHour: nonZero(parseXerNumber(dated[0]?.max_qty_per_hr)),
      // Many files leave it empty, and then whoever has a limit is levelled.
      notLeveled: row.level_flag === 'N' || undefined,
      shiftId: row.shift_id || undefined,
      calendarId: calendarIds.has(row.clndr_id) ? row.clndr_id : undefined,
      codes: ownCodes && Object.fromEntries(ownCodes),
      roleIds: nonEmpty([...roleIds]),
    });
  });
}

export function readRoles(tables: XerTables): Role[] {
  const rates = ratesBy(rowsOf(tables, 'ROLERATE'), 'role_id');
  return identified(rowsOf(tables, 'ROLES'), 'role_id').map((row) => {
    // Unlike those of resources, all rate rows of a role count, dated or not. A single one is told
    // by the price and limit alone, so rates is set only from two on.
    const own = rates.get(row.role_id) ?? [];
    return compact<Role>({
      id: row.role_id,
      code: firstText(row, 'role_short_name', 'role_id'),
      name: firstText(row, 'role_name', 'role_short_name', 'role_id'),
      pricePerUnit: numberOf(own[0], 'cost_per_qty'),
      prices: xerPriceLevels(own[0]),
      maxUnitsPerHour: nonZero(parseXerNumber(own[0]?.max_qty_per_hr)),
      rates: own.length > 1 ? own.map(readRate) : undefined,
      responsibilities: ownDescription(row.role_descr, row.role_name),
    });
  });
}

/**
 * The limit of a shift period stands in the rate table, not with the period, so the rates are
 * grouped a second time here, by period. A period without an id or a rate gets 1 unit.
 */
export function readShifts(tables: XerTables): WorkShift[] {
  const periods = rowsBy(rowsOf(tables, 'SHIFTPER'), 'shift_id');
  const rates = ratesBy(rowsOf(tables, 'RSRCRATE'), 'shift_period_id');
  return identified(rowsOf(tables, 'SHIFT'), 'shift_id').map((row) => ({
    id: row.shift_id,
    name: firstText(row, 'shift_name', 'shift_id'),
    periods: (periods.get(row.shift_id) ?? [])
      .map((period) => ({
        ...(period.shift_period_id && { id: period.shift_period_id }),
        start: numberOf(period, 'shift_start_hr_num'),
        maxUnits: numberOf(
          period.shift_period_id ? rates.get(period.shift_period_id)?.[0] : undefined,
          'max_qty_per_hr',
          1,
        ),
      }))
      .sort((a, b) => a.start - b.start),
  }));
}

/**
 * The values come from the columns pct_usage_0 to pct_usage_20, in that order, so the index of a
 * value is the number of its column.
 */
export function readCurves(tables: XerTables): ResourceCurve[] {
  return identified(rowsOf(tables, 'RSRCCURVDATA'), 'curv_id').map((row) => ({
    id: row.curv_id,
    name: firstText(row, 'curv_name', 'curv_id'),
    values: Array.from({ length: 21 }, (_, step) => numberOf(row, `pct_usage_${step}`)),
  }));
}

/** What assignments may refer to. */
type AssignmentTargets = Required<Pick<Schedule, 'activities' | 'resources' | 'roles' | 'curves' | 'costAccounts'>>;

/**
 * Rows without an id of their own get one from what they join: activity 7 with role 3 and no
 * resource becomes '7--3'. Two such rows that join the same things share an id, and
 * readAssignments keeps the first.
 */
export function assignmentIdOf(row: XerRow): string {
  return row.taskrsrc_id || `${row.task_id}-${row.rsrc_id ?? ''}-${row.role_id ?? ''}`;
}

/**
 * Goes through the rows in steps, and the list is complete only when the generator has finished.
 */
export function* readAssignments(tables: XerTables, targets: AssignmentTargets): Steps<Assignment[]> {
  const activities = byId(targets.activities);
  const resources = byId(targets.resources);
  const roles = byId(targets.roles);
  const curves = byId(targets.curves);
  const costAccounts = byId(targets.costAccounts);
  const assignments: Assignment[] = [];
  const rows = rowsOf(tables, 'TASKRSRC');
  // Seen ids are remembered only when the rows are not in order of their ids, which spares a large
  // set for files that are.
  const ids = areInOrder(rows, 'taskrsrc_id') ? null : new Set<string>();
  yield* eachInSteps(rows, (row) => {
    const resourceId = resources.has(row.rsrc_id) ? row.rsrc_id : '';
    const roleId = roles.has(row.role_id) ? row.role_id : '';
    const activity = activities.get(row.task_id);
    // An assignment needs a known activity and at least a known resource or role. One with a role
    // alone is kept, with an empty resourceId.
    if (!activity || (!resourceId && !roleId)) return;
    const id = assignmentIdOf(row);
    if (ids?.has(id)) return;
    // Noted only after the checks above, so a row that was dropped does not block a later one with
    // the same id.
    ids?.add(id);
    // Actual figures are the sum of two columns each: an act_reg_qty of 30 and an act_ot_qty of 5
    // give 35.
    const assignment: Assignment = {
      id,
      activityId: activity.id,
      resourceId,
      budgetQty: numberOf(row, 'target_qty'),
      actualQty: numberOf(row, 'act_reg_qty') + numberOf(row, 'act_ot_qty'),
      remainingQty: numberOf(row, 'remain_qty'),
      budgetCost: numberOf(row, 'target_cost'),
      actualCost: numberOf(row, 'act_reg_cost') + numberOf(row, 'act_ot_cost'),
      remainingCost: numberOf(row, 'remain_cost'),
    };
    if (roleId) assignment.roleId = roleId;
    if (curves.has(row.curv_id)) assignment.curveId = row.curv_id;
    if (costAccounts.has(row.acct_id)) assignment.costAccountId = row.acct_id;
    // Level 1 is what a missing or unknown rate type means, so only higher levels are stored.
    const level = decoded(rateTypes, row.rate_type) ?? 1;
    if (level > 1) assignment.rateType = level;
    const source = decoded(rateSources, row.cost_per_qty_source_type);
    if (source) assignment.rateSource = source;
    // The price on the row counts only where the source says that it overrides the others. The
    // test against null lets a price of 0 through, which a plain truth test would lose.
    const price = source === 'override' ? parseXerNumber(row.cost_per_qty) : null;
    if (price !== null) assignment.priceOverride = price;
    // Only an explicit N is noted; an empty flag leaves the field unset.
    if (row.rollup_dates_flag === 'N') assignment.drivesDates = false;
    // Comes after the assignment is built, because readPace divides its remainingQty.
    if (activity.type === 'resource-dependent') readPace(assignment, row, activity);
    assignments.push(assignment);
  });
  return assignments;
}

/** The hours of work on an activity after which somebody joins in. */
export const lagField = 'relag_drtn_hr_cnt';

/** Only the dates of resource-dependent activities follow from the pace of those who work on them. */
function readPace(assignment: Assignment, row: XerRow, { remainingDurationHours }: Activity): void {
  const pace = numberOf(row, 'remain_qty_per_hr');
  // Without a pace there is nothing to divide by, and without a remaining duration nothing to
  // relate the pace to; the assignment then stays as it is.
  if (pace <= 0 || remainingDurationHours === null) return;
  // With 40 units left at 8 an hour the work takes 5 hours; a lag of 3 hours makes that 8, and the
  // stored pace 40 / 8 = 5. With nothing left to do, the pace of the row is stored unchanged.
  const hours = assignment.remainingQty / pace;
  // Who joins some hours later is done as much later.
  assignment.remainingPerHour = hours > 0 ? assignment.remainingQty / (hours + numberOf(row, lagField)) : pace;
  // Keeps the duration that the activity had when this pace was read, next to the pace.
  assignment.pacedDurationHours = remainingDurationHours;
}

/** The code types of one kind, used ones first, with what their types and values are called. */
function readCodeDictionary(tables: XerTables, kind: CodeTables): { types: CodeType[]; names: CodeNames } {
  const names = codeNames(tables, kind, '');
  const types = new Map<string, CodeType>();
  // Creates the type when it is first asked for and returns its own list, so pushing to the result
  // fills the type. The map keeps the order of these first requests.
  const valuesOf = (name: string) => entryOf(types, name, (): CodeType => ({ name, values: [] })).values;
  for (const row of identified(rowsOf(tables, kind.values), kind.valueId)) {
    const type = names.types.get(row[kind.typeId]);
    // A value whose type has no name in the file has nowhere to go and is skipped.
    if (type === undefined) continue;
    const { value } = names.values.get(row[kind.valueId])!;
    valuesOf(type).push({ value, description: firstText(row, kind.name) });
  }
  // Types that no value has asked for are added now, with empty lists. Running this before the
  // loop would put the types in the order of their table instead of the used ones first.
  for (const name of names.types.values()) valuesOf(name);
  return { types: [...types.values()], names };
}

export function readResourceCodeTypes(tables: XerTables): CodeType[] {
  return readCodeDictionary(tables, resourceCodeTables).types;
}

function readResourceCodes(tables: XerTables): Map<string, Map<string, string>> {
  // The names are made with the same arguments as in readCodeDictionary, so that the codes of a
  // resource match the listed types and values.
  const { values } = codeNames(tables, resourceCodeTables, '');
  const codes = new Map<string, Map<string, string>>();
  for (const row of rowsOf(tables, 'RSRCRCAT')) {
    const code = values.get(row.rsrc_catg_id);
    // One value for each type: if a resource has two of the same type, the later row wins.
    if (code) entryOf(codes, row.rsrc_id, () => new Map<string, string>()).set(code.type, code.value);
  }
  return codes;
}

/**
 * The types are those of the whole file, while the codes are only what this project has been
 * given.
 */
export function readProjectCodes(tables: XerTables, projectId: string) {
  const { types, names } = readCodeDictionary(tables, projectCodeTables);
  const codes = new Map<string, string>();
  for (const row of rowsOf(tables, 'PROJPCAT')) {
    // False for a row of another project and undefined for an unknown value; both are passed over
    // below.
    const code = row.proj_id === projectId && names.values.get(row.proj_catg_id);
    if (code) codes.set(code.type, code.value);
  }
  return { types, codes };
}
