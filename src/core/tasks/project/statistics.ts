/*
 * Condenses a schedule into one set of project figures. The tasks that count are turned into
 * figures one by one, these are rolled up into a single row, and the row is then converted from
 * hours to days and rounded. The default calendar is used throughout, for the roll-up, the
 * lateness and the length of a day, so that the figures agree with one another.
 */
import { roundTo } from '../../../basics/numbers';
import { remembered } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { activityCosts } from '../../cost/activity-costs';
import { hasBaseline } from '../../schedule/assigned-baseline';
import { countedSchedule, datedActivities } from '../../schedule/counted';
import { defaultCalendar, hoursAsDays, hoursPerDay } from '../../schedule/lookups';
import { activityMember } from '../../schedule/own-project';
import type { Schedule } from '../../schedule/schedule';
import { withSoundBaseline } from '../../schedule/stray-dates';
import { hoursFrom, hoursLate, rollUpFigures, taskFigures } from '../sheet/figures';

interface Dates {
  start: Time | null;
  finish: Time | null;
}

interface Totals {
  current: number;
  baseline: number;
  actual: number;
  remaining: number;
}

/**
 * Dates and day counts that cannot be told are null; work and cost are numbers throughout, 0 where
 * there is none.
 */
interface ProjectStatistics {
  current: Dates;
  baseline: Dates;
  /**
   * The finish stays null while a counted task is still open.
   */
  actual: Dates;
  /** How late it is, in days of the project. */
  variance: { startDays: number | null; finishDays: number | null };
  /**
   * The actual and remaining days are shares of the current duration by percent complete, not
   * measured between dates. Each is rounded by itself, so the two can differ from the current days
   * by a tenth.
   */
  durationDays: Omit<Totals, 'baseline'> & { baseline: number | null };
  /** In hours. */
  work: Totals;
  cost: Totals;
  /**
   * Goes by the rolled-up progress of the tasks, whereas the next one goes by hours of work; the
   * two can differ.
   */
  percentComplete: number;
  workPercentComplete: number;
}

/** How a project stands as a whole: its dates, work and cost beside those of its baseline. */
export const computeProjectStatistics = remembered((project: Schedule): ProjectStatistics => {
  const schedule = countedSchedule(project);
  // Dates, work and costs below all come from this one list, so a task left out here is missing
  // from every total.
  const tasks = withSoundBaseline(datedActivities(schedule.activities));
  // Taken from the counted schedule and looked up by task id.
  const costs = activityCosts(schedule);
  const calendar = defaultCalendar(schedule);
  const figures = rollUpFigures(
    tasks.map((task) =>
      taskFigures(task, costs.get(task.id), { hasBaseline: hasBaseline(schedule, activityMember(schedule, task)) }),
    ),
    calendar,
  );
  const current = { start: figures.start, finish: figures.finish };
  const baseline = { start: figures.baselineStart, finish: figures.baselineFinish };
  // Rounds to a tenth of a day. Null hours stay null, as for the length of a baseline that does
  // not exist.
  const inDays = (hours: number | null) => hoursAsDays(hours, hoursPerDay(calendar), 1);
  // The roll-up gives a duration even without tasks, which is then 0.
  const days = inDays(figures.durationH)!;

  // Kept in a variable because the work percentage is taken from these rounded figures; it is 0
  // without any work, which avoids a division by zero.
  const work = totals(figures.work, figures.baselineWork, figures.actualWork, figures.remainingWork);
  return {
    current,
    baseline,
    actual: { start: figures.actualStart, finish: figures.actualFinish },
    variance: {
      startDays: inDays(hoursLate(calendar, current.start, baseline.start)),
      finishDays: inDays(hoursLate(calendar, current.finish, baseline.finish)),
    },
    durationDays: {
      current: days,
      baseline: inDays(hoursFrom(calendar, baseline.start, baseline.finish)),
      actual: roundTo((days * figures.pct) / 100, 1),
      remaining: roundTo((days * (100 - figures.pct)) / 100, 1),
    },
    work,
    cost: totals(figures.cost, figures.baselineCost, figures.actualCost, figures.remainingCost),
    percentComplete: Math.round(figures.pct),
    workPercentComplete: work.current === 0 ? 0 : Math.round((work.actual / work.current) * 100),
  };
});

/**
 * All four parameters are plain numbers, so the compiler does not notice two that are swapped; the
 * order must match that of the calls.
 */
function totals(current: number, baseline: number, actual: number, remaining: number): Totals {
  // Two decimals serve hours as well as money, and drop the tiny remainders of adding fractions.
  const cents = (amount: number) => roundTo(amount, 2);
  return { current: cents(current), baseline: cents(baseline), actual: cents(actual), remaining: cents(remaining) };
}
