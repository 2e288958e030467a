import { countedBy } from '../../basics/grouping';
import { freeId } from '../../basics/ids';
import { sum } from '../../basics/numbers';
import { haveSame, sameJson, withSettings } from '../../basics/unchanged';
import { assignmentParts, repriced } from '../../core/cost/assignment-costs';
import { paidByDay } from '../../core/cost/costs-by-date';
import { withSettledProgress } from '../../core/edits/settled-progress';
import type { Renames } from '../../core/merged-projects/repointed';
import { assignmentsOf } from '../../core/schedule/activity-records';
import { doneSoFar } from '../../core/schedule/along-duration';
import { byId, findActivity, findAssignment, isFromMsProject } from '../../core/schedule/lookups';
import { assignmentFields } from '../../core/schedule/resource-fields';
import { type Assignment, hasLeft, type Resource, withoutBuckets } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { heldFields, type Versions } from './held-fields';
import { settledFields, settledList } from './settle';
import { settledCosts } from './settled-costs';

type Fields = readonly (keyof Assignment)[];

const optionalIds = [
  ['roleId', 'roles'],
  ['curveId', 'curves'],
  ['costAccountId', 'costAccounts'],
] as const;

/**
 * The assignments of the newer issue with what was entered of them here, and those that were added here to its activities.
 * What is new in the file costs what its resource does here.
 */
export function enteredAssignments(versions: Versions, resources: Resource[]): Assignment[] {
  const { older, own, to } = versions;
  const newWork = withNewWorkPriced({ ...versions, newer: withBudgetsOfHere(versions) }, resources);
  const newer = { ...newWork, resources };
  const held = heldFields<Assignment>(assignmentFields, newer).filter((field) => !field.endsWith('Cost'));
  const fields: Fields = [...held, 'doneBefore', 'workMarks'];
  const moved = (assignment: Assignment) => {
    const next = { ...assignment, activityId: to.activities(assignment.activityId) ?? '' };
    next.resourceId = to.resources(assignment.resourceId) ?? '';
    for (const [field, list] of optionalIds) {
      if (next[field] === undefined) continue;
      const id = to[list](next[field]);
      if (id === undefined) delete next[field];
      else next[field] = id;
    }
    return next;
  };
  const settle = (before: Assignment | undefined, now: Assignment, mine: Assignment) =>
    settledAssignment({ newer, own }, fields, before, now, mine);

  const updated = new Map<string, Assignment | undefined>();
  const added: Assignment[] = [];
  for (const { id } of own.activities) {
    const now = assignmentsOf(newer, to.activities(id) ?? '');
    const mine = assignmentsOf(own, id);
    const before = older.assignments
      ? assignmentsOf(older as Schedule, id)
      : mine.filter((one) => !versions.added.has(one.id)).map((one) => asInFile(one, fields));
    if (!to.activities(id) || haveSame([...fields, ...costFields], before, mine)) continue;
    const list = settledList(before.map(moved), now, mine.map(moved), settle);
    const sameAs = (one: Assignment) => (other: Assignment) => other.id === one.id;
    for (const one of now) updated.set(one.id, list.find(sameAs(one)));
    added.push(...list.filter((one) => !now.some(sameAs(one))));
  }
  const ids = new Set(newer.assignments.map(({ id }) => id));
  return [
    ...newer.assignments.flatMap((one) => (updated.has(one.id) ? (updated.get(one.id) ?? []) : one)),
    ...added.map((one) => ({ ...one, id: freeId(one.id, ids) })),
  ];
}

/** An updated project in which the work that was added here has gone along with what the file says is done. */
export function withAddedWorkGoneOn(updated: Schedule, file: Schedule, own: Schedule, to: Renames): Schedule {
  const inFile = byId(file.assignments);
  const added = updated.assignments.filter(({ id }) => !inFile.has(id));
  if (added.length === 0) return updated;
  const worked = new Set(added.map(({ activityId }) => activityId));
  const before = own.activities.map((activity) => ({ ...activity, id: to.activities(activity.id) ?? '' }));
  const [was, is] = [before, updated.activities].map((activities) => ({
    ...updated,
    activities: activities.filter(({ id }) => worked.has(id)),
    assignments: added,
  }));
  const { assignments } = withSettledProgress(was, is);
  const now = byId(assignments);
  return {
    ...updated,
    assignments: updated.assignments.flatMap((one) => (inFile.has(one.id) ? one : (now.get(one.id) ?? []))),
  };
}

