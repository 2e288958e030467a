import { eachInSteps, type Steps, stages } from '../../basics/steps';
import { withPatch } from '../../core/edits/change-activities';
import type { Activity, ActivityPatch } from '../../core/schedule/activity';
import { defaultScheduleOptions, type ScheduleOptions } from '../../core/schedule/options';
import type { Schedule, XerRow } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { compact, nonZero } from '../values';
import { criticalTest, readTask } from './read-activities';
import { firstDate, parseXerNumber } from './rows';
import { readScheduleOptions } from './schedule-options';

/*
 * Earlier builds did not read what counts as critical, nor what P6 had worked out but for early dates and total floats, nor
 * duration types and secondary constraints. The strategic priority was another number, and what was physically done of work
 * that had not begun was taken for its progress.
 */

/** A schedule that such a build has read, with all of that. What was edited or scheduled here since stays. */
export function* withRunsOfToday(schedule: Schedule): Steps<Schedule> {
  const { projectId, sourceXer, strategicPriority } = schedule;
  const project = rowsOf(sourceXer!, 'PROJECT').find((row) => row.proj_id === projectId);
  if (!project) return schedule;
  const inFile = readScheduleOptions(sourceXer!, project);
  const scheduleOptions = inFile ? optionsOfToday(inFile, schedule.scheduleOptions) : schedule.scheduleOptions;
  const rows = new Map(rowsOf(sourceXer!, 'TASK').map((row) => [row.task_id, row]));
  const read = new Map<string, Activity>();
  const [reading, updating] = stages([1, 1]);
  yield* reading(eachInSteps([...rows.values()], (row) => read.set(row.task_id, readTask(row))));

  // A run says of all work whether it is on the longest path.
  const isScheduledHere = schedule.activities.some(({ longestPath }) => longestPath !== undefined);
  const isCritical = criticalTest(scheduleOptions, schedule.relationships);
  const update = (activity: Activity) => {
    const asRead = read.get(activity.id);
    const { durationType = asRead?.durationType, secondaryConstraint = asRead?.secondaryConstraint } = activity;
    const patch = compact<Partial<Activity>>({
      ...(asRead && !isScheduledHere && runOfToday(activity, asRead, rows.get(activity.id)!)),
      ...{ durationType, secondaryConstraint },
      ...measuredBeforeWork(activity),
    });
    return withPatch(activity, { ...patch, critical: isCritical({ ...activity, ...patch }) });
  };
  const activities: Activity[] = [];
  yield* updating(eachInSteps(schedule.activities, (activity) => activities.push(update(activity))));
  const hasPriorityRead = strategicPriority === nonZero(parseXerNumber(project.priority_num));
  return compact<Schedule>({
    ...schedule,
    activities,
    strategicPriority: hasPriorityRead ? nonZero(parseXerNumber(project.strgy_priority_num)) : strategicPriority,
    scheduleOptions,
  });
}

function runOfToday(stored: Activity, now: Activity, row: XerRow): ActivityPatch {
  // What became a summary or inactive here has lost its float, and has no run.
  if (stored.totalFloatHours !== now.totalFloatHours) return {};
  const { longestPath, lateStart, lateFinish, freeFloatHours, floatPath, floatPathOrder, start, finish } = now;
  const run = { longestPath, lateStart, lateFinish, freeFloatHours, floatPath, floatPathOrder };
  const isAsPlanned =
    [stored, now].every(({ status }) => status === 'not-started') &&
    stored.start === firstDate(row, 'early_start_date', 'restart_date', 'target_start_date') &&
    stored.finish === firstDate(row, 'early_end_date', 'reend_date', 'target_end_date');
  return isAsPlanned ? { ...run, start, finish } : run;
}

function measuredBeforeWork({ pctType, status, percentComplete, physicalPercent = percentComplete }: Activity) {
  const wasProgress = pctType === 'physical' && status === 'not-started' && percentComplete > 0;
  return wasProgress ? { percentComplete: 0, physicalPercent } : {};
}

/** The options of the file with those that are kept; what is as usual was not chosen in place of what the file says. */
function optionsOfToday(inFile: Partial<ScheduleOptions>, stored: Partial<ScheduleOptions> = {}) {
  const { criticalBy, criticalFloatHours, openEndsCritical } = inFile;
  const unread = compact<Partial<ScheduleOptions>>({ criticalBy, criticalFloatHours, openEndsCritical });
  const chosen = Object.entries(stored).filter(
    ([name, value]) => !(name in unread) || value !== defaultScheduleOptions[name as keyof ScheduleOptions],
  );
  return { ...unread, ...Object.fromEntries(chosen) };
}
