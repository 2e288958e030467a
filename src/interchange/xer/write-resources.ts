/*
 * Carries roles, curves, resources and their assignments into the tables of an export, which are
 * changed in place. The writers pair the records of now with those that were read and hand the row
 * helpers a function that turns a record into fields. Roles and resources then have their rates
 * written from the same pair of lists. Assignments run in steps and look up TASK rows by the ID of
 * their activity, so the activities must have been written before them.
 */
import { freeId } from '../../basics/ids';
import { type Steps, stages } from '../../basics/steps';
import { whereCalendarReaches } from '../../core/calendar/work-clock';
import { currentPrice } from '../../core/cost/assignment-costs';
import { takesPartInLeveling } from '../../core/engine/resource-days';
import { byId } from '../../core/schedule/lookups';
import type { Assignment, Resource, Role } from '../../core/schedule/resources';
import { assignmentHours } from '../../core/schedule/rest';
import type { Schedule, XerRow } from '../../core/schedule/schedule';
import { encoded } from '../values';
import { datesOfWholeWork, moveAssignments } from './assignment-dates';
import { rateSources, rateTypes, resourceTypes } from './codes';
import { listRows, type XerExport } from './export-state';
import { assignmentIdOf } from './read-resources';
import { removeRecords } from './remove-records';
import { goneIds, type Records, replaceXerRowsInSteps, replaceXerTexts, upsertXerRows, type XerId } from './row-edits';
import { descriptionHtml, formatXerAmount, formatXerFlag, formatXerPrice, isPriceOf, numberOf } from './rows';
import { usualTexts } from './usual-texts';
import { writeResourceCodeTypes } from './write-codes';
import { writeRates } from './write-rates';
import { unitIds } from './write-units';

export function writeRoles(work: XerExport): void {
  const roles = listRows(work, 'roles');
  const shortName = shortNames(roles);
  upsertXerRows(work.tables, {
    ...roles,
    fields: ({ code, name, responsibilities }, old) => ({
      role_short_name: shortName(code, old),
      role_name: name,
      role_descr: descriptionHtml(responsibilities, name, old && { html: old.role_descr, name: old.role_name }),
    }),
    defaults: { seq_num: '0', parent_role_id: '', ...usualTexts.ROLES },
  });
  // With an empty noLimit, a role that never had a limit leaves its units per hour empty, where a
  // resource gets 1.
  writeRates(work.tables, roles, { table: 'ROLERATE', idField: 'role_rate_id', noLimit: '' });
}

/**
 * Tells the IDs by which P6 knows resources or roles. Records that are new there get one each, though they come from several
 * projects or have the same initials.
 */
function shortNames({ now, asRead }: Pick<Records<Resource | Role>, 'now' | 'asRead'>) {
  // Codes of deleted records count as used too. Those of new records are left out, or each would
  // clash with itself and get another code for no reason.
  const known = [...asRead, ...now.filter(({ id }) => byId(asRead).has(id))];
  const used = new Set(known.map(({ code }) => code));
  return (code: string, old: XerRow | undefined) => (old ? code : freeId(code, used));
}

export function writeCurves(work: XerExport): void {
  upsertXerRows(work.tables, {
    ...listRows(work, 'curves'),
    // The place of a value in the list makes its field: the first goes to pct_usage_0, the second
    // to pct_usage_1.
    fields: ({ name, values }) => ({
      curv_name: name,
      ...Object.fromEntries(values.map((value, step) => [`pct_usage_${step}`, formatXerAmount(value)])),
    }),
    defaults: { default_flag: 'N' },
  });
}

