/*
 * Describes the ribbon's drop-down lists as plain objects that read and write the interface store.
 * Each list's value and options are functions, so they give the state at the moment of the call,
 * and choose writes the picked value back. The filter list alone mixes two kinds of filter with
 * entries that open dialogs, so it marks its values with prefixes and takes them apart again in
 * choose.
 */
import { rememberedLast } from '../../basics/remembered';
import { mspFilters, mspHighlights } from '../../core/tasks/sheet/filters';
import { mspGroups } from '../../core/tasks/sheet/groups';
import type { MspCustomFilter, MspFilterId, MspGroupId } from '../../core/tasks/sheet/records';
import type { MspFormatOptions } from '../../state/msp-settings';
import { mspUiStore } from '../../state/msp-ui-store';
import type { Choice } from '../../ui/controls/choices';
import { hasSheet } from '../frame/view-commands';
import type { ListOptions, RibbonList } from './ribbon-items';

/* The lists of the ribbon. */

export const highlightList: RibbonList = {
  kind: 'list',
  caption: 'Highlight:',
  enabled: hasSheet,
  value: () => mspUiStore.getState().highlight,
  options: () => mspHighlights,
  choose: (highlight) => mspUiStore.setState({ highlight: highlight as MspFilterId }),
};

/** A custom filter may have the name that a built-in one has for an id, so the values tell of which kind they are. */
const [builtIn, custom] = ['built-in:', 'custom:'];
/** What the last entries do, which are no filters. */
const [newFilter, editFilter] = ['new', 'edit'];
/** The range of dates that is in force, beside the entry that asks for one. */
const rangeInForce = 'range';

export const filterList: RibbonList = {
  kind: 'list',
  caption: 'Filter:',
  enabled: hasSheet,
  // A custom filter is asked about first, because choosing one leaves filter at 'all'. With
  // customFilter 'Late' the value is 'custom:Late'; with none and filter 'critical' it would be
  // 'built-in:critical'.
  value: () => {
    const { filter, customFilter } = mspUiStore.getState();
    if (customFilter !== null) return custom + customFilter;
    return filter === 'date-range' ? rangeInForce : builtIn + filter;
  },
  options: () => {
    const { customFilters, customFilter } = mspUiStore.getState();
    return filterOptions(customFilters, customFilter);
  },
  standIn: [rangeInForce, 'Date Range…'],
  // The order of the tests matters: date-range also carries the built-in prefix, and in the last
  // branch it would be set as the filter before any dates were given. Slicing by the prefix length
  // turns 'custom:Late' into 'Late'. Each branch that sets a filter also resets the other kind, so
  // the two are not in force together.
  choose: (value) => {
    const { open, customFilter } = mspUiStore.getState();
    if (value === newFilter) open('filterEdit');
    else if (value === editFilter) open('filterEdit', customFilter ?? undefined);
    // It filters once its dates have been given.
    else if (value === `${builtIn}date-range`) open('filter');
    else if (value.startsWith(custom)) mspUiStore.setState({ customFilter: value.slice(custom.length), filter: 'all' });
    else mspUiStore.setState({ filter: value.slice(builtIn.length) as MspFilterId, customFilter: null });
  },
};

export const groupList: RibbonList = {
  kind: 'list',
  caption: 'Group by:',
  enabled: hasSheet,
  value: () => mspUiStore.getState().group,
  options: () => mspGroups,
  choose: (group) => mspUiStore.setState({ group: group as MspGroupId }),
};

export const barTextList: RibbonList = {
  kind: 'list',
  caption: 'Right of bars:',
  name: 'Bar text',
  value: () => mspUiStore.getState().format.barText,
  options: () => barTexts,
  choose: (barText) => mspUiStore.getState().setFormat({ barText: barText as MspFormatOptions['barText'] }),
};

const barTexts: ListOptions = [
  ['resources', 'Resource Names'],
  ['name', 'Task Name'],
  ['none', 'None'],
];

/**
 * The edit entry exists only while a custom filter is in force, and the Custom group only when
 * there is at least one.
 */
const filterOptions = rememberedLast((customFilters: MspCustomFilter[], customFilter: string | null): ListOptions => {
  const own = customFilters.map(({ name }): Choice<string> => [custom + name, name]);
  return [
    ...mspFilters.map(([id, label]): Choice<string> => [builtIn + id, label]),
    ...(own.length > 0 ? [{ group: 'Custom', options: own }] : []),
    [newFilter, 'New Filter…'],
    ...(customFilter === null ? [] : [[editFilter, `Edit '${customFilter}'…`] as const]),
  ];
});
