import type { Steps } from '../../basics/steps';
import { splitProjects } from '../../core/merged-projects/split';
import { agreedOn } from '../../core/schedule/baselines';
import { byId } from '../../core/schedule/lookups';
import type { Schedule, StoredBaseline } from '../../core/schedule/schedule';
import { compareSchedulesInSteps, type ScheduleComparison } from './compare-schedules';
import { counterparts } from './counterparts';

/**
 * Compares the open schedule with an earlier issue from a file. When several projects are open as one, it is the one
 * with the same Project ID, else the one that has most activities in common with the file.
 */
export function compareWithIssueInSteps(open: Schedule, issue: Schedule): Steps<ScheduleComparison> {
  const likeness = (project: Schedule) =>
    project.projectCode === issue.projectCode ? Infinity : counterparts(issue, project).size;
  const project = splitProjects(open)
    .map(({ schedule }) => schedule)
    .reduce((likeliest, other) => (likeness(other) > likeness(likeliest) ? other : likeliest));
  return compareSchedulesInSteps(issue, project);
}

/** Compares the open schedule with what a stored baseline remembers of it: the activities of then, with their dates. */
export function compareWithBaselineInSteps(open: Schedule, baseline: StoredBaseline): Steps<ScheduleComparison> {
  const activities = open.activities.flatMap((activity) => {
    const agreed = agreedOn(baseline, activity);
    return agreed ? [{ ...activity, start: agreed.start, finish: agreed.finish }] : [];
  });
  const issue = { ...open, projectCode: baseline.name, dataDate: baseline.dataDate, activities };
  // Several projects that are open as one may share Activity IDs, but both sides have the very same activities.
  return compareSchedulesInSteps(issue, open, (_from, to) => byId(to.activities));
}
