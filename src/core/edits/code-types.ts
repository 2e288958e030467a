import { entryOf } from '../../basics/grouping';
import { textOf } from '../../basics/keyed-texts';
import { remembered } from '../../basics/remembered';
import { aColor, aText, listOf, oneOf, recordOf } from '../../basics/shapes';
import { compareNatural, compareText } from '../../basics/texts';
import { parseIdName } from '../company/eps-path';
import type { CodeType, Schedule } from '../schedule/schedule';

/*
 * Activities, projects and resources are classified by code types, each with its list of values. Of the activity code
 * types, those with the global or the EPS scope are shared: the whole organisation keeps them, and each project that has
 * edited its codes holds a copy.
 */

export type CodeScope = NonNullable<CodeType['scope']>;

export function codeTypeScope({ scope = 'project' }: CodeType): CodeScope {
  return scope;
}

/** The ids, in small letters, of the nodes above the project in the enterprise structure. */
function projectEpsIds({ eps = [] }: Schedule): string[] {
  return eps.map((node) => parseIdName(node).id.toLowerCase());
}

/** Whether a project sees a type: one of an EPS node is only for the projects below it. */
export function codeTypeVisibleInProject(type: CodeType, schedule: Schedule): boolean {
  if (codeTypeScope(type) !== 'eps') return true;
  return !!type.epsNode && projectEpsIds(schedule).includes(type.epsNode.toLowerCase());
}

/**
 * The activity code types that a project sees, sorted: the shared ones, its own in the place of namesakes, and whatever
 * its activities have that no list names.
 */
export function collectActivityCodeTypes(schedule: Schedule, stored: readonly CodeType[] = []): CodeType[] {
  const shared = stored.filter((type) => codeTypeVisibleInProject(type, schedule));
  const own = unionCodeTypes([], schedule.codeTypes ?? []);
  const types = new Map([...shared, ...own].map((type) => [type.name, copyOf(type)]));
  for (const [name, counts] of codeCounts(schedule.activities)) {
    addMissing(
      entryOf(types, name, (): CodeType => ({ name, values: [] })),
      [...counts.keys()].map((value) => ({ value })),
    );
  }
  for (const { values } of types.values()) values.sort((a, b) => compareNatural(a.value, b.value));
  return [...types.values()].sort((a, b) => compareText(a.name, b.name));
}

/** How many activities or resources have each value, by the name of the code type. */
export const codeCounts = remembered((owners: readonly { codes?: Record<string, string> }[]) => {
  const counts = new Map<string, Map<string, number>>();
  for (const { codes } of owners) {
    for (const type in codes) {
      const value = textOf(codes, type);
      if (value === '') continue;
      const ofType = entryOf(counts, type, () => new Map<string, number>());
      ofType.set(value, (ofType.get(value) ?? 0) + 1);
    }
  }
  return counts as ReadonlyMap<string, ReadonlyMap<string, number>>;
});

/** Two lists as one: of types that both have, the first one's with the values that only the second one's has. */
export function unionCodeTypes(first: readonly CodeType[], second: readonly CodeType[]): CodeType[] {
  const union = first.map(copyOf);
  const byName = new Map(union.map((type) => [type.name, type]));
  for (const type of second) {
    const known = byName.get(type.name);
    if (known) {
      addMissing(known, type.values);
      continue;
    }
    const added = copyOf(type);
    byName.set(type.name, added);
    union.push(added);
  }
  return union;
}

/** The shared types after an edit of those that a project sees: the others stay, and what the edit left out goes. */
export function mergeSharedCodeTypes(
  stored: readonly CodeType[],
  visibleNames: readonly string[],
  edited: readonly CodeType[],
): CodeType[] {
  const replaced = new Set([...visibleNames, ...edited.map(({ name }) => name)]);
  const others = stored.filter(({ name }) => !replaced.has(name));
  const shared = edited.filter((type) => codeTypeScope(type) !== 'project');
  return [...others, ...shared].sort((a, b) => compareText(a.name, b.name));
}

const codeTypesShape = listOf(
  recordOf<Omit<CodeType, 'nameInFile'>>(
    {
      name: aText,
      formerNames: listOf(aText),
      scope: oneOf(['global', 'eps', 'project']),
      epsNode: aText,
      values: listOf(recordOf({ value: aText, description: aText, color: aColor }, ['value'])),
    },
    ['name', 'values'],
  ),
);

/** Code types that others have written, without what is malformed. Namesakes become one type. */
export function readCodeTypes(value: unknown): CodeType[] {
  return unionCodeTypes([], codeTypesShape(value) ?? []);
}

function copyOf(type: CodeType): CodeType {
  return { ...type, values: [...type.values] };
}

/** Adds those of some values that a type lacks. */
function addMissing({ values }: CodeType, more: CodeType['values']): void {
  const known = new Set(values.map(({ value }) => value));
  values.push(...more.filter(({ value }) => !known.has(value)));
}
