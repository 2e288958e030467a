import { entryOf, groupedBy } from '../../basics/grouping';
import { textOf } from '../../basics/keyed-texts';
import { remembered } from '../../basics/remembered';
import { compareText } from '../../basics/texts';
import { type Activity, isSummaryLike } from '../schedule/activity';
import { byId } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import type { ElementLink, LinkRule, ModelElement, RuleSuggestion } from './records';

/** The links that rules make, by rule, element and activity. Where two rules link one pair, the first holds. */
export function applyLinkRules(
  rules: readonly LinkRule[],
  elements: readonly ModelElement[],
  schedule: Schedule,
): ElementLink[] {
  const activities = linkable(schedule);
  const links: ElementLink[] = [];
  for (const { elementProperty, activityField, match, caseSensitive, profileId } of rules) {
    const find = finder(placesByValue(activities, activityField, schedule, caseSensitive), match);
    for (const element of elements) {
      for (const place of find(normalised(elementPropertyValue(element, elementProperty), caseSensitive))) {
        links.push({ elementId: element.id, activityId: activities[place].id, profileId });
      }
    }
  }
  return dedupeLinks(links);
}

/** The properties of elements that already hold values of the schedule, those that reach most activities first. */
export function suggestLinkRules(elements: readonly ModelElement[], schedule: Schedule, limit = 5): RuleSuggestion[] {
  const activities = linkable(schedule);
  const fields = activityFieldOptions(schedule).map(
    ({ value }) => [value, placesByValue(activities, value, schedule, false)] as const,
  );
  const counts = propertyValueCounts(elements);
  const suggestions: RuleSuggestion[] = [];
  for (const elementProperty of elementPropertyKeys(elements)) {
    for (const [activityField, places] of fields) {
      const suggestion = { elementProperty, activityField, elementMatches: 0, activityMatches: 0 };
      for (const [value, count] of counts.get(elementProperty) ?? []) {
        const matches = places.get(value)?.length ?? 0;
        if (matches > 0) suggestion.elementMatches += count;
        suggestion.activityMatches += matches;
      }
      if (suggestion.elementMatches > 0) suggestions.push(suggestion);
    }
  }
  suggestions.sort((a, b) => b.activityMatches - a.activityMatches || b.elementMatches - a.elementMatches);
  return suggestions.slice(0, limit);
}

/** The first link of each pair of element and activity. */
export function dedupeLinks(links: readonly ElementLink[]): ElementLink[] {
  const pairs = new Map<string, ElementLink>();
  for (const link of links) entryOf(pairs, pairOf(link), () => link);
  return [...pairs.values()];
}

/** One link for each pair; an added one takes the place of the one that was there. */
export function mergeLinks(existing: readonly ElementLink[], added: readonly ElementLink[]): ElementLink[] {
  return [...new Map([...existing, ...added].map((link) => [pairOf(link), link])).values()];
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

/** Whether an element's value fits an activity's. An empty value fits nothing. */
export function valueMatches(
  elementValue: string | null,
  activityValue: string | null,
  match: LinkRule['match'],
  caseSensitive: boolean,
): boolean {
  const places = new Map([[normalised(activityValue, caseSensitive), [0]]]);
  places.delete('');
  return finder(places, match)(normalised(elementValue, caseSensitive)).length > 0;
}

/** The fields of activities that a rule can read. */
export function activityFieldOptions(schedule: Schedule | null): { value: string; label: string }[] {
  const used = (field: 'codes' | 'userFields') =>
    [...new Set(schedule?.activities.flatMap((activity) => Object.keys(activity[field] ?? {})))].sort();
  return [
    { value: 'code', label: 'Activity ID' },
    { value: 'name', label: 'Activity Name' },
    { value: 'wbs', label: 'WBS Code' },
    ...used('codes').map((type) => ({ value: `code:${type}`, label: `Activity Code: ${type}` })),
    ...used('userFields').map((name) => ({ value: `user:${name}`, label: `User Field: ${name}` })),
  ];
}

export function activityFieldValue(activity: Activity, field: string, { wbs }: Schedule): string | null {
  if (field === 'code' || field === 'name') return activity[field];
  if (field === 'wbs') return byId(wbs).get(activity.wbsId ?? '')?.code ?? null;
  const texts = field.startsWith('code:') ? activity.codes : field.startsWith('user:') ? activity.userFields : {};
  return textOf(texts, field.slice(field.indexOf(':') + 1)) || null;
}

/** The properties of elements that a rule can read. */
export const elementPropertyKeys = remembered((elements: readonly ModelElement[]): readonly string[] => {
  const keys = new Set(['Name', 'IfcType', 'GlobalId']);
  for (const { properties } of elements) for (const key in properties) keys.add(key);
  return [...keys].sort(compareText);
});

export function elementPropertyValue({ id, name, ifcType, properties }: ModelElement, property: string): string | null {
  if (property === 'Name') return name;
  if (property === 'IfcType') return ifcType;
  if (property === 'GlobalId') return id;
  return Object.hasOwn(properties, property) ? properties[property] : null;
}

const pairOf = ({ elementId, activityId }: ElementLink) => `${elementId}|${activityId}`;

const linkable = ({ activities }: Schedule) => activities.filter((activity) => !isSummaryLike(activity));

function normalised(value: string | null, caseSensitive: boolean): string {
  const text = value?.trim() ?? '';
  return caseSensitive ? text : text.toLowerCase();
}

/** The places in a list of the activities that have each value. */
type Places = ReadonlyMap<string, readonly number[]>;

function placesByValue(
  activities: readonly Activity[],
  field: string,
  schedule: Schedule,
  caseSensitive: boolean,
): Places {
  const places = groupedBy([...activities.keys()], (place) =>
    normalised(activityFieldValue(activities[place], field, schedule), caseSensitive),
  );
  places.delete('');
  return places;
}

/** Finds the activities that an element's value fits by looking up its parts, which spares trying every activity. */
function finder(places: Places, match: LinkRule['match']): (value: string) => readonly number[] {
  if (match === 'equals') return (value) => places.get(value) ?? [];
  if (match !== 'contains' && match !== 'startsWith') return () => [];
  const lengths = new Set(Array.from(places.keys(), ({ length }) => length));
  const known = new Map<string, number[]>();
  return (value) =>
    entryOf(known, value, () => {
      const parts = new Set<string>();
      for (const length of lengths) {
        const lastStart = match === 'contains' ? value.length - length : 0;
        for (let start = 0; start <= lastStart; start++) {
          const part = value.slice(start, start + length);
          if (places.has(part)) parts.add(part);
        }
      }
      return [...parts].flatMap((part) => places.get(part)!).sort((a, b) => a - b);
    });
}

/** For each property but the id, how many elements have each of its values. */
function propertyValueCounts(elements: readonly ModelElement[]): Map<string, Map<string, number>> {
  const counts = new Map<string, Map<string, number>>();
  for (const element of elements) {
    for (const property of new Set(['Name', 'IfcType', ...Object.keys(element.properties)])) {
      const values = entryOf(counts, property, () => new Map<string, number>());
      const value = normalised(elementPropertyValue(element, property), false);
      values.set(value, (values.get(value) ?? 0) + 1);
    }
  }
  counts.delete('GlobalId');
  return counts;
}
