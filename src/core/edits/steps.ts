import { makeId } from '../../basics/ids';
import { roundTo, sum } from '../../basics/numbers';
import type { Activity, ActivityStep, PercentType } from '../schedule/activity';
import type { Schedule } from '../schedule/schedule';
import { mapActivities } from './change-activities';

/** Adds the steps of a template to activities, after those that they have. */
export function addStepsFromTemplate(
  schedule: Schedule,
  templateName: string,
  activityIds: Iterable<string>,
): { schedule: Schedule; changed: number } {
  const template = schedule.stepTemplates?.find(({ name }) => name === templateName);
  if (!template?.steps.length) return { schedule, changed: 0 };
  const ids = new Set(activityIds);
  let changed = 0;
  const next = mapActivities(schedule, (activity) => {
    if (!ids.has(activity.id)) return activity;
    changed++;
    const steps = template.steps.map(({ name, weight }) => ({ id: makeId('step'), name, weight, pct: 0 }));
    return { ...activity, ...stepsChange(activity, [...(activity.steps ?? []), ...steps]) };
  });
  return { schedule: next, changed };
}

/** The schedule with the steps of an activity as a template, in place of another one of that name. */
export function withStepTemplate(schedule: Schedule, name: string, steps: readonly ActivityStep[]): Schedule {
  const others = (schedule.stepTemplates ?? []).filter((template) => template.name !== name);
  const template = { name, steps: steps.map((step) => ({ name: step.name, weight: step.weight })) };
  return { ...schedule, stepTemplates: [...others, template] };
}

/**
 * What changes with the steps of an activity. Once a percentage has been typed for one of them, they tell the physical one,
 * and work under way of the type Physical is as far as they are. Till then, what was measured without them stays.
 */
export function stepsChange(activity: Activity, steps: ActivityStep[]): Partial<Activity> {
  const before = new Map(activity.steps?.map(({ id, pct }) => [id, pct]));
  const isTyped = steps.some(({ id, pct }) => pct !== (before.get(id) ?? pct));
  if (!isTyped && !haveProgress(steps)) return { steps };
  const physicalPercent = roundTo(weightedPercent(steps), 1);
  return { steps, physicalPercent, ...progressByType(activity, activity.pctType, physicalPercent) };
}

/** What changes when progress is measured in another way. */
export function percentTypeChange(activity: Activity, pctType: PercentType): Partial<Activity> {
  const { steps = [] } = activity;
  if (!haveProgress(steps)) return { pctType };
  return { pctType, ...progressByType(activity, pctType, roundTo(weightedPercent(steps), 1)) };
}

const haveProgress = (steps: readonly ActivityStep[]) => steps.some(({ pct }) => pct > 0);

function progressByType({ status }: Activity, pctType: PercentType | undefined, percentComplete: number) {
  return pctType === 'physical' && status === 'in-progress' && { percentComplete };
}

/** How far steps have come together, each by its weight; without any weight all count the same. */
export function weightedPercent(steps: readonly ActivityStep[]): number {
  if (steps.length === 0) return 0;
  const weights = sum(steps.map(({ weight }) => Math.max(0, weight)));
  if (weights <= 0) return sum(steps.map(({ pct }) => pct)) / steps.length;
  return roundTo(sum(steps.map(({ weight, pct }) => Math.max(0, weight) * pct)) / weights, 1);
}
