import { entryOf } from '../../basics/grouping';
import { roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { type Time, wallClockNow } from '../../basics/time';
import { previousEnd, workClock } from '../calendar/work-clock';
import type { Activity } from '../schedule/activity';
import { assigneeType, byId, memberCalendar, sharedId } from '../schedule/lookups';
import { activityMember, memberProject } from '../schedule/own-project';
import type { PeriodActuals, Schedule, StoredPeriod } from '../schedule/schedule';
import { plainCount, type WorkSpan } from '../schedule/work-spans';
import { activityCosts, noExpenses } from './activity-costs';
import { linear } from './curves';
import type { Measure } from './over-time';
import { alongWork, atOnce, type Use } from './uses';

/*
 * Work that is gone by now, as an assignment, an expense or a whole activity was deleted, or is inactive. It was done all the
 * same, and closed periods still tell of it. At the data date, it comes off.
 */

/** When hours of labour or money were spent, or earned, on what is gone by now. */
export function removedOverTime(
  schedule: Schedule,
  told: 'spent' | 'earned',
  measure: Measure,
  now: Time = wallClockNow(),
): readonly Use[] {
  const amountOf = told === 'earned' ? earnedOnGone : spentOnGone;
  return activitiesWithLess(schedule).flatMap(({ id, ...project }) => {
    const { periods = [], dataDate } = memberProject(schedule, project.member);
    const today = dataDate ?? now;
    const closed = earliestFirst(periods).filter(({ date }) => date < today);
    const steps = closed.map(({ date, actuals }) => {
      const then = Object.hasOwn(actuals, id) ? actuals[id] : undefined;
      return { date, then, amount: then ? amountOf(project, id, then, measure) : 0 };
    });
    return usesBetween(project, [...steps, { date: today, then: undefined, amount: 0 }]);
  });
}

/** A project that may be open with others, and has stored its records under its own ids. */
interface OwnProject {
  schedule: Schedule;
  member: string | null;
}

const earliestFirst = remembered((periods: readonly StoredPeriod[]) => periods.toSorted((a, b) => a.date - b.date));

/** The activities that have lost some of what was told of them, or are gone, by the ids under which that is stored. */
const activitiesWithLess = remembered((schedule: Schedule): readonly (OwnProject & { id: string })[] => {
  const { projects } = schedule;
  const members = projects?.length ? projects.map(({ key }) => key) : [null];
  return members.flatMap((member) => {
    const { periods } = memberProject(schedule, member);
    const project = { schedule, member };
    return periods?.length
      ? [...recordsIn(periods)].flatMap(([id, records]) => (isWhole(project, id, records) ? [] : { ...project, id }))
      : [];
  });
});

interface Records {
  assignments: string[];
  expenses: string[];
}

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

/** Whether an activity still has all that was told of it. */
function isWhole(project: OwnProject, id: string, { assignments, expenses }: Records): boolean {
  const activity = activityIn(project, id);
  if (!activity) return false;
  // Earlier builds have told sums alone.
  if (assignments.length + expenses.length === 0) return activityCosts(project.schedule).has(activity.id);
  const hasWork = assignments.every((one) => assignmentOn(project, activity, one));
  return hasWork && expenses.every((one) => expenseOn(project, activity, one));
}

function earnedOnGone(project: OwnProject, id: string, { earned }: PeriodActuals, measure: Measure): number {
  return activityIn(project, id) ? 0 : (earned?.[measure] ?? 0);
}

function spentOnGone(project: OwnProject, id: string, then: PeriodActuals, measure: Measure): number {
  const activity = activityIn(project, id);
  const sumOf = measure === 'cost' ? 'actualCost' : 'actualUnits';
  const whole = then[sumOf];
  if (!activity) return whole;
  const stored = then.asStored?.[sumOf] ?? whole;
  if (stored === 0) return 0;
  const left = storedOfRest(project, activity, then, measure) ?? stored;
  // What was entered instead of the sum goes for each part alike.
  return roundTo((whole * (stored - left)) / stored, 4);
}

/** What was stored of the records that an activity still has. An earlier build has told the sum alone, which is that of all of them. */
function storedOfRest(
  project: OwnProject,
  activity: Activity,
  { assignments, expenses }: PeriodActuals,
  measure: Measure,
): number | undefined {
  const { schedule } = project;
  if (!assignments || !expenses) return activityCosts(schedule).has(activity.id) ? undefined : 0;
  let left = 0;
  for (const [id, amounts] of Object.entries(assignments)) {
    const one = assignmentOn(project, activity, id);
    const counts = one && (measure === 'cost' || assigneeType(schedule.resources, one) === 'labor');
    if (counts) left += amounts[measure];
  }
  if (measure === 'units') return left;
  for (const [id, cost] of Object.entries(expenses)) if (expenseOn(project, activity, id)) left += cost;
  return left;
}

/** What had been done of something by a date, as far as something is told of it. */
interface DoneThen {
  date: Time;
  then: PeriodActuals | undefined;
  amount: number;
}

/** What was done from one date to the next. What comes off does so at the end. */
function usesBetween({ schedule, member }: OwnProject, steps: readonly DoneThen[]): Use[] {
  const clock = workClock(memberCalendar(schedule, member));
  return steps.flatMap(({ date, then, amount }, place) => {
    const last = steps[place - 1] ?? { date: Number.NEGATIVE_INFINITY, amount: 0 };
    const step = amount - last.amount;
    if (step === 0) return [];
    const { actualStart = last.date, actualFinish = date } = then ?? {};
    const span: WorkSpan = { from: Math.max(last.date, actualStart), to: Math.min(date, actualFinish) };
    if (step > 0 && Number.isFinite(span.from) && span.from < span.to) {
      return alongWork(step, span, plainCount(clock), linear);
    }
    // A data date in the morning ends the day before.
    return atOnce(step, Math.max(last.date, previousEnd(clock, date) - 1));
  });
}

function activityIn({ schedule, member }: OwnProject, id: string): Activity | undefined {
  const activity = recordIn(schedule.activities, member, id);
  const isThere = activity && !activity.inactive && (member === null || activityMember(schedule, activity) === member);
  return isThere ? activity : undefined;
}

function assignmentOn({ schedule, member }: OwnProject, { id: activityId }: Activity, id: string) {
  const record = recordIn(schedule.assignments, member, id);
  return record?.activityId === activityId ? record : undefined;
}

function expenseOn({ schedule, member }: OwnProject, { id: activityId }: Activity, id: string) {
  const record = recordIn(schedule.registers?.expenses ?? noExpenses, member, id);
  return record?.activityId === activityId ? record : undefined;
}

function recordIn<Item extends { id: string }>(records: readonly Item[], member: string | null, id: string) {
  return byId(records).get(member === null ? id : sharedId(records, member, id));
}
