import { refusalOfTyping } from '../../commands/commit-schedule';
import type { Schedule } from '../../core/schedule/schedule';

/** Takes what is typed into a field of the project, or chosen in it. Gives the sentence when it is refused. */
export function editProject(field: string, change: (project: Schedule) => Schedule): string | null {
  return refusalOfTyping(change, 'Project details', `Project details ${field}`);
}
