/*
 * Edits a working copy of the custom fields and writes it to the project only on OK. The dialog
 * holds the list as it was opened beside the list as edited, and the commit is given both to work
 * out the changes. The grid chooses a field, the editor below it changes that field, and the last
 * row adds new ones; all three go through the state of the dialog. After a successful commit the
 * columns of new names are shown in the sheet.
 */
import { type KeyboardEvent, useRef, useState } from 'react';
import { commitSchedule } from '../../commands/commit-schedule';
import { hasFormula, withFormula } from '../../core/edits/user-fields';
import type { Schedule, UdfDefinition } from '../../core/schedule/schedule';
import {
  applyEditedFields,
  customFieldTypeNames,
  type EditedField,
  editedFieldsOf,
  fieldsInForm,
  newEditedField,
} from '../../core/tasks/project/custom-fields';
import { udfColumn } from '../../core/tasks/sheet/columns';
import { FormulaInput } from '../../panes/formula-input';
import { closeMspDialog } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { AddButton } from '../../ui/controls/add-button';
import { labelChoices } from '../../ui/controls/choice-lists';
import { FieldGroup, Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ToolButton } from '../../ui/controls/tool-button';
import { keepingFocus } from '../../ui/focus';
import { showColumn } from '../sheet/column-commands';
import { taskCursor } from '../sheet/task-cursor';
import './custom-fields.css';
import { FormRow } from './form-row';
import { MspDialogFrame } from './msp-dialog-frame';

/** Adds, renames and deletes the custom fields of tasks. */
export function CustomFieldsDialog() {
  // Read once, so the dialog keeps the same starting point while it is open. A project must be
  // open by then.
  const [project] = useState(() => projectStore.getState().schedule!);
  // Must stay unchanged: saving compares the edited fields with it.
  const [opened] = useState(() => editedFieldsOf(project));
  const [fields, setFields] = useState(opened);
  const [chosen, setChosen] = useState(opened[0]?.id);
  // Undefined when no field is left, and then the editor is not shown.
  const current = fields.find(({ id }) => id === chosen);
  // The edit is applied to the latest state, not to the field as last rendered, so changes in
  // quick succession do not overwrite each other. Only the 'now' of the field is replaced; its id
  // and its 'was' stay.
  const change = (id: string, edit: (field: UdfDefinition) => UdfDefinition) =>
    setFields((all) => all.map((field) => (field.id === id ? { ...field, now: edit(field.now) } : field)));
  const add = (field: EditedField) => {
    setFields([...fields, field]);
    setChosen(field.id);
  };
  const remove = (id: string) => {
    // The choice moves to the first field that remains, or to none.
    const left = fields.filter((field) => field.id !== id);
    setFields(left);
    setChosen(left[0]?.id);
  };
  const save = () => {
    // When the commit does not go through, the dialog stays open with all edits. The columns come
    // after it, since the new names are in the project only then.
    if (!commitSchedule((schedule) => applyEditedFields(schedule, opened, fields), 'Custom Fields')) return;
    showNewNames(opened, fields);
    closeMspDialog();
  };
  return (
    <MspDialogFrame title="Custom Fields" width={620} onOk={save} keepsKeys>
      <p className="muted">
        Task fields. New fields are added to the current table; type values straight into their column or in Task
        Information › Custom Fields.
      </p>
      <Grid
        label="Custom fields"
        isList
        isLong
        columns={columns}
        rows={fields}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === chosen}
        onSelect={({ id }) => setChosen(id)}
        empty={noneYet('custom fields', 'Type the name of the first one below.')}
        height={190}
      />
      {current && (
        <FieldEditor
          key={current.id}
          field={current.now}
          schedule={{ ...project, udfDefs: fieldsInForm(fields) }}
          onChange={(edit) => change(current.id, edit)}
          onDelete={() => keepingFocus(() => remove(current.id))}
        />
      )}
      <FieldGroup label="New field">
        <NewField taken={fields} onAdd={add} />
      </FieldGroup>
    </MspDialogFrame>
  );
}

