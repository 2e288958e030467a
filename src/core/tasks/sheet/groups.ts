import { counted } from '../../../basics/texts';
import { type Activity, hoursPerWorkDay, isMilestone } from '../../schedule/activity';
import { crewOf } from '../../schedule/activity-records';
import { byId, ownHoursPerDay } from '../../schedule/lookups';
import { taskModeNames } from '../cells/shown-texts';
import type { MspGroupId, MspSheetContext } from './records';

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

/** The groups that a task stands in. Each begins with a number, by which groups are sorted and which is not shown. */
export function groupKeysOf(task: Activity, group: MspGroupId, context: MspSheetContext): string[] {
  switch (group) {
    case 'task-mode':
      return [task.taskMode === 'manual' ? `2 ${taskModeNames.manual}` : `1 ${taskModeNames.auto}`];
    case 'critical':
      return [task.critical ? '1 Critical: Yes' : '2 Critical: No'];
    case 'milestones':
      return [isMilestone(task) ? '1 Milestone: Yes' : '2 Milestone: No'];
    case 'status':
      return [statusKeys[task.status]];
    case 'priority': {
      const { priority = 500 } = task;
      return [`${digits(1000 - priority, 4)} Priority: ${priority}`];
    }
    case 'duration': {
      const days = Math.round(
        (task.originalDurationHours ?? 0) / hoursPerWorkDay(task, ownHoursPerDay(context.s, task)),
      );
      return [`${digits(days, 5)} Duration: ${counted(days, 'day')}`];
    }
    case 'resource':
      return resourceKeys(task, context);
    default:
      return [''];
  }
}

/** The name of a group as the sheet shows it. */
export function groupName(key: string): string {
  return key.replace(/^\d+ /, '');
}

const statusKeys: Record<Activity['status'], string> = {
  'not-started': '1 Future Task',
  'in-progress': '2 On Schedule / In Progress',
  complete: '3 Complete',
};

function digits(value: number, count: number): string {
  return String(value).padStart(count, '0');
}

function resourceKeys({ id }: Activity, { s }: MspSheetContext): string[] {
  const resources = byId(s.resources);
  const names = new Set<string>();
  for (const { resourceId } of crewOf(s, id)) {
    const resource = resources.get(resourceId);
    if (resource) names.add(resource.name);
  }
  return names.size === 0 ? ['2 No Resource Assigned'] : [...names].map((name) => `1 ${name}`);
}