export function writeResources(work: XerExport): void {
  const { tables, schedule, ids } = work;
  const codes = writeResourceCodeTypes(work);
  const resources = listRows(work, 'resources');
  const shortName = shortNames(resources);
  const unitId = unitIds(tables);
  const rolesOf = ({ roleIds = [] }: Resource) => roleIds.map((id) => ids.roles(id)).filter(Boolean);
  upsertXerRows(tables, {
    ...resources,
    // The main role of the row stays as long as the resource still has it, wherever it stands in
    // the list. With '7' in the row, roles 5 and 7 leave '7', while roles 5 and 8 give '5';
    // without roles the field is emptied.
    fields: (resource, old) => {
      const roles = rolesOf(resource);
      return {
        rsrc_short_name: shortName(resource.code, old),
        rsrc_name: resource.name,
        rsrc_type: resourceTypeCode(resource),
        unit_id: unitId(resource),
        clndr_id: ids.calendars(resource.calendarId),
        shift_id: ids.shifts(resource.shiftId),
        role_id: roles.find((id) => id === old?.role_id) ?? roles[0] ?? '',
        level_flag: formatXerFlag(takesPartInLeveling(schedule, resource)),
      };
    },
    defaults: usualTexts.RSRC,
  });
  writeRates(tables, resources, {
    table: 'RSRCRATE',
    idField: 'rsrc_rate_id',
    noLimit: '1',
    defaults: { shift_period_id: '' },
  });
  // The rows that link resources to roles go through the helper for texts, with the ID of the role
  // as both name and text.
  replaceXerTexts(tables, {
    table: 'RSRCROLE',
    ownerField: 'rsrc_id',
    owners: owners(resources, (resource) => asTexts(rolesOf(resource))),
    nameOf: (row) => row.role_id,
    fields: (roleId) => ({ role_id: roleId }),
    defaults: { skill_level: '3' },
  });
  replaceXerTexts(tables, {
    ownerField: 'rsrc_id',
    owners: owners(resources, (resource) => resource.codes, codes.asCalledNow),
    ...codes,
  });
  // Comes after the code rows of the resources have been replaced, which still uses the same codes
  // object.
  codes.removeDeleted();
  clearPrimaryResources(work, goneIds(resources));
}

/** P6 also keeps the primary resource of an activity in the activity's own row. */
function clearPrimaryResources({ tables, schedule }: XerExport, gone: ReadonlySet<string>): void {
  if (gone.size === 0) return;
  // Rows of other projects in the same tables keep their resource, even one that is gone here.
  tables.TASK = tables.TASK.map((row) =>
    row.proj_id === schedule.projectId && gone.has(row.rsrc_id) ? { ...row, rsrc_id: '' } : row,
  );
}

function resourceTypeCode(resource: Resource | undefined): string {
  // A missing resource and a type without a code both count as labour.
  return encoded(resourceTypes, resource?.type) ?? 'RT_Labor';
}

/** Records as the owners of texts. */
function owners<Item extends { id: string }>(
  { now, asRead, xerId }: Records<Item> & { xerId: XerId },
  textsOf: (record: Item) => Record<string, string> | undefined,
  asCalledNow = (texts: Record<string, string> | undefined) => texts,
) {
  return now.map((record) => {
    // A record that was not read has undefined here rather than an empty set of texts, which tells
    // new owners from those that had none.
    const read = byId(asRead).get(record.id);
    return { id: xerId(record.id), now: textsOf(record), asRead: read && asCalledNow(textsOf(read)) };
  });
}

/** Names that have no text but themselves. */
function asTexts(names: readonly string[]): Record<string, string> {
  // As the text equals the name, a role that stays can never look changed; it can only be added or
  // removed.
  return Object.fromEntries(names.map((name) => [name, name]));
}

