/*
 * Edits one activity code type: its name, scope and values, and its deletion. The component keeps
 * no copy of the type; each control builds an edit from the type it was given and hands it to
 * onSave, and the changed type comes back through the props. The result of onSave decides what
 * follows, such as telling the parent of a new name or emptying the fields for a new value.
 */
import { useState } from 'react';
import { sum } from '../../basics/numbers';
import { counted } from '../../basics/texts';
import { scheduleIfConfirmed } from '../../commands/questions';
import {
  addCodeValue,
  deleteCodeType,
  isFreeValue,
  renameCodeType,
  rescopeCodeType,
} from '../../core/edits/code-type-edits';
import { codeCounts, codeTypeScope } from '../../core/edits/code-types';
import type { Activity } from '../../core/schedule/activity';
import type { CodeType } from '../../core/schedule/schedule';
import { AddRow } from '../../ui/controls/add-row';
import { Select } from '../../ui/controls/choices';
import { Field, SettledInput, TextInput } from '../../ui/controls/fields';
import { ToolButton } from '../../ui/controls/tool-button';
import { codeScopeChoices } from './code-scopes';
import { CodeValueTable } from './code-value-table';
import type { SaveCodeTypes } from './use-activity-codes';

interface ActivityCodeTypeProps {
  type: CodeType;
  /** All that the project sees. */
  types: readonly CodeType[];
  /** The ids of the EPS nodes above the project, from the top. */
  nodes: readonly string[];
  /**
   * Used for counting only; the counts go to the value table and into the question before
   * deletion.
   */
  activities: readonly Activity[];
  onSave: SaveCodeTypes;
  onRenamed: (name: string) => void;
}

/** The fields and the values of one activity code type. */
export function ActivityCodeType({ type, types, nodes, activities, onSave, onRenamed }: ActivityCodeTypeProps) {
  const scope = codeTypeScope(type);
  // May be undefined when the activities yield no counts for this name.
  const counts = codeCounts(activities).get(type.name);

  const rename = (typed: string) => {
    const name = typed.trim();
    // The type itself is among the types, so leaving the field with its name unchanged makes no
    // edit. The comparison is exact, so "Area" and "area" count as two names.
    if (name === '' || types.some((other) => other.name === name)) return;
    // The parent finds the type by name, so it hears of the new name only once the edit is
    // accepted.
    if (onSave(renameCodeType(type, name), 'Rename code type')) onRenamed(name);
  };
  // The question adds up the counts of all values: 2 activities with one value and 3 with another
  // give 5. It covers the open project only, so for a shared type it also warns about the other
  // projects.
  const remove = async () => {
    const sharing = scope === 'project' ? '' : ' It is removed from every project that shares it.';
    const use = ` It is assigned to ${counted(sum(counts?.values() ?? []), 'activity')} here.`;
    if (await scheduleIfConfirmed(`Delete code type ${type.name}?${sharing}${use}`)) {
      onSave(deleteCodeType(type), 'Delete code type');
    }
  };
  // A type moved to the EPS scope gets the last node, the one nearest to the project: of ENT and
  // NORTH it takes NORTH. The EPS choice is off when there is no node.
  return (
    <>
      <div className="field-row">
        <div className="halves narrow-last">
          <Field label="Code type name">
            <SettledInput value={type.name} onChange={rename} />
          </Field>
          <Field label="Scope">
            <Select
              value={scope}
              options={codeScopeChoices}
              isOff={(option) => option === 'eps' && nodes.length === 0}
              onChange={(next) =>
                onSave({ old: type, now: rescopeCodeType(type, next, nodes.at(-1) ?? '') }, 'Code scope')
              }
            />
          </Field>
        </div>
        <ToolButton label="Delete type" onClick={() => void remove()} />
      </div>
      <CodeValueTable type={type} counts={counts} onSave={onSave} />
      <NewCodeValue type={type} onSave={onSave} />
      <p className="muted">
        Assign codes from Edit → Assign Activity Codes, the Codes tab, or a code column in the table. Group by a code in
        Group and Sort.
      </p>
    </>
  );
}

function NewCodeValue({ type, onSave }: { type: CodeType; onSave: SaveCodeTypes }) {
  const [typed, setTyped] = useState('');
  const [description, setDescription] = useState('');
  const value = typed.trim();
  // The test uses the trimmed value, the same one that is stored, so spaces around it cannot hide
  // a duplicate.
  const canAdd = isFreeValue(type, value);
  const add = () => {
    // An empty description is left out altogether instead of being stored as an empty text.
    const added = description === '' ? { value } : { value, description };
    // A refused value stays in the fields, where it can be corrected.
    if (!onSave(addCodeValue(type, added), 'Activity codes')) return;
    setTyped('');
    setDescription('');
  };
  return (
    <AddRow className="field-row" action="Add value" canAdd={canAdd} onAdd={add}>
      <div className="halves narrow-first">
        <TextInput title="Code value" placeholder="Code value" value={typed} onChange={setTyped} />
        <TextInput title="Description" placeholder="Description" value={description} onChange={setDescription} />
      </div>
    </AddRow>
  );
}
