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
