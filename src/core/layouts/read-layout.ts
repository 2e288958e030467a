/*
 * Turns stored values of unknown form into layouts and filters the program can work with. Small
 * shapes, functions that give a typed value or undefined, are combined into larger ones, up to
 * `aLayout` and `aFilter`, which the exported functions apply. Layouts are repaired from defaults,
 * whereas a filter that doesn't fit is left out. The shapes are constants built on loading, so one
 * that uses another must stand below it.
 */
import { groupedBy } from '../../basics/grouping';
import {
  aColor,
  aFlag,
  aNumberFrom,
  aText,
  listOf,
  oneOf,
  orNull,
  recordOf,
  recordOver,
  type Shape,
} from '../../basics/shapes';
import { withUnits } from '../fields/filter-units';
import { type ActivityFilter, type FilterOperator, type FilterRule, filterOperatorLabels } from '../fields/filters';
import type { SortKey } from './activity-order';
import {
  type BandStyle,
  type BarOptions,
  type Curtain,
  type CustomBar,
  customBarSpans,
  defaultGroupOptions,
  type GroupOptions,
  type LayoutColumn,
  largestZoom,
  narrowestColumn,
  type P6Layout,
  smallestZoom,
  type TextAttachment,
  timescaleSettings,
} from './layout';
import { classicLayout } from './standard-layouts';

/**
 * A copy of a layout that was kept or handed on, whole and sound: what it lacks, or holds in another shape, is taken
 * from the classic layout.
 */
export function completeLayout(value: unknown): P6Layout {
  // The clone gives the caller an object of its own; changes to it cannot reach the shared
  // `classicLayout`.
  return aLayout(value) ?? structuredClone(classicLayout);
}

/** The layouts in a kept list. */
export function readLayouts(value: unknown): P6Layout[] {
  // A value that is no list at all gives an empty one.
  return listOf(aLayout)(value) ?? [];
}

/** The filters in a kept list, without those that could not be applied. */
export function readFilters(value: unknown): ActivityFilter[] {
  return withUnits(listOf(aFilter)(value) ?? []);
}

/**
 * In milliseconds, from the start of 1900 to the start of the year 10000, both in UTC.
 */
const aTime = aNumberFrom(Date.UTC(1900, 0), Date.UTC(10_000, 0));
const aLength = (least: number) => aNumberFrom(least, 20_000);

/**
 * Treats an empty list like an unusable value, also when it is empty because no item fitted. A
 * layout stored with `columns: []` thus gets the classic columns instead of a table without any.
 */
function filledListOf<Item>(shape: Shape<Item>): Shape<Item[]> {
  return (value) => {
    const list = listOf(shape)(value);
    return list?.length ? list : undefined;
  };
}

/** A list whose rows are told apart by their ids: of namesakes, the first is kept. */
function distinct<Item extends { id: string }>(shape: Shape<Item[]>): Shape<Item[]> {
  // Rows with the ids a, b, a become the first a and b. This never empties a filled list, so it
  // can go around `filledListOf`.
  return (value) => {
    const list = shape(value);
    return list && [...groupedBy(list, ({ id }) => id).values()].map(([first]) => first);
  };
}

const aBandStyle = recordOf<BandStyle>({ bg: aColor, fg: aColor, size: aNumberFrom(6, 40) }, ['bg', 'fg', 'size']);

/**
 * Missing options come from `defaultGroupOptions`, and those of `label` one by one from its own
 * defaults. `bandStyles` may be null, but an empty list is not accepted.
 */
const someGroupOptions = recordOver<GroupOptions>(defaultGroupOptions, {
  thenBy: listOf(aText),
  wbsToLevel: aNumberFrom(0, 1000),
  grandTotal: aFlag,
  summariesOnly: aFlag,
  hideEmpty: aFlag,
  sortBandsAlpha: aFlag,
  indent: aFlag,
  label: recordOver(defaultGroupOptions.label, { title: aFlag, code: aFlag, name: aFlag }),
  bandStyles: orNull(filledListOf(aBandStyle)),
});

