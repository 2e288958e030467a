import type { ComponentType } from 'react';
import { CheckBox, type Choice, Select } from '../ui/controls/choices';
import { ColorInput, DateInput, NumberInput, TextInput, type TextInputProps } from '../ui/controls/fields';
import { AmountInput } from './amount-input';
import type { FittedColumn } from './fitted-columns';
import { UnitsInput } from './units-input';

/** Tells what a row is called. One without a name goes by its number. */
type NameOf<Row> = (row: Row) => string | undefined;

/**
 * Gives a function that makes columns with a field in each cell. The field is called by its column and its row, such as
 * "Owner of Steel frame" or "Owner 2", unless its properties say otherwise. A cell without properties stays empty.
 */
export function fieldsNamedBy<Row>(nameOf: NameOf<Row> = () => undefined) {
  return <Props extends { title?: string | undefined }>(
    column: Omit<FittedColumn<Row>, 'cell'>,
    Field: ComponentType<Props>,
    propsOf: (row: Row, place: number) => Props | false | null | undefined,
  ): FittedColumn<Row> => ({
    ...column,
    cell: (row, place) => {
      const props = propsOf(row, place);
      const name = nameOf(row);
      return props && <Field title={`${column.head} ${name ? `of ${name}` : place + 1}`} {...props} />;
    },
  });
}

/** The keys of a row under which any value of a type can be kept. */
type KeyFor<Row, Value> = { [Key in keyof Row]-?: Value extends Row[Key] ? Key : never }[keyof Row];

/** Further properties of the fields in a column. */
type More<Row, Props> = Partial<Props> | ((row: Row, place: number) => Partial<Props>);

interface FieldProps {
  title?: string | undefined;
  onChange: (value: never) => void;
}

/**
 * Makers of columns for a grid whose rows are edited and called in one way: `text('Owner', 'owner', 140)` is all that is to be
 * said of one. What a row is called can be the key of its name, in whose own column it goes by its number.
 */
export function fieldColumns<Row>(
  edit: (row: Row, fields: Partial<Row>, place: number) => unknown,
  name?: KeyFor<Row, string> | NameOf<Row>,
) {
  const field = fieldsNamedBy<Row>(
    typeof name === 'function' ? name : (row) => name && (row[name] as string | undefined),
  );
  const maker =
    <Props extends FieldProps>(Field: ComponentType<Props>, align?: 'right' | 'center') =>
    (
      head: string,
      key: KeyFor<Row, NonNullable<Parameters<Props['onChange']>[0]>>,
      width?: number,
      more?: More<Row, Props>,
    ) =>
      field({ head, width, align }, Field, (row, place) => {
        const own = {
          value: row[key],
          // A field that is emptied changes nothing where there has to be a value.
          onChange: (value: unknown) => value !== null && edit(row, { [key]: value } as Partial<Row>, place),
          ...(key === name && { title: `${head} ${place + 1}` }),
          ...(typeof more === 'function' ? more(row, place) : more),
        };
        return own as unknown as Props;
      });
  return {
    field,
    text: (
      head: string,
      key: KeyFor<Row, string>,
      width?: number,
      more?: More<Row, TextInputProps>,
    ): FittedColumn<Row> => ({
      ...maker(CellText)(head, key, width, more),
      text: (row) => String(row[key]),
      holder: 'field',
    }),
    number: maker(NumberInput, 'right'),
    amount: maker(AmountInput, 'right'),
    units: maker(UnitsInput, 'right'),
    date: maker(DateInput),
    color: maker(ColorInput),
    check: maker(TickBox, 'center'),
    choice: <Key extends keyof Row>(
      head: string,
      key: Key,
      options: readonly Choice<Row[Key]>[],
      width?: number,
      more?: { isOneOfMany: boolean },
    ) => maker(Select<string>)(head, key as never, width, { options: options as never, ...more }),
  };
}

/** A text whose tooltip is that of its cell, which tells all of it where it is cut. */
export function CellText({ title, ...input }: TextInputProps) {
  return <TextInput aria-label={title} {...input} />;
}

interface TickBoxProps {
  title?: string;
  value: boolean | undefined;
  onChange: (value: boolean) => void;
}

/** A check box under the head of its column. */
export function TickBox({ title = '', value, onChange }: TickBoxProps) {
  return <CheckBox isBare label={title} checked={value} onChange={onChange} />;
}
