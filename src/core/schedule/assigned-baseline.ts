import { remembered } from '../../basics/remembered';
import type { Activity } from './activity';
import { isFromP6 } from './lookups';
import { memberProject } from './own-project';
import { wholeProject } from './part-of-project';
import type { BaselineInfo, ProjectMember, Schedule } from './schedule';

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
  if (schedule.baselineInfo) return false;
  const isPlanned = projects ? projects.some(({ rest }) => lacksBaseline(rest)) : lacksBaseline(schedule);
  return isPlanned && hasBaselineDates(activities);
}

/** Whether a single project has come from P6 without a baseline. */
function lacksBaseline(project: Partial<Schedule>): boolean {
  return isFromP6(project) && !project.baselineInfo;
}

/** Whether somebody has set a baseline for a project, of several that are open as one for the member that is named. */
export function hasBaseline(schedule: Schedule, member: string | null): boolean {
  const { activities, projects, baselineInfo } = schedule;
  if (!baselineInfo && lacksBaseline(memberProject(schedule, member))) return false;
  return projects && member !== null ? datedMembers(activities).has(member) : hasBaselineDates(activities);
}

const datedMembers = remembered(
  (activities: readonly Activity[]): ReadonlySet<string | undefined> =>
    new Set(activities.filter(hasDates).map(({ projectId }) => projectId)),
);

/** What the baselines that projects have each for themselves are together; null when one has none. */
export function ownBaselines(projects: readonly ProjectMember[]): Pick<BaselineInfo, 'name' | 'dataDate'> | null {
  const own = projects.flatMap(({ rest }) => rest.baselineInfo ?? []);
  if (own.length === 0 || own.length < projects.length) return null;
  const [{ dataDate }] = own;
  const names = new Set(own.map(({ name }) => name));
  return { name: [...names].join(', '), dataDate: own.every((one) => one.dataDate === dataDate) ? dataDate : null };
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
