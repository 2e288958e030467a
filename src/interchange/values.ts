/* What the readers and writers of all kinds of files do with single values. */

/** The record without the fields that are undefined: what a schedule lacks is absent from it. */
export function compact<Fields extends object>(
  record: {
    [Field in keyof Fields]: Fields[Field] | undefined;
  },
): Fields {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined)) as Fields;
}

/** The list, or undefined when it is empty. */
export function nonEmpty<Item>(list: Item[]): Item[] | undefined {
  return list.length > 0 ? list : undefined;
}

/** The number, or undefined when it is missing or 0. */
export function nonZero(value: number | null): number | undefined {
  return value || undefined;
}

/** What a code stands for; undefined for one that is not listed. */
export function decoded<Value>(codes: Record<string, Value>, code: string | undefined): Value | undefined {
  return code !== undefined && Object.hasOwn(codes, code) ? codes[code] : undefined;
}

/** The first code that stands for a value; undefined when none does. */
export function encoded<Value>(codes: Record<string, Value>, value: Value | null | undefined): string | undefined {
  for (const code in codes) if (codes[code] === value) return code;
  return undefined;
}

/** A number rounded to some decimals, without trailing zeros; the empty text when there is none. */
export function decimalText(value: number | null | undefined, decimals: number): string {
  if (value == null || !Number.isFinite(value)) return '';
  return String(Number.isInteger(value) ? value : Number(value.toFixed(decimals)));
}
