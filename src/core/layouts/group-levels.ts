import { changedAt } from '../../basics/lists';
import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { treeRows } from '../../basics/tree';
import type { ColumnDef } from '../fields/column';
import { wbsTree } from '../schedule/lookups';
import type { WbsNode } from '../schedule/schedule';
import { bandStyleAt, p6BandStyles, pastelBandStyles } from './band-styles';
import { type BandStyle, defaultGroupOptions, type GroupOptions, type P6Layout } from './layout';

/** What a layout says of its bands and of the order within them. */
export type Grouping = Required<Pick<P6Layout, 'groupBy' | 'groupTotals' | 'sort' | 'groupOptions'>>;

/** The bands of one depth. */
export interface BandLevel {
  label: string;
  style: BandStyle;
}

const mostLevels = 5;
const deepestWbsLevel = 50;

export function groupingOf({ groupBy, groupTotals, sort, groupOptions = defaultGroupOptions }: P6Layout): Grouping {
  return { groupBy, groupTotals, sort, groupOptions };
}

/** What each level groups by, then an empty id for a further one while there is room for it. */
export function levelRows({ groupBy, groupOptions }: Grouping): string[] {
  return [groupBy, ...groupOptions.thenBy, ''].slice(0, mostLevels);
}

/** The grouping with another choice in one of its `levelRows`. The empty id drops a level with all below it. */
export function withLevel(grouping: Grouping, place: number, id: string): Grouping {
  if (place === 0) return { ...grouping, groupBy: id };
  const { thenBy } = grouping.groupOptions;
  return withOptions(grouping, { thenBy: id === '' ? thenBy.slice(0, place - 1) : thenBy.toSpliced(place - 1, 1, id) });
}

export function withOptions(grouping: Grouping, options: Partial<GroupOptions>): Grouping {
  return { ...grouping, groupOptions: { ...grouping.groupOptions, ...options } };
}

/**
 * The ids and labels of the columns that a level offers. The head of the table groups by any column, so the one that
 * the level has is among them whatever its type.
 */
export function groupableColumns(columns: readonly ColumnDef[], current: string): [id: string, label: string][] {
  // The number of a float path is no amount but its name.
  const isKind = ({ id, type }: ColumnDef) => ['text', 'enum', 'bool'].includes(type) || id === 'floatPath';
  return columns
    .filter((column) => column.id !== 'wbs' && (column.id === current || isKind(column)))
    .map(({ id, label, group }) => [id, group === 'Activity Codes' ? `Activity Code: ${label}` : label]);
}

/** The number of levels of a WBS; one when it is empty. */
export const wbsDepth = remembered((wbs: readonly WbsNode[]): number => {
  const deepest = treeRows(wbsTree(wbs)).reduce((most, { depth }) => Math.max(most, depth), 0);
  return Math.min(deepest + 1, deepestWbsLevel);
});

/** The depths whose bands can be given a style, each named for what is grouped there. */
export function bandLevels(grouping: Grouping, depthOfWbs: number, columns: readonly ColumnDef[]): BandLevel[] {
  const { groupBy, groupOptions } = grouping;
  const { thenBy, wbsToLevel, bandStyles } = groupOptions;
  const labelOf = (id: string) => columns.find((column) => column.id === id)?.label ?? id;
  const wbsLabels = Array.from(
    { length: Math.min(depthOfWbs, wbsToLevel || Infinity) },
    (_, i) => `WBS level ${i + 1}`,
  );
  const first = groupBy === 'wbs' ? wbsLabels : groupBy === 'none' ? [] : [labelOf(groupBy)];
  const labels = [...first, ...thenBy.map(labelOf)];
  const count = clamp((groupBy === 'wbs' ? depthOfWbs : 1) + thenBy.length, 3, p6BandStyles.length);
  return Array.from({ length: count }, (_, depth) => ({
    label: labels[depth] ?? `Level ${depth + 1}`,
    style: bandStyleAt(bandStyles ?? pastelBandStyles, depth),
  }));
}

/** The styles with one of them changed, spelled out for all levels that are shown so that no other one changes. */
export function restyled(
  styles: GroupOptions['bandStyles'],
  levelsShown: number,
  depth: number,
  change: Partial<BandStyle>,
): BandStyle[] {
  const shown = styles ?? pastelBandStyles;
  const all = Array.from({ length: Math.max(levelsShown, shown.length) }, (_, at) => bandStyleAt(shown, at));
  return changedAt(all, depth, change);
}
