import { groupedBy } from '../../basics/grouping';
import type { ModelElement } from './records';

/**
 * The storey of each element, counted from 0 for the lowest. What has no storey is together one more. `bottomOf` tells how
 * low some elements reach.
 */
export function storeyOrder(
  elements: readonly ModelElement[],
  bottomOf: (ids: ReadonlySet<string>) => number,
): Map<string, number> {
  const storeys = groupedBy(elements, ({ properties }) => properties.Storey ?? properties.storey ?? '');
  const fromBelow = [...storeys.values()]
    .map((storey) => new Set(storey.map(({ id }) => id)))
    .map((ids) => ({ ids, bottom: bottomOf(ids) }))
    .sort((a, b) => a.bottom - b.bottom);
  return new Map(fromBelow.flatMap(({ ids }, index) => Array.from(ids, (id) => [id, index] as const)));
}
