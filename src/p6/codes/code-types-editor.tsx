/*
 * Edits a list of code types and their values on behalf of a caller, who supplies the list, the
 * usage counts and the function that takes each edit. Every change goes out through onEdit, and
 * the selection moves only if it returns true. The chosen type is held by name and the selected
 * value by its place in the list, so whatever changes the order or the length has to adjust the
 * place too.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { movedBy } from '../../basics/lists';
import { askForName, isConfirmed } from '../../commands/questions';
import {
  addCodeValue,
  type CodeTypeEdit,
  changeCodeValue,
  deleteCodeType,
  isFreeValue,
  renameCodeType,
} from '../../core/edits/code-type-edits';
import type { CodeType, CodeValue } from '../../core/schedule/schedule';
import { DisplayListHead } from '../../panes/dialog/display-list-head';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideArrows, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { fieldColumns } from '../../panes/field-columns';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Field, SettledInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ToolButton } from '../../ui/controls/tool-button';
import { focusToRetype } from '../../ui/focus';
import { useCurrentRecord } from '../../ui/use-current-record';
import { shownColor } from './code-value-table';

interface CodeTypesEditorProps {
  title: string;
  types: readonly CodeType[];
  /** Takes an edit of the list; the field is named where one is typed into. False when it was refused. */
  onEdit: (edit: CodeTypeEdit, field?: string) => boolean;
  /** How many records have a value. */
  used: (type: string, value: string) => number;
  /** The whole organisation keeps the list, so no undo brings back what is deleted. */
  isForAll?: boolean;
  /** The help topic. */
  help: string;
}

/** A dialog with one list of code types and their values. */
export function CodeTypesEditor(props: CodeTypesEditorProps) {
  const { title, types, onEdit, used, isForAll, help } = props;
  const [chosen, setChosen] = useState(types.at(0)?.name);
  const { current: place, unnamed, select, selectNew } = useCurrentRecord<number>();
  // Falls back to the first type when the chosen name is gone, and is undefined when the list is
  // empty.
  const type = types.find(({ name }) => name === chosen) ?? types.at(0);
  const values = type?.values ?? [];
  const isTaken = (name: string) => types.some((other) => other.name === name);
  // A place belongs to the values of one type, so it is cleared when another type is chosen.
  const choose = (name: string | undefined) => {
    setChosen(name);
    select(null);
  };

  // No name, a taken name and a refused edit all end here without a change.
  const add = async () => {
    const name = await askForName('New code type name:');
    if (name && !isTaken(name) && onEdit({ now: { name, values: [] } })) choose(name);
  };
  const rename = async (old: CodeType) => {
    const name = await askForName('Rename code type:', old.name);
    // Only the name is updated, not the selection, because the values keep their places.
    // Confirming the old name does nothing, as it counts as taken.
    if (name && !isTaken(name) && onEdit(renameCodeType(old, name))) setChosen(name);
  };
  const remove = async (old: CodeType) => {
    if (!(await isConfirmed(`Delete code type ${old.name} and its values?`))) return;
    // With no name chosen, the first remaining type is shown.
    if (onEdit(deleteCodeType(old))) choose(undefined);
  };
  const addValue = (to: CodeType) => {
    // With three values, the new one is called V4 and place 3 is selected. That relies on the edit
    // putting new values at the end.
    if (onEdit(addCodeValue(to, { value: `V${values.length + 1}`, description: '' }))) selectNew(values.length);
  };
  const removeValue = async (from: CodeType, value: CodeValue) => {
    // The question is asked only for the list of the whole organisation; elsewhere the value goes
    // at once.
    if (isForAll && !(await isConfirmed(`Delete the code value ${value.value}?`))) return;
    // Without clearing the place, the value that moves up into the gap would be selected, and a
    // second press of Delete would remove it.
    if (onEdit(changeCodeValue(from, value, null))) select(null);
  };
  // Gives the handler of an arrow, or undefined when there is nowhere to go: from place 0 a step
  // of -1 finds no value. The selection moves along, so repeated presses carry the same value
  // further.
  const move = (steps: number) => {
    if (!type || place === null || !values[place + steps]) return undefined;
    return () => {
      if (onEdit({ old: type, now: { ...type, values: movedBy(values, place, steps) } })) select(place + steps);
    };
  };

  const change = (value: CodeValue, fields: Partial<CodeValue>, field?: string) =>
    type && onEdit(changeCodeValue(type, value, { ...value, ...fields }), field);
  // A blank or taken name is dropped here, before it becomes an edit.
  const renameValue = (value: CodeValue, typed: string) => {
    const name = typed.trim();
    if (type && isFreeValue(type, name)) change(value, { value: name });
  };
  // The name of the field holds both the place and the type, so typing in two rows is told apart.
  const { color, field, text } = fieldColumns<CodeValue>((value, fields, at) => {
    // Each colour is a step of its own.
    change(value, fields, fields.color ? undefined : `description ${at} of ${type?.name}`);
  }, 'value');
  // Only the value just added gets the focus, ready for its provisional name to be replaced.
  const columns: GridColumn<CodeValue>[] = [
    field({ head: 'Code Value', width: 130 }, SettledInput, (value, at) => ({
      title: `Code Value ${at + 1}`,
      ref: at === unnamed ? focusToRetype : undefined,
      value: value.value,
      onChange: (typed) => renameValue(value, typed),
    })),
    text('Description', 'description', undefined, ({ description = '' }) => ({ value: description })),
    color('Colour', 'color', 60, (value) => ({ value: shownColor(value) })),
    { head: 'Used', width: 56, align: 'right', cell: ({ value }) => (type ? used(type.name, value) : 0) },
  ];
  // Add needs a type and Delete a selected value; the arrows get no handler at the ends of the
  // list.
  const foot = (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideGap />
      <SideButton label="Add" disabled={!type} onClick={() => type && addValue(type)} />
      <SideButton
        label="Delete"
        disabled={place === null}
        onClick={() => void (type && place !== null && removeValue(type, values[place]))}
      />
      <SideArrows up={move(-1)} down={move(1)} />
    </>
  );
  // The grid is keyed by the type name, so each type starts with a grid of its own and takes over
  // no state from the last.
  return (
    <P6DialogFrame title={title} width={680} help={help} foot={foot}>
      <div className="field-row">
        <Field label="Select code">
          <Select
            value={type?.name ?? ''}
            options={types.length > 0 ? types.map(({ name }) => [name, name]) : noTypes}
            onChange={choose}
          />
        </Field>
        <div className="inline">
          <ToolButton icon={Plus} label="New code type…" onClick={() => void add()} />
          <ToolButton label="Rename…" onClick={type && (() => void rename(type))} />
          <ToolButton label="Delete type" onClick={type && (() => void remove(type))} />
        </div>
      </div>
      <div>
        <DisplayListHead>Code Value</DisplayListHead>
        <Grid
          key={type?.name}
          label={title}
          columns={columns}
          rows={values}
          isSelected={(_value, at) => at === place}
          onSelect={(_value, at) => select(at)}
          isLong
          height={340}
          empty={
            type
              ? noneYet('values', 'Press Add for the first one.')
              : noneYet('code types', 'Press New code type… for the first one.')
          }
        />
      </div>
    </P6DialogFrame>
  );
}

/**
 * Its one option has the empty value that the field takes when there is no type, so the text is
 * shown as the current choice.
 */
const noTypes = [['', '(no code types)']] as const;
