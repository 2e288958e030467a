import { useMemo, useState } from 'react';
import { commitTyping } from '../../commands/commit-schedule';
import { keepForAll } from '../../commands/keep-for-all';
import { type CodeTypeEdit, isNameOfOther, sharedTypesAfter, withCodeTypeEdit } from '../../core/edits/code-type-edits';
import { collectActivityCodeTypes } from '../../core/edits/code-types';
import type { CodeType, Schedule } from '../../core/schedule/schedule';
import { loadSharedActivityCodes, saveSharedActivityCodes } from '../../state/code-dictionaries';
import { projectStore } from '../../state/project-store';

/** Takes an edit; the field is named where one is typed into. False when nothing came of it. */
export type SaveCodeTypes = (edit: CodeTypeEdit, label: string, field?: string) => boolean;

/** The activity code types that a project sees, with what edits them both in the project and for those who share them. */
export function useActivityCodes(schedule: Schedule): [types: CodeType[], save: SaveCodeTypes] {
  const [shared, setShared] = useState(loadSharedActivityCodes);
  const types = useMemo(() => collectActivityCodeTypes(schedule, shared), [schedule, shared]);
  const save: SaveCodeTypes = (edit, label, field) => {
    // A question may have been answered since the type was drawn.
    const project = projectStore.getState().schedule!;
    const seen = project === schedule ? types : collectActivityCodeTypes(project, shared);
    const made = { ...edit, old: edit.old && seen.find(({ name }) => name === edit.old?.name) };
    if (isNameOfOther(loadSharedActivityCodes(), project, made)) return false;
    if (!commitTyping((now) => withCodeTypeEdit(now, seen, made), label, field)) return false;
    const change = (stored: readonly CodeType[]) => sharedTypesAfter(stored, project, seen, made);
    setShared(change(shared));
    void keepForAll(saveSharedActivityCodes(change));
    return true;
  };
  return [types, save];
}
