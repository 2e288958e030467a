/*
 * Edits the list of custom bars in the layout: each row picks a name, a timescale, a filter and a
 * place within the activity row. The list control hands back the whole list on every change, and
 * that list replaces `bars.custom` in the store. The filters on offer combine the layout store's
 * custom ones with those that `allFilters` adds.
 */
import { allFilters } from '../../core/fields/filters';
import { newCustomBar } from '../../core/layouts/bar-additions';
import type { CustomBar } from '../../core/layouts/layout';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { choicesByName } from '../../ui/controls/choice-lists';
import { type Choice, Select } from '../../ui/controls/choices';
import { AdditionList } from './addition-list';

/**
 * The first of each pair is what the bar stores; the type ties it to the timescales that
 * `CustomBar` allows.
 */
const spans: readonly Choice<CustomBar['timescale']>[] = [
  ['current', 'Current (start – finish)'],
  ['remaining', 'Remaining'],
  ['actual', 'Actual'],
  ['baseline', 'Project baseline'],
  ['bl2', 'Baseline 2'],
  ['bl3', 'Baseline 3'],
  ['late', 'Late dates'],
  ['float', 'Total float'],
];

const rows: readonly Choice<CustomBar['row']>[] = [
  ['top', 'Top'],
  ['middle', 'Middle'],
  ['bottom', 'Bottom'],
];

/** The further bars that the chart draws on the rows of activities. */
export function CustomBars() {
  const bars = p6LayoutStore.useValue(({ layout }) => layout.bars.custom) ?? [];
  const known = allFilters(p6LayoutStore.useValue(({ customFilters }) => customFilters));
  // The chart draws a bar whose filter has been deleted for all activities.
  const filterOf = ({ filter }: CustomBar) => (known.some(({ id }) => id === filter) ? filter : '');
  return (
    <AdditionList
      label="Custom bars"
      noun="bar"
      hint="For example: Baseline 2 in purple along the bottom, or Late dates for critical activities only."
      items={bars}
      make={newCustomBar}
      onChange={(custom) => p6LayoutStore.getState().setBars({ custom })}
      columns={({ choice, field, text }, change) => [
        text('Name', 'name'),
        choice('Timescale', 'timescale', spans, 186),
        field({ head: 'Filter', width: 156 }, Select<string>, (bar) => ({
          value: filterOf(bar),
          options: choicesByName(known, 'All activities'),
          // Only a choice made here writes the filter. A bar whose filter is gone shows as "All
          // activities" but keeps the old id until then.
          onChange: (filter) => change(bar, { filter }),
        })),
        choice('Row', 'row', rows, 96),
      ]}
    />
  );
}
