import { eachInSteps, resultOf, type Steps } from '../../basics/steps';
import { memberBudgets } from '../merged-projects/member-budgets';
import { closedLinks, ownCode } from '../merged-projects/members';
import { ActivityIds } from '../schedule/activity-ids';
import { assignedBaseline, hasBaseline } from '../schedule/assigned-baseline';
import { agreedActivities, agreementOn, countAgreed } from '../schedule/baselines';
import { byId, calendarIdAmongAll, followsMsProject, isFromP6 } from '../schedule/lookups';
import { activityMember } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';
import { joinedResourcesInSteps } from './joined-resources';
import { withLevelsNamedBy } from './risk-matrix';

/**
 * Makes several projects that are open as one a single project for good; their bands stay as its WBS. Of activities
 * that share an Activity ID, the later ones get the next free one. A resource that they share is one from then on.
 */
export function asOneProject(schedule: Schedule): Schedule {
  return resultOf(asOneProjectInSteps(schedule));
}

/** The same in short steps. */
export function* asOneProjectInSteps(together: Schedule): Steps<Schedule> {
  const schedule = withLevelsNamedBy(together);
  const { projects, ...single } = schedule;
  if (!projects) return schedule;
  const free = new ActivityIds(schedule.activities);
  const taken = new Set<string>();
  const agreed = new Set(projects.flatMap(({ key }) => (hasBaseline(schedule, key) ? key : [])));
  single.activities = [];
  yield* eachInSteps(schedule.activities, (activity) => {
    const { projectId, ...own } = activity;
    own.calendarId = calendarIdAmongAll(schedule, activity);
    // Beside what was agreed on others, dates that are only planned would count as agreed too.
    if (agreed.size > 0 && !agreed.has(activityMember(schedule, activity)!)) {
      Object.assign(own, { baselineStart: null, baselineFinish: null });
    }
    if (taken.has(own.code)) own.code = free.next(own.code);
    taken.add(own.code);
    single.activities.push(own);
  });
  Object.assign(single, yield* joinedResourcesInSteps(schedule));
  // What each of them was held against is one baseline from now on.
  const baseline = assignedBaseline(schedule);
  if (baseline) single.baselineInfo = { ...baseline, ...countAgreed(single.activities) };
  const present = byId(single.activities);
  single.baselines &&= single.baselines.map(({ dataDates: _own, ...baseline }) => {
    const known = agreedActivities(baseline);
    // What they lack goes by the Activity ID that it had in its own project.
    const named = known.map((one) => ({ ...one, code: present.get(one.id ?? '')?.code ?? ownCode(one.code) }));
    return { ...baseline, ...agreementOn(named) };
  });
  const { sourceFormat } = projects[0].rest;
  // Its dates go on following the rules of P6, and its planned dates are no baseline.
  if (sourceFormat && projects.every(({ rest }) => isFromP6(rest))) single.sourceFormat = sourceFormat;
  // So they do of Microsoft Project, whose projects always say whether they have a status date.
  if (followsMsProject(schedule)) single.noStatusDate ??= false;
  // The money that each kept aside is that of its band.
  const { budgetChanges, funding, spendingPlan } = memberBudgets(projects);
  if (budgetChanges.length > 0) single.budgetChanges = budgetChanges;
  if (funding.length > 0) single.funding = funding;
  if (spendingPlan.length > 0) single.spendingPlan = spendingPlan;
  const waiting = closedLinks(schedule);
  // It has no file with rows for them.
  if (waiting.length > 0) single.externalRelationships = waiting.map(({ id: _row, ...link }) => link);
  return single;
}
