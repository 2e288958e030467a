import type { DateSpan } from '../../../basics/date-span';
import { clamp } from '../../../basics/numbers';
import { remembered } from '../../../basics/remembered';
import { formatMonth, monthStart, monthStartPlus, monthsBetween, type Time } from '../../../basics/time';
import { type Activity, isMilestone } from '../../schedule/activity';
import { type DatedActivity, hasDates } from '../../schedule/bar-dates';
import { countedActivities } from '../../schedule/counted';
import { statusDateOf } from '../../schedule/own-project';
import type { Schedule } from '../../schedule/schedule';
import { firstTaskStart, latestFinish, scheduleSpan } from '../../schedule/span';

/** The whole project on one line, with everything from left to right. Places are percents of its length. */
export interface Timeline extends DateSpan {
  months: { at: number; label: string }[];
  /** Each with its number in the order of the project, from 0. */
  bars: { task: DatedActivity; at: number; width: number; index: number }[];
  milestones: { task: StartedActivity; at: number }[];
  /** How many more would belong on it. */
  leftOut: number;
  statusDate: { date: Time; at: number } | null;
}

type StartedActivity = Activity & { start: Time };

const mostBars = 12;
const mostMilestones = 40;
const mostMonthLabels = 14;

/**
 * What the planner has put on the timeline, or all milestones as long as that is nothing. Null when the project has no
 * dates.
 */
export const projectTimeline = remembered((schedule: Schedule): Timeline | null => {
  const activities = countedActivities(schedule.activities);
  const statusDate = statusDateOf(schedule);
  const span = scheduleSpan(schedule);
  if (!span) return null;
  const length = Math.max(1, span.finish - span.start);
  const placeOf = (time: Time) => clamp(((time - span.start) / length) * 100, 0, 100);

  const chosen = activities.filter(({ onTimeline }) => onTimeline);
  const tasks = chosen.filter((task) => !isMilestone(task)).filter(hasDates);
  const milestones = (chosen.length > 0 ? chosen : activities).filter(isMilestone).filter(hasStart);
  return {
    start: firstTaskStart(activities) ?? span.start,
    finish: latestFinish(activities) ?? span.finish,
    months: labelledMonths(span).map((month) => ({ at: placeOf(month), label: formatMonth(month) })),
    bars: fromLeft(
      tasks.slice(0, mostBars).map((task, index) => {
        const at = placeOf(task.start);
        return { task, at, width: Math.max(1, placeOf(task.finish) - at), index };
      }),
    ),
    milestones: fromLeft(milestones.slice(0, mostMilestones).map((task) => ({ task, at: placeOf(task.start) }))),
    leftOut: Math.max(0, tasks.length - mostBars) + Math.max(0, milestones.length - mostMilestones),
    statusDate: statusDate === null ? null : { date: statusDate, at: placeOf(statusDate) },
  };
});

function fromLeft<Item extends { at: number }>(items: Item[]): Item[] {
  return items.sort((a, b) => a.at - b.at);
}

function hasStart(task: Activity): task is StartedActivity {
  return task.start !== null;
}

/** The months that begin within a span, or as many of them, evenly spread, as can be labelled. */
function labelledMonths({ start, finish }: DateSpan): Time[] {
  const last = monthStart(finish);
  const count = monthsBetween(start, last) - (last === finish ? 1 : 0);
  const step = Math.max(1, Math.ceil(count / mostMonthLabels));
  return Array.from({ length: Math.max(0, Math.ceil(count / step)) }, (_, i) => monthStartPlus(start, 1 + i * step));
}
