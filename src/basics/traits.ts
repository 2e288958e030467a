/** What is said of each field of a record, for example that it is a date. */
type Traits = Record<string, readonly string[]>;

/** The fields of such a table that have a trait. */
export type FieldWith<Table extends Traits, Wanted extends string> = {
  [Field in keyof Table]: Wanted extends Table[Field][number] ? Field : never;
}[keyof Table];

export function fieldsWith<Table extends Traits, Wanted extends string>(
  table: Table,
  trait: Wanted,
): FieldWith<Table, Wanted>[] {
  return Object.keys(table).filter((field) => table[field].includes(trait)) as FieldWith<Table, Wanted>[];
}
