import { mspFilters, mspHighlights } from '../../core/tasks/sheet/filters';
import { mspGroups } from '../../core/tasks/sheet/groups';
import type { MspFilterId, MspGroupId } from '../../core/tasks/sheet/records';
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

export const filterList: RibbonList = {
  kind: 'list',
  caption: 'Filter:',
  enabled: hasSheet,
  value: () => {
    const { filter, customFilter } = mspUiStore.getState();
    return customFilter === null ? builtIn + filter : custom + customFilter;
  },
  options: filterOptions,
  choose: (value) => {
    if (value.startsWith(custom)) mspUiStore.setState({ customFilter: value.slice(custom.length), filter: 'all' });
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
  options: () => [
    ['resources', 'Resource Names'],
    ['name', 'Task Name'],
    ['none', 'None'],
  ],
  choose: (barText) => mspUiStore.getState().setFormat({ barText: barText as MspFormatOptions['barText'] }),
};

function filterOptions(): ListOptions {
  const { customFilters } = mspUiStore.getState();
  // Nothing asks for the dates of this one.
  const standing = mspFilters.filter(([id]) => id !== 'date-range');
  const own = customFilters.map(({ name }): Choice<string> => [custom + name, name]);
  return [
    ...standing.map(([id, label]): Choice<string> => [builtIn + id, label]),
    ...(own.length > 0 ? [{ group: 'Custom', options: own }] : []),
  ];
}
