import { useState } from 'react';
import { textOf, withNameChanged } from '../../basics/keyed-texts';
import { commitSchedule } from '../../commands/commit-schedule';
import { keepForAll } from '../../commands/keep-for-all';
import { type CodeTypeEdit, editedTypes, storedTypesAfter } from '../../core/edits/code-type-edits';
import { unionCodeTypes } from '../../core/edits/code-types';
import { loadProjectCodeTypes, saveProjectCodeTypes } from '../../state/code-dictionaries';
import { projectStore } from '../../state/project-store';
import { CodeTypesEditor } from './code-types-editor';

/** Maintains the code types by which the whole organisation sorts its projects. */
export function ProjectCodesDialog() {
  const codes = projectStore.useValue(({ schedule }) => schedule?.projectCodes);
  const [types, setTypes] = useState(() =>
    unionCodeTypes(loadProjectCodeTypes(), projectStore.getState().schedule?.projectCodeTypes ?? []),
  );
  const edit = (made: CodeTypeEdit) => {
    setTypes(editedTypes(types, made));
    void keepForAll(saveProjectCodeTypes((stored) => storedTypesAfter(stored, types, made)));
    return true;
  };
  const rename = (from: string, to: string) =>
    textOf(codes, from) === '' ||
    commitSchedule(
      (project) => ({ ...project, projectCodes: withNameChanged(project.projectCodes ?? {}, from, to) }),
      'Rename project code',
    );
  return (
    <CodeTypesEditor
      title="Project Codes"
      help="project-codes"
      types={types}
      onTypes={edit}
      used={(type, value) => (value !== '' && textOf(codes, type) === value ? 1 : 0)}
      onRename={rename}
      isForAll
    />
  );
}
