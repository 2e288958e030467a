import { makeId } from '../../basics/ids';
import { dayMs, latest, type Time } from '../../basics/time';
import { plannedAssignment } from '../cost/assignment-costs';
import { lagDayHours } from '../merged-projects/lag-calendar';
import type { Activity, Relationship, RelationshipType } from '../schedule/activity';
import { byId, findActivity } from '../schedule/lookups';
import { ownDataDate } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';
import { activityOf, type NewActivityDefaults, newActivityDefaults, newActivityWbs } from './new-activity';

/** A link that an activity is to get with another one. */
export interface PlannedLink {
  /** The other activity. */
  id: string;
  type: RelationshipType;
  lagDays: number;
}

export interface PlannedResource {
  id: string;
  units: number;
}

/** An activity that is still being put together, with the links and the resources that it is to come with. */
export interface ActivityPlan extends NewActivityDefaults {
  id: string;
  name: string;
  wbsId: string | null;
  predecessors: readonly PlannedLink[];
  successors: readonly PlannedLink[];
  resources: readonly PlannedResource[];
}

/** What is proposed for a new activity: to stand beside the selected one and to follow it. */
export function proposedActivity(schedule: Schedule, selected: Activity | null): ActivityPlan {
  return {
    ...newActivityDefaults(schedule, selected),
    id: makeId('act'),
    name: '',
    wbsId: newActivityWbs(schedule, selected),
    predecessors: selected ? [{ id: selected.id, type: 'FS', lagDays: 0 }] : [],
    successors: [],
    resources: [],
  };
}

/** Adds an activity with its links and assignments. What they refer to may have gone since it was planned. */
export function addPlannedActivity(schedule: Schedule, plan: ActivityPlan, now: Time): Schedule {
  const { predecessors, successors, resources, ...fields } = plan;
  const activity = activityOf(schedule, { ...fields, start: ownDataDate(schedule, fields) ?? now });
  const startAfter = ({ id, type, lagDays }: PlannedLink) => {
    const other = findActivity(schedule.activities, id);
    const from = type === 'FS' ? other?.finish : type === 'SS' ? other?.start : null;
    return from == null ? null : from + lagDays * dayMs;
  };
  const linksOf = (links: readonly PlannedLink[], ends: (other: Activity) => [before: Activity, after: Activity]) =>
    links.flatMap(({ id, type, lagDays }): Relationship[] => {
      const other = findActivity(schedule.activities, id);
      if (!other) return [];
      const [before, after] = ends(other);
      const lagHours = lagDays * lagDayHours(schedule, {}, before, after);
      return [{ id: makeId('rel'), predecessorId: before.id, successorId: after.id, type, lagHours }];
    });
  const withActivity = (one: Activity) => ({ ...schedule, activities: [...schedule.activities, one] });
  // Only a run puts it where it belongs, but those who work on it cost what they will then.
  const due = withActivity({ ...activity, start: latest([activity.start, ...predecessors.map(startAfter)]) });
  return {
    ...withActivity(activity),
    relationships: [
      ...schedule.relationships,
      ...linksOf(predecessors, (other) => [other, activity]),
      ...linksOf(successors, (other) => [activity, other]),
    ],
    assignments: [
      ...schedule.assignments,
      ...resources.flatMap(({ id, units }) => {
        const resource = byId(schedule.resources).get(id);
        return resource ? [plannedAssignment(due, activity, { resource }, units)] : [];
      }),
    ],
  };
}
