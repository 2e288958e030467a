import { commitSchedule, commitTyping } from '../../commands/commit-schedule';
import { type CodeTypeEdit, editedTypes, renameResourceCodes } from '../../core/edits/code-type-edits';
import { codeCounts } from '../../core/edits/code-types';
import { refusalWhileMerged } from '../../core/merged-projects/merged-edits';
import type { Schedule } from '../../core/schedule/schedule';
import { CodeTypesEditor } from './code-types-editor';

/** Maintains the code types of the project's resources. */
export function ResourceCodesDialog({ schedule }: { schedule: Schedule }) {
  const counts = codeCounts(schedule.resources);
  const edit = (made: CodeTypeEdit, field?: string) =>
    commitTyping((project) => withEdit(project, made), 'Resource codes', field);
  const rename = (from: string, to: string) =>
    commitSchedule((project) => {
      // The list follows as a step of its own. Where it cannot, the resources must not go ahead.
      const refusal = refusalWhileMerged(project, withEdit(project, {}));
      if (refusal) throw new Error(refusal);
      return renameResourceCodes(project, from, to);
    }, 'Rename resource code');
  return (
    <CodeTypesEditor
      title="Resource Codes"
      help="resource-codes"
      types={schedule.resourceCodeTypes ?? []}
      onTypes={edit}
      used={(type, value) => counts.get(type)?.get(value) ?? 0}
      onRename={rename}
    />
  );
}

function withEdit(project: Schedule, edit: CodeTypeEdit): Schedule {
  return { ...project, resourceCodeTypes: editedTypes(project.resourceCodeTypes ?? [], edit) };
}