/** Gives the names that the project did not have before their columns, and leads to that of the last new field. */
function showNewNames(opened: readonly EditedField[], fields: readonly EditedField[]): void {
  // Names are compared, not ids, so a renamed field counts as well. If 'Area' becomes 'Zone' and
  // 'Crew' is added, both columns are shown, but the cursor goes only to 'Crew'.
  const known = new Set(opened.map(({ now }) => now.name));
  for (const { was, now } of fields) {
    const name = now.name.trim();
    if (known.has(name)) continue;
    const { key } = udfColumn(name);
    showColumn(key);
    if (!was) taskCursor.moveToColumn(key);
  }
}

const columns: GridColumn<EditedField>[] = [
  { head: 'Field', cell: ({ now }) => now.name },
  { head: 'Type', width: 120, cell: ({ now }) => customFieldTypeNames[now.type] },
];

interface FieldEditorProps {
  /**
   * The field as edited so far, not as it is in the project.
   */
  field: UdfDefinition;
  /** With the fields as they stand in the dialog. */
  schedule: Schedule;
  /**
   * Takes a function instead of a finished field, so that it can be applied to whatever the field
   * is by then.
   */
  onChange: (edit: (field: UdfDefinition) => UdfDefinition) => void;
  onDelete: () => void;
}

/**
 * The caller keys it by the id of the field, so choosing another one mounts fresh inputs. The
 * formula is offered only for types that can have one.
 */
function FieldEditor({ field, schedule, onChange, onDelete }: FieldEditorProps) {
  const { name, type } = field;
  return (
    <>
      <FormRow label="Rename:" wide>
        <TextInput value={name} onChange={(typed) => onChange((field) => ({ ...field, name: typed }))} />
      </FormRow>
      {hasFormula(type) && (
        <FormRow label="Formula:" wide>
          <div className="custom-formula">
            <FormulaInput
              title="Formula"
              placeholder="e.g. [Total Float] * 2"
              field={field}
              schedule={schedule}
              onChange={(typed) => onChange((now) => withFormula(now, typed))}
            />
          </div>
        </FormRow>
      )}
      <div className="inline">
        <ToolButton label="Delete Field" onClick={onDelete} />
      </div>
    </>
  );
}

const typeChoices = labelChoices(customFieldTypeNames);

function NewField({ taken, onAdd }: { taken: readonly EditedField[]; onAdd: (field: EditedField) => void }) {
  const box = useRef<HTMLInputElement>(null);
  const [typed, setTyped] = useState('');
  const [type, setType] = useState<UdfDefinition['type']>('text');
  const name = typed.trim();
  // Checked against the names as they stand in the dialog, so one given up by renaming or deleting
  // is free again at once. Typing ' Zone ' counts as 'Zone'; upper and lower case are told apart.
  const isFree = name !== '' && !taken.some(({ now }) => now.name === name);
  const add = () => {
    // The type stays as it was chosen, and the focus returns to the name, so several fields of one
    // type can be typed in a row.
    onAdd(newEditedField(name, type));
    setTyped('');
    box.current!.focus();
  };
  // Enter means the name that is being typed. Without one, it is the OK of the dialog.
  const addOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || name === '') return;
    // Stopped even for a name that is taken: nothing is added then, but the Enter does not count
    // as OK either.
    event.preventDefault();
    if (isFree) add();
  };
  return (
    <div className="new-custom-field">
      <FormRow label="Name:">
        {/* What is typed first must not rename the field that is selected. */}
        <TextInput ref={box} data-autofocus value={typed} onChange={setTyped} onKeyDown={addOnEnter} />
      </FormRow>
      <FormRow label="Type:">
        <Select value={type} options={typeChoices} onChange={setType} />
      </FormRow>
      <AddButton label="Add" onClick={isFree ? add : undefined} />
    </div>
  );
}
