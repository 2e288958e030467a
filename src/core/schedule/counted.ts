import { remembered, rememberedTogether } from '../../basics/remembered';
import { type Activity, isActiveTask, type Relationship } from './activity';
import { byId } from './lookups';
import type { RegisterRow, Schedule } from './schedule';

/*
 * An inactive activity is kept and shown, but it is no part of the plan: nothing that is told of a project counts it.
 * Each of these gives the very same value when every activity is active.
 */

/** What a screen says of an inactive activity that it shows; nothing of any other. */
export function inactiveNote({ inactive }: Pick<Activity, 'inactive'>): string | undefined {
  return inactive ? 'Inactive: it is no part of the plan, and counts in no date, cost or other figure.' : undefined;
}

/** The name of an activity, with that note. */
export function notedName(activity: Pick<Activity, 'name' | 'inactive'>): string {
  return [activity.name, inactiveNote(activity)].filter(Boolean).join('\n');
}

/** The activities that dates, counts and figures are told of. */
export const countedActivities = remembered((activities: readonly Activity[]): Activity[] =>
  activities.some(({ inactive }) => inactive)
    ? activities.filter(({ inactive }) => !inactive)
    : (activities as Activity[]),
);

/** Whether some activities are inactive. */
export function hasInactive({ activities }: Pick<Schedule, 'activities'>): boolean {
  return countedActivities(activities) !== activities;
}

/** Those of them that have dates of their own: all but the WBS summaries, which repeat what is said of others. */
export const datedActivities = remembered((activities: readonly Activity[]): Activity[] =>
  activities.every(isActiveTask) ? (activities as Activity[]) : activities.filter(isActiveTask),
);

/** The records of activities, such as assignments, that belong to one that counts or to none. */
const countedRecords = rememberedTogether(
  <Item extends { activityId: string | null }>(records: readonly Item[], activities: readonly Activity[]): Item[] => {
    const known = byId(activities);
    const counts = ({ activityId }: Item) => !(activityId !== null && known.get(activityId)?.inactive);
    return records.every(counts) ? (records as Item[]) : records.filter(counts);
  },
) as <Item extends { activityId: string | null }>(records: readonly Item[], activities: readonly Activity[]) => Item[];

const countedLinks = rememberedTogether((links: readonly Relationship[], counted: readonly Activity[]) => {
  const known = byId(counted);
  return links.filter(({ predecessorId, successorId }) => known.has(predecessorId) && known.has(successorId));
});

/** The project without its inactive activities and all that belongs to them. */
export const countedSchedule = remembered((schedule: Schedule): Schedule => {
  const { activities, relationships, assignments, registers } = schedule;
  const counted = countedActivities(activities);
  if (counted === activities) return schedule;
  const expenses: RegisterRow[] | undefined = registers?.expenses && countedRecords(registers.expenses, activities);
  return {
    ...schedule,
    activities: counted,
    relationships: countedLinks(relationships, counted),
    assignments: countedRecords(assignments, activities),
    ...(expenses && { registers: { ...registers, expenses } }),
  };
});
