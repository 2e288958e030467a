import type { Time } from '../../../basics/time';
import { movedProject } from '../../../core/tasks/project/moved-project';
import { commitSchedule } from '../../commit-schedule';

/** Moves the whole project to another start, with the deadlines of its tasks if that is wanted. */
export function moveProject(start: Time, moveDeadlines: boolean): boolean {
  return commitSchedule((schedule) => movedProject(schedule, start, moveDeadlines), 'Move project');
}
