import { entryOf } from '../../basics/grouping';
import { roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { type Time, wallClockNow } from '../../basics/time';
import { workClock } from '../calendar/work-clock';
import type { Activity } from '../schedule/activity';
import { countedActivities } from '../schedule/counted';
import { assigneeType, byId, memberCalendar, sharedId } from '../schedule/lookups';
import { memberId } from '../schedule/member-ids';
import { memberActivities, memberProject, ownProject } from '../schedule/own-project';
import { wholeProject } from '../schedule/part-of-project';
import type { PeriodActuals, Schedule, StoredPeriod } from '../schedule/schedule';
import { plainCount, type WorkCount } from '../schedule/work-spans';
import { activityCosts, noExpenses } from './activity-costs';
import { linear } from './curves';
import { lastDayBefore } from './over-time';
import { latestFirst, storedId } from './stored-actuals';
import { alongWork, type Use } from './uses';

/*
 * Work that is gone by now: an assignment, an expense or a whole activity was deleted, or is inactive. It was done all the same,
 * and the closed periods tell of it. At the data date, it comes off.
 */

/** What may have been done on it: money or hours that were spent, or earned. */
export type Removed = Spent | 'earnedCost' | 'earnedHours';
type Spent = 'cost' | 'labor' | 'equipment';

/** When that was done on what is gone from a project by now. */
export function removedOverTime(schedule: Schedule, what: Removed, now: Time = wallClockNow()): readonly Use[] {
  return activitiesWithLess(schedule).flatMap(({ id, ...project }) => {
    const { periods = [], dataDate } = memberProject(schedule, project.member);
    const today = dataDate ?? now;
    const closed = latestFirst(periods).filter(({ date }) => date < today);
    const reported = closed.toReversed().map(({ date, actuals }): Reported => {
      if (!Object.hasOwn(actuals, id)) return { date, amount: 0 };
      const { actualStart: from, actualFinish: to } = actuals[id];
      return { date, amount: amountGone(project, id, actuals[id], what), from, to };
    });
    const count = plainCount(workClock(memberCalendar(schedule, project.member)));
    return usesBetween(count, [...reported, { date: today, amount: 0 }]);
  });
}

/** How much had been done of something by a date, and when, as far as that is known. */
interface Reported {
  date: Time;
  amount: number;
  from?: Time | undefined;
  to?: Time | undefined;
}

/** What was done from one date to the next. What comes off does so at the end. */
function usesBetween(count: WorkCount, reported: readonly Reported[]): Use[] {
  let last: Reported = { date: Number.NEGATIVE_INFINITY, amount: 0 };
  return reported.flatMap((next) => {
    const { date, amount, from = last.date, to = date } = next;
    const span = { from: Math.max(last.date, from), to: Math.min(date, to) };
    const end = lastDayBefore(date, last.date);
    const step = amount - last.amount;
    last = next;
    if (step === 0) return [];
    const isDated = step > 0 && Number.isFinite(span.from) && span.from < span.to;
    return alongWork(step, isDated ? span : end, count, linear);
  });
}

/** A project that may be open with others, and has stored its records under its own ids. */
interface OwnProject {
  schedule: Schedule;
  member: string | null;
}

/** The activities that are gone, or have lost some of what was told of them, by the ids under which that is stored. */
const activitiesWithLess = remembered((schedule: Schedule): readonly (OwnProject & { id: string })[] => {
  const { projects } = schedule;
  const members = projects?.length ? projects.map(({ key }) => key) : [null];
  return members.flatMap((member) => {
    const { periods } = memberProject(schedule, member);
    const project = { schedule, member };
    const told = periods ? [...recordsIn(periods)] : [];
    return told.flatMap(([id, records]) => (hasAll(project, id, records) ? [] : { ...project, id }));
  });
});

type Records = Record<'assignments' | 'expenses', string[]>;

/** The assignments and expenses of which some periods tell, by the id of their activity. */
const recordsIn = remembered((periods: readonly StoredPeriod[]): ReadonlyMap<string, Records> => {
  const found = new Map<string, Records>();
  for (const { actuals } of periods) {
    for (const [id, { assignments = {}, expenses = {} }] of Object.entries(actuals)) {
      const records = entryOf(found, id, () => ({ assignments: [], expenses: [] }));
      for (const one of Object.keys(assignments)) if (!records.assignments.includes(one)) records.assignments.push(one);
      for (const one of Object.keys(expenses)) if (!records.expenses.includes(one)) records.expenses.push(one);
    }
  }
  return found;
});

function hasAll(project: OwnProject, id: string, { assignments, expenses }: Records): boolean {
  const activity = activityIn(project, id);
  if (!activity) return isElsewhere(project, id);
  // Earlier builds have told sums alone.
  if (assignments.length + expenses.length === 0) return activityCosts(project.schedule).has(activity.id);
  return (
    assignments.every((one) => assignmentOn(project, activity, one)) &&
    expenses.every((one) => expenseOn(project, activity, one))
  );
}

/** Whether an activity was only left out by a filter, or moved to an open project where no closed period tells of it either. */
function isElsewhere({ schedule, member }: OwnProject, id: string): boolean {
  const moved = member === null ? undefined : byId(countedActivities(schedule.activities)).get(memberId(member, id));
  return wholeProject(schedule) !== schedule || (moved !== undefined && !ownProject(schedule, moved).periods?.length);
}

function amountGone(project: OwnProject, id: string, then: PeriodActuals, what: Removed): number {
  const activity = activityIn(project, id);
  if (what === 'earnedCost' || what === 'earnedHours') {
    return activity ? 0 : (then.earned?.[what === 'earnedCost' ? 'cost' : 'units'] ?? 0);
  }
  const sum = then[sums[what]] ?? 0;
  if (!activity) return sum;
  const stored = { ...then, ...then.asStored }[sums[what]] ?? 0;
  const gone = stored - (storedOfRest(project, activity, then, what) ?? stored);
  // What was entered in the place of a sum goes for each part alike.
  return stored === 0 ? 0 : roundTo((sum * gone) / stored, 4);
}

const sums = { cost: 'actualCost', labor: 'actualUnits', equipment: 'equipmentUnits' } as const;

/** What was stored of the assignments and expenses that an activity still has. Undefined where that is the whole sum. */
function storedOfRest(
  project: OwnProject,
  activity: Activity,
  { assignments, expenses }: PeriodActuals,
  what: Spent,
): number | undefined {
  const { schedule } = project;
  // An earlier build has told the sum alone: it is that of all that there is.
  if (!assignments || !expenses) return activityCosts(schedule).has(activity.id) ? undefined : 0;
  const isCost = what === 'cost';
  let rest = 0;
  for (const [id, { units, cost }] of Object.entries(assignments)) {
    const one = assignmentOn(project, activity, id);
    if (one && (isCost || assigneeType(schedule.resources, one) === what)) rest += isCost ? cost : units;
  }
  for (const [id, cost] of Object.entries(expenses)) if (isCost && expenseOn(project, activity, id)) rest += cost;
  return rest;
}

const activityIn = ({ schedule, member }: OwnProject, id: string) =>
  byStoredId(memberActivities(schedule, member)).get(id);

const byStoredId = remembered(
  (activities: readonly Activity[]): ReadonlyMap<string, Activity> =>
    new Map(countedActivities(activities).map((activity) => [storedId(activity), activity])),
);

const assignmentOn = ({ schedule }: OwnProject, activity: Activity, id: string) =>
  recordOn(activity, schedule.assignments, id);

const expenseOn = ({ schedule }: OwnProject, activity: Activity, id: string) =>
  recordOn(activity, schedule.registers?.expenses ?? noExpenses, id);

function recordOn<Item extends { id: string; activityId: string | null }>(
  { id: activityId, projectId }: Activity,
  records: readonly Item[],
  id: string,
): Item | undefined {
  const record = byId(records).get(projectId ? sharedId(records, projectId, id) : id);
  return record?.activityId === activityId ? record : undefined;
}