/** Work that has not begun goes out to Microsoft Project with what remains of it. Back as it went, it has its budget again. */
function withBudgetsOfHere({ newer, own, to }: Versions): Schedule {
  if (!isFromMsProject(newer)) return newer;
  const keyOf = (activityId = '', resourceId = '') => `${activityId}\t${resourceId}`;
  const waiting = own.assignments.filter((one) => one.actualQty === 0 && one.budgetQty !== one.remainingQty);
  const sent = new Map(waiting.map((one) => [keyOf(to.activities(one.activityId), to.resources(one.resourceId)), one]));
  const assignments = newer.assignments.map((one) => {
    const mine = sent.get(keyOf(one.activityId, one.resourceId));
    const isAsSent = mine && [one.budgetQty, one.remainingQty].every((qty) => Math.abs(qty - mine.remainingQty) < 0.02);
    return isAsSent ? { ...one, budgetQty: mine.budgetQty, budgetCost: mine.budgetCost } : one;
  });
  return { ...newer, assignments };
}

/** The newer issue with the work that neither the older one nor the open project has, at the prices that hold here. */
function withNewWorkPriced({ older, newer, own, to }: Versions, resources: Resource[]): Schedule {
  const inFile = byId(newer.resources);
  const pricesOf = (resource?: Resource) => [resource?.pricePerUnit, resource?.prices, resource?.rates];
  const otherPriced = resources.filter((one) => !sameJson(pricesOf(inFile.get(one.id)), pricesOf(one)));
  const pricedHere = new Set(otherPriced.map(({ id }) => id));
  if (pricedHere.size === 0) return newer;
  const keyOf = (activityId = '', resourceId = '') => `${activityId}\t${resourceId}`;
  // Without hours and money, nothing was known of the work but who would do it.
  const [before, here] = [older.assignments ?? [], own.assignments].map((list) =>
    countedBy(list.filter(isLoaded), (one) => keyOf(to.activities(one.activityId), to.resources(one.resourceId))),
  );
  const seen = new Map<string, number>();
  const priced = { ...newer, resources };
  const assignments = newer.assignments.map((one) => {
    if (!pricedHere.has(one.resourceId)) return one;
    const key = keyOf(one.activityId, one.resourceId);
    const number = (seen.get(key) ?? 0) + 1;
    seen.set(key, number);
    const isKnown = number <= Math.max(before.get(key) ?? 0, here.get(key) ?? 0);
    return isKnown ? one : repriced(newer, priced, one, assignmentParts);
  });
  return { ...newer, assignments };
}

const isLoaded = (one: Assignment) =>
  assignmentParts.some((part) => one[`${part}Qty`] !== 0 || one[`${part}Cost`] !== 0);

/** What a file would have said of an assignment, as far as can be told: nothing of what it has no place for, and no price. */
function asInFile(assignment: Assignment, fields: Fields): Assignment {
  const { resourceId } = assignment;
  const unsaid = Object.fromEntries(fields.map((field) => [field, undefined]));
  return { ...assignment, ...unsaid, resourceId, budgetCost: 0, actualCost: 0, remainingCost: 0 };
}

const hours = ['budgetQty', 'actualQty', 'remainingQty'] as const;
const costFields = ['budgetCost', 'actualCost', 'remainingCost'] as const;

function settledAssignment(
  { newer, own }: Pick<Versions, 'newer' | 'own'>,
  fields: Fields,
  before: Assignment | undefined,
  now: Assignment,
  mine: Assignment,
): Assignment {
  // Whoever was taken off here comes back once the file says something else of his work.
  const isAsBefore = before && haveSame(hours, [before], [now]) && mine.actualQty === now.actualQty;
  if (isAsBefore && hasLeft(mine)) return mine;
  const others = fields.filter((field) => now[field] !== mine[field]);
  const entered = settledFields<Assignment, keyof Assignment>(others, before, now, mine);
  const costs = settledCosts(before, now, mine);
  const next = withSettings({ ...now, ...costs }, entered);
  const here = costs.actualCost === undefined ? undefined : findAssignment(own.assignments, mine.id);
  return goingOnFrom(newer, here ? paidByDay(own, here, newer, next) : next);
}

/** An updated assignment, whose work goes on from what the newer issue says is done: by its plan, where this still adds up. */
function goingOnFrom({ activities }: Schedule, assignment: Assignment): Assignment {
  const { buckets, doneBefore, activityId, actualQty, remainingQty } = assignment;
  const isPlanned = buckets && Math.abs(sum(buckets.map(({ qty }) => qty)) - remainingQty) <= 0.005;
  const next = isPlanned ? assignment : withoutBuckets(assignment);
  const activity = findActivity(activities, activityId);
  if (!activity || activity.status === 'not-started') return withSettings(next, { doneBefore: undefined });
  const isAsBefore = doneBefore && Math.abs(doneBefore.qty - actualQty) <= 0.01;
  const goesOn = isAsBefore || (isPlanned && actualQty !== 0);
  return goesOn ? { ...next, doneBefore: doneSoFar(activity, next) } : next;
}
