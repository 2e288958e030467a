import type { Time } from '../../../basics/time';
import { type RowRef, withMovedRows } from '../../edits/row-places';
import { type Activity, makeActivity, typeChange } from '../../schedule/activity';
import { ActivityIds, nextFreeId } from '../../schedule/activity-ids';
import { byId, findActivity, ownHoursPerDay } from '../../schedule/lookups';
import { isMemberRoot } from '../../schedule/member-ids';
import { ownProject, wbsMember } from '../../schedule/own-project';
import type { Schedule } from '../../schedule/schedule';
import { scheduleCalendarContext } from '../dates/calendar-context';

interface NewTask {
  id: string;
  name: string;
  now: Time;
}

/**
 * Adds a task of one day, or a milestone, right above a row and with its start, or else behind all that stands beside the last
 * row.
 */
export function withInsertedTask(
  schedule: Schedule,
  { below, lastRow }: { below: RowRef | undefined; lastRow: RowRef | null },
  { isMilestone, ...fields }: NewTask & { isMilestone: boolean },
): Schedule {
  const beside = below ?? lastRow;
  const task = newTaskRecord(schedule, beside && summaryAbove(schedule, beside), fields);
  const neighbour = below?.kind === 'activity' ? findActivity(schedule.activities, below.id) : undefined;
  const start = neighbour?.start ?? task.start!;
  const milestone = { ...typeChange(task, 'milestone'), start, finish: start, estimated: false };
  return withRow(schedule, isMilestone ? { ...task, ...milestone } : startingAt(schedule, task, start), below);
}

/** Adds tasks of one day behind all that stands beside the last row. */
export function withTypedTasks(
  schedule: Schedule,
  lastRow: RowRef | null,
  typed: readonly Pick<NewTask, 'id' | 'name'>[],
  now: Time,
): Schedule {
  if (typed.length === 0) return schedule;
  const { activities } = schedule;
  const parentId = lastRow && summaryAbove(schedule, lastRow);
  const first = newTaskRecord(schedule, parentId, { ...typed[0], now });
  const task = startingAt(schedule, first, first.start!);
  const ids = new ActivityIds(activities);
  const tasks = typed.map((one) => ({ ...task, ...one, code: ids.count('T', 1, activities.length + 1, 1).id }));
  const rows = tasks.map(({ id }) => ({ kind: 'activity' as const, id }));
  return withMovedRows({ ...schedule, activities: [...activities, ...tasks] }, [{ rows, parentId }]);
}

/** A task of one day under a summary task, or with null at the top level, that begins with the project. */
export function newTaskRecord(schedule: Schedule, wbsId: string | null, { id, name, now }: NewTask): Activity {
  const { plannedStart, dataDate, newTaskMode } = ownProject(schedule, { wbsId });
  const { snap } = scheduleCalendarContext(schedule);
  const start = snap({ calendarId: null, wbsId }, plannedStart ?? dataDate ?? now);
  const hpd = ownHoursPerDay(schedule, { wbsId });
  const member = wbsMember(schedule, wbsId);
  return makeActivity({
    id,
    code: nextFreeId(schedule.activities, `T${schedule.activities.length}`, 1),
    name,
    wbsId,
    start,
    originalDurationHours: hpd,
    remainingDurationHours: hpd,
    estimated: true,
    ...(newTaskMode === 'manual' && { taskMode: 'manual' }),
    ...(member !== null && { projectId: member }),
  });
}

function startingAt(schedule: Schedule, task: Activity, start: Time): Activity {
  const { finishFor } = scheduleCalendarContext(schedule);
  return { ...task, start, finish: finishFor(task, start, task.originalDurationHours ?? 0) };
}

/** The project with one more task, above a row that stands beside it, or else last under its summary task. */
function withRow(schedule: Schedule, task: Activity, before?: RowRef): Schedule {
  const added = { ...schedule, activities: [...schedule.activities, task] };
  return withMovedRows(added, [{ rows: [{ kind: 'activity', id: task.id }], parentId: task.wbsId, before }]);
}

/** The summary task that a row stands under; null at the top level. */
export function summaryAbove({ activities, wbs, projects }: Schedule, { kind, id }: RowRef): string | null {
  if (kind === 'activity') return findActivity(activities, id)?.wbsId ?? null;
  // Beside a project that is open with others, a task would belong to none of them.
  return projects?.length && isMemberRoot(id) ? id : (byId(wbs).get(id)?.parentId ?? null);
}
