import { type DateSpan, type Dates, isWithin, spanOfDates, widenedSpan } from '../../basics/date-span';
import { remembered } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import { withList } from '../../basics/unchanged';
import type { Activity } from './activity';
import type { ActivityFieldWith } from './activity-fields';
import { baselineDates, currentDates } from './bar-dates';
import type { Schedule } from './schedule';

/**
 * The activities without the baseline dates that lie decades away from all other dates: what is told of a plan must not
 * rest on a mistyped year, so such a date counts as unknown. Mostly it is the very same list.
 */
export const withSoundBaseline = remembered((activities: readonly Activity[]): Activity[] => {
  const span = soundSpan(activities);
  const isSound = (date: Time | null) => date === null || span === null || isWithin(span, date);
  const isWhole = ({ baselineStart, baselineFinish }: Activity) => isSound(baselineStart) && isSound(baselineFinish);
  if (activities.every(isWhole)) return activities as Activity[];
  return activities.map((activity) => {
    if (isWhole(activity)) return activity;
    const { baselineStart, baselineFinish } = activity;
    return {
      ...activity,
      baselineStart: isSound(baselineStart) ? baselineStart : null,
      baselineFinish: isSound(baselineFinish) ? baselineFinish : null,
    };
  });
});

/** The same for all that is told of a whole project. */
export const withoutStrayBaseline = remembered(
  (schedule: Schedule): Schedule => withList(schedule, 'activities', withSoundBaseline(schedule.activities)),
);

/** A date that somebody has entered; without an activity it is the project's own. */
interface EnteredDate {
  activity?: Activity;
  label: string;
  date: Time;
}

/** The entered dates that lie decades away from all others, which are mistyped years. */
export function strayDates({ activities, dataDate, mustFinishBy = null }: Schedule): EnteredDate[] {
  const span = soundSpan(activities, dataDate);
  const isStray = (date: Time | null | undefined): date is Time =>
    date != null && span !== null && !isWithin(widenedSpan(span, (add) => add(date))!, date);
  const found: EnteredDate[] = [];
  if (isStray(dataDate)) found.push({ label: 'data date', date: dataDate });
  if (isStray(mustFinishBy)) found.push({ label: 'must finish by', date: mustFinishBy });
  for (const activity of activities) {
    for (const [field, label] of enteredDates) {
      const value = activity[field];
      const date = typeof value === 'object' ? value?.date : value;
      if (isStray(date)) found.push({ activity, label, date });
    }
  }
  return found;
}

type EnteredField = Exclude<ActivityFieldWith<'date'>, 'start' | 'finish'> | 'constraint' | 'secondaryConstraint';

const dateLabels: Record<EnteredField, string> = {
  baselineStart: 'baseline start',
  baselineFinish: 'baseline finish',
  actualStart: 'actual start',
  actualFinish: 'actual finish',
  constraint: 'primary constraint',
  secondaryConstraint: 'secondary constraint',
  expectedFinish: 'expected finish',
  suspendDate: 'suspend date',
  resumeDate: 'resume date',
  deadline: 'deadline',
};
const enteredDates = Object.entries(dateLabels) as [EnteredField, string][];

/** The time in which a project takes place, whatever year is mistyped in it. */
function soundSpan(activities: readonly Activity[], dataDate: Time | null = null): DateSpan | null {
  const current = currentDates(activities);
  const beside: Dates = (add) => {
    baselineDates(activities)(add);
    add(dataDate);
  };
  const own = spanOfDates(current);
  const all = spanOfDates((add) => {
    current(add);
    beside(add);
  });
  // A mistyped constraint can take the whole schedule away from where it was planned.
  const isAway = all && own && (own.start > all.finish || own.finish < all.start);
  return widenedSpan(isAway ? all : own, beside);
}
