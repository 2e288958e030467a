import type { Time } from '../../../basics/time';
import { fieldsWith } from '../../../basics/traits';
import { withSettings } from '../../../basics/unchanged';
import { mapActivities, withPatch } from '../../edits/change-activities';
import { movedPlan } from '../../edits/earlier-plan';
import type { ActivityPatch, Constraint } from '../../schedule/activity';
import { activityFields } from '../../schedule/activity-fields';
import type { Schedule } from '../../schedule/schedule';
import { firstTaskStart } from '../../schedule/span';

/** The dates of baselines stay, to be compared with. */
const movedDates = fieldsWith(activityFields, 'date').filter((field) => !field.startsWith('baseline'));

/**
 * The whole project so much earlier or later that its first task starts at a time. Every date moves by the same, whether
 * or not it then lies in working time; deadlines only if that is wanted. Without any dated task, nothing changes.
 */
export function movedProject(schedule: Schedule, start: Time, moveDeadlines: boolean): Schedule {
  const first = firstTaskStart(schedule.activities);
  if (first === null || (start === first && start === schedule.plannedStart)) return schedule;
  const offset = start - first;
  const moved = <Value extends Time | null | undefined>(time: Value) => (time == null ? time : time + offset) as Value;
  const movedConstraint = (constraint: Constraint | null | undefined) =>
    constraint && { ...constraint, date: moved(constraint.date) };

  const fields = movedDates.filter((field) => moveDeadlines || field !== 'deadline');
  const dated = mapActivities(schedule, (task) => {
    const patch: ActivityPatch = {
      constraint: movedConstraint(task.constraint),
      secondaryConstraint: movedConstraint(task.secondaryConstraint),
    };
    for (const field of fields) patch[field] = moved(task[field]);
    return withPatch(task, patch);
  });
  const assignments = schedule.assignments.map((assignment) => {
    const { buckets, bucketsFrom, workMarks } = assignment;
    if (!buckets && !workMarks) return assignment;
    return withSettings(assignment, {
      buckets: buckets?.map((one) => ({ ...one, start: moved(one.start), finish: moved(one.finish) })),
      bucketsFrom: moved(bucketsFrom),
      workMarks: workMarks?.map((one) => ({ ...one, date: moved(one.date) })),
    });
  });
  const { dataDate, earlierPlan, scheduleFrom, mustFinishBy } = schedule;
  const whole = {
    ...dated,
    assignments,
    plannedStart: start,
    dataDate: moved(dataDate),
    ...(earlierPlan && { earlierPlan: movedPlan(earlierPlan, moved) }),
  };
  // The end is the deadline of the project itself. One that is planned back from there would return to where it was.
  const takesEnd = moveDeadlines || scheduleFrom === 'finish';
  return takesEnd && mustFinishBy != null ? { ...whole, mustFinishBy: moved(mustFinishBy) } : whole;
}
