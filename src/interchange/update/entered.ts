import { groupedBy } from '../../basics/grouping';
import { freeId } from '../../core/portfolio/members';
import { byId } from '../../core/schedule/lookups';
import type { Assignment } from '../../core/schedule/resources';
import type { FundingEntry, RegisterRow, Schedule, WbsNode } from '../../core/schedule/schedule';
import { compact, nonEmpty } from '../values';
import type { Renames } from './renames';

/*
 * Money and responsibilities are kept both here and in P6. What was entered here stays, unless the newer file says
 * something else than the older one did: then it was changed in P6, and the file holds.
 */

const projectFields = [
  'mustFinishBy',
  'obsId',
  'originalBudget',
  'projectCodes',
  'budgetChanges',
  'spendingPlan',
] as const;

/** The same of WBS elements. The last three are in no file. */
const elementFields = [
  'obsId',
  'originalBudget',
  'status',
  'anticipatedStart',
  'anticipatedFinish',
  'milestones',
  'evTechnique',
  'evCustomStartPct',
] as const;

/** What P6 knew of the open project when that was read. */
export interface OlderIssue {
  /** All but activities and assignments, with the ids of the newer file as far as the open project has them. */
  records: Partial<Schedule>;
  /** The account that an assignment was booked to. */
  accountOf: (assignmentId: string) => string | undefined;
}

interface Issues {
  /** The open project with the ids of the newer file, but for those of its WBS and its assignments. */
  own: Schedule;
  /** Null when the newer one is no XER file: then it only adds to what is here. */
  older: OlderIssue | null;
  imported: Schedule;
  to: Renames;
}

/** What an updated project has of all this; undefined is none. */
export function withEntered(issues: Issues) {
  const { own, imported, to } = issues;
  const older = issues.older?.records;
  const settled = <Value>(before: unknown, now: Value, mine: Value, ifNews = now): Value => {
    const isNews = older ? !hasSameContent(before, now) : now !== undefined;
    return isNews ? ifNews : mine;
  };
  const elements = new Map(own.wbs.map((element) => [to.wbs(element.id), element]));
  const olderElements = byId(older?.wbs ?? []);
  const withOwn = (element: WbsNode) => {
    const mine = elements.get(element.id);
    if (!mine) return element;
    const before = olderElements.get(mine.id);
    const fields = elementFields.map((field) => [field, settled(before?.[field], element[field], mine[field])]);
    return compact<WbsNode>({ ...element, ...Object.fromEntries(fields) });
  };
  const { funding, registers } = imported;
  const expenses = settled(
    older?.registers?.expenses,
    registers?.expenses,
    own.registers?.expenses,
    nonEmpty([...(registers?.expenses ?? []), ...projectExpenses(own)]),
  );
  return {
    ...Object.fromEntries(projectFields.map((field) => [field, settled(older?.[field], imported[field], own[field])])),
    wbs: imported.wbs.map(withOwn),
    assignments: enteredAssignments(issues),
    funding: settled(older?.funding, funding, own.funding, nonEmpty([...(funding ?? []), ...wbsFunding(own)])),
    registers: own.registers || registers ? compact({ ...own.registers, ...registers, expenses }) : undefined,
  };
}

/** Whether two values say the same; another database gives other ids to the same records. */
function hasSameContent(one: unknown, other: unknown): boolean {
  const contentOf = (value: unknown) => JSON.stringify(value ?? null, (key, part) => (key === 'id' ? undefined : part));
  return one === other || contentOf(one) === contentOf(other);
}

/** A file has the funding of the whole project only. */
function wbsFunding({ funding = [] }: Schedule): FundingEntry[] {
  return funding.filter(({ wbsId }) => wbsId);
}

/** A file has the expenses of activities only. */
function projectExpenses({ registers }: Schedule): RegisterRow[] {
  return (registers?.expenses ?? []).filter(({ activityId }) => activityId === null);
}

/** What is not read of the assignments in files from Microsoft Project. */
const notFromMsp = ['roleId', 'curveId', 'rateType', 'rateSource', 'priceOverride'] as const;

/**
 * The assignments of the file with the accounts that they were booked to here, with their plans by period, as long as
 * these add up to what remains, and with what the file has no place for.
 */
function enteredAssignments({ own, older, imported, to }: Issues): Assignment[] {
  const { assignments } = imported;
  const isFromMsp = imported.sourceFormat === 'mspdi';
  const unread = isFromMsp ? notFromMsp : [];
  const accountBefore = (id: string) => older?.accountOf(id);
  const hasEntries = (one: Assignment) =>
    one.buckets ||
    one.drivesDates === false ||
    (one.costAccountId ?? undefined) !== accountBefore(one.id) ||
    unread.some((field) => one[field]);
  if (!own.assignments.some(hasEntries)) return assignments;
  const keyOf = (...ids: (string | null | undefined)[]) => ids.map((id) => id ?? '').join('\t');
  const waiting = groupedBy(own.assignments, ({ activityId, resourceId, roleId }) =>
    keyOf(to.activity(activityId), to.resource(resourceId), isFromMsp ? null : to.role(roleId)),
  );
  const updated = assignments.map((assignment) => {
    // A resource can be assigned twice, to book its work to two accounts: the first is the first again.
    const mine = waiting.get(keyOf(assignment.activityId, assignment.resourceId, assignment.roleId))?.shift();
    if (!mine || !hasEntries(mine)) return assignment;
    const isRebooked = (assignment.costAccountId ?? undefined) !== to.costAccount(accountBefore(mine.id));
    return compact<Assignment>({
      ...assignment,
      ...Object.fromEntries(unread.map((field) => [field, mine[field] ?? undefined])),
      drivesDates: mine.drivesDates,
      costAccountId: isRebooked ? assignment.costAccountId : to.costAccount(mine.costAccountId),
      buckets: Math.abs(mine.remainingQty - assignment.remainingQty) < 0.005 ? mine.buckets : undefined,
    });
  });
  return isFromMsp ? [...updated, ...waitingRoles(own, updated, to)] : updated;
}

/** Roles that still wait for a resource, on the activities that the file has as well. */
function waitingRoles({ assignments }: Schedule, others: readonly Assignment[], to: Renames): Assignment[] {
  const ids = new Set(others.map(({ id }) => id));
  return assignments.flatMap((assignment) => {
    const activityId = to.activity(assignment.activityId);
    return activityId && !assignment.resourceId ? { ...assignment, id: freeId(assignment.id, ids), activityId } : [];
  });
}
