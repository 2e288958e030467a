import { entryOf } from '../../../basics/grouping';
import { textOf } from '../../../basics/keyed-texts';
import { remembered } from '../../../basics/remembered';
import { eachInSteps, resultOf, type Steps, stages } from '../../../basics/steps';
import { compareText } from '../../../basics/texts';
import { type Activity, isSummaryLike } from '../../schedule/activity';
import { fieldToday } from '../../schedule/field-names';
import { byId } from '../../schedule/lookups';
import { codeTypesInUse, userFieldsInUse } from '../../schedule/names-in-use';
import type { Schedule } from '../../schedule/schedule';
import type { ElementLink, LinkRule, ModelElement, RuleSuggestion } from '../records';
import { linkKey } from './element-links';
import { builtInProperties, elementPropertyValue } from './element-properties';

/** A rule on values that nearly all share links every element to every activity, which no memory holds. */
const mostLinks = 500_000;

/**
 * The links that rules make, by rule, element and activity. Where two rules link one pair, the first holds. Fails
 * with a sentence when they are too many.
 */
export function applyLinkRules(
  rules: readonly LinkRule[],
  elements: readonly ModelElement[],
  schedule: Schedule,
): ElementLink[] {
  return resultOf(applyLinkRulesInSteps(rules, elements, schedule));
}

export function* applyLinkRulesInSteps(
  rules: readonly LinkRule[],
  elements: readonly ModelElement[],
  schedule: Schedule,
): Steps<ElementLink[]> {
  const links = new Map<string, ElementLink>();
  for (const [done, { elementProperty, activityField, match, caseSensitive, profileId }] of rules.entries()) {
    const find = finder(placesByValue(schedule, activityField, caseSensitive), match);
    for (const [index, element] of elements.entries()) {
      for (const place of find(normalised(elementPropertyValue(element, elementProperty), caseSensitive))) {
        const link = { elementId: element.id, activityId: schedule.activities[place].id, profileId };
        entryOf(links, linkKey(link), () => link);
      }
      if (links.size > mostLinks) throw new Error(tooManyLinks(elementProperty));
      // One element can match thousands of activities, so each is a step.
      yield (done + index / elements.length) / rules.length;
    }
  }
  return [...links.values()];
}

/** The properties of elements that already hold values of the schedule, those that reach most activities first. */
export function* suggestLinkRulesInSteps(
  elements: readonly ModelElement[],
  schedule: Schedule,
  limit = 5,
): Steps<RuleSuggestion[]> {
  const fields = activityFieldOptions(schedule).map(({ value }) => value);
  const [indexing, scanning] = stages([schedule.activities.length * fields.length, elements.length * 10]);
  const holders = yield* indexing(holdersByValue(schedule, fields));
  const counts = yield* scanning(countKnownValues(elements, holders));
  const suggestions: RuleSuggestion[] = [];
  for (const elementProperty of [...counts.keys()].sort(compareText)) {
    const byField = fields.map((activityField) => ({ elementProperty, activityField, ...noMatches }));
    for (const [value, elementCount] of counts.get(elementProperty)!) {
      for (const { field, activityCount } of holders.get(value)!) {
        byField[field].elementMatches += elementCount;
        byField[field].activityMatches += activityCount;
      }
    }
    suggestions.push(...byField.filter(({ elementMatches }) => elementMatches > 0));
    yield 1;
  }
  suggestions.sort((a, b) => b.activityMatches - a.activityMatches || b.elementMatches - a.elementMatches);
  return suggestions.slice(0, limit);
}

export interface FieldOption {
  value: string;
  label: string;
}

/** The fields of activities that a rule can read. */
export function activityFieldOptions(schedule: Schedule | null): readonly FieldOption[] {
  return fieldOptionsOf(schedule?.activities ?? []);
}

const noMatches = { elementMatches: 0, activityMatches: 0 };

const tooManyLinks = (property: string) =>
  `the rule on ${property} would bring the links to more than ${mostLinks.toLocaleString('en')}; match values that fewer tasks share.`;

const fieldOptionsOf = remembered((activities: readonly Activity[]): FieldOption[] => [
  { value: 'code', label: 'Activity ID' },
  { value: 'name', label: 'Activity Name' },
  { value: 'wbs', label: 'WBS Code' },
  ...codeTypesInUse(activities).map((type) => ({ value: `code:${type}`, label: `Activity Code: ${type}` })),
  ...userFieldsInUse(activities).map((name) => ({ value: `user:${name}`, label: `User Field: ${name}` })),
]);

