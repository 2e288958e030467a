/*
 * Draws the strip above the table out of two stores: the layout store gives the layout's name and
 * filters, the project store gives the quick filter, the find text and the state of the baseline
 * bars. The buttons go through `runCommand`, whereas the filter list and the find box write to the
 * stores directly. A choice in the filter list may change both stores, because it offers quick and
 * custom filters together.
 */
import { ChevronDown, Funnel } from 'lucide-react';
import type { KeyboardEvent } from 'react';
import { counted } from '../../basics/texts';
import { focusListed } from '../../commands/activities/bands';
import { runCommand } from '../../commands/command';
import { ganttFilterKinds } from '../../core/schedule/gantt-filter';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { Select } from '../../ui/controls/choices';
import { SearchInput } from '../../ui/controls/search-input';
import { openFilters, openLayouts } from '../dialog-commands';
import { focusTable } from './find';
import { showBaselineBars } from './view-commands';

/** Above the table: which layout and filters are in force, and the find box. */
export function LayoutBar() {
  const name = p6LayoutStore.useValue(({ layout }) => layout.name);
  const filterCount = p6LayoutStore.useValue(({ layout }) => layout.filters.length);
  const hasBaselineBars = projectStore.useValue((state) => state.ganttTracking);
  return (
    <div className="p6-layoutbar">
      <button
        type="button"
        className="tb p6-layoutbtn"
        title="Open or save a layout"
        onClick={() => void runCommand(openLayouts)}
      >
        <span>Layout: {name}</span>
        <ChevronDown size={14} aria-hidden />
      </button>
      <FilterChoice />
      <button
        type="button"
        className="tb framed p6-drop p6-blbtn"
        title="Show baseline bars under each activity"
        aria-pressed={hasBaselineBars}
        onClick={() => void runCommand(showBaselineBars)}
      >
        {hasBaselineBars && '✓ '}Baseline bars
      </button>
      {filterCount > 0 && (
        <button
          type="button"
          className="tb framed p6-drop"
          title="Layout filters in use"
          onClick={() => void runCommand(openFilters)}
        >
          <Funnel size={13} aria-hidden />
          {counted(filterCount, 'filter')}
        </button>
      )}
      <div className="spacer" />
      <FindBox />
    </div>
  );
}

/**
 * Keeps custom ids apart from the quick filter kinds, which share one list of string values: a
 * filter with the id 'x1' is offered as 'custom:x1'.
 */
const customPrefix = 'custom:';

/** One list for the quick filters, which belong to the session, and the user's own, which belong to the layout. */
function FilterChoice() {
  const kind = projectStore.useValue(({ ganttFilter }) => ganttFilter.kind);
  const applied = p6LayoutStore.useValue(({ layout }) => layout.filters);
  const customFilters = p6LayoutStore.useValue((state) => state.customFilters);
  // The list can show one value only, so a custom filter appears here just when it is the single
  // filter of the layout and no quick filter is set. With two filters applied the list shows
  // 'all', and the button beside it gives the count.
  const showsCustom = kind === 'all' && applied.length === 1 && customFilters.some(({ id }) => id === applied[0]);
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is the select
    <label className="p6-drop">
      Filter:
      <Select
        value={showsCustom ? customPrefix + applied[0] : kind}
        options={[...ganttFilterKinds, ...customFilters.map(({ id, name }) => [customPrefix + id, name] as const)]}
        onChange={chooseFilter}
      />
    </label>
  );
}

/**
 * 'custom:x1' sets the quick filter to 'all' and replaces the layout's filters with ['x1']. 'all'
 * clears both. Any other kind sets only the quick filter and leaves the layout's filters as they
 * are.
 */
function chooseFilter(choice: string): void {
  const isCustom = choice.startsWith(customPrefix);
  projectStore.getState().setGanttFilter({ kind: isCustom ? 'all' : choice });
  if (isCustom) p6LayoutStore.getState().set({ filters: [choice.slice(customPrefix.length)] });
  else if (choice === 'all') p6LayoutStore.getState().set({ filters: [] });
}

function FindBox() {
  const text = projectStore.useValue(({ ganttFilter }) => ganttFilter.text);
  // The other keys stay with the input. So does everything during composition, where Enter and the
  // arrows serve the input method and must not move the focus away.
  const onKeyDown = (event: KeyboardEvent) => {
    if (!['ArrowDown', 'Enter', 'Escape'].includes(event.key) || event.nativeEvent.isComposing) return;
    event.preventDefault();
    // What the keys do next is meant for what has been found.
    if (event.key !== 'Escape') focusListed();
    // Escape comes here directly, giving the focus back without `focusListed`. The typed text
    // stays in the store, so the search remains in force.
    focusTable();
  };
  return (
    <SearchInput
      className="p6-find"
      title="Find activity ID or name"
      value={text}
      onChange={(typed) => projectStore.getState().setGanttFilter({ text: typed })}
      onKeyDown={onKeyDown}
    />
  );
}
