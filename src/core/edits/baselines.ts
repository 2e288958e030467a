import { groupedBy } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { activityCosts } from '../cost/activity-costs';
import { withRest } from '../merged-projects/member-sources';
import { activityKey } from '../merged-projects/members';
import type { Activity, AgreedBudget } from '../schedule/activity';
import {
  datesWithoutBaseline,
  hasBaseline,
  hasOnlyPlannedDates,
  ownBaselines,
  plannedDatesName,
} from '../schedule/assigned-baseline';
import {
  type Agreed,
  type AgreedActivity,
  agreedActivities,
  agreedInForce,
  agreedOn,
  agreementOn,
  allInForce,
  countAgreed,
} from '../schedule/baselines';
import { activityMember } from '../schedule/own-project';
import type { Agreement, BaselineInfo, Schedule, StoredBaseline } from '../schedule/schedule';
import { actualOrPlannedDates } from '../schedule/span';
import { mapActivities, withPatch } from './change-activities';

/** The activities that something is done for, by their ids; null is the entire project. */
export type ChosenActivities = ReadonlySet<string> | null;

/** What the project's baseline is called: dates that came with a file have no name of their own. */
export function projectBaselineName(schedule: Schedule): string {
  const { baselineInfo, projects = [] } = schedule;
  if (baselineInfo) return baselineInfo.name;
  if (hasOnlyPlannedDates(schedule)) return plannedDatesName;
  if (datesWithoutBaseline(schedule)) return 'none';
  return ownBaselines(projects)?.name ?? 'as imported';
}

/** What a baseline that is taken now says of an activity: its dates, the actual ones where they exist, and its budget. */
function planNow(schedule: Schedule, activity: Activity): Agreed {
  const { start, finish } = actualOrPlannedDates(activity);
  return { start, finish, budget: budgetNow(schedule, activity) };
}

/** What an activity is to cost and to take, as it is planned now. */
export function budgetNow(schedule: Schedule, { id }: Activity): AgreedBudget | undefined {
  const { budget = 0, budgetWork = 0, budgetUnits = 0 } = activityCosts(schedule).get(id) ?? {};
  if (budget === 0 && budgetWork === 0) return undefined;
  const agreed: AgreedBudget = {};
  if (budget !== 0) agreed.cost = budget;
  if (budgetWork !== 0) agreed.work = budgetWork;
  if (budgetUnits !== 0) agreed.labor = budgetUnits;
  return agreed;
}

/** A baseline of the project as it is. Of a stored one, activities that are not chosen keep what it says. */
function takenNow(schedule: Schedule, chosen: ChosenActivities, stored?: StoredBaseline) {
  const taken = chosen ? schedule.activities.filter(({ id }) => chosen.has(id)) : schedule.activities;
  const now = taken.map(
    (activity): AgreedActivity => ({
      id: activity.id,
      code: activityKey(schedule, activity),
      ...planNow(schedule, activity),
    }),
  );
  return {
    createdAt: new Date().toISOString(),
    dataDate: schedule.dataDate,
    ...agreementOn(chosen && stored ? [...withoutChosen(stored, chosen), ...now] : now),
  };
}

function withoutChosen(baseline: Agreement | undefined, chosen: ReadonlySet<string>): AgreedActivity[] {
  return agreedActivities(baseline).filter(({ id }) => id === null || !chosen.has(id));
}

export function createBaseline(
  schedule: Schedule,
  name: string,
  chosen: ChosenActivities = null,
): { schedule: Schedule; baseline: StoredBaseline } {
  const baseline = { id: makeId('bl'), name, ...takenNow(schedule, chosen) };
  return { schedule: { ...schedule, baselines: [...(schedule.baselines ?? []), baseline] }, baseline };
}

/** Takes a stored baseline anew, for all activities or for some; if it is in force, so is what it says now. */
export function refreshBaseline(schedule: Schedule, baselineId: string, chosen: ChosenActivities = null): Schedule {
  return changeBaseline(schedule, baselineId, (baseline) => ({ ...baseline, ...takenNow(schedule, chosen, baseline) }));
}

/** Takes some activities out of a stored baseline. */
export function clearFromBaseline(schedule: Schedule, baselineId: string, chosen: ReadonlySet<string>): Schedule {
  return changeBaseline(schedule, baselineId, (baseline) => ({
    ...baseline,
    ...agreementOn(withoutChosen(baseline, chosen)),
  }));
}

/** Gives a stored baseline another name, also where it is in force. */
export function renameBaseline(schedule: Schedule, baselineId: string, name: string): Schedule {
  const { baselines = [], baselineInfo } = schedule;
  if (baselines.every((one) => one.id !== baselineId || one.name === name)) return schedule;
  return {
    ...schedule,
    baselines: baselines.map((one) => (one.id === baselineId ? { ...one, name } : one)),
    ...(baselineInfo?.baselineId === baselineId && { baselineInfo: { ...baselineInfo, name } }),
  };
}

function changeBaseline(
  schedule: Schedule,
  id: string,
  change: (baseline: StoredBaseline) => StoredBaseline,
): Schedule {
  const baselines = schedule.baselines?.map((one) => (one.id === id ? change(one) : one));
  if (!baselines?.some((one) => one.id === id)) return schedule;
  const changed = { ...schedule, baselines };
  return schedule.baselineInfo?.baselineId === id ? assignBaseline(changed, id) : changed;
}

