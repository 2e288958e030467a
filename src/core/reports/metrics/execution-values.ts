/*
 * Computes the figure of one execution or schedule health metric and words its label and hint. A
 * record keeps one function for each id; executionMetricValue runs the one asked for and joins the
 * period and counts it returns to the fixed texts. Shares are made from counts of activities or
 * links that pass named tests, then judged against limits. Where there is nothing to divide by,
 * null travels through to the figure and is shown as a dash.
 */
import { counted } from '../../../basics/texts';
import { dayMs, type Time } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import { ownProject } from '../../schedule/own-project';
import type { Schedule } from '../../schedule/schedule';
import { latestBaselineFinish, latestFinish, ownReportDate } from '../../schedule/span';
import {
  type ActivityTestId,
  activitiesPassing,
  countPassing,
  latelyDays,
  workActivities,
} from '../lists/activity-tests';
import { linksPassing } from '../lists/link-tests';
import { indexLimits } from '../tones';
import { earnedSchedule } from './earned-schedule';
import { type ExecutionMetricId, executionMetrics } from './execution-metrics';
import {
  dateFigure,
  decimalFigure,
  type Figure,
  faultFigure,
  indexFigure,
  judgedFigure,
  type MetricValue,
  noFigure,
} from './figures';

/** A figure of how a project keeps to its baseline, or of how sound its schedule is. */
export function executionMetricValue(
  schedule: Schedule,
  id: ExecutionMetricId,
  { days }: { days?: number | undefined } = {},
): MetricValue {
  const { label, hint } = executionMetrics[id];
  // Both are taken out here so that they end up in the texts and not as fields of the result.
  const { period, outOf, ...figure } = figures[id](schedule, days);
  // The figure is spread last, so a hint of its own, as the CPLI can have, replaces the one built
  // here.
  return {
    label: period ? `${label}, ${period}` : label,
    hint: outOf ? `${hint} ${outOf}.` : hint,
    ...figure,
  };
}

interface ExecutionFigure extends Figure {
  /** What is added to the label, and to the hint. */
  period?: string;
  outOf?: string;
}

const figures: Readonly<Record<ExecutionMetricId, (schedule: Schedule, days?: number) => ExecutionFigure>> = {
  bei: (schedule) => {
    // Completed work counts even if it was not due yet: with two due, one of them finished, and
    // one finished early, this is 2 / 2 = 1.
    const index = shareOf(countPassing(schedule, 'complete'), countPassing(schedule, 'due'));
    // 0.95 is already good here, while under indexLimits it gets no tone.
    return indexFigure(index, { good: 0.95, bad: 0.9 });
  },
  // The replacement needs the exact words "baseline finish" in the hint of the table; if they are
  // reworded there, the hint stays as it is.
  cpli: (schedule) => ({
    ...indexFigure(criticalPathLengthIndex(schedule), indexLimits),
    ...(mustFinishOf(schedule) && {
      hint: executionMetrics.cpli.hint.replace('baseline finish', 'must-finish-by date'),
    }),
  }),
  spiT: (schedule) => indexFigure(earnedSchedule(schedule)?.spiT ?? null, indexLimits),
  esFinish: earnedScheduleFinish,
  // The default also applies when the caller passes undefined, as executionMetricValue does
  // without the option.
  ppc: (schedule, days = latelyDays) => {
    const { outOf, ...figure } = keptShare(schedule, 'dueLately', 'missedLately', days);
    return { ...figure, period: `last ${counted(days, 'day')}`, outOf: `${outOf} planned` };
  },
  startsOnTime: (schedule) => keptShare(schedule, 'started', 'startedLate'),
  finishesOnTime: (schedule) => keptShare(schedule, 'finished', 'finishedLate'),
  missingLogic: (schedule) => openShare(schedule, 'missingLogic'),
  leads: (schedule) => faultFigure(linksPassing(schedule, 'lead').length),
  lags: (schedule) =>
    faultShare(linksPassing(schedule, 'lag').length, schedule.relationships.length, 'of relationships'),
  // With both limits at 90 there is no middle ground: 4 of 5 links is 80% and bad.
  fsPct: (schedule) => {
    const all = schedule.relationships.length;
    const finishToStart = all - linksPassing(schedule, 'notFinishToStart').length;
    return {
      ...judgedFigure(percentOf(finishToStart, all), 1, '%', { good: 90, bad: 90 }),
      outOf: `${finishToStart} of ${all}`,
    };
  },
  hardConstraints: (schedule) => openShare(schedule, 'hardConstraint'),
  highFloat: (schedule) => openShare(schedule, 'highFloat'),
  negFloat: (schedule) => faultFigure(countPassing(schedule, 'negativeFloat')),
  longDuration: (schedule) => openShare(schedule, 'longDuration'),
  invalidDates: (schedule) => faultFigure(countPassing(schedule, 'invalidDates')),
};

