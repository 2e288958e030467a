import { sum } from '../../basics/numbers';
import { remembered, rememberedTogether } from '../../basics/remembered';
import type { Activity } from './activity';
import { isFromP6 } from './lookups';
import { activityMember, memberProject, openProjects, ownProject } from './own-project';
import { wholeProject } from './part-of-project';
import type { BaselineInfo, ProjectMember, Schedule, WbsNode } from './schedule';

/** What baseline dates are called that nobody assigned. */
export const plannedDatesName = 'Planned dates (no baseline assigned)';

/** The same of a whole project, whatever stands in for its baseline; null where one is assigned. */
export function noBaselineText(schedule: Partial<Schedule>): string | null {
  const dates = datesWithoutBaseline(schedule);
  return dates && `${dates} (no baseline assigned)`;
}

/** What a project is held against where nobody assigned a baseline: planned dates or, without these, its own. */
export function datesWithoutBaseline(schedule: Partial<Schedule>): 'Planned dates' | 'Current dates' | null {
  if (hasOnlyPlannedDates(schedule)) return 'Planned dates';
  const { activities } = wholeProject(schedule);
  return !activities || hasBaselineDates(activities) ? null : 'Current dates';
}

const hasDates = ({ baselineStart, baselineFinish }: Activity) => (baselineStart ?? baselineFinish) !== null;

const hasBaselineDates = remembered((activities: readonly Activity[]) => activities.some(hasDates));

/**
 * Whether the baseline dates of a project are only planned dates. P6 gives these to every activity and moves them along
 * with the schedule, so they say nothing of an approved plan.
 */
export function hasOnlyPlannedDates(schedule: Partial<Schedule>): boolean {
  const { projects, activities = [] } = wholeProject(schedule);
  const isPlanned = projects ? projects.some(({ rest }) => lacksBaseline(rest)) : lacksBaseline(schedule);
  return isPlanned && hasBaselineDates(activities);
}

/** The same of an activity, which its own project decides. */
export function isHeldAgainstPlan(schedule: Schedule, activity: Activity): boolean {
  return hasDates(activity) && lacksBaseline(ownProject(schedule, activity));
}

/** Whether a single project has come from P6 without a baseline. */
function lacksBaseline(project: Partial<Schedule>): boolean {
  return isFromP6(project) && !project.baselineInfo;
}

/** Whether somebody has set a baseline for a project, of several that are open as one for the member that is named. */
export function hasBaseline(schedule: Schedule, member: string | null): boolean {
  const { activities, projects, wbs } = schedule;
  if (lacksBaseline(memberProject(schedule, member))) return false;
  return projects?.length ? datedMembers(activities, projects, wbs).has(member) : hasBaselineDates(activities);
}

/** The keys of the projects with baseline dates. Every edit asks, and mostly the first activity of each tells. */
const datedMembers = rememberedTogether((activities: Activity[], projects: ProjectMember[], wbs: WbsNode[]) => {
  const dated = new Set<string | null>();
  for (const activity of activities) {
    if (dated.size === projects.length) break;
    if (hasDates(activity)) dated.add(activityMember({ projects, wbs }, activity));
  }
  return dated;
});

/**
 * The baseline that is assigned to a project; for several that are open as one, what theirs are together. Undefined where
 * nobody has assigned any.
 */
export function assignedBaseline({ baselineInfo, projects }: Partial<Schedule>): BaselineInfo | undefined {
  const own = projects?.flatMap(({ rest }) => rest.baselineInfo ?? []);
  if (!own?.length) return baselineInfo;
  const [{ dataDate }] = own;
  return {
    name: [...new Set(own.map(({ name }) => name))].join(', '),
    dataDate: own.every((one) => one.dataDate === dataDate) ? dataDate : null,
    assignedAt: own
      .map(({ assignedAt }) => assignedAt)
      .sort()
      .at(-1)!,
    matched: sum(own.map(({ matched }) => matched)),
    missing: sum(own.map(({ missing }) => missing)),
  };
}

/** The baseline of a project; of several that are open as one only where all are held against the same. */
export function commonBaseline(schedule: Schedule): BaselineInfo | undefined {
  const [first, ...others] = openProjects(schedule).map(({ baselineInfo }) => baselineInfo);
  return others.every((one) => one?.name === first?.name && one?.dataDate === first?.dataDate) ? first : undefined;
}

/** What the baseline dates of a project are, in a word that stands before "finish" and the like. */
export function baselineWord(schedule: Schedule): 'Baseline' | 'Planned' {
  return hasOnlyPlannedDates(schedule) ? 'Planned' : 'Baseline';
}

/** What work is held against, in a word that follows "ahead of" and the like. */
export function planWord(schedule: Schedule | null): 'baseline' | 'plan' {
  return schedule && datesWithoutBaseline(schedule) ? 'plan' : 'baseline';
}

/** Whether P6 has a baseline for a project. An XER file names it, but has only planned dates all the same. */
export function hasBaselineInP6({ sourceXer, projectId }: Schedule): boolean {
  return sourceXer?.PROJECT?.some((row) => row.proj_id === projectId && !!row.sum_base_proj_id) ?? false;
}