/** Removes a stored baseline; the baseline dates of the activities stay. */
export function deleteBaseline(schedule: Schedule, baselineId: string): Schedule {
  const { baselines = [] } = schedule;
  const kept = baselines.filter(({ id }) => id !== baselineId);
  return kept.length === baselines.length ? schedule : { ...schedule, baselines: kept };
}

/**
 * Puts in force what a baseline says of each activity, or takes it away: this is what variances, bars and earned value
 * compare with. Nobody else writes it.
 */
export function withBaseline(
  schedule: Schedule,
  info: Pick<BaselineInfo, 'name' | 'dataDate'> & Partial<BaselineInfo>,
  agreed: (activity: Activity) => Agreed | null,
): Schedule {
  const measured = mapActivities(schedule, (activity) => withAgreed(activity, agreed(activity)));
  const assignedAt = new Date().toISOString();
  return { ...measured, baselineInfo: { assignedAt, ...info, ...countAgreed(measured.activities) } };
}

/** An activity that is held against other dates and another budget; null is none. */
export function withAgreed(activity: Activity, agreed: Agreed | null): Activity {
  const { start = null, finish = null, budget } = agreed ?? {};
  return withPatch(activity, { baselineStart: start, baselineFinish: finish, baselineBudget: budget });
}

/** A project that still knows what was agreed on activities as these are taken out of it: an update may bring them back. */
export function withAgreedKept(schedule: Schedule, removed: ReadonlySet<string>): Schedule {
  const { baselineInfo, activities } = schedule;
  // A copy that is brought back later would take its baseline along.
  if (!baselineInfo || schedule.projects || schedule.reflectionOf) return schedule;
  const known = withoutChosen(baselineInfo.leftOver, removed);
  const left = agreementOn([...known, ...allInForce(activities.filter(({ id }) => removed.has(id)))]);
  return { ...schedule, baselineInfo: { ...baselineInfo, leftOver: left } };
}

/** Makes a stored baseline the one in force. */
export function assignBaseline(schedule: Schedule, baselineId: string): Schedule {
  const baseline = schedule.baselines?.find(({ id }) => id === baselineId);
  if (!baseline) return schedule;
  const { name, dataDate } = baseline;
  return withBaseline(schedule, { name, dataDate, baselineId }, (activity) => agreedOn(baseline, activity));
}

/**
 * Has activities held against the plan as it is now. Where these are only some, the others stay as they were agreed, and so
 * does what the baseline is called. Planned dates of P6 are none that anybody has agreed on.
 */
export function setBaseline(schedule: Schedule, chosen: ChosenActivities): Schedule {
  const { dataDate, baselineInfo, projects } = schedule;
  const plan = (activity: Activity) => planNow(schedule, activity);
  if (!chosen) return withBaseline(schedule, { name: 'Baseline', dataDate }, plan);
  const memberOf = (activity: Activity) => activityMember(schedule, activity);
  const concerned = new Set(schedule.activities.filter(({ id }) => chosen.has(id)).map(memberOf));
  const withoutBaseline = new Set([...concerned].filter((member) => !hasBaseline(schedule, member)));
  const measured = mapActivities(schedule, (activity) => {
    if (chosen.has(activity.id)) return withAgreed(activity, plan(activity));
    return withoutBaseline.has(memberOf(activity)) ? withAgreed(activity, null) : activity;
  });
  const assignedAt = new Date().toISOString();
  const infoOf = (own: BaselineInfo | undefined, activities: readonly Activity[]): BaselineInfo => {
    // Nobody knows from when a baseline is that has come with a file.
    const isOlder = activities.some((activity) => !chosen.has(activity.id) && agreedInForce(activity));
    return { name: 'Baseline', dataDate: isOlder ? null : dataDate, ...own, assignedAt, ...countAgreed(activities) };
  };
  if (!projects || baselineInfo) return { ...measured, baselineInfo: infoOf(baselineInfo, measured.activities) };
  // Projects that are open together each have a baseline of their own until they get a joint one.
  const activities = groupedBy(measured.activities, memberOf);
  const members = projects.map((member) =>
    concerned.has(member.key)
      ? withRest(member, { baselineInfo: infoOf(member.rest.baselineInfo, activities.get(member.key)!) })
      : member,
  );
  return { ...measured, projects: members };
}

/** Has activities held against nothing any more. */
export function clearBaseline(schedule: Schedule, chosen: ChosenActivities): Schedule {
  const agreed = (activity: Activity) => (chosen && !chosen.has(activity.id) ? agreedInForce(activity) : null);
  if (chosen && schedule.baselineInfo) return withBaseline(schedule, schedule.baselineInfo, agreed);
  const cleared = mapActivities(schedule, (activity) => withAgreed(activity, agreed(activity)));
  return chosen ? cleared : withoutBaselineInfo(cleared);
}

function withoutBaselineInfo(schedule: Schedule): Schedule {
  const { baselineInfo, ...others } = schedule;
  const single = baselineInfo ? others : schedule;
  const { projects } = single;
  if (!projects?.some(({ rest }) => rest.baselineInfo)) return single;
  return { ...single, projects: projects.map((member) => withRest(member, { baselineInfo: undefined })) };
}
