import type { Schedule } from '../../core/schedule/schedule';
import { compact } from '../values';
import { progressDates } from './codes';
import { parseXerDate, rowsBy, rowsOf } from './rows';
import { readScheduleOptions } from './schedule-options';
import { headerTable } from './tables';

/**
 * A stored schedule with what the reader of its day passed over in its XER tables: the must-finish-by date, the
 * scheduling options and the expected, suspend and resume dates. An export would take their absence for an edit and
 * clear them. Such a schedule is known by the first line of its file, which was not kept either.
 */
export function caughtUpWithXer(schedule: Schedule): Schedule {
  const { sourceXer, projectId, scheduleOptions } = schedule;
  if (!sourceXer || Object.hasOwn(sourceXer, headerTable)) return schedule;
  const project = rowsOf(sourceXer, 'PROJECT').find((row) => row.proj_id === projectId);
  const options = readScheduleOptions(sourceXer, projectId);
  const tasks = rowsBy(rowsOf(sourceXer, 'TASK'), 'task_id');
  const activities = schedule.activities.map((activity) => {
    const dates = progressDates
      .map(([name, field]) => [name, parseXerDate(tasks.get(activity.id)?.[0][field])])
      .filter(([, date]) => date !== null);
    return dates.length > 0 ? { ...Object.fromEntries(dates), ...activity } : activity;
  });
  return compact<Schedule>({
    ...schedule,
    activities,
    mustFinishBy: schedule.mustFinishBy ?? parseXerDate(project?.plan_end_date) ?? undefined,
    scheduleOptions: options ? { ...options, ...scheduleOptions } : scheduleOptions,
    sourceXer: { [headerTable]: [], ...sourceXer },
  });
}
