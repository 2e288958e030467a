import { roundTo } from '../../../basics/numbers';
import { remembered } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { activityCosts } from '../../cost/activity-costs';
import { countedSchedule, datedActivities } from '../../schedule/counted';
import { projectHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { withSoundBaseline } from '../../schedule/stray-dates';
import { rollUpFigures, taskFigures, workdaysBetween } from '../sheet/figures';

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

interface ProjectStatistics {
  current: Dates;
  baseline: Dates;
  actual: Dates;
  /** In days of a week of five. */
  variance: { startDays: number | null; finishDays: number | null };
  durationDays: Omit<Totals, 'baseline'> & { baseline: number | null };
  /** In hours. */
  work: Totals;
  cost: Totals;
  percentComplete: number;
  workPercentComplete: number;
}

/** How a project stands as a whole: its dates, work and cost beside those of its baseline. */
export const computeProjectStatistics = remembered((project: Schedule): ProjectStatistics => {
  const schedule = countedSchedule(project);
  const tasks = withSoundBaseline(datedActivities(schedule.activities));
  const costs = activityCosts(schedule);
  const figures = rollUpFigures(
    tasks.map((task) => taskFigures(task, costs.get(task.id))),
    projectHoursPerDay(schedule),
  );
  const current = { start: figures.start, finish: figures.finish };
  const baseline = { start: figures.baselineStart, finish: figures.baselineFinish };
  const days = daySpan(current.start, current.finish) ?? 0;

  const work = totals(figures.work, figures.baselineWork, figures.actualWork, figures.remainingWork);
  return {
    current,
    baseline,
    actual: { start: figures.actualStart, finish: figures.actualFinish },
    variance: {
      startDays: daySpan(baseline.start, current.start),
      finishDays: daySpan(baseline.finish, current.finish),
    },
    durationDays: {
      current: days,
      baseline: daySpan(baseline.start, baseline.finish),
      actual: roundTo((days * figures.pct) / 100, 1),
      remaining: roundTo((days * (100 - figures.pct)) / 100, 1),
    },
    work,
    cost: totals(figures.cost, figures.baselineCost, figures.actualCost, figures.remainingCost),
    percentComplete: Math.round(figures.pct),
    workPercentComplete: work.current === 0 ? 0 : Math.round((work.actual / work.current) * 100),
  };
});

function totals(current: number, baseline: number, actual: number, remaining: number): Totals {
  const cents = (amount: number) => roundTo(amount, 2);
  return { current: cents(current), baseline: cents(baseline), actual: cents(actual), remaining: cents(remaining) };
}

function daySpan(from: Time | null, to: Time | null): number | null {
  const days = workdaysBetween(from, to);
  return days === null ? null : roundTo(days, 1);
}
