/*
 * Makes form rows that are bound to one field of a form object. A dialog calls `formFields` while
 * rendering with its current form and a `change` callback, then places what `text`, `date`,
 * `choice` and `check` return. The form itself stays with the dialog: an input reports a partial
 * object with its one field, and the dialog has to merge it.
 */
import type { ComponentProps } from 'react';
import type { Time } from '../../basics/time';
import { CheckBox, type Choice, Select } from '../../ui/controls/choices';
import { DateInput, TextInput, type TextInputProps } from '../../ui/controls/fields';
import { FormRow } from './form-row';

/** The fields of a form that hold one kind of value. */
type FieldOf<Form, Value> = {
  /**
   * Keeps a field only if its type and `Value` are assignable to each other both ways. A field of
   * type `'start' | 'finish'` fits into `string`, but not the reverse, so it becomes `never` and
   * cannot be passed to `text`.
   */
  [Field in keyof Form]: [Form[Field], Value] extends [Value, Form[Field]] ? Field : never;
}[keyof Form];

interface RowOptions {
  wide?: boolean;
  disabled?: boolean;
}

/** Makers of the fields of a form that stand under a caption, and hand on what becomes of them. */
export function formFields<Form>(form: Form, change: (fields: Partial<Form>) => void) {
  const control = <Value,>(field: keyof Form) => ({
    value: form[field] as Value,
    // The cast is needed because TypeScript widens a computed key and cannot match it to `Form`.
    onChange: (value: Value) => change({ [field]: value } as Partial<Form>),
  });
  return {
    // The binding is spread after the caller's options, so `value` and `onChange` come from the
    // form even if the options carry their own.
    text: (
      label: string,
      field: FieldOf<Form, string>,
      { wide = false, ...input }: RowOptions & Partial<TextInputProps> = {},
    ) => (
      <FormRow label={label} wide={wide}>
        <TextInput {...input} {...control<string>(field)} />
      </FormRow>
    ),
    // The input's title is the caption without its colon: `Start date:` gives `Start date`.
    date: (
      label: string,
      field: FieldOf<Form, Time | null>,
      { wide = false, ...input }: RowOptions & Pick<ComponentProps<typeof DateInput>, 'takesHour'> = {},
    ) => (
      <FormRow label={label} wide={wide}>
        <DateInput {...input} title={label.replace(':', '')} {...control<Time | null>(field)} />
      </FormRow>
    ),
    // `Field` is inferred from the argument, which limits the options to values that this very
    // field can hold.
    choice: <Field extends keyof Form>(
      label: string,
      field: Field,
      options: readonly Choice<Form[Field] & string>[],
      { wide = false, disabled = false }: RowOptions = {},
    ) => (
      <FormRow label={label} wide={wide}>
        <Select options={options} disabled={disabled} {...control<Form[Field] & string>(field)} />
      </FormRow>
    ),
    check: (label: string, field: FieldOf<Form, boolean>, { disabled = false }: Pick<RowOptions, 'disabled'> = {}) => {
      const { value, onChange } = control<boolean>(field);
      return <CheckBox label={label} checked={value} disabled={disabled} onChange={onChange} />;
    },
  };
}
