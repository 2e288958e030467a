import { compareNatural } from '../../basics/texts';
import type { CellValue, ColumnContext, ColumnDef } from '../fields/column';
import type { Activity } from '../schedule/activity';

export interface SortKey {
  field: string;
  desc?: boolean;
}

/** The order of a list of activities, with the values that decided it. It holds none of the activities. */
export interface ActivityOrder {
  /** The places in the list, sorted. */
  places: Uint32Array;
  /** The Activity ID is the last of them. */
  keys: readonly { direction: number; values: readonly CellValue[] }[];
}

/**
 * Sorts activities by the values of columns. Empty values come last, and the Activity ID decides ties. Every value is
 * read once. An earlier order only saves time: the activities whose values are still the same keep theirs.
 */
export function sortActivities(
  activities: readonly Activity[],
  sort: readonly SortKey[],
  columns: ReadonlyMap<string, ColumnDef>,
  context: ColumnContext,
  earlier?: ActivityOrder,
): ActivityOrder {
  const keys = sort.flatMap(({ field, desc }) => {
    const column = columns.get(field);
    return column ? { direction: desc ? -1 : 1, values: activities.map((one) => column.get(one, context)) } : [];
  });
  keys.push({ direction: 1, values: activities.map(({ code }) => code) });
  const compare = (a: number, b: number) => {
    for (let k = 0; k < keys.length; k++) {
      const { values, direction } = keys[k];
      const difference = compareCells(values[a], values[b], direction);
      if (difference !== 0) return difference;
    }
    return a - b;
  };

  const isSettled = settledPlaces(activities.length, keys, earlier);
  const moved: number[] = [];
  for (let place = 0; place < activities.length; place++) if (!isSettled[place]) moved.push(place);
  const settled = earlier?.places.filter((place) => isSettled[place]) ?? new Uint32Array();
  return { places: merged(settled, moved.sort(compare), compare), keys };
}

/** Compares two values of a column. Empty ones come last in either direction. */
export function compareCells(a: CellValue, b: CellValue, direction = 1): number {
  if (a === b) return 0;
  if (typeof a === 'number' && typeof b === 'number') return direction * (a - b);
  if (isEmpty(a) || isEmpty(b)) return Number(isEmpty(a)) - Number(isEmpty(b));
  // A text in the place of a figure stands behind all figures.
  if (typeof a === 'number' || typeof b === 'number') return direction * (typeof a === 'number' ? -1 : 1);
  const hasFlag = typeof a === 'boolean' || typeof b === 'boolean';
  return direction * (hasFlag ? Number(a) - Number(b) : compareNatural(String(a), String(b)));
}

function isEmpty(value: CellValue): boolean {
  return value === null || value === '';
}

/** Marks the places that hold the values which they held in the earlier order. */
function settledPlaces(count: number, keys: ActivityOrder['keys'], earlier: ActivityOrder | undefined): Uint8Array {
  const isSettled = new Uint8Array(count);
  if (earlier?.keys.length !== keys.length) return isSettled;
  isSettled.fill(1);
  keys.forEach(({ direction, values }, k) => {
    const before = earlier.keys[k];
    if (before.direction !== direction) isSettled.fill(0);
    for (let place = 0; place < count; place++) if (values[place] !== before.values[place]) isSettled[place] = 0;
  });
  return isSettled;
}

/** Two sorted lists as one. The places of the second are found by halving, so few of them cost few comparisons. */
function merged(many: Uint32Array, few: readonly number[], compare: (a: number, b: number) => number): Uint32Array {
  const all = new Uint32Array(many.length + few.length);
  let taken = 0;
  few.forEach((item, index) => {
    let low = taken;
    for (let high = many.length; low < high; ) {
      const middle = (low + high) >>> 1;
      if (compare(many[middle], item) < 0) low = middle + 1;
      else high = middle;
    }
    for (; taken < low; taken++) all[taken + index] = many[taken];
    all[taken + index] = item;
  });
  all.set(many.subarray(taken), taken + few.length);
  return all;
}
