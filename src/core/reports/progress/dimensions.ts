import { textOf } from '../../../basics/keyed-texts';
import { remembered } from '../../../basics/remembered';
import { nameOrCode } from '../../../basics/texts';
import type { Activity } from '../../schedule/activity';
import { fieldToday } from '../../schedule/field-names';
import { type FigureType, holdsFigures, keptFigure } from '../../schedule/field-values';
import { wbsTree } from '../../schedule/lookups';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { isWeightedActivity } from '../lists/activity-tests';
import { rememberedFigures } from '../remembered-figures';

/*
 * A dimension is what activities are grouped and filtered by: "wbs1" and "wbs2" for the upper two levels of the WBS,
 * "code:" with the name of an activity code, "user:" with that of a user field.
 */

export interface DimensionOption {
  value: string;
  label: string;
}

const withoutWbs = '(no WBS)';
const withoutValue = '(none)';

/** Tells the value of activities under a dimension: the name of their group. */
export function dimensionReader(schedule: Schedule, dimension: string): (activity: Activity) => string {
  const [kind, name] = splitDimension(fieldToday(schedule, dimension));
  if (kind === 'code') return ({ codes }) => textOf(codes, name) || withoutValue;
  if (kind === 'user') return ({ userFields }) => textOf(userFields, name) || withoutValue;
  const names = namesByLevel(schedule.wbs);
  const level = dimension === 'wbs2' ? 1 : 0;
  return ({ wbsId }) => names.get(wbsId ?? '')?.[level] ?? withoutWbs;
}

/** What a dimension is called at the head of a column. */
export function dimensionLabel(dimension: string): string {
  if (dimension === 'wbs1') return 'WBS L1';
  if (dimension === 'wbs2') return 'WBS L2';
  return splitDimension(dimension)[1] || dimension;
}

/** What a dimension is called in a sentence. */
export function dimensionName(dimension: string): string {
  return wbsDimensions.find(({ value }) => value === dimension)?.label ?? dimensionLabel(dimension);
}

/** What the groups of a dimension stand for, where they are the figures of a user field. */
export function figuresOfDimension(schedule: Schedule, dimension: string): FigureType | null {
  const [kind, name] = splitDimension(fieldToday(schedule, dimension));
  const type = kind === 'user' ? schedule.udfDefs?.find((field) => field.name === name)?.type : undefined;
  return type && holdsFigures(type) ? type : null;
}

function splitDimension(dimension: string): [kind: string, name: string] {
  const end = dimension.indexOf(':');
  return end < 0 ? [dimension, ''] : [dimension.slice(0, end), dimension.slice(end + 1)];
}

/** For each WBS node the names of the nodes above it on the first and on the second level, as far as it lies so deep. */
const namesByLevel = remembered((wbs: readonly WbsNode[]): ReadonlyMap<string, readonly [string, string]> => {
  const { topDown, parentOf } = wbsTree(wbs);
  const names = new Map<string, readonly [string, string]>();
  for (const node of topDown) {
    const parent = parentOf.get(node.id);
    const label = nameOrCode(node);
    if (!parent) names.set(node.id, [label, label]);
    else names.set(node.id, parentOf.get(parent.id) ? names.get(parent.id)! : [names.get(parent.id)![0], label]);
  }
  return names;
});

/** The dimensions that a project offers. */
export function dimensionOptions(schedule: Pick<Schedule, 'activities'> | null): readonly DimensionOption[] {
  return schedule ? offeredDimensions(schedule.activities) : wbsDimensions;
}

const wbsDimensions: readonly DimensionOption[] = [
  { value: 'wbs1', label: 'WBS level 1' },
  { value: 'wbs2', label: 'WBS level 2' },
];

const offeredDimensions = remembered((activities: readonly Activity[]): readonly DimensionOption[] => {
  const codes = new Set<string>();
  const fields = new Set<string>();
  for (const { codes: own, userFields } of activities) {
    for (const name in own) codes.add(name);
    for (const name in userFields) fields.add(name);
  }
  return [
    ...wbsDimensions,
    ...[...codes].sort().map((name) => ({ value: `code:${name}`, label: `Activity code: ${name}` })),
    ...[...fields].sort().map((name) => ({ value: `user:${name}`, label: `User field: ${name}` })),
  ];
});

/** The groups of a project's work under a dimension: those of the WBS in its order, others by their figure or their text. */
export const dimensionValues = rememberedFigures((schedule, dimension: string): readonly string[] => {
  const read = dimensionReader(schedule, dimension);
  const values = new Set<string>();
  for (const activity of schedule.activities) if (isWeightedActivity(activity)) values.add(read(activity));
  const type = figuresOfDimension(schedule, dimension);
  const figureOf = (value: string) => (type && keptFigure(type, value)) ?? -Number.MAX_VALUE;
  if (type) return [...values].sort((a, b) => figureOf(a) - figureOf(b));
  if (!dimension.startsWith('wbs')) return [...values].sort();
  const places = new Map(schedule.wbs.map(({ name }, place) => [name, place]));
  const placeOf = (value: string) => places.get(value) ?? schedule.wbs.length;
  return [...values].sort((a, b) => placeOf(a) - placeOf(b));
});

/**
 * The same for choosing among them. Values that were chosen before come first where the project has them no longer, or is
 * not there: they still count, and must be seen to be removed.
 */
export function offeredValues(
  schedule: Schedule | null,
  dimension: string,
  chosen: readonly string[],
): readonly string[] {
  const values = schedule ? dimensionValues(schedule, dimension) : noValues;
  const known = setOf(values);
  const missing = new Set(chosen.filter((value) => !known.has(value)));
  return missing.size > 0 ? [...[...missing].sort(), ...values] : values;
}

const noValues: readonly string[] = [];

const setOf = remembered((values: readonly string[]): ReadonlySet<string> => new Set(values));
