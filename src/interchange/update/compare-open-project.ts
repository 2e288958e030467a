/*
 * Compares the open schedule, as the current side, with an earlier state of it. An issue from a
 * file goes through the full comparison, against only the project that the issue belongs to. A
 * baseline is matched activity by activity through agreedOn, and what it holds beyond those counts
 * as deleted.
 */
import { eachInSteps, type Steps } from '../../basics/steps';
import { daysBetween, latest } from '../../basics/time';
import { ownCode } from '../../core/merged-projects/members';
import type { Activity } from '../../core/schedule/activity';
import { agreedOn, leftOver } from '../../core/schedule/baselines';
import type { Schedule, StoredBaseline } from '../../core/schedule/schedule';
import {
  type ChangedActivity,
  type ComparedActivity,
  changeOf,
  compareSchedulesInSteps,
  issueOf,
  named,
  type ScheduleComparison,
} from './compare-schedules';
import { projectOfIssue } from './project-of-issue';

/** Compares the open schedule with an earlier issue from a file. */
export function compareWithIssueInSteps(open: Schedule, issue: Schedule): Steps<ScheduleComparison> {
  return compareSchedulesInSteps(issue, projectOfIssue(open, issue).schedule);
}

/** Compares the open schedule with what a stored baseline remembers: which activities there were, and their dates. */
export function* compareWithBaselineInSteps(open: Schedule, baseline: StoredBaseline): Steps<ScheduleComparison> {
  const kept: Activity[] = [];
  const added: ComparedActivity[] = [];
  const changed: ChangedActivity[] = [];
  yield* eachInSteps(open.activities, (activity) => {
    const agreed = agreedOn(baseline, activity);
    if (!agreed) {
      added.push(named(activity));
      return;
    }
    // Only the two dates differ from the activity as it is now. With the open schedule on both
    // sides, changeOf can therefore find no change but Start or Finish.
    const before = { ...activity, start: agreed.start, finish: agreed.finish };
    kept.push(before);
    changed.push(...changeOf(before, open, activity, open));
  });
  const gone = leftOver(baseline, open.activities);
  const base = issueOf({ ...open, projectCode: baseline.name, dataDate: baseline.dataDate, activities: kept });
  // So far the base holds just the activities that still exist. Without the deleted ones its count
  // would be too low and its finish perhaps too early: 3 kept and 1 gone make 4.
  base.activities += gone.length;
  base.finish = latest([base.finish, ...gone.map(({ finish }) => finish)]);
  const current = issueOf(open);
  return {
    base,
    current,
    finishShiftDays: daysBetween(base.finish, current.finish, 0),
    added,
    deleted: gone.map(({ code }) => ({ code: open.projects ? ownCode(code) : code })),
    changed,
    unknown: 'Only activities and their dates are compared: a baseline knows no names, durations or relationships.',
  };
}
