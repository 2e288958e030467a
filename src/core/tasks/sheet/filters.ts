import { dayMs, type Time } from '../../../basics/time';
import { type Activity, isMilestone } from '../../schedule/activity';
import type { MspFilterId, MspRowOptions, MspSheetRow } from './records';

export const mspFilters: readonly (readonly [MspFilterId, string])[] = [
  ['all', '[No Filter]'],
  ['active', 'Active Tasks'],
  ['completed', 'Completed Tasks'],
  ['critical', 'Critical'],
  ['date-range', 'Date Range…'],
  ['incomplete', 'Incomplete Tasks'],
  ['late', 'Late Tasks'],
  ['manual', 'Manually Scheduled Tasks'],
  ['milestones', 'Milestones'],
  ['slipping', 'Slipping Tasks'],
  ['summary', 'Summary Tasks'],
  ['deadline', 'Tasks with Deadlines'],
];

/** The filters whose tasks can be marked in place of hiding the others. */
export const mspHighlights: readonly (readonly [MspFilterId, string])[] = mspFilters
  .filter(([id]) => id !== 'date-range' && id !== 'summary')
  .map(([id, label]) => [id, id === 'all' ? '[No Highlight]' : label]);

/** Whether a task passes a built-in filter. */
export function matchesMspFilter(
  task: Activity,
  filter: MspFilterId,
  statusDate: Time | null,
  dateRange: MspRowOptions['dateRange'],
): boolean {
  const { start, finish, status, baselineFinish } = task;
  switch (filter) {
    case 'all':
      return true;
    case 'active':
      return !task.inactive;
    case 'completed':
      return status === 'complete';
    case 'critical':
      return task.critical;
    case 'date-range':
      if (!dateRange) return true;
      return start !== null && finish !== null && start <= dateRange[1] && finish >= dateRange[0];
    case 'incomplete':
      return status !== 'complete';
    case 'late':
      return isBehind(task, statusDate) || (status === 'not-started' && isBefore(start, statusDate));
    case 'manual':
      return task.taskMode === 'manual';
    case 'milestones':
      return isMilestone(task);
    case 'slipping':
      return status !== 'complete' && baselineFinish !== null && isBefore(baselineFinish + dayMs / 2, finish);
    case 'deadline':
      return task.deadline != null;
    default:
      // The rows of this one are the summary tasks.
      return false;
  }
}

/** Whether a highlight marks a row. */
export function isHighlighted({ a }: MspSheetRow, highlight: MspFilterId, statusDate: Time | null): boolean {
  if (!a || highlight === 'all') return false;
  // A task that has yet to start may still finish in time, so it is listed as late, but not marked.
  return highlight === 'late' ? isBehind(a, statusDate) : matchesMspFilter(a, highlight, statusDate, null);
}

/** Whether a task should have been done by now. */
export function isBehind({ status, finish }: Activity, statusDate: Time | null): boolean {
  return status !== 'complete' && isBefore(finish, statusDate);
}

function isBefore(time: Time | null, other: Time | null): boolean {
  return time !== null && other !== null && time < other;
}
