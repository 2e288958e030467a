import { compareLocalText } from '../../../basics/texts';
import { ownHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import type { MspSort, MspSortId } from './records';
import type { TaskRow } from './task-rows';

export const mspSorts: Readonly<Record<MspSortId, string>> = {
  id: 'by ID',
  start: 'by Start Date',
  finish: 'by Finish Date',
  priority: 'by Priority',
  duration: 'by Duration',
  name: 'by Task Name',
  cost: 'by Cost',
};

/** Whether rows stay in the order of their task IDs. */
export function isInOrder({ by, desc }: MspSort): boolean {
  return by === 'id' && !desc;
}

/** Sorts tasks that come in the order of their task IDs. Among equals that order stays, also when descending. */
export function sortTasks(schedule: Schedule, tasks: readonly TaskRow[], { by, desc }: MspSort): readonly TaskRow[] {
  if (by === 'id') return desc ? tasks.toReversed() : tasks;
  const direction = desc ? -1 : 1;
  if (by === 'name') {
    return sortedBy(
      tasks,
      ({ a }) => a.name.toLowerCase(),
      (a, b) => direction * compareLocalText(a, b),
    );
  }
  return sortedBy(
    tasks,
    (row) => numberOf[by](row, schedule),
    (a, b) => direction * (a - b),
  );
}

const numberOf: Record<Exclude<MspSortId, 'id' | 'name'>, (row: TaskRow, schedule: Schedule) => number> = {
  start: ({ a }) => a.start ?? 0,
  finish: ({ a }) => a.finish ?? 0,
  priority: ({ a }) => a.priority ?? 500,
  // In days, as they are shown: projects that are open together may have days of other hours.
  duration: ({ a }, schedule) => (a.originalDurationHours ?? 0) / ownHoursPerDay(schedule, a),
  cost: ({ fig }) => fig.cost,
};

function sortedBy<Key>(
  tasks: readonly TaskRow[],
  keyOf: (row: TaskRow) => Key,
  compare: (a: Key, b: Key) => number,
): TaskRow[] {
  return tasks
    .map((row) => ({ row, key: keyOf(row) }))
    .sort((a, b) => compare(a.key, b.key))
    .map(({ row }) => row);
}