/**
 * Null instead of the NaN or Infinity that a division by zero would give.
 */
function shareOf(part: number, whole: number): number | null {
  return whole === 0 ? null : part / whole;
}

function percentOf(part: number, whole: number): number | null {
  return whole === 0 ? null : (part / whole) * 100;
}

/** The time left until the project must be finished over the time that its open work takes. */
function criticalPathLengthIndex(schedule: Schedule): number | null {
  const last = lastOpen(schedule);
  // A must-finish date goes before the baseline, even where it is the later of the two.
  const target = mustFinishOf(schedule) ?? latestBaselineFinish(workActivities(schedule.activities));
  if (!last?.finish || target === null) return null;
  const date = ownReportDate(schedule, last);
  // With no time left there is no length to divide by. From 9 March, a finish on the 29th against
  // a target on the 19th gives 10 / 20 = 0.5.
  return last.finish <= date ? null : (target - date) / (last.finish - date);
}

function lastOpen(schedule: Schedule): Activity | undefined {
  const open = activitiesPassing(schedule, 'open');
  const finish = latestFinish(open);
  // Of several that finish last together, the first one decides whose project counts.
  return open.find((activity) => activity.finish === finish);
}

/** By when the project must be finished that lasts longest. */
function mustFinishOf(schedule: Schedule): Time | null {
  // Undefined becomes null here, so that callers have a single value to test for "no such date".
  return ownProject(schedule, lastOpen(schedule) ?? {}).mustFinishBy ?? null;
}

function earnedScheduleFinish(schedule: Schedule): Figure {
  const finish = earnedSchedule(schedule)?.finish ?? null;
  if (finish === null) return noFigure;
  const planned = latestBaselineFinish(workActivities(schedule.activities));
  if (planned === null) return dateFigure(finish);
  // One day of tolerance, inclusive. Without a baseline finish the date is returned above without
  // a tone.
  return { ...dateFigure(finish), tone: finish <= planned + dayMs ? 'good' : 'bad' };
}

/** How many activities kept to the baseline, of those that could. */
function keptShare(schedule: Schedule, could: ActivityTestId, didNot: ActivityTestId, days?: number): ExecutionFigure {
  // Whatever passes `didNot` must also pass `could` over the same days; otherwise the difference
  // is not the number kept.
  const all = countPassing(schedule, could, days);
  const kept = all - countPassing(schedule, didNot, days);
  return { ...judgedFigure(percentOf(kept, all), 0, '%', { good: 90, bad: 75 }), outOf: `${kept} of ${all}` };
}

/**
 * The tests given here have to leave completed activities out, since the share is of the open
 * ones.
 */
function openShare(schedule: Schedule, fault: ActivityTestId): ExecutionFigure {
  return faultShare(countPassing(schedule, fault), countPassing(schedule, 'open'), 'of open activities');
}

/** Faults that a few of all may have. */
function faultShare(count: number, all: number, ofWhat: string): ExecutionFigure {
  const raw = percentOf(count, all);
  const outOf = `${count} ${ofWhat}`;
  // The count is still told in the hint when there is nothing to take a share of.
  if (raw === null) return { ...noFigure, outOf };
  const tone = raw <= 5 ? 'good' : 'bad';
  const share = decimalFigure(raw, 1, '%');
  // The value is set after the spread to replace the bare percentage: 1 of 3 reads "1 (33.3%)",
  // while raw stays the percentage.
  return { ...share, value: `${count} (${share.value})`, tone, outOf };
}