function fieldReader(kept: string, schedule: Schedule): (activity: Activity) => string | null {
  const field = fieldToday(schedule, kept);
  const name = field.slice(field.indexOf(':') + 1);
  if (field === 'code' || field === 'name') return (activity) => activity[field];
  if (field === 'wbs') return ({ wbsId }) => byId(schedule.wbs).get(wbsId ?? '')?.code ?? null;
  if (field.startsWith('code:')) return ({ codes }) => textOf(codes, name);
  if (field.startsWith('user:')) return ({ userFields }) => textOf(userFields, name);
  return () => null;
}

function normalised(value: string | null, caseSensitive: boolean): string {
  const text = value?.trim() ?? '';
  return caseSensitive ? text : text.toLowerCase();
}

/**
 * The places in the schedule of the activities that have each value. A value that only summaries have has none, but is
 * known: what it names belongs to no activity with a shorter one.
 */
type Places = ReadonlyMap<string, readonly number[]>;

function placesByValue(schedule: Schedule, field: string, caseSensitive: boolean): Places {
  const read = fieldReader(field, schedule);
  const places = new Map<string, number[]>();
  schedule.activities.forEach((activity, place) => {
    const value = normalised(read(activity), caseSensitive);
    if (!value) return;
    const holders = entryOf(places, value, () => []);
    if (!isSummaryLike(activity)) holders.push(place);
  });
  return places;
}

/**
 * Finds the activities that an element's value fits by looking up its parts, which spares trying every activity. Only
 * parts are tried that begin as a value of an activity does, and are as long. A part of a longer one that is found does
 * not count: in "A-100 wall", the activity A-10 is not meant.
 */
function finder(places: Places, match: LinkRule['match']): (value: string) => readonly number[] {
  if (match === 'equals') return (value) => places.get(value) ?? [];
  if (match !== 'contains' && match !== 'startsWith') return () => [];
  const longestFirst = [...places.keys()].sort((a, b) => b.length - a.length);
  const shortest = longestFirst.at(-1)?.length ?? 0;
  const lengthsByHead = new Map<string, number[]>();
  for (const value of longestFirst) {
    const lengths = entryOf(lengthsByHead, value.slice(0, shortest), () => []);
    if (lengths.at(-1) !== value.length) lengths.push(value.length);
  }

  return (value) => {
    const parts = new Set<string>();
    const lastStart = match === 'contains' ? value.length - shortest : 0;
    let reached = 0;
    for (let start = 0; start <= lastStart; start++) {
      for (const length of lengthsByHead.get(value.slice(start, start + shortest)) ?? []) {
        const part = value.slice(start, start + length);
        if (start + part.length <= reached) break;
        if (!places.has(part)) continue;
        parts.add(part);
        reached = start + part.length;
      }
    }
    return [...parts].flatMap((part) => places.get(part)!).sort((a, b) => a - b);
  };
}

/** For each value in the schedule: the fields that hold it, by their place among the fields, and in how many activities. */
type Holders = Map<string, { field: number; activityCount: number }[]>;

function* holdersByValue(schedule: Schedule, fields: readonly string[]): Steps<Holders> {
  const holders: Holders = new Map();
  for (const [field, name] of fields.entries()) {
    for (const [value, { length }] of placesByValue(schedule, name, false)) {
      if (length > 0) entryOf(holders, value, () => []).push({ field, activityCount: length });
    }
    yield (field + 1) / fields.length;
  }
  return holders;
}

/** For each property but the id, how many elements have each of the values that the schedule holds too. */
function* countKnownValues(elements: readonly ModelElement[], known: Holders): Steps<Map<string, Map<string, number>>> {
  const counts = new Map<string, Map<string, number>>();
  const count = (property: string, text: string) => {
    const value = normalised(text, false);
    if (!known.has(value)) return;
    const values = entryOf(counts, property, () => new Map<string, number>());
    values.set(value, (values.get(value) ?? 0) + 1);
  };
  yield* eachInSteps(elements, ({ name, ifcType, properties }) => {
    count('Name', name);
    count('IfcType', ifcType);
    for (const key of Object.keys(properties)) if (!builtInProperties.includes(key)) count(key, properties[key]);
  });
  return counts;
}
