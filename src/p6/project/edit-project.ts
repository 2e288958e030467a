import { commitTyping } from '../../commands/commit-schedule';
import type { Schedule } from '../../core/schedule/schedule';

/** Takes what is typed into a field of the project, or chosen in it. */
export function editProject(field: string, change: (project: Schedule) => Schedule): void {
  commitTyping(change, 'Project details', `Project details ${field}`);
}
