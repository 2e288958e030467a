/*
 * Sums up a whole schedule for comparison with its baseline. Dates and durations come from the
 * tasks, while work and cost come from the totals of the assignments. The two kinds of completion
 * differ accordingly: one weighs tasks by their duration, the other sets actual hours against all
 * hours of work.
 */
import { maxOfDefined, minOfDefined, roundTo, sum } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { dayMs, type Time } from '../../basics/time';
import type { Schedule } from '../schedule/schedule';
import { type AssignmentTotals, assignmentTotals } from './sheet/figures';

interface Dates {
  start: Time | null;
  finish: Time | null;
}

interface Amounts {
  current: number;
  baseline: number;
  actual: number;
  remaining: number;
}

export interface ProjectStatistics {
  current: Dates;
  baseline: Dates;
  actual: Dates;
  /** In days of a week of five. */
  variance: { startDays: number | null; finishDays: number | null };
  durationDays: Omit<Amounts, 'baseline'> & { baseline: number | null };
  /** In hours. */
  work: Amounts;
  cost: Amounts;
  percentComplete: number;
  workPercentComplete: number;
}

/** How a project stands as a whole: its dates, work and cost beside those of its baseline. */
export const computeProjectStatistics = remembered((schedule: Schedule): ProjectStatistics => {
  const tasks = schedule.activities.filter(({ type, inactive }) => type !== 'wbs-summary' && !inactive);
  const earliest = (field: DateField) => minOfDefined(tasks.map((task) => task[field]));
  const latest = (field: DateField) => maxOfDefined(tasks.map((task) => task[field]));
  const current = { start: earliest('start'), finish: latest('finish') };
  const baseline = { start: earliest('baselineStart'), finish: latest('baselineFinish') };
  // A single unfinished task leaves the project without an actual finish, even if others have one.
  const isDone = tasks.every(({ actualFinish }) => actualFinish !== null);

  const hours = sum(tasks.map(({ originalDurationHours }) => originalDurationHours ?? 0));
  const hoursDone = sum(tasks.map((task) => ((task.originalDurationHours ?? 0) * task.percentComplete) / 100));
  // Long tasks weigh more: 80 hours done and 240 not begun give 25. The same share later divides
  // the duration, so 10 days become 2.5 actual and 7.5 remaining.
  const percentComplete = wholeShare(hoursDone, hours);
  // Without dates the current duration counts as 0, while that of the baseline stays null to tell
  // a missing baseline from a short one.
  const days = daySpan(current.start, current.finish) ?? 0;

  const totals = [...assignmentTotals(schedule.assignments, schedule.resources).values()];
  // Rounded only after adding up, so that small differences do not pile up over many assignments.
  const total = (field: keyof AssignmentTotals) => roundTo(sum(totals.map((one) => one[field])), 2);
  const work = { current: total('work'), baseline: total('bw'), actual: total('aw'), remaining: total('rw') };
  return {
    current,
    baseline,
    actual: { start: earliest('actualStart'), finish: isDone ? latest('actualFinish') : null },
    variance: {
      startDays: daySpan(baseline.start, current.start),
      finishDays: daySpan(baseline.finish, current.finish),
    },
    durationDays: {
      current: days,
      baseline: daySpan(baseline.start, baseline.finish),
      actual: roundTo((days * percentComplete) / 100, 1),
      remaining: roundTo((days * (100 - percentComplete)) / 100, 1),
    },
    work,
    cost: { current: total('cost'), baseline: total('bc'), actual: total('ac'), remaining: total('rc') },
    percentComplete,
    workPercentComplete: wholeShare(work.actual, work.current),
  };
});

type DateField = 'start' | 'finish' | `${'actual' | 'baseline'}${'Start' | 'Finish'}`;

/** Calendar days as working days of a week of five, whatever the calendars say. */
function daySpan(from: Time | null, to: Time | null): number | null {
  // Monday 08:00 to Friday 17:00 is 4.375 days and gives 3.1; a full seven days give 5. The result
  // is negative when the second date is the earlier one, as for a project ahead of its baseline.
  return from === null || to === null ? null : roundTo(((to - from) / dayMs) * (5 / 7), 1);
}

function wholeShare(part: number, whole: number): number {
  // Without anything to do the share is 0, where the division would give NaN.
  return whole === 0 ? 0 : Math.round((part / whole) * 100);
}
