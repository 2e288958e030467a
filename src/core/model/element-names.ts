import { countedBy, entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { haveSame, withList } from '../../basics/unchanged';
import type { ElementName, ElementSegment, ModelElement, ModelIssue } from './records';
import { type ModelParts, wholesOf } from './splitting';

/*
 * Many mesh files give their elements no ids. These then go by their place in the file, which an element that is added
 * before them changes. So a project keeps the names of those that it has links, splits, groups or paths for.
 */

/** What is kept of a model, with the names of just those elements that some parts of a project name. */
export function withNamesOf(parts: ModelParts, kept: ModelIssue, elements: readonly ModelElement[]): ModelIssue {
  const loaded = namesById(elements);
  if (loaded.size === 0 && kept.names.length === 0) return kept;
  const earlier = new Map(kept.names.map((name) => [name.id, name]));
  const { segments, links, groups, paths } = parts;
  const ids = [
    ...segments.map(({ parentId }) => parentId),
    ...links.map(({ elementId }) => elementId),
    ...[...groups, ...paths].flatMap(({ elementIds }) => elementIds),
  ];
  const names = Array.from(wholesOf(segments, ids), (id) => loaded.get(id) ?? earlier.get(id)).filter(
    (name) => name !== undefined,
  );
  return haveSame(['id', 'name', 'number'], kept.names, names) ? kept : { ...kept, names };
}

/** The parts of a project, and some names that were kept, with the ids that another file gives the elements of these names. */
export function foundByName(
  parts: ModelParts,
  names: ElementName[],
  elements: readonly ModelElement[],
): { parts: ModelParts; names: ElementName[] } {
  const ids = new Map(Array.from(namesById(elements).values(), (name) => [nameKey(name), name.id]));
  // The id of one that is gone can be another's by now.
  const heirs = new Map(names.map((name) => [name.id, ids.get(nameKey(name)) ?? `?${nameKey(name)}`]));
  if (names.every(({ id }) => heirs.get(id) === id)) return { parts, names };

  const partIds = new Map<string, string>();
  const segments = parts.segments.map((segment): ElementSegment => {
    const { id, parentId } = segment;
    const heir = heirs.get(parentId) ?? parentId;
    if (heir === parentId) return segment;
    const newId = id.startsWith(parentId) ? heir + id.slice(parentId.length) : id;
    partIds.set(id, newId);
    return { ...segment, id: newId, parentId: heir };
  });
  const idNow = (id: string) => partIds.get(id) ?? heirs.get(id) ?? id;
  const following = <Owner extends { elementIds: string[] }>(owner: Owner) =>
    withList(owner, 'elementIds', owner.elementIds.map(idNow));
  const found = {
    segments,
    links: parts.links.map((link) => ({ ...link, elementId: idNow(link.elementId) })),
    groups: parts.groups.map(following),
    paths: parts.paths.map(following),
  };
  return { parts: found, names: names.map((name) => ({ ...name, id: idNow(name.id) })) };
}

/** The ids of a model's elements by what finds them in other issues: the id itself, or the name of one that goes by its place. */
export const idsByMark = remembered((elements: readonly ModelElement[]): ReadonlyMap<string, string> => {
  const names = namesById(elements);
  const counts = countedBy(names.values(), ({ name }) => name);
  const markOf = (name: ElementName) => `${nameKey(name)} of ${counts.get(name.name)}`;
  // With another one of that name, each could be taken for its neighbour, and the whole row seem to have moved.
  return new Map(elements.map(({ id }) => [names.has(id) ? markOf(names.get(id)!) : id, id]));
});

const nameKey = ({ name, number }: ElementName) => `${number} ${name}`;

/** The names of the elements that go by their place. */
const namesById = remembered((elements: readonly ModelElement[]): ReadonlyMap<string, ElementName> => {
  const counts = new Map<string, number>();
  const names = new Map<string, ElementName>();
  for (const { id, foundBy: name } of elements) {
    if (name === undefined) continue;
    const number = entryOf(counts, name, () => 0);
    counts.set(name, number + 1);
    names.set(id, { id, name, number });
  }
  return names;
});
