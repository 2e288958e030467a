import { earliest, type Time } from '../../basics/time';
import { withFields } from '../../basics/unchanged';
import { mapActivities } from '../edits/change-activities';
import type { Activity, Constraint } from '../schedule/activity';
import type { Schedule } from '../schedule/schedule';

/** What has happened to a task or is planned for it. The dates of baselines stay, to be compared with. */
const movedDates = [
  'start',
  'finish',
  'actualStart',
  'actualFinish',
  'expectedFinish',
  'suspendDate',
  'resumeDate',
] as const satisfies (keyof Activity)[];

/**
 * The whole project so much earlier or later that its first task starts at a time. Every date moves by the same, whether
 * or not it then lies in working time; deadlines only if that is wanted. Without any dated task, nothing changes.
 */
export function movedProject(schedule: Schedule, start: Time, moveDeadlines: boolean): Schedule {
  const first = earliest(schedule.activities.map((task) => task.start));
  if (first === null || (start === first && start === schedule.plannedStart)) return schedule;
  const offset = start - first;
  const moved = <Value extends Time | null | undefined>(time: Value) => (time == null ? time : time + offset) as Value;
  const movedConstraint = (constraint: Constraint | null) =>
    constraint && { ...constraint, date: moved(constraint.date) };

  const dated = mapActivities(schedule, (task) => {
    const changes: Partial<Activity> = { constraint: movedConstraint(task.constraint) };
    for (const field of movedDates) if (task[field] != null) changes[field] = moved(task[field]);
    if (task.secondaryConstraint) changes.secondaryConstraint = movedConstraint(task.secondaryConstraint);
    if (moveDeadlines && task.deadline) changes.deadline = moved(task.deadline);
    return withFields(task, changes);
  });
  const assignments = schedule.assignments.map((assignment) => {
    if (!assignment.buckets) return assignment;
    const buckets = assignment.buckets.map(({ start, finish, qty }) => ({
      start: moved(start),
      finish: moved(finish),
      qty,
    }));
    return { ...assignment, buckets };
  });
  const { dataDate, scheduleFrom, mustFinishBy } = schedule;
  const whole = { ...dated, assignments, plannedStart: start, dataDate: moved(dataDate) };
  // A project that is planned back from its end would return to where it was.
  return scheduleFrom === 'finish' && mustFinishBy != null ? { ...whole, mustFinishBy: moved(mustFinishBy) } : whole;
}
