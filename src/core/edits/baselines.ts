import { groupedBy } from '../../basics/grouping';
import { freeId, makeId } from '../../basics/ids';
import { latest } from '../../basics/time';
import { sameContent } from '../../basics/unchanged';
import { activityCosts } from '../cost/activity-costs';
import { withOwn } from '../merged-projects/member-sources';
import { activityKey } from '../merged-projects/members';
import type { Activity, AgreedBudget } from '../schedule/activity';
import { hasBaseline, hasOnlyPlannedDates, plannedDatesName } from '../schedule/assigned-baseline';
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
import { byId, isFromP6 } from '../schedule/lookups';
import { localId, memberId } from '../schedule/member-ids';
import {
  activityMember,
  type ChosenProjects,
  memberActivities,
  memberProject,
  membersOf,
} from '../schedule/own-project';
import type { Agreement, BaselineInfo, Schedule, StoredBaseline } from '../schedule/schedule';
import { actualOrPlannedDates } from '../schedule/span';
import { mapActivities, withPatch } from './change-activities';

/** The activities that something is done for, by their ids; null is the entire project. */
export type ChosenActivities = ReadonlySet<string> | null;

/** What the project's baseline is called: dates that came with a file have no name of their own. */
export function projectBaselineName(schedule: Schedule): string {
  const names = new Set(openKeys(schedule).map((key) => ownBaselineName(schedule, key)));
  return names.size === 1 ? [...names][0] : 'each project has its own';
}

/** The same of one of the projects that are open. */
export function ownBaselineName(schedule: Schedule, key: string | null): string {
  const own = memberProject(schedule, key);
  if (own.baselineInfo) return own.baselineInfo.name;
  if (isFromP6(own) && hasOnlyPlannedDates(schedule)) return plannedDatesName;
  return hasBaseline(schedule, key) ? 'as imported' : 'none';
}

