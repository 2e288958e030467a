import { entryOf } from '../../basics/grouping';
import { rememberedTogether } from '../../basics/remembered';
import { groupKeeper } from '../../basics/unchanged';
import type { Activity, Relationship } from './activity';
import { findAssigned, findLinkEnds } from './activity-places';
import { findActivity, placeOfActivity } from './lookups';
import { type Assignment, hasLeft } from './resources';
import type { RegisterRow, Schedule } from './schedule';

/** The assignments of an activity, in the order of the project. */
export function assignmentsOf({ activities, assignments }: Schedule, activityId: string): Assignment[] {
  return recordsAt(assignments, assignmentChains(activities, assignments), activities, activityId);
}

/** The same without those who have left it: who works on the activity, or did so until it was complete. */
export function crewOf(schedule: Schedule, activityId: string): Assignment[] {
  return assignmentsOf(schedule, activityId).filter((one) => !hasLeft(one));
}

/**
 * The assignments of the activities directly under a WBS node, or under the project. It is the very same list until one of
 * them changes.
 */
export function assignmentsUnder({ activities, assignments }: Schedule, wbsId: string | null): readonly Assignment[] {
  return assignmentsByWbs(activities, assignments).get(wbsId) ?? none;
}

/** The same of the expenses. */
export function expensesUnder({ activities, registers }: Schedule, wbsId: string | null): readonly RegisterRow[] {
  return (registers?.expenses && expensesByWbs(activities, registers.expenses).get(wbsId)) ?? noExpenses;
}

/** The links into an activity, in the order of the project. */
export function linksInto({ activities, relationships }: Schedule, activityId: string): Relationship[] {
  return recordsAt(relationships, linkChains(activities, relationships).to, activities, activityId);
}

/** The links out of an activity, in the order of the project. */
export function linksOutOf({ activities, relationships }: Schedule, activityId: string): Relationship[] {
  return recordsAt(relationships, linkChains(activities, relationships).from, activities, activityId);
}

/**
 * The records of each activity as places in their list: the first by the place of the activity, each next one by that
 * before it; -1 ends them. After an edit, this is made anew many times faster than groups by id.
 */
interface Chains {
  first: Int32Array;
  next: Int32Array;
}

const assignedPlaces = rememberedTogether(findAssigned);

const assignmentChains = rememberedTogether((activities: readonly Activity[], assignments: readonly Assignment[]) =>
  chained(assignedPlaces(activities, assignments), activities.length),
);

/** The links out of activities, and those into them. */
export const linkChains = rememberedTogether(
  (activities: readonly Activity[], relationships: readonly Relationship[]) => {
    const { from, to } = findLinkEnds(activities, relationships);
    return { from: chained(from, activities.length), to: chained(to, activities.length) };
  },
);

function chained(activityPlaces: Int32Array, activityCount: number): Chains {
  const first = new Int32Array(activityCount).fill(-1);
  const next = new Int32Array(activityPlaces.length);
  for (let i = activityPlaces.length - 1; i >= 0; i--) {
    const place = activityPlaces[i];
    if (place < 0) continue;
    next[i] = first[place];
    first[place] = i;
  }
  return { first, next };
}

function recordsAt<Item>(
  records: readonly Item[],
  { first, next }: Chains,
  activities: readonly Activity[],
  activityId: string,
): Item[] {
  const found: Item[] = [];
  const place = placeOfActivity(activities, activityId);
  for (let i = place === undefined ? -1 : first[place]; i >= 0; i = next[i]) found.push(records[i]);
  return found;
}

const keepExpenses = groupKeeper<string | null, RegisterRow>();
const noExpenses: readonly RegisterRow[] = [];

const expensesByWbs = rememberedTogether((activities: readonly Activity[], expenses: readonly RegisterRow[]) => {
  const groups = new Map<string | null, RegisterRow[]>();
  for (const expense of expenses) {
    const activity = expense.activityId && findActivity(activities, expense.activityId);
    if (activity) entryOf(groups, activity.wbsId, () => []).push(expense);
  }
  return keepExpenses(groups);
});

const keepGroups = groupKeeper<string | null, Assignment>();
const none: readonly Assignment[] = [];

const assignmentsByWbs = rememberedTogether((activities: readonly Activity[], assignments: readonly Assignment[]) => {
  const places = assignedPlaces(activities, assignments);
  const groups = new Map<string | null, Assignment[]>();
  assignments.forEach((assignment, i) => {
    if (places[i] >= 0) entryOf(groups, activities[places[i]].wbsId, () => []).push(assignment);
  });
  return keepGroups(groups);
});
