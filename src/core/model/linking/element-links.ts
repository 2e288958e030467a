import { entryOf } from '../../../basics/grouping';
import { remembered } from '../../../basics/remembered';
import { eachInSteps, resultOf, type Steps } from '../../../basics/steps';
import type { ElementLink } from '../records';

/** A text that is equal for links of one element to one activity. */
export function linkKey({ elementId, activityId }: ElementLink): string {
  return `${elementId}|${activityId}`;
}

/** The first link of each pair of element and activity. */
export function dedupeLinks(links: readonly ElementLink[]): ElementLink[] {
  const pairs = new Map<string, ElementLink>();
  for (const link of links) entryOf(pairs, linkKey(link), () => link);
  return [...pairs.values()];
}

/** One link for each pair; an added one takes the place of the one that was there. */
export function mergeLinks(existing: readonly ElementLink[], added: readonly ElementLink[]): ElementLink[] {
  return resultOf(mergeLinksInSteps(existing, added));
}

export function* mergeLinksInSteps(
  existing: readonly ElementLink[],
  added: readonly ElementLink[],
): Steps<ElementLink[]> {
  const pairs = new Map<string, ElementLink>();
  yield* eachInSteps(existing.concat(added), (link) => pairs.set(linkKey(link), link));
  return [...pairs.values()];
}

/** The links without those of some elements: all of theirs, or only those to one activity. */
export function unlinkElements(
  links: readonly ElementLink[],
  elementIds: ReadonlySet<string>,
  activityId?: string,
): ElementLink[] {
  return links.filter(
    (link) => !elementIds.has(link.elementId) || (activityId !== undefined && link.activityId !== activityId),
  );
}

export function elementsLinkedTo(links: readonly ElementLink[], activityId: string): ReadonlySet<string> {
  return linkedElementIds(links.filter((link) => link.activityId === activityId));
}

/** The elements that some links name. */
export const linkedElementIds = idsUnder('elementId');

/** The profiles that some links name. */
export const usedProfileIds = idsUnder('profileId');

function idsUnder(field: keyof ElementLink) {
  return remembered((links: readonly ElementLink[]): ReadonlySet<string> => new Set(links.map((link) => link[field])));
}
