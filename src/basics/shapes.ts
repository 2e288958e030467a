import { entryOf } from './grouping';

/** Takes a value from outside: the result is the value as far as it has the expected shape, or undefined. */
export type Shape<Value> = (value: unknown) => Value | undefined;

export type Shapes<Fields> = { [Name in keyof Fields]-?: Shape<Fields[Name]> };

export const aText: Shape<string> = (value) => (typeof value === 'string' ? value : undefined);

export const aFlag: Shape<boolean> = (value) => (typeof value === 'boolean' ? value : undefined);

/** "#" and six hexadecimal digits. */
export const aColor: Shape<string> = (value) =>
  typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value) ? value : undefined;

export function aNumberFrom(least: number, most: number): Shape<number> {
  return (value) => (typeof value === 'number' && value >= least && value <= most ? value : undefined);
}

/** A time that a date can have. */
export const aTime = aNumberFrom(-8.64e15, 8.64e15);

export function oneOf<const Value>(values: readonly Value[]): Shape<Value> {
  return (value) => values.find((known) => known === value);
}

export function orNull<Value>(shape: Shape<Value>): Shape<Value | null> {
  return (value) => (value === null ? null : shape(value));
}

/** A list, without the items of another shape. */
export function listOf<Item>(shape: Shape<Item>): Shape<Item[]> {
  return (value) =>
    Array.isArray(value) ? value.map((item) => shape(item)).filter((item) => item !== undefined) : undefined;
}

/** Values by names of any kind, without those of another shape. */
export function valuesOf<Value>(shape: Shape<Value>): Shape<Record<string, Value>> {
  return (value) => {
    if (!isRecord(value)) return undefined;
    const entries = Object.entries(value).map(([name, one]) => [name, shape(one)] as const);
    return Object.fromEntries(entries.filter((entry): entry is [string, Value] => entry[1] !== undefined));
  };
}

/** A list of records, without the second with one id. */
export function distinctRecords<Item extends { id: string }>(shape: Shape<Item>, value: unknown): Item[] {
  const records = new Map<string, Item>();
  for (const record of listOf(shape)(value) ?? []) entryOf(records, record.id, () => record);
  return [...records.values()];
}

/** So many numbers, such as those of a point. */
export function numbersOf<Numbers extends number[]>(count: number, shape: Shape<number>): Shape<Numbers> {
  return (value) =>
    Array.isArray(value) && value.length === count && value.every((item) => shape(item) !== undefined)
      ? (value as Numbers)
      : undefined;
}

/** A record that has all the required fields. Other fields are left out when unknown or of another shape. */
export function recordOf<Fields>(shapes: Shapes<Fields>, required: readonly (keyof Fields)[]): Shape<Fields> {
  return (value) => {
    const fields = fieldsOf(shapes, value);
    return fields && required.every((name) => name in fields) ? (fields as Fields) : undefined;
  };
}

/** A record that has the required fields, with defaults for the others. */
export function recordWith<Fields>(
  shapes: Shapes<Fields>,
  required: readonly (keyof Fields)[],
  defaults: (found: Fields) => Partial<Fields>,
): Shape<Fields> {
  const shape = recordOf(shapes, required);
  return (value) => {
    const found = shape(value);
    return found && { ...defaults(found), ...found };
  };
}

/** A record whose missing or misshapen fields are those of another. */
export function recordOver<Fields>(defaults: Fields, shapes: Shapes<Fields>): Shape<Fields> {
  return (value) => {
    const fields = fieldsOf(shapes, value);
    return fields && { ...structuredClone(defaults), ...fields };
  };
}

/** Whether a value has named members, as neither a list nor null has. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

function fieldsOf<Fields>(shapes: Shapes<Fields>, value: unknown): Partial<Fields> | undefined {
  if (!isRecord(value)) return undefined;
  const fields: Partial<Fields> = {};
  for (const name in shapes) {
    const field = Object.hasOwn(value, name) ? shapes[name]((value as Fields)[name]) : undefined;
    if (field !== undefined) fields[name] = field;
  }
  return fields;
}
