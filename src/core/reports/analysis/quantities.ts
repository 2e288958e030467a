import { entryOf, groupedBy } from '../../../basics/grouping';
import { textOf } from '../../../basics/keyed-texts';
import { parseLeadingNumber } from '../../../basics/numbers';
import { remembered } from '../../../basics/remembered';
import { compareLocalText } from '../../../basics/texts';
import type { Time } from '../../../basics/time';
import { progressBetween } from '../../model/playback/phases';
import type { AppearanceProfile, ElementLink, ModelElement } from '../../model/records';
import { parentIdProperty } from '../../model/segments';
import type { Activity } from '../../schedule/activity';
import { countedActivities } from '../../schedule/counted';
import { findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { activityDates, type DateSource, scheduleSpan } from '../../schedule/span';
import { seriesColor } from '../chart-colors';
import type { ChartSeries } from '../chart-series';

/** Stands in the place of a property to count the elements. */
export const countKey = '(count)';

/** What an element holds of a quantity, and the activity that installs it. */
export interface LinkedQuantity {
  type: string;
  activity: Activity | undefined;
  quantity: number;
}

/** What belongs to one IFC type or one activity. */
export interface QuantityGroup {
  /** The type, or the id of the activity. */
  key: string;
  label: string;
  elements: number;
  quantity: number;
  installedAt: (time: Time) => number;
}

/** How much of a quantity an element holds. The parts of a split element share that of the whole. */
export function elementQuantity({ properties, share = 1 }: ModelElement, key: string): number {
  return key === countKey ? 1 : (parseLeadingNumber(textOf(properties, key)) ?? 0) * share;
}

/** The activity that installs each element; where none does, the first that the element is linked to. */
function elementActivityMap(
  links: readonly ElementLink[],
  profiles: readonly AppearanceProfile[],
): ReadonlyMap<string, string> {
  const installing = new Set(profiles.filter(({ action }) => action === 'install').map(({ id }) => id));
  const activities = new Map<string, string>();
  const installed = new Set<string>();
  for (const { elementId, activityId, profileId } of links) {
    const installs = installing.has(profileId) && !installed.has(elementId);
    if (installs || !activities.has(elementId)) activities.set(elementId, activityId);
    if (installs) installed.add(elementId);
  }
  return activities;
}

/** The properties that are worth adding up, volumes first. */
export const quantityPropertyKeys = remembered((elements: readonly ModelElement[]): readonly string[] => {
  const uses = new Map<string, { all: number; numbers: number }>();
  for (const { properties } of elements) {
    for (const key of Object.keys(properties)) {
      const use = entryOf(uses, key, () => ({ all: 0, numbers: 0 }));
      use.all++;
      if (beginsWithNumber.test(properties[key])) use.numbers++;
    }
  }
  // Most ids begin with a digit.
  uses.delete(parentIdProperty);
  return [...uses]
    .filter(([, { all, numbers }]) => numbers >= 2 && numbers >= 0.6 * all)
    .map(([key]) => key)
    .sort((a, b) => rankOf(b) - rankOf(a) || compareLocalText(a, b));
});

/** All that a model says of its elements is looked at, so this has to be quick. */
const beginsWithNumber = /^\s*-?\d/;

const ranks: readonly (readonly [name: RegExp, rank: number])[] = [
  [/volume/i, 5],
  [/area/i, 4],
  [/length|weight|count/i, 3],
  [/qto|quantit/i, 2],
];

function rankOf(key: string): number {
  return ranks.find(([name]) => name.test(key))?.[1] ?? 0;
}

/** The elements that hold something of a quantity. */
export function linkedQuantities(
  { activities }: Schedule,
  elements: readonly ModelElement[],
  links: readonly ElementLink[],
  profiles: readonly AppearanceProfile[],
  key: string,
): LinkedQuantity[] {
  const activityOf = elementActivityMap(links, profiles);
  const quantities: LinkedQuantity[] = [];
  for (const element of elements) {
    const quantity = elementQuantity(element, key);
    if (quantity === 0) continue;
    const activityId = activityOf.get(element.id);
    const activity = activityId === undefined ? undefined : findActivity(countedActivities(activities), activityId);
    quantities.push({ type: element.ifcType, activity, quantity });
  }
  return quantities;
}

export function totalQuantity(quantities: readonly LinkedQuantity[]): number {
  return quantities.reduce((total, { quantity }) => total + quantity, 0);
}

/** Tells how much is in place at a time. Playback may ask at every frame. */
export function installation(
  quantities: readonly LinkedQuantity[],
  source: DateSource = 'current',
): (time: Time) => number {
  let spans: Float64Array | undefined;
  return (time) => {
    spans ??= spansOf(quantities, source);
    let installed = 0;
    for (let i = 0; i < spans.length; i += 3) {
      installed += progressBetween(spans[i], spans[i + 1], time) * spans[i + 2];
    }
    return installed;
  };
}

/** Quantities by IFC type or by activity, the largest group first. */
export function installedQuantities(
  quantities: readonly LinkedQuantity[],
  by: 'type' | 'activity',
  source: DateSource = 'current',
): QuantityGroup[] {
  const groups = groupedBy(quantities, ({ type, activity }) => (by === 'type' ? type : activity?.id));
  return [...groups]
    .flatMap(([key, own]): QuantityGroup[] => {
      if (key === undefined) return [];
      const { type, activity } = own[0];
      const label = by === 'type' ? type : `${activity!.code} ${activity!.name}`;
      const quantity = totalQuantity(own);
      return [{ key, label, elements: own.length, quantity, installedAt: installation(own, source) }];
    })
    .sort((a, b) => b.quantity - a.quantity);
}

/**
 * Lines through what is in place from the first day of a project to its last, after each of so many steps of time: by
 * the current dates and by the baseline.
 */
export function quantityCurve(schedule: Schedule, quantities: readonly LinkedQuantity[], steps: number): ChartSeries[] {
  const span = scheduleSpan(schedule);
  return curveLines.map(({ source, ...line }, place) => {
    const installedAt = installation(quantities, source);
    const points = Array.from({ length: span ? steps + 1 : 0 }, (_, step) => {
      const t = span!.start + ((span!.finish - span!.start) * step) / steps;
      return { t, v: installedAt(t) };
    });
    return { ...line, id: source, color: seriesColor(place), points };
  });
}

const curveLines = [
  { source: 'current', label: 'Current plan', short: 'Current' },
  { source: 'baseline', label: 'Baseline', dashed: true },
] as const;

/** The start, the finish and the amount of each in turn, as plain numbers, which are quickly gone through. */
function spansOf(quantities: readonly LinkedQuantity[], source: DateSource): Float64Array {
  const spans = new Float64Array(3 * quantities.length);
  let end = 0;
  for (const { activity, quantity } of quantities) {
    if (!activity) continue;
    const { start, finish } = activityDates(activity, source);
    if (start === null || finish === null) continue;
    spans[end++] = start;
    spans[end++] = finish;
    spans[end++] = quantity;
  }
  return spans.subarray(0, end);
}