/** The keys that projects are open under; null stands for one that is open alone. */
function openKeys({ projects }: Schedule): (string | null)[] {
  return projects?.map(({ key }) => key) ?? [null];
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
  const concerned = chosen && membersOf(schedule, chosen);
  const own = schedule.projects?.filter(({ key }) => !concerned || concerned.has(key));
  const dataDates = own && {
    ...stored?.dataDates,
    ...Object.fromEntries(own.map(({ key, rest: { dataDate = null } }) => [key, dataDate])),
  };
  const now = taken.map(
    (activity): AgreedActivity => ({
      id: activity.id,
      code: activityKey(schedule, activity),
      ...planNow(schedule, activity),
    }),
  );
  return {
    createdAt: new Date().toISOString(),
    ...(dataDates ? { dataDate: latest(Object.values(dataDates)), dataDates } : { dataDate: schedule.dataDate }),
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
  const { baselines = [] } = schedule;
  if (baselines.every((one) => one.id !== baselineId || one.name === name)) return schedule;
  const renamed = { ...schedule, baselines: baselines.map((one) => (one.id === baselineId ? { ...one, name } : one)) };
  return withOwn(renamed, null, ({ baselineInfo }) =>
    baselineInfo?.baselineId === baselineId ? { baselineInfo: { ...baselineInfo, name } } : {},
  );
}

function changeBaseline(
  schedule: Schedule,
  id: string,
  change: (baseline: StoredBaseline) => StoredBaseline,
): Schedule {
  const baselines = schedule.baselines?.map((one) => (one.id === id ? change(one) : one));
  if (!baselines?.some((one) => one.id === id)) return schedule;
  const isHeldAgainst = (key: string | null) => memberProject(schedule, key).baselineInfo?.baselineId === id;
  const concerned = new Set(openKeys(schedule).filter(isHeldAgainst));
  return concerned.size > 0 ? heldAgainst({ ...schedule, baselines }, id, concerned) : { ...schedule, baselines };
}

/** Removes a stored baseline; the baseline dates of the activities stay. */
export function deleteBaseline(schedule: Schedule, baselineId: string): Schedule {
  const { baselines = [] } = schedule;
  const kept = baselines.filter(({ id }) => id !== baselineId);
  return kept.length === baselines.length ? schedule : { ...schedule, baselines: kept };
}

type AssignedBaseline = Pick<BaselineInfo, 'name' | 'dataDate'> & Partial<BaselineInfo>;
type OwnBaseline = (project: Partial<Schedule>, key: string | null) => AssignedBaseline;

/**
 * Puts in force what a baseline says of each activity, or takes it away: this is what variances, bars and earned value
 * compare with. Nobody else writes it.
 */
export function withBaseline(
  schedule: Schedule,
  info: AssignedBaseline | OwnBaseline,
  agreed: (activity: Activity) => Agreed | null,
  chosen: ChosenProjects = null,
): Schedule {
  const isAmong = (one: Activity) => !chosen || !schedule.projects || chosen.has(activityMember(schedule, one));
  const measured = mapActivities(schedule, (activity) =>
    isAmong(activity) ? withAgreed(activity, agreed(activity)) : activity,
  );
  const assignedAt = new Date().toISOString();
  return withOwn(measured, chosen, (project, key) => {
    const own = typeof info === 'function' ? info(project, key) : info;
    return { baselineInfo: { assignedAt, ...own, ...countAgreed(memberActivities(measured, key)) } };
  });
}

/** An activity that is held against other dates and another budget; null is none. */
export function withAgreed(activity: Activity, agreed: Agreed | null): Activity {
  const { start = null, finish = null, budget } = agreed ?? {};
  return withPatch(activity, { baselineStart: start, baselineFinish: finish, baselineBudget: budget });
}

/** A project that still knows what was agreed on activities as these are taken out of it: an update may bring them back. */
export function withAgreedKept(schedule: Schedule, removed: ReadonlySet<string>): Schedule {
  return withOwn(schedule, null, ({ baselineInfo, reflectionOf }, key) => {
    // A copy that is brought back later would take its baseline along.
    if (!baselineInfo || reflectionOf) return {};
    // Each of several projects is stored by itself, under its own ids.
    const own = ({ id }: Activity) => localId(key ?? '', id);
    const gone = memberActivities(schedule, key).filter(({ id }) => removed.has(id));
    if (gone.length === 0) return {};
    const known = withoutChosen(baselineInfo.leftOver, new Set(gone.map(own)));
    const left = agreementOn([...known, ...allInForce(gone.map((activity) => ({ ...activity, id: own(activity) })))]);
    return { baselineInfo: { ...baselineInfo, leftOver: left } };
  });
}

/** Makes a stored baseline the one in force for all projects that it was taken of. What it replaces stays a stored one. */
export function assignBaseline(schedule: Schedule, baselineId: string): Schedule {
  const baseline = schedule.baselines?.find(({ id }) => id === baselineId);
  return baseline ? heldAgainst(withInForceStored(schedule, projectsOf(baseline)), baselineId) : schedule;
}

/** The projects that a stored baseline was taken of. */
function projectsOf({ dataDates }: StoredBaseline): ChosenProjects {
  return dataDates ? new Set(Object.keys(dataDates)) : null;
}

/**
 * What projects are held against becomes a stored baseline, before another one takes its place. None is added where a stored
 * one says the same of the activities.
 */
export function withInForceStored(schedule: Schedule, chosen: ChosenProjects): Schedule {
  const lacking = openKeys(schedule).filter(
    (key) => (!chosen || chosen.has(key)) && hasBaseline(schedule, key) && !isInForceStored(schedule, key),
  );
  if (lacking.length === 0) return schedule;
  const known = lacking.flatMap((key) => storedFor(schedule, key));
  const [names, ids] = [new Set(known.map(({ name }) => name)), new Set(known.map(({ id }) => id))];
  // What several projects call the same was mostly set for all of them, and is one baseline again.
  const groups = groupedBy(lacking, (key) => memberProject(schedule, key).baselineInfo?.name ?? 'Imported baseline');
  const added = Array.from(groups, ([wanted, keys]): StoredBaseline => {
    const dates = keys.map((key) => memberProject(schedule, key).baselineInfo?.dataDate ?? null);
    const createdAt = memberProject(schedule, keys[0]).baselineInfo?.assignedAt ?? new Date(0).toISOString();
    return {
      // A reflection and its source may both store it, and have the same then.
      id: freeId(`bl-${createdAt}`, ids),
      name: freeBaselineName(wanted, names),
      createdAt,
      dataDate: latest(dates),
      ...(schedule.projects && { dataDates: Object.fromEntries(keys.map((key, place) => [key, dates[place]])) }),
      ...agreementOn(keys.flatMap((key) => allAgreed(schedule, key))),
    };
  });
  return { ...schedule, baselines: [...(schedule.baselines ?? []), ...added] };
}

/** What a baseline is called beside others. "Baseline 2" would be taken for the second one of Microsoft Project. */
export function freeBaselineName(wanted: string, taken: ReadonlySet<string>): string {
  let name = wanted;
  for (let number = 2; taken.has(name); number++) name = `${wanted} (${number})`;
  return name;
}

function isInForceStored(schedule: Schedule, key: string | null): boolean {
  const inForce = new Map(
    allAgreed(schedule, key).map(({ id, start, finish, budget }) => [id, { start, finish, budget }]),
  );
  const ids = new Set([...memberActivities(schedule, key).map(({ id }) => id), ...inForce.keys()]);
  ids.delete(null);
  const isSame = (baseline: StoredBaseline) => (id: string | null) => {
    const stored = agreedOn(baseline, { id: id! }) ?? agreedOn(baseline, { id: localId(key ?? '', id!) });
    return sameContent(inForce.get(id) ?? {}, stored ?? {});
  };
  return storedFor(schedule, key).some((baseline) => [...ids].every(isSame(baseline)));
}

/** The stored baselines of an open project: those of all that are open, and those that it has by itself, under its own ids. */
function storedFor(schedule: Schedule, key: string | null): StoredBaseline[] {
  return [...new Set([schedule, memberProject(schedule, key)])].flatMap(({ baselines = [] }) => baselines);
}

/** All that one of the open projects is held against, also what was agreed on activities that are gone. */
function allAgreed(schedule: Schedule, key: string | null): AgreedActivity[] {
  const present = memberActivities(schedule, key).map((one) => ({ ...one, code: activityKey(schedule, one) }));
  const among = (name: string) => (key === null ? name : memberId(key, name));
  const known = agreedActivities(memberProject(schedule, key).baselineInfo?.leftOver);
  const gone = known.map((one) => ({ ...one, id: one.id && among(one.id), code: among(one.code) }));
  return [...allInForce(present), ...gone.filter(({ id }) => !byId(present).has(id ?? ''))];
}

/** The project as a stored baseline measures it, by itself for all projects that this was taken of. */
export function heldAgainst(schedule: Schedule, baselineId: string, chosen: ChosenProjects = null): Schedule {
  const baseline = schedule.baselines?.find(({ id }) => id === baselineId);
  if (!baseline) return schedule;
  const { name, dataDate, dataDates } = baseline;
  const infoOf: OwnBaseline = (_, key) => ({
    name,
    dataDate: dataDates ? dataDates[key ?? ''] : dataDate,
    baselineId,
  });
  return withBaseline(schedule, infoOf, (activity) => agreedOn(baseline, activity), chosen ?? projectsOf(baseline));
}

/**
 * Has activities held against the plan as it is now. Where these are only some, the others stay as they were agreed, and so
 * does what the baseline is called. Planned dates of P6 are none that anybody has agreed on.
 */
export function setBaseline(schedule: Schedule, chosen: ChosenActivities): Schedule {
  const plan = (activity: Activity) => planNow(schedule, activity);
  if (!chosen) return withBaseline(schedule, ({ dataDate = null }) => ({ name: 'Baseline', dataDate }), plan);
  const concerned = membersOf(schedule, chosen);
  const agreed = new Set([...concerned].filter((member) => hasBaseline(schedule, member)));
  const agreedNow = (activity: Activity) => {
    if (chosen.has(activity.id)) return plan(activity);
    return agreed.has(activityMember(schedule, activity)) ? agreedInForce(activity) : null;
  };
  const infoOf: OwnBaseline = ({ dataDate = null, baselineInfo }, key) => {
    // Nobody knows from when a baseline is that has come with a file.
    const isOlder = memberActivities(schedule, key).some((one) => !chosen.has(one.id) && agreedNow(one));
    const { assignedAt: _before, ...known } = baselineInfo ?? {};
    return { name: 'Baseline', dataDate: isOlder ? null : dataDate, ...known };
  };
  return withBaseline(schedule, infoOf, agreedNow, concerned);
}

/** Has activities held against nothing any more. */
export function clearBaseline(schedule: Schedule, chosen: ChosenActivities): Schedule {
  const cleared = mapActivities(schedule, (activity) =>
    chosen && !chosen.has(activity.id) ? activity : withAgreed(activity, null),
  );
  return withOwn(cleared, chosen && membersOf(schedule, chosen), ({ baselineInfo }, key) => {
    const isLeft = chosen && baselineInfo;
    return { baselineInfo: isLeft ? { ...baselineInfo, ...countAgreed(memberActivities(cleared, key)) } : undefined };
  });
}
