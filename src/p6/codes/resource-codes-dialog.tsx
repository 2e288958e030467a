/*
 * Shows the resource code types of one schedule in an editor and commits each edit to the project
 * under the same undo-style label, with the field that was typed into. It holds no state, so types
 * and counts come from the schedule it is given.
 */
import { commitTyping } from '../../commands/commit-schedule';
import { withResourceCodeEdit } from '../../core/edits/code-type-edits';
import { codeCounts } from '../../core/edits/code-types';
import type { Schedule } from '../../core/schedule/schedule';
import { CodeTypesEditor } from './code-types-editor';

/** Maintains the code types of the project's resources. */
export function ResourceCodesDialog({ schedule }: { schedule: Schedule }) {
  // Counted by type, then by value, once per render; what no resource has gives 0.
  const counts = codeCounts(schedule.resources);
  return (
    <CodeTypesEditor
      title="Resource Codes"
      help="resource-codes"
      types={schedule.resourceCodeTypes ?? []}
      onEdit={(edit, field) => commitTyping((now) => withResourceCodeEdit(now, edit), 'Resource codes', field)}
      used={(type, value) => counts.get(type)?.get(value) ?? 0}
    />
  );
}
