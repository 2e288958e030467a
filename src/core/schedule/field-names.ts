import { entryOf } from '../../basics/grouping';
import { withNamesChanged } from '../../basics/keyed-texts';
import { remembered } from '../../basics/remembered';
import { codeTypesInUse, userFieldsInUse } from './names-in-use';
import type { CodeType, Schedule } from './schedule';

/*
 * Filters, layouts, dashboards and priorities keep the names of code types and user fields. They lie outside the project and
 * serve others too, so nobody rewrites them when a name changes: the project remembers what it has called things.
 */

interface Named {
  name: string;
  formerNames?: string[];
  nameInFile?: string;
}

type NamedFields = Pick<Schedule, 'activities' | 'codeTypes' | 'udfDefs'>;

/**
 * What is meant today by a field as it was kept: "code:" with the name of a code type, "user:" or, in the Project layout,
 * "udf:" with that of a user field. Whatever else is kept stays as it is.
 */
export function fieldToday(schedule: NamedFields | null, kept: string): string {
  return (schedule && idsToday(schedule).get(kept)) ?? kept;
}

/** The ids that code types and user fields have had before, by those of today. */
export function formerIds(schedule: NamedFields): ReadonlyMap<string, readonly string[]> {
  const ids = new Map<string, string[]>();
  for (const [former, now] of idsToday(schedule)) entryOf(ids, now, () => []).push(former);
  return ids;
}

/**
 * Another state of the project, or activities that were copied from one, with code types and user fields under their names of
 * today. Where it has that name too, the two are not the same.
 */
export function calledAsToday<State extends Partial<NamedFields>>(schedule: NamedFields, state: State): State {
  const today = namesOfToday(schedule);
  if (today.codes.size + today.userFields.size === 0) return state;
  const { activities = [], codeTypes, udfDefs } = state;
  const namesIn = (defined: readonly Named[] = [], inUse: readonly string[]) =>
    new Set([...defined.map(({ name }) => name), ...inUse]);
  const codes = newNamesOf(namesIn(codeTypes, codeTypesInUse(activities)), schedule.codeTypes, today.codes);
  const fields = newNamesOf(namesIn(udfDefs, userFieldsInUse(activities)), schedule.udfDefs, today.userFields);
  if (codes.size + fields.size === 0) return state;
  return {
    ...state,
    activities: activities.map((activity) => {
      const userFields = activity.userFields && withNamesChanged(activity.userFields, fields);
      return { ...activity, codes: withNamesChanged(activity.codes, codes), ...(userFields && { userFields }) };
    }),
    ...(codeTypes && {
      codeTypes: codeTypes.map((type) => {
        const name = codes.get(type.name);
        return name === undefined ? type : { ...type, name, nameInFile: type.nameInFile ?? type.name };
      }),
    }),
    ...(udfDefs && { udfDefs: udfDefs.map((field) => ({ ...field, name: fields.get(field.name) ?? field.name })) }),
  };
}

/** The names of today by those that another state has in their place. Of several, the one in the file of the project counts. */
function newNamesOf(
  there: ReadonlySet<string>,
  definitions: readonly Named[] = [],
  today: ReadonlyMap<string, string>,
): ReadonlyMap<string, string> {
  const names = new Map<string, string>();
  for (const { name, formerNames = [], nameInFile = '' } of definitions) {
    const known = [...formerNames, nameInFile].findLast((old) => there.has(old) && today.get(old) === name);
    if (known !== undefined && !there.has(name)) names.set(known, name);
  }
  return names;
}

const idsToday = remembered((schedule: NamedFields): ReadonlyMap<string, string> => {
  const { codes, userFields } = namesOfToday(schedule);
  const kinds = Object.entries({ 'code:': codes, 'user:': userFields, 'udf:': userFields });
  return new Map(kinds.flatMap(([kind, names]) => [...names].map(([former, now]) => [kind + former, kind + now])));
});

const namesOfToday = remembered(({ activities, codeTypes = [], udfDefs = [] }: NamedFields) => ({
  codes: namesToday(codeTypes, () => codeTypesInUse(activities), codeTypes.flatMap(fullNames)),
  userFields: namesToday(udfDefs, () => userFieldsInUse(activities)),
}));

/** What a code type is called in a project where another one has its plain name. */
export function fullName({ name, scope = 'project' }: Pick<CodeType, 'name' | 'scope'>): string {
  return `${name} (${scope === 'eps' ? 'EPS' : scope})`;
}

/** Filters may come from such a project: the names that a code type has there, each with the one that it has here. */
function fullNames(type: CodeType): [string, string][] {
  const { name, formerNames = [], nameInFile = name } = type;
  return [...formerNames, nameInFile, name].map((one) => [fullName({ ...type, name: one }), name]);
}

/** The names of today by the former ones. One in use, be it only on activities, is no former name. */
function namesToday(
  definitions: readonly Named[],
  inUse: () => readonly string[],
  others: readonly [string, string][] = [],
): ReadonlyMap<string, string> {
  const former = definitions.flatMap(({ name, formerNames = [] }) => formerNames.map((old) => [old, name] as const));
  const names = new Map([...others, ...former]);
  if (names.size === 0) return names;
  for (const name of [...definitions.map(({ name }) => name), ...inUse()]) names.delete(name);
  return names;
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
