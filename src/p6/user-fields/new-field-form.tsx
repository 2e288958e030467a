import { useState } from 'react';
import { commitSchedule } from '../../commands/commit-schedule';
import { addUserField, userFieldTypes } from '../../core/edits/user-fields';
import type { UdfDefinition } from '../../core/schedule/schedule';
import { AddRow } from '../../ui/controls/add-row';
import { plainChoices } from '../../ui/controls/choice-lists';
import { Select } from '../../ui/controls/choices';
import { TextInput } from '../../ui/controls/fields';

export const fieldTypeChoices = plainChoices(userFieldTypes);

interface NewFieldFormProps {
  /** The fields that there are. Titles are unique. */
  taken: readonly UdfDefinition[];
  /** Gets the title of a field that was added. */
  onAdd: (name: string) => void;
}

export function NewFieldForm({ taken, onAdd }: NewFieldFormProps) {
  const [title, setTitle] = useState('');
  const [type, setType] = useState<UdfDefinition['type']>('text');
  const name = title.trim();
  const isFree = name !== '' && !taken.some((field) => field.name === name);
  const add = () => {
    if (!commitSchedule((project) => addUserField(project, { name, type }), 'Add UDF')) return;
    setTitle('');
    onAdd(name);
  };
  return (
    <AddRow className="inline" action="Add" canAdd={isFree} onAdd={add}>
      <TextInput
        title="New field title"
        placeholder="New field title"
        // The first control of the dialog is one of a field, which would be selected by getting the focus.
        data-autofocus
        value={title}
        onChange={setTitle}
      />
      <Select title="Data type of the new field" value={type} options={fieldTypeChoices} onChange={setType} />
    </AddRow>
  );
}
