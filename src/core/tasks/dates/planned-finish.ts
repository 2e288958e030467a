import type { Time } from '../../../basics/time';
import { workAfter, workClock } from '../../calendar/work-clock';
import { inWholeMinutes } from '../../calendar/work-time';
import { engineDuration } from '../../engine/network';
import type { Activity } from '../../schedule/activity';
import { activityCalendar } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';

/**
 * When scheduling will have a task finished, as long as nothing puts it off: what remains of it, with its pauses, is done
 * from its start on, and once it is under way not before the status date. What is complete keeps its finish.
 */
export function plannedFinish(schedule: Schedule, task: Activity): Time | null {
  const start = task.actualStart ?? task.start;
  if (start === null || task.status === 'complete') return task.finish;
  const from = task.status === 'in-progress' ? Math.max(start, schedule.dataDate ?? start) : start;
  const calendar = activityCalendar(schedule, task);
  return workAfter(workClock(calendar), from, inWholeMinutes(engineDuration(task, calendar, from)));
}
