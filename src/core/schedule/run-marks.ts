import type { Activity } from './activity';
import type { ActivityFieldWith } from './activity-fields';

/** What a scheduling run says of work, as an activity has it that is none or does not count. */
const noMarks = {
  critical: false,
  longestPath: false,
  totalFloatHours: null,
  freeFloatHours: null,
  lateStart: null,
  lateFinish: null,
  floatPath: null,
  floatPathOrder: null,
  leveledDelayHours: null,
} satisfies Required<Pick<Activity, ActivityFieldWith<'run'>>>;

const markedFields = Object.keys(noMarks) as (keyof typeof noMarks)[];

/** The activity without the marks that it has from a run before it was changed, or from a file. */
export function withoutMarks(activity: Activity): Activity {
  const marks = markedFields.filter((field) => (activity[field] ?? noMarks[field]) !== noMarks[field]);
  return marks.length === 0
    ? activity
    : { ...activity, ...Object.fromEntries(marks.map((field) => [field, noMarks[field]])) };
}

/** The activities, of which the inactive ones have no float and are not critical. Mostly it is the very same list. */
export function withIdleUnmarked(activities: Activity[]): Activity[] {
  return activities.some((activity) => activity.inactive && withoutMarks(activity) !== activity)
    ? activities.map((activity) => (activity.inactive ? withoutMarks(activity) : activity))
    : activities;
}
