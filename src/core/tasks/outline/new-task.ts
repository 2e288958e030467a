import { later, type Time } from '../../../basics/time';
import { isMemberRoot, wbsMember } from '../../portfolio/members';
import { type Activity, makeActivity, typeChange } from '../../schedule/activity';
import { nextFreeId, numberedParts } from '../../schedule/activity-ids';
import { byId, findActivity } from '../../schedule/lookups';
import { activitiesUnder } from '../../schedule/outline';
import type { Schedule } from '../../schedule/schedule';
import { scheduleCalendarContext } from '../dates/calendar-context';
import type { RowRef } from './outline-rows';

interface NewTask {
  id: string;
  name: string;
  now: Time;
}

/** Adds a task of one day, or a milestone, beside a row and at its start; without a row, under the first summary task. */
export function withInsertedTask(
  schedule: Schedule,
  beside: RowRef | undefined,
  { isMilestone, ...fields }: NewTask & { isMilestone: boolean },
): Schedule {
  const wbsId = beside ? summaryAbove(schedule, beside) : (schedule.wbs[0]?.id ?? null);
  const task = newTaskRecord(schedule, wbsId, fields);
  const neighbour = beside?.kind === 'activity' ? findActivity(schedule.activities, beside.id) : undefined;
  const start = neighbour?.start ?? task.start!;
  if (!isMilestone) return withTaskFrom(schedule, task, start);
  const milestone = { ...task, ...typeChange('milestone'), start, finish: start, estimated: false };
  return { ...schedule, activities: [...schedule.activities, milestone] };
}

/** Adds a task of one day behind the other tasks of the summary task that the last row stands under. */
export function withTypedTask(schedule: Schedule, lastRow: RowRef | null, fields: NewTask): Schedule {
  const wbsId = lastRow && summaryAbove(schedule, lastRow);
  const task = newTaskRecord(schedule, wbsId, fields);
  const last = activitiesUnder(schedule, wbsId).at(-1);
  return withTaskFrom(schedule, task, later(task.start, last?.start ?? null)!);
}

/** A task of one day under a summary task, or with null at the top level, that begins with the project. */
function newTaskRecord(schedule: Schedule, wbsId: string | null, { id, name, now }: NewTask): Activity {
  const { snap, hpd } = scheduleCalendarContext(schedule);
  const start = snap({ calendarId: null }, schedule.plannedStart ?? schedule.dataDate ?? now);
  const member = wbsMember(schedule, wbsId);
  return makeActivity({
    id,
    code: nextTaskCode(schedule, wbsId),
    name,
    wbsId,
    start,
    originalDurationHours: hpd,
    remainingDurationHours: hpd,
    estimated: true,
    ...(schedule.newTaskMode === 'manual' && { taskMode: 'manual' }),
    ...(member !== null && { projectId: member }),
  });
}

function withTaskFrom(schedule: Schedule, task: Activity, start: Time): Schedule {
  const { finishFor } = scheduleCalendarContext(schedule);
  const placed = { ...task, start, finish: finishFor(task, start, task.originalDurationHours ?? 0) };
  return { ...schedule, activities: [...schedule.activities, placed] };
}

/** The summary task that a row stands under; null at the top level. */
export function summaryAbove({ activities, wbs, projects }: Schedule, { kind, id }: RowRef): string | null {
  if (kind === 'activity') return findActivity(activities, id)?.wbsId ?? null;
  // Beside a project that is open with others, a task would belong to none of them.
  return projects?.length && isMemberRoot(id) ? id : (byId(wbs).get(id)?.parentId ?? null);
}

/** Tasks that start together stand in the order of their codes, so a new one is numbered behind its neighbours. */
function nextTaskCode(schedule: Schedule, wbsId: string | null): string {
  let last = schedule.activities.length;
  for (const { code } of activitiesUnder(schedule, wbsId)) {
    const parts = numberedParts(code);
    if (parts?.prefix === 'T') last = Math.max(last, parts.number);
  }
  return nextFreeId(schedule.activities, `T${last}`, 1);
}
