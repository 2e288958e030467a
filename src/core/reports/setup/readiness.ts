/*
 * Judges whether a project has what the figures of a dashboard rest on, as a list of checks with a
 * label, a level and a sentence of detail. One function makes each check, from the chosen baseline
 * and the activities, in the words of the layout. A failed check that is required makes the
 * project unready, while a recommended one only informs. The list is remembered by project and
 * options, and the two filters after it read nothing but level and outcome.
 */
import { counted, nounFor, wholePercent, withCapital } from '../../../basics/texts';
import type { Activity } from '../../schedule/activity';
import { findLinkEnds } from '../../schedule/activity-places';
import { hasBaselineInP6 } from '../../schedule/assigned-baseline';
import { datedActivities } from '../../schedule/counted';
import { ownDataDate } from '../../schedule/own-project';
import type { Schedule } from '../../schedule/schedule';
import { isOpen, workActivities } from '../lists/activity-tests';
import { hasMeasure } from '../metrics/project-figures';
import { rememberedFigures } from '../remembered-figures';
import { type BaselineChoice, baselineChoices, isUsable, isWhole } from './baseline-choices';

/** Something that a project needs before its figures mean anything. */
export interface ReadinessCheck {
  id: string;
  label: string;
  /**
   * False on a recommended check does not make the project unready.
   */
  ok: boolean;
  level: 'required' | 'recommended';
  detail: string;
}

interface ReadinessOptions {
  /**
   * Null picks the assigned baseline, whose choice has null as its id.
   */
  baselineId: string | null;
  /** What the layout in use calls things. */
  words: ReadinessWords;
}

export interface ReadinessWords {
  activity: string;
  activities: string;
  dataDate: string;
  totalFloat: string;
}

/** What a project has for a dashboard that compares with one of its stored baselines, or with the assigned one. */
export const readinessChecks = rememberedFigures((schedule, { baselineId, words }: ReadinessOptions) => {
  // This list has at least the assigned baseline, in first place, so the fallback below finds one
  // even for an id that this project does not store.
  const choices = baselineChoices(schedule);
  const baseline = choices.find(({ id }) => id === baselineId) ?? choices[0];
  const activities = datedActivities(schedule.activities);
  const checks: readonly ReadinessCheck[] = [
    checkBaseline(schedule, activities, baseline, words),
    ...checkBaselineAge(schedule, baseline, words),
    checkDataDate(schedule, words),
    // No run gives a float to levels of effort, nor dates to those that have nothing to span.
    checkDates(workActivities(activities), words),
    checkProgress(schedule, activities, words),
    checkCosts(schedule),
    checkLogic(schedule, activities, words),
  ];
  // The words are part of the remembered key, so a layout with other words gets its own texts.
  return checks;
}, 6);

/** Whether nothing that is required is missing. */
export function readinessMet(checks: readonly ReadinessCheck[]): boolean {
  return unmetChecks(checks).length === 0;
}

/** What is required but missing. */
export function unmetChecks(checks: readonly ReadinessCheck[]): ReadinessCheck[] {
  return checks.filter(({ ok, level }) => !ok && level === 'required');
}

/**
 * Gives one check of three kinds: planned dates standing in, a baseline with gaps, or the plain
 * verdict. Only the last is required, so a baseline that covers at least half of the activities
 * does not hold the dashboard back.
 */
function checkBaseline(
  schedule: Schedule,
  activities: readonly Activity[],
  baseline: BaselineChoice,
  words: ReadinessWords,
): ReadinessCheck {
  const check = { id: 'baseline', label: 'Baseline assigned' };
  // Planned dates that cover less than half fall through to the required check and fail there.
  if (baseline.isPlanned && isUsable(baseline)) {
    const inP6 = hasBaselineInP6(schedule) ? ' P6 has one for this project: export it there to a file of its own.' : '';
    return {
      ...check,
      level: 'recommended',
      ok: false,
      detail: `${baseline.name}: variances and SPI compare with dates that P6 moves along with the schedule.${inP6}`,
    };
  }
  const hasAny = activities.length > 0;
  // With 80 of 100 activities covered, the share of 0.8 lies between usable at 0.5 and whole at
  // 0.9, and the detail tells of the 20 that are missing.
  if (hasAny && isUsable(baseline) && !isWhole(baseline)) {
    const all = counted(activities.length, words.activity, words.activities);
    return {
      ...check,
      id: 'baselineGaps',
      level: 'recommended',
      ok: false,
      detail: `${baseline.missing} of ${all} ${nounFor(baseline.missing, 'is', 'are')} not in the baseline.`,
    };
  }
  // Without activities this fails whatever the coverage.
  return {
    ...check,
    level: 'required',
    ok: hasAny && isUsable(baseline),
    detail: hasAny
      ? `${baseline.name}: ${wholePercent(baseline.coverage)} of ${words.activities} have baseline dates.`
      : `No ${words.activities}.`,
  };
}

