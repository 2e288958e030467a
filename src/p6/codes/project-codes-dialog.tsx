/*
 * Edits the project code types, which live both in the open schedule and in a store outside it. An
 * edit goes to the schedule first, then to the list on screen, and last to the store. With no
 * schedule open, just the list and the store change.
 */
import { useState } from 'react';
import { textOf } from '../../basics/keyed-texts';
import { commitSchedule } from '../../commands/commit-schedule';
import { keepForAll } from '../../commands/keep-for-all';
import {
  type CodeTypeEdit,
  editedTypes,
  storedTypesAfter,
  withProjectCodeEdit,
} from '../../core/edits/code-type-edits';
import { unionCodeTypes } from '../../core/edits/code-types';
import { openProjects } from '../../core/schedule/own-project';
import { loadProjectCodeTypes, saveProjectCodeTypes } from '../../state/code-dictionaries';
import { projectStore } from '../../state/project-store';
import { CodeTypesEditor } from './code-types-editor';

/** Maintains the code types by which the whole organisation sorts its projects. */
export function ProjectCodesDialog() {
  const schedule = projectStore.useValue((state) => state.schedule);
  const projects = schedule ? openProjects(schedule) : [];
  // Runs for the first render only. Later changes of the schedule do not reach this list; it moves
  // on through setTypes alone.
  const [types, setTypes] = useState(() =>
    unionCodeTypes(
      loadProjectCodeTypes(),
      projects.flatMap(({ projectCodeTypes = [] }) => projectCodeTypes),
    ),
  );
  const edit = (made: CodeTypeEdit) => {
    // A refused commit ends the edit, so neither the list nor the store gets ahead of the
    // schedule.
    if (schedule && !commitSchedule((now) => withProjectCodeEdit(now, made), 'Project codes')) return false;
    setTypes(editedTypes(types, made));
    // Passes a function, so the edit is worked into the types that are stored, not into this
    // dialog's list.
    void keepForAll(saveProjectCodeTypes((stored) => storedTypesAfter(stored, types, made)));
    return true;
  };
  return (
    <CodeTypesEditor
      title="Project Codes"
      help="project-codes"
      types={types}
      onEdit={edit}
      used={(type, value) =>
        value === '' ? 0 : projects.filter(({ projectCodes }) => textOf(projectCodes, type) === value).length
      }
      isForAll
    />
  );
}