const aCustomBar = recordOf<CustomBar>(
  {
    id: aText,
    name: aText,
    show: aFlag,
    // A missing or unknown span becomes 'current' here, because the key is among the required ones
    // below and the whole bar would otherwise be lost.
    timescale: (value) => oneOf(customBarSpans)(value) ?? 'current',
    filter: aText,
    color: aColor,
    row: oneOf(['top', 'middle', 'bottom']),
  },
  ['id', 'name', 'show', 'timescale', 'filter', 'color', 'row'],
);

const aCurtain = recordOf<Curtain>(
  { id: aText, start: aTime, finish: aTime, color: aColor, label: aText, show: aFlag },
  ['id', 'start', 'finish', 'color', 'label', 'show'],
);

/**
 * `projectId` is not in the list of required keys, so a text without one is still read.
 */
const aTextAttachment = recordOf<TextAttachment>(
  { id: aText, date: aTime, activityId: orNull(aText), projectId: aText, text: aText, color: aColor, show: aFlag },
  ['id', 'date', 'activityId', 'text', 'color', 'show'],
);

/**
 * The classic bars hold no `custom`, `curtains`, `texts`, `progressLine` or `legend`, so there is
 * no classic value to put in for these.
 */
const someBarOptions = recordOver<BarOptions>(classicLayout.bars, {
  actual: aFlag,
  remaining: aFlag,
  critical: aFlag,
  baseline: aFlag,
  float: aFlag,
  relationships: aFlag,
  rightLabel: aText,
  insideLabel: aText,
  dataDateLine: aFlag,
  summaryBars: aFlag,
  progressLine: aFlag,
  legend: aFlag,
  custom: distinct(listOf(aCustomBar)),
  curtains: distinct(listOf(aCurtain)),
  texts: distinct(listOf(aTextAttachment)),
});

const aLayout = recordOver<P6Layout>(classicLayout, {
  name: aText,
  columns: distinct(
    filledListOf(recordOf<LayoutColumn>({ id: aText, width: aLength(narrowestColumn), title: aText }, ['id'])),
  ),
  groupBy: aText,
  groupTotals: aFlag,
  groupOptions: someGroupOptions,
  sort: listOf(recordOf<SortKey>({ field: aText, desc: aFlag }, ['field'])),
  filters: listOf(aText),
  filterMatch: oneOf(['all', 'any']),
  filterMode: oneOf(['replace', 'highlight']),
  bars: someBarOptions,
  timescale: oneOf(timescaleSettings),
  zoom: aNumberFrom(smallestZoom, largestZoom),
  showTable: aFlag,
  showGantt: aFlag,
  lower: aText,
  lowerTab: aText,
  lowerHeight: aLength(90),
  tableWidth: aLength(160),
  network: aFlag,
  tsld: aFlag,
  wbsPathLabels: aFlag,
  rowHeight: aNumberFrom(12, 100),
});

/**
 * The operators are taken from the keys of the label table, so one that gets a label there can be
 * read here too. A rule may lack `value` and `unit`.
 */
const aRule = recordOf<FilterRule>(
  {
    field: aText,
    op: oneOf(Object.keys(filterOperatorLabels) as FilterOperator[]),
    value: aText,
    unit: oneOf(['d', 'h']),
  },
  ['field', 'op'],
);

/** Without one of its rules a filter would show other activities under the same name. */
const allRules: Shape<FilterRule[]> = (value) => {
  // `listOf` leaves out items that don't fit, so a shorter result reveals a bad rule: of three
  // rules with one unreadable, two remain, and the whole list is refused. An empty list passes, as
  // 0 equals 0.
  const rules = listOf(aRule)(value);
  return Array.isArray(value) && rules?.length === value.length ? rules : undefined;
};

const aFilter = recordOf<ActivityFilter>({ id: aText, name: aText, match: oneOf(['all', 'any']), rules: allRules }, [
  'id',
  'name',
  'match',
  'rules',
]);
