import { counted, wholePercent } from '../../../basics/texts';
import type { Activity } from '../../schedule/activity';
import { findLinkEnds } from '../../schedule/activity-places';
import { hasBaselineInP6 } from '../../schedule/assigned-baseline';
import type { Schedule } from '../../schedule/schedule';
import { datedActivities, isOpen } from '../lists/activity-tests';
import { rememberedFigures } from '../remembered-figures';
import { type BaselineChoice, baselineChoices, isUsable } from './baseline-choices';

/** Something that a project needs before its figures mean anything. */
export interface ReadinessCheck {
  id: string;
  label: string;
  ok: boolean;
  level: 'required' | 'recommended';
  detail: string;
  /** What to do when it fails. */
  fix: string;
}

/** What a project has for a dashboard that compares with one of its stored baselines, or with the assigned one. */
export const readinessChecks = rememberedFigures((schedule, baselineId: string | null): readonly ReadinessCheck[] => {
  const choices = baselineChoices(schedule);
  const baseline = choices.find(({ id }) => id === baselineId) ?? choices[0];
  const activities = datedActivities(schedule.activities);
  return [
    checkBaseline(schedule, activities, baseline),
    ...checkBaselineAge(schedule, baseline),
    checkDataDate(schedule),
    checkDates(activities),
    checkProgress(schedule, activities),
    checkCosts(schedule),
    checkLogic(schedule, activities),
  ];
}, 6);

/** Whether nothing that is required is missing. */
export function readinessMet(checks: readonly ReadinessCheck[]): boolean {
  return unmetChecks(checks).length === 0;
}

/** What is required but missing. */
export function unmetChecks(checks: readonly ReadinessCheck[]): ReadinessCheck[] {
  return checks.filter(({ ok, level }) => !ok && level === 'required');
}

function checkBaseline(schedule: Schedule, activities: readonly Activity[], baseline: BaselineChoice): ReadinessCheck {
  const check = { id: 'baseline', label: 'Baseline assigned' };
  if (baseline.isPlanned && isUsable(baseline)) {
    const inP6 = hasBaselineInP6(schedule) ? ' P6 has one for this project: export it there to a file of its own.' : '';
    return {
      ...check,
      level: 'recommended',
      ok: false,
      detail: `${baseline.name}: variances and SPI compare with dates that P6 moves along with the schedule.`,
      fix: `Project › Maintain Baselines: assign a stored baseline, or one from a file.${inP6}`,
    };
  }
  const hasAny = activities.length > 0;
  return {
    ...check,
    level: 'required',
    ok: hasAny && isUsable(baseline),
    detail: hasAny
      ? `${baseline.name}: ${wholePercent(baseline.coverage)} of activities have baseline dates.`
      : 'No activities.',
    fix: "Project › Assign Baselines (or Maintain Baselines to store one), then choose it in the dashboard's Baseline step.",
  };
}

/** Only there when it fails. */
function checkBaselineAge({ dataDate }: Schedule, baseline: BaselineChoice): ReadinessCheck[] {
  if (dataDate === null || baseline.dataDate === null || baseline.dataDate <= dataDate) return [];
  return [
    {
      id: 'baselineAge',
      label: 'Baseline older than the data date',
      level: 'recommended',
      ok: false,
      detail: `${baseline.name} was taken at a later data date than the current schedule.`,
      fix: 'Pick an earlier baseline.',
    },
  ];
}

function checkDataDate({ dataDate }: Schedule): ReadinessCheck {
  const ok = dataDate !== null;
  return {
    id: 'dataDate',
    label: 'Data date set',
    level: 'required',
    ok,
    detail: ok ? 'The data date is set.' : 'No data date: progress and planned-to-date figures cannot be worked out.',
    fix: 'Set the data date in Schedule (F9).',
  };
}

function checkDates(activities: readonly Activity[]): ReadinessCheck {
  const all = activities.length;
  const dated = activities.filter(({ start, finish }) => start !== null && finish !== null).length;
  const open = activities.filter(isOpen);
  const withFloat = open.filter(({ totalFloatHours }) => totalFloatHours !== null).length;
  return {
    id: 'scheduled',
    label: 'Schedule calculated',
    level: 'required',
    ok: all > 0 && dated === all && (open.length === 0 || withFloat / open.length >= 0.9),
    detail: `${dated} of ${counted(all, 'activity has dates', 'activities have dates')}; ${withFloat} of ${counted(open.length, 'open activity has total float', 'open activities have total float')}.`,
    fix: 'Run Schedule (F9).',
  };
}

function checkProgress({ dataDate }: Schedule, activities: readonly Activity[]): ReadinessCheck {
  const started = activities.filter(({ actualStart }) => actualStart !== null).length;
  const nothingIsDue = dataDate !== null && !activities.some(({ start }) => start !== null && start < dataDate);
  return {
    id: 'progress',
    label: 'Progress updated',
    level: 'recommended',
    ok: started > 0 || nothingIsDue,
    detail:
      started > 0
        ? `${counted(started, 'activity has an actual start', 'activities have actual starts')}.`
        : 'No actual dates yet, so earned progress is zero.',
    fix: 'Tools › Update Progress, or enter actuals, then Schedule (F9).',
  };
}

function checkCosts({ assignments }: Schedule): ReadinessCheck {
  const ok = assignments.reduce((total, { budgetCost }) => total + budgetCost, 0) > 0;
  return {
    id: 'costs',
    label: 'Costs or resources loaded',
    level: 'recommended',
    ok,
    detail: ok
      ? 'Budgeted cost is loaded.'
      : 'No budgeted cost: CPI, EAC and cost S-curves will be empty; progress uses durations instead.',
    fix: 'Assign resources with prices, or import a cost-loaded XER.',
  };
}

/** The first and the last activity have one end loose; in a large project a few more are let pass. */
function checkLogic({ activities: all, relationships }: Schedule, activities: readonly Activity[]): ReadinessCheck {
  const { from, to } = findLinkEnds(all, relationships);
  const [leading, following] = [new Set(from), new Set(to)];
  const loose = all.filter(
    (activity, place) =>
      isOpen(activity) && activity.type !== 'wbs-summary' && !(leading.has(place) && following.has(place)),
  ).length;
  return {
    id: 'logic',
    label: 'Logic complete',
    level: 'recommended',
    ok: loose <= Math.max(2, 0.05 * activities.length),
    detail: `${counted(loose, 'open activity has', 'open activities have')} a missing predecessor or successor.`,
    fix: 'Tools › Check Schedule lists them.',
  };
}