export function* writeAssignments(work: XerExport): Steps {
  const { tables, schedule, asRead, ids } = work;
  const [writing, moving] = stages([1, 1]);
  const activities = byId(schedule.activities);
  const typeIn = ({ resources }: Schedule) => new Map(resources.map((one) => [one.id, resourceTypeCode(one)]));
  const types = typeIn(schedule);
  const readTypes = typeIn(asRead);
  // Goes by identity, not content: only the very object that was read counts. An edited copy takes
  // its resource type and price from the schedule of now instead of the one that was read.
  const read = (assignment: Assignment) => byId(asRead.assignments).get(assignment.id) === assignment;
  // Assignments of deleted activities drop out here, so they count as gone at the end. This also
  // lets the lookups below rely on finding the activity.
  const now = schedule.assignments.filter(({ activityId }) => activities.has(activityId));
  const tasks = new Map(tables.TASK.map((row) => [row.task_id, row]));
  /** Whoever is new works on all that is left of the activity. */
  const joining = (assignment: Assignment): XerRow => {
    const activity = activities.get(assignment.activityId)!;
    const hours = whereCalendarReaches(() => assignmentHours(schedule, activity, assignment), 0);
    // 40 units left over 80 hours make a pace of 0.5. Without any hours the pace is empty, which
    // avoids a division by zero and adds no pace fields to the row.
    const pace = hours > 0 ? formatXerAmount(assignment.remainingQty / hours, 8) : '';
    const paces = pace && { remain_qty_per_hr: pace, target_qty_per_hr: pace };
    return { ...paces, ...datesOfWholeWork(tasks.get(ids.activities(assignment.activityId))!) };
  };
  const assignments = replaceXerRowsInSteps(tables, {
    ...listRows(work, 'assignments'),
    now,
    recordIdOf: assignmentIdOf,
    // The type of the resource is stored in the assignment's row as well, so a changed type makes
    // the assignment count as changed though its own fields are alike.
    isUnchanged: (one, other) => isAlike(one, other) && types.get(one.resourceId) === readTypes.get(one.resourceId),
    fields: (assignment, old) => ({
      task_id: ids.activities(assignment.activityId),
      proj_id: schedule.projectId,
      rsrc_id: ids.resources(assignment.resourceId),
      role_id: ids.roles(assignment.roleId),
      acct_id: ids.costAccounts(assignment.costAccountId),
      curv_id: ids.curves(assignment.curveId),
      target_qty: formatXerAmount(assignment.budgetQty),
      remain_qty: formatXerAmount(assignment.remainingQty),
      rollup_dates_flag: formatXerFlag(assignment.drivesDates !== false),
      ...actuals(assignment.actualQty, old, 'act_reg_qty', 'act_ot_qty'),
      target_cost: formatXerAmount(assignment.budgetCost),
      ...actuals(assignment.actualCost, old, 'act_reg_cost', 'act_ot_cost'),
      remain_cost: formatXerAmount(assignment.remainingCost),
      rsrc_type: (read(assignment) ? readTypes : types).get(assignment.resourceId) ?? 'RT_Labor',
      rate_type: encoded(rateTypes, assignment.rateType) ?? 'COST_PER_QTY',
      cost_per_qty_source_type: encoded(rateSources, assignment.rateSource) ?? 'ST_Rsrc',
      cost_per_qty: pricePerUnit(
        read(assignment) ? asRead : schedule,
        assignment,
        old?.rsrc_id === ids.resources(assignment.resourceId) ? old.cost_per_qty : undefined,
      ),
      ...(!old && joining(assignment)),
    }),
    defaults: usualTexts.TASKRSRC,
  });
  yield* writing(assignments);
  yield* moving(moveAssignments(work, tasks));
  // Uses the filtered list from above, not schedule.assignments, so that assignments whose
  // activity was deleted are removed as well.
  removeRecords(tables, 'TASKRSRC', 'taskrsrc_id', goneIds({ now, asRead: asRead.assignments }));
}

/**
 * P6 works out again from this price what is left to be paid. Where that is not at the price in force, as with the cost of use,
 * each unit has its share of it. A row that tells no price goes by that of its resource.
 */
function pricePerUnit(schedule: Schedule, assignment: Assignment, known: string | undefined): string {
  const { rateSource, remainingQty, remainingCost } = assignment;
  const price = formatXerAmount(currentPrice(schedule, assignment), 4);
  if (rateSource === 'override') return price;
  // The text of the row is tried first, so it stays as it is when it still fits. An empty one is
  // tested with the price in force but returned empty. With 10 units and 500 left, a known price
  // of 50 stays; with 620 left, neither 50 nor a price in force of 50 fits, and each unit gets 62.
  const fitting = [known, price].find(
    (text) => text !== undefined && isPriceOf(Number(text || price), remainingQty, remainingCost),
  );
  // With no units left there is nothing to divide by, so the price in force is told.
  return fitting ?? (remainingQty === 0 ? price : formatXerPrice(remainingCost, remainingQty));
}

/** A schedule knows only the sum of regular work and overtime. The overtime stays as long as the sum covers it. */
function actuals(total: number, old: XerRow | undefined, regularField: string, overtimeField: string): XerRow {
  // Of 50 in total with 8 of overtime, 42 are regular. If the total falls to 5, the overtime
  // becomes 0 and all 5 are regular, so that the regular part never gets negative.
  const booked = numberOf(old, overtimeField);
  const overtime = booked <= total ? booked : 0;
  return { [regularField]: formatXerAmount(total - overtime), [overtimeField]: formatXerAmount(overtime) };
}

function isAlike(one: Assignment, other: Assignment): boolean {
  let field: keyof Assignment;
  // Both directions are needed, as each loop sees only the fields of its own record. Values are
  // compared by identity, so an equal but separate object counts as different; a field that is
  // undefined equals one that is absent.
  for (field in one) if (one[field] !== other[field]) return false;
  for (field in other) if (one[field] !== other[field]) return false;
  return true;
}
