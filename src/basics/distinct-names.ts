import { countedBy } from './grouping';
import { makeTree, treePaths } from './tree';

interface Named {
  id: string;
  /** The record that it stands below, where every branch has records of the same names. */
  parentId?: string | null;
  name: string;
}

/**
 * What tells records apart that planners know by name: a name that only one has stays as it is, any other becomes the path
 * of names down to its record, such as "1.3.2". By the ids of the records.
 */
export function tellingNames(records: readonly Named[]): Map<string, string> {
  const names = new Map(records.map(({ id, name }) => [id, name]));
  const counts = countedBy(names.values(), (name) => name);
  if (counts.size === names.size) return names;
  const nodes = records.map(({ id, parentId = null, name }) => ({ id, parentId, name }));
  const paths = treePaths(
    makeTree(nodes, () => 0),
    ({ name }) => name,
  );
  return new Map([...names].map(([id, name]) => [id, counts.get(name) === 1 ? name : paths.get(id)!]));
}

/** The same for records that go by name alone: those that even share a path are numbered. */
export function distinctNames(records: readonly Named[]): Map<string, string> {
  const names = tellingNames(records);
  const taken = new Set(names.values());
  if (taken.size === names.size) return names;
  // A record whose own name reads like the path of another one keeps it.
  const isPath = ({ id, name }: Named) => names.get(id) !== name;
  const last = new Map<string, number>();
  for (const { id } of [...records.filter((record) => !isPath(record)), ...records.filter(isPath)]) {
    const name = names.get(id)!;
    let number = last.get(name) ?? 0;
    do number++;
    while (number > 1 && taken.has(`${name} (${number})`));
    last.set(name, number);
    if (number > 1) names.set(id, `${name} (${number})`);
  }
  return names;
}
