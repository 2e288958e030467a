import { entryOf } from '../../../basics/grouping';
import { remembered } from '../../../basics/remembered';
import type { ElementLink } from '../records';

/** The links of one activity under one profile. They all show their elements alike. */
interface LinkBundle {
  activityId: string;
  profileId: string;
  /** Places in the list of elements. */
  elements: number[];
}

/** The links from both of their ends. */
interface LinkGraph {
  bundles: readonly LinkBundle[];
  /** For each element, the places of its bundles in the order of its links; nothing when it has none. */
  bundlesOf: readonly (readonly number[] | undefined)[];
}

/**
 * The links that lead to one of the elements, as a graph. It knows nothing of dates and looks, so it outlasts every
 * edit of the schedule, the profiles and the settings.
 */
export function linkGraph(links: readonly ElementLink[], elementIds: readonly string[]): LinkGraph {
  return graphsOver(elementIds)(links);
}

const graphsOver = remembered((elementIds: readonly string[]) => {
  const places = new Map<string, number>();
  for (let place = 0; place < elementIds.length; place++) places.set(elementIds[place], place);
  return remembered((links: readonly ElementLink[]) => graphOf(links, places, elementIds.length));
});

function graphOf(links: readonly ElementLink[], places: ReadonlyMap<string, number>, count: number): LinkGraph {
  const bundles: LinkBundle[] = [];
  const bundlesOf = new Array<number[] | undefined>(count).fill(undefined);
  const byProfile = new Map<string, Map<string, number>>();
  // Most lists here never get a second entry. Made with their first, they keep no room for more.
  for (const { elementId, activityId, profileId } of links) {
    const element = places.get(elementId);
    if (element === undefined) continue;
    const byActivity = entryOf(byProfile, profileId, () => new Map<string, number>());
    let bundle = byActivity.get(activityId);
    if (bundle === undefined) {
      bundle = bundles.push({ activityId, profileId, elements: [element] }) - 1;
      byActivity.set(activityId, bundle);
    } else bundles[bundle].elements.push(element);
    const own = bundlesOf[element];
    if (own) own.push(bundle);
    else bundlesOf[element] = [bundle];
  }
  return { bundles, bundlesOf };
}
