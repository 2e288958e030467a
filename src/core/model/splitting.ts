import { entryOf, groupedBy } from '../../basics/grouping';
import { rememberedTogether } from '../../basics/remembered';
import type { Steps } from '../../basics/steps';
import { withList } from '../../basics/unchanged';
import type { Axis, ElementGroup, ElementLink, ElementSegment, EquipmentPath } from './records';
import { partsByWhole, splitAt, splitEvenly, splitGrid, wholeOf } from './segments';

/** How an element is cut into parts. */
export type Split =
  | { type: 'equal'; axis: Axis; count: number }
  | { type: 'at'; axis: Axis; cuts: readonly number[] }
  | { type: 'grid'; columns: number; rows: number; layers: number };

/** The parts of a model, with all that names elements and has to follow when they are split or joined. */
export interface ModelParts {
  segments: ElementSegment[];
  links: ElementLink[];
  groups: ElementGroup[];
  paths: EquipmentPath[];
}

/** The parts that a split makes of an element. */
export function partsOf(elementId: string, split: Split, name?: string): ElementSegment[] {
  if (split.type === 'equal') return splitEvenly(elementId, split.axis, split.count, name);
  if (split.type === 'at') return splitAt(elementId, split.axis, split.cuts, name);
  return splitGrid(elementId, split.columns, split.rows, split.layers, name);
}

/** The fractions behind positions that were typed in percent, such as "30, 60". */
export function typedCuts(text: string): number[] {
  const fractions = text.split(/[,;\s]+/).map((piece) => Number(piece) / 100);
  return fractions.filter((fraction) => fraction > 0 && fraction < 1);
}

/** The whole elements that some elements are or belong to, each once. */
export function wholesOf(segments: readonly ElementSegment[], ids: Iterable<string>): Set<string> {
  return new Set(Array.from(ids, (id) => wholeOf(segments, id)));
}

/** The split elements that some ids name, as a whole or by a part. */
export const splitAmong = rememberedTogether(
  (segments: readonly ElementSegment[], ids: ReadonlySet<string>): ReadonlySet<string> => {
    const parts = partsByWhole(segments);
    return new Set([...wholesOf(segments, ids)].filter((whole) => parts.has(whole)));
  },
);

/** The elements among some whose parts have activities of their own: a new split, or none, would mix these up. */
export function builtInParts({ segments, links }: ModelParts, wholes: ReadonlySet<string>): string[] {
  const parts = partsByWhole(segments);
  const ownLinks = groupedBy(links, ({ elementId }) => wholeOf(segments, elementId));
  return [...wholes].filter((whole) => {
    const own = ownLinks.get(whole) ?? [];
    const activities = new Set(own.map(({ activityId }) => activityId));
    return own.length < activities.size * (parts.get(whole)?.length ?? 0);
  });
}

/** Splits whole elements, or splits them anew. What named one of them or of their former parts names all new parts. */
export function* splitElements(
  model: ModelParts,
  wholes: ReadonlySet<string>,
  split: Split,
  name?: string,
): Steps<ModelParts> {
  const parts = new Map<string, ElementSegment[]>();
  for (const whole of wholes) {
    parts.set(whole, partsOf(whole, split, name));
    yield 0;
  }
  return yield* withParts(model, parts);
}

/** Makes split elements whole again. What named one of their parts names the whole. */
export function joinElements(model: ModelParts, wholes: ReadonlySet<string>): Steps<ModelParts> {
  return withParts(model, new Map(Array.from(wholes, (whole) => [whole, []])));
}

/** Gives whole elements other parts than they had, or none. */
function* withParts(
  { segments, links, groups, paths }: ModelParts,
  parts: ReadonlyMap<string, readonly ElementSegment[]>,
): Steps<ModelParts> {
  /** What takes the place of an element and of its former parts. */
  const heirs = new Map(
    Array.from(parts, ([whole, own]) => [whole, own.length > 0 ? own.map(({ id }) => id) : [whole]]),
  );

  const newLinks: ElementLink[] = [];
  // All heirs of an element have the same links, so it stands for them where pairs are told apart.
  const linked = new Map<string, Set<string>>();
  for (const [place, link] of links.entries()) {
    const whole = wholeOf(segments, link.elementId);
    const elementIds = heirs.get(whole);
    if (!elementIds) {
      newLinks.push(link);
      continue;
    }
    const activities = entryOf(linked, whole, () => new Set());
    if (activities.has(link.activityId)) continue;
    activities.add(link.activityId);
    for (const elementId of elementIds) newLinks.push({ ...link, elementId });
    yield place / links.length;
  }

  const following = <Owner extends { elementIds: string[] }>(owner: Owner): Owner => {
    const wholeIfChanged = (id: string) => {
      const whole = wholeOf(segments, id);
      return heirs.has(whole) ? whole : id;
    };
    const ids = new Set(owner.elementIds.map(wholeIfChanged));
    const elementIds = Array.from(ids, (id) => heirs.get(id) ?? id).flat();
    return withList(owner, 'elementIds', elementIds);
  };
  return {
    segments: segments.filter(({ parentId }) => !parts.has(parentId)).concat([...parts.values()].flat()),
    links: newLinks,
    groups: groups.map(following),
    paths: paths.map(following),
  };
}
