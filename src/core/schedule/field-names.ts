import { remembered } from '../../basics/remembered';
import { codeTypesInUse, userFieldsInUse } from './names-in-use';
import type { Schedule } from './schedule';

/*
 * Filters, layouts, dashboards and priorities keep the names of code types and user fields. They lie outside the project and
 * serve others too, so nobody rewrites them when a name changes: the project remembers what it has called things.
 */

interface Named {
  name: string;
  formerNames?: string[];
}

type NamedFields = Pick<Schedule, 'activities' | 'codeTypes' | 'udfDefs'>;

/** What is called otherwise now, by its former names. A name in use, be it only on activities, is no former one. */
interface FormerNames {
  code: ReadonlyMap<string, string>;
  user: ReadonlyMap<string, string>;
}

export const formerNames = remembered(
  ({ activities, codeTypes = [], udfDefs = [] }: NamedFields): FormerNames => ({
    code: namesNow(codeTypes, () => codeTypesInUse(activities)),
    user: namesNow(udfDefs, () => userFieldsInUse(activities)),
  }),
);

function namesNow(definitions: readonly Named[], inUse: () => readonly string[]): ReadonlyMap<string, string> {
  const names = new Map(definitions.flatMap(({ name, formerNames = [] }) => formerNames.map((old) => [old, name])));
  if (names.size === 0) return names;
  for (const name of [...definitions.map(({ name }) => name), ...inUse()]) names.delete(name);
  return names;
}

/**
 * What is meant today by a field as it was kept: "code:" with the name of a code type, "user:" or "udf:" with that of a user
 * field. Whatever else is kept stays as it is.
 */
export function fieldToday(schedule: NamedFields, kept: string): string {
  const end = kept.indexOf(':') + 1;
  const kind = kept.slice(0, end);
  if (kind !== 'code:' && kind !== 'user:' && kind !== 'udf:') return kept;
  const { code, user } = formerNames(schedule);
  const name = kept.slice(end);
  return kind + ((kind === 'code:' ? code : user).get(name) ?? name);
}

/**
 * A list of code types or user fields with new names for some of them, by the present ones. They remember these, and nobody
 * else does: a name goes on meaning what was called so last.
 */
export function withNewNames<Definition extends Named>(
  definitions: readonly Definition[],
  names: ReadonlyMap<string, string | null>,
): Definition[] {
  return definitions.map((definition) => {
    const { name: old, formerNames = [] } = definition;
    const name = names.get(old) ?? old;
    const others = formerNames.filter((former) => former !== name && !names.get(former));
    if (name === old && others.length === formerNames.length) return definition;
    const { formerNames: _former, ...rest } = definition;
    const former = name === old ? others : [...others, old];
    return { ...rest, name, ...(former.length > 0 && { formerNames: former }) } as Definition;
  });
}
