/*
 * Records of texts whose keys are names from outside. A name such as "constructor" is a name like any other, so such
 * records are only read and changed here.
 */

/** The text under a name; empty when there is none. */
export function textOf(record: Readonly<Record<string, string>> | undefined, name: string): string {
  return record && Object.hasOwn(record, name) ? record[name] : '';
}

/** The record with a text under a name; the empty text removes the name. The very same one when nothing differs. */
export function withText<Texts extends Record<string, string> | undefined>(
  record: Texts,
  name: string,
  text: string,
): Texts | Record<string, string> {
  if (text !== '') return textOf(record, name) === text ? record : { ...record, [name]: text };
  if (!record || !Object.hasOwn(record, name)) return record;
  const { [name]: _old, ...rest } = record;
  return rest;
}

/**
 * The record with the texts of several names under others, all at once, so that two names can be swapped; null drops a
 * text. The very same one when it has none of the names.
 */
export function withNamesChanged(
  record: Record<string, string>,
  names: ReadonlyMap<string, string | null>,
): Record<string, string> {
  const entries = Object.entries(record);
  if (!entries.some(([name]) => names.has(name))) return record;
  return Object.fromEntries(
    entries.flatMap(([name, text]) => {
      const now = names.get(name);
      return now === null ? [] : [[now ?? name, text]];
    }),
  );
}

/** The record with the text of one name under another, in its old place. The very same one when it lacks the name. */
export function withNameChanged(record: Record<string, string>, from: string, to: string): Record<string, string> {
  if (!Object.hasOwn(record, from) || from === to) return record;
  return withNamesChanged(
    record,
    new Map([
      [to, null],
      [from, to],
    ]),
  );
}
