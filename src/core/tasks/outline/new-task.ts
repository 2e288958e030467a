import { makeId } from '../../../basics/ids';
import { firstFree } from '../../../basics/texts';
import type { Time } from '../../../basics/time';
import { isMemberRoot, wbsMember } from '../../portfolio/members';
import { type Activity, makeActivity, typeChange } from '../../schedule/activity';
import { byId, findActivity, projectHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { scheduleCalendarContext } from '../dates/calendar-context';
import type { RowRef } from './outline-rows';

interface NewTask {
  /** Where that is known beforehand. */
  id?: string;
  name: string;
  /** The summary task that it goes under; null is the top level. */
  wbsId: string | null;
  hours: number;
  now: Time;
}

/** A task that begins with the project, takes no time on the calendar yet, and is not part of the schedule yet. */
export function newTaskRecord(schedule: Schedule, { id = makeId('t'), name, wbsId, hours, now }: NewTask): Activity {
  const { snap } = scheduleCalendarContext(schedule);
  const start = snap({ calendarId: null }, schedule.plannedStart ?? schedule.dataDate ?? now);
  const member = wbsMember(schedule, wbsId);
  return makeActivity({
    id,
    code: nextTaskCode(schedule, wbsId),
    name,
    wbsId,
    start,
    finish: start,
    originalDurationHours: hours,
    remainingDurationHours: hours,
    estimated: true,
    ...(schedule.newTaskMode === 'manual' && { taskMode: 'manual' }),
    ...(member !== null && { projectId: member }),
  });
}

type NewRow = Pick<NewTask, 'id' | 'name' | 'now'>;

/** Adds a task of one day, or a milestone, beside a row and at its start; without a row, under the first summary task. */
export function withInsertedTask(
  schedule: Schedule,
  beside: RowRef | undefined,
  { isMilestone, ...row }: NewRow & { isMilestone: boolean },
): Schedule {
  const wbsId = beside ? summaryAbove(schedule, beside) : (schedule.wbs[0]?.id ?? null);
  const task = newTaskRecord(schedule, { ...row, wbsId, hours: projectHoursPerDay(schedule) });
  const neighbour = beside?.kind === 'activity' ? findActivity(schedule.activities, beside.id) : undefined;
  const start = neighbour?.start ?? task.start!;
  if (!isMilestone) return withTaskFrom(schedule, task, start);
  const milestone = { ...task, ...typeChange('milestone'), start, finish: start, estimated: false };
  return { ...schedule, activities: [...schedule.activities, milestone] };
}

/** Adds a task of one day behind the other tasks of the summary task that the last row stands under. */
export function withTypedTask(schedule: Schedule, lastRow: RowRef | null, row: NewRow): Schedule {
  const wbsId = lastRow && summaryAbove(schedule, lastRow);
  const task = newTaskRecord(schedule, { ...row, wbsId, hours: projectHoursPerDay(schedule) });
  let start = task.start!;
  for (const other of schedule.activities) {
    if (other.wbsId === wbsId && other.start !== null && other.start > start) start = other.start;
  }
  return withTaskFrom(schedule, task, start);
}

function withTaskFrom(schedule: Schedule, task: Activity, start: Time): Schedule {
  const { finishFor } = scheduleCalendarContext(schedule);
  const placed = { ...task, start, finish: finishFor(task, start, task.originalDurationHours ?? 0) };
  return { ...schedule, activities: [...schedule.activities, placed] };
}

/** The summary task that a row stands under; null at the top level. */
function summaryAbove({ activities, wbs, projects }: Schedule, { kind, id }: RowRef): string | null {
  if (kind === 'activity') return findActivity(activities, id)?.wbsId ?? null;
  // Beside a project that is open with others, a task would belong to none of them.
  return projects?.length && isMemberRoot(id) ? id : (byId(wbs).get(id)?.parentId ?? null);
}

/** Tasks that start together stand in the order of their codes, so a new one is numbered behind its neighbours. */
function nextTaskCode({ activities }: Schedule, wbsId: string | null): string {
  let last = activities.length;
  for (const neighbour of activities) {
    const number = neighbour.wbsId === wbsId ? Number(/^T(\d{1,15})$/.exec(neighbour.code)?.[1]) : 0;
    if (number > last) last = number;
  }
  return firstFree(
    'T',
    last + 1,
    activities.map(({ code }) => code),
  );
}