/** Only there when it fails. */
function checkBaselineAge({ dataDate }: Schedule, baseline: BaselineChoice, words: ReadinessWords): ReadinessCheck[] {
  // Equal dates pass. If either date is unknown there is nothing to compare, and no check is
  // listed.
  if (dataDate === null || baseline.dataDate === null || baseline.dataDate <= dataDate) return [];
  return [
    {
      id: 'baselineAge',
      label: `Baseline older than the ${words.dataDate}`,
      level: 'recommended',
      ok: false,
      detail: `${baseline.name} was taken at a later ${words.dataDate} than the current schedule.`,
    },
  ];
}

function checkDataDate({ dataDate }: Schedule, words: ReadinessWords): ReadinessCheck {
  const ok = dataDate !== null;
  return {
    id: 'dataDate',
    label: `${withCapital(words.dataDate)} set`,
    level: 'required',
    ok,
    detail: ok
      ? `The ${words.dataDate} is set.`
      : `No ${words.dataDate}: progress and planned-to-date figures cannot be worked out.`,
  };
}

/**
 * A single activity without a start or a finish fails this, whereas a tenth of the open ones may
 * lack a float: 18 of 20 are enough. With none open, the float is not asked for, which also avoids
 * dividing by zero.
 */
function checkDates(
  activities: readonly Activity[],
  { activity, activities: plural, totalFloat }: ReadinessWords,
): ReadinessCheck {
  const all = activities.length;
  const dated = activities.filter(({ start, finish }) => start !== null && finish !== null).length;
  const open = activities.filter(isOpen);
  const withFloat = open.filter(({ totalFloatHours }) => totalFloatHours !== null).length;
  return {
    id: 'scheduled',
    label: 'Schedule calculated',
    level: 'required',
    ok: all > 0 && dated === all && (open.length === 0 || withFloat / open.length >= 0.9),
    detail: `${dated} of ${counted(all, `${activity} has`, `${plural} have`)} dates; ${withFloat} of ${counted(open.length, `open ${activity} has`, `open ${plural} have`)} ${totalFloat}.`,
  };
}

function checkProgress(schedule: Schedule, activities: readonly Activity[], words: ReadinessWords): ReadinessCheck {
  const started = activities.filter(({ actualStart }) => actualStart !== null).length;
  // An activity without a start is not due, as Infinity is less than nothing. One with a start but
  // no data date of its own counts as due.
  const isDue = (activity: Activity) => (activity.start ?? Infinity) < (ownDataDate(schedule, activity) ?? Infinity);
  // A project that has yet to begin passes without actual dates, but only if it has a data date to
  // tell so.
  const nothingIsDue = schedule.dataDate !== null && !activities.some(isDue);
  return {
    id: 'progress',
    label: 'Progress updated',
    level: 'recommended',
    ok: started > 0 || nothingIsDue,
    detail:
      started > 0
        ? `${counted(started, `${words.activity} has an actual start`, `${words.activities} have actual starts`)}.`
        : 'No actual dates yet, so earned progress is zero.',
  };
}

function checkCosts(schedule: Schedule): ReadinessCheck {
  const ok = hasMeasure(schedule, 'cost');
  return {
    id: 'costs',
    label: 'Costs or resources loaded',
    level: 'recommended',
    ok,
    detail: ok
      ? 'Budgeted cost is loaded.'
      : 'No budgeted cost: CPI, EAC and cost S-curves will be empty; progress uses durations instead.',
  };
}

/** The first and the last activity have one end loose; in a large project a few more are let pass. */
function checkLogic(
  { activities: all, relationships }: Schedule,
  activities: readonly Activity[],
  words: ReadinessWords,
): ReadinessCheck {
  // The link ends are compared with places in the full list, so the filter below has to run over
  // that same list and not over the narrower one, whose places would differ.
  const { from, to } = findLinkEnds(all, relationships);
  const [leading, following] = [new Set(from), new Set(to)];
  const loose = all.filter(
    (activity, place) =>
      isOpen(activity) && activity.type !== 'wbs-summary' && !(leading.has(place) && following.has(place)),
  ).length;
  // The limit is two or a twentieth of the activities, whichever is more: 2 for 30 activities, 10
  // for 200.
  return {
    id: 'logic',
    label: 'Logic complete',
    level: 'recommended',
    ok: loose <= Math.max(2, 0.05 * activities.length),
    detail: `${counted(loose, `open ${words.activity} has`, `open ${words.activities} have`)} a missing predecessor or successor.`,
  };
}
