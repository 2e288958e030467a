/*
 * Sorts tasks into groups by giving each row a key made of a sorting number, a space and the
 * heading. Most groupings derive one key from the task itself, while grouping by resource can give
 * a task several rows, which are worked out for all tasks of a summary task together. The heading
 * is recovered by cutting the number off again.
 */
import { entryOf } from '../../../basics/grouping';
import { counted } from '../../../basics/texts';
import { type Activity, hoursPerWorkDay, isMilestone } from '../../schedule/activity';
import { ownHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { taskModeNames } from '../cells/shown-texts';
import type { MspGroupId, MspSheetContext } from './records';
import { type GroupedRow, resourceRowsUnder } from './resource-groups';
import type { TaskRow } from './task-rows';

export const mspGroups: readonly (readonly [MspGroupId, string])[] = [
  ['none', '[No Group]'],
  ['task-mode', 'Auto Scheduled v.s. Manually Scheduled'],
  ['critical', 'Critical'],
  ['duration', 'Duration'],
  ['milestones', 'Milestones'],
  ['priority', 'Priority'],
  ['resource', 'Resource'],
  ['status', 'Status'],
];

/** Tells the rows that a task has in the groups. Their keys begin with a number, which sorts them and is not shown. */
export function groupedRowsOf({ s }: MspSheetContext, group: MspGroupId): (task: TaskRow) => readonly GroupedRow[] {
  if (group !== 'resource') return (task) => [[groupKey(s, task.a, group), task]];
  // Lives as long as the returned function, so get a new function when the schedule changes. Tasks
  // outside any summary task share the key null.
  const known = new Map<string | null, ReturnType<typeof resourceRowsUnder>>();
  return ({ id, a: { wbsId }, depth }) => entryOf(known, wbsId, () => resourceRowsUnder(s, wbsId, depth)).get(id)!;
}

function groupKey(schedule: Schedule, task: Activity, group: Exclude<MspGroupId, 'resource'>): string {
  switch (group) {
    case 'task-mode':
      return task.taskMode === 'manual' ? `2 ${taskModeNames.manual}` : `1 ${taskModeNames.auto}`;
    case 'critical':
      return task.critical ? '1 Critical: Yes' : '2 Critical: No';
    case 'milestones':
      return isMilestone(task) ? '1 Milestone: Yes' : '2 Milestone: No';
    case 'status':
      return statusKeys[task.status];
    // Subtracting from 1000 puts high priorities first: 700 gives "0300", and a task without a
    // priority counts as 500 and gives "0500".
    case 'priority': {
      const { priority = 500 } = task;
      return `${digits(1000 - priority, 4)} Priority: ${priority}`;
    }
    case 'duration': {
      const days = Math.round(
        (task.originalDurationHours ?? 0) / hoursPerWorkDay(task, ownHoursPerDay(schedule, task)),
      );
      return `${digits(days, 5)} Duration: ${counted(days, 'day')}`;
    }
    default:
      return '';
  }
}

/** The name of a group as the sheet shows it. */
export function groupName(key: string): string {
  // Only the first number goes, so a resource called "2 Cranes" keeps its own: "1 2 Cranes"
  // becomes "2 Cranes".
  return key.replace(/^\d+ /, '');
}

const statusKeys: Record<Activity['status'], string> = {
  'not-started': '1 Future Task',
  'in-progress': '2 On Schedule / In Progress',
  complete: '3 Complete',
};

/**
 * Keys are compared as texts, where "10" would come before "9"; padded to five digits, "00009"
 * precedes "00010".
 */
function digits(value: number, count: number): string {
  return String(value).padStart(count, '0');
}
