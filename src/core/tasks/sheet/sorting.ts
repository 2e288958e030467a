import { compareLocalText } from '../../../basics/texts';
import type { Activity } from '../../schedule/activity';
import type { MspFigures, MspSort, MspSortId } from './records';

export const mspSorts: readonly (readonly [MspSortId, string])[] = [
  ['id', 'by ID'],
  ['start', 'by Start Date'],
  ['finish', 'by Finish Date'],
  ['priority', 'by Priority'],
  ['duration', 'by Duration'],
  ['name', 'by Task Name'],
  ['cost', 'by Cost'],
];

/** Sorts tasks that are given in the order of their task IDs. Among equals that order stays, also when descending. */
export function sortTasks(
  tasks: Activity[],
  { by, desc }: MspSort,
  figuresOf: (task: Activity) => MspFigures,
): Activity[] {
  if (by === 'id') return desc ? tasks.toReversed() : tasks;
  const direction = desc ? -1 : 1;
  if (by === 'name') {
    const names = keyed(tasks, ({ name }) => name.toLowerCase());
    return names.sort((a, b) => direction * compareLocalText(a.key, b.key)).map(({ task }) => task);
  }
  return keyed(tasks, numberReader(by, figuresOf))
    .sort((a, b) => direction * (a.key - b.key))
    .map(({ task }) => task);
}

function keyed<Key>(tasks: readonly Activity[], keyOf: (task: Activity) => Key): { task: Activity; key: Key }[] {
  return tasks.map((task) => ({ task, key: keyOf(task) }));
}

function numberReader(
  by: Exclude<MspSortId, 'id' | 'name'>,
  figuresOf: (task: Activity) => MspFigures,
): (task: Activity) => number {
  switch (by) {
    case 'start':
      return ({ start }) => start ?? 0;
    case 'finish':
      return ({ finish }) => finish ?? 0;
    case 'priority':
      return ({ priority = 500 }) => priority;
    case 'duration':
      return ({ originalDurationHours }) => originalDurationHours ?? 0;
    case 'cost':
      return (task) => figuresOf(task).cost;
  }
}
