/*
 * Lets the user choose which filters the layout applies, and make, copy, paste, change and delete
 * filters. Two kinds of change run side by side: the choice with its match and mode is held in
 * component state until `apply` writes it to the layout store, while filter definitions go to that
 * store at once through `keep` and `remove`. While `edited` holds a draft, the editor stands in
 * place of the list. The component stays mounted meanwhile, so the pending choice is still there
 * when the list comes back.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { sayUnlessKept } from '../../commands/say-unless-kept';
import { copyOfFilter, newFilter } from '../../core/fields/filter-drafts';
import { type ActivityFilter, allFilters } from '../../core/fields/filters';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { ApplyAnswers, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { CheckBox, RadioGroup } from '../../ui/controls/choices';
import { createStore } from '../../ui/create-store';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { FilterEditor } from './filter-editor';
import { FilterList } from './filter-list';

/** What Copy has taken. It outlives the dialog. */
const filterClipboard = createStore(() => ({ filter: null as ActivityFilter | null }));

/** Chooses the filters of the layout. Filters are kept as soon as they are made; the choice waits for Apply or OK. */
export function FiltersDialog() {
  // `getState` takes a snapshot without subscribing. The layout only seeds the three `useState`
  // calls below, so a later change of the layout in the store does not overwrite a choice that is
  // still pending.
  const { layout, set, saveFilter, deleteFilter } = p6LayoutStore.getState();
  const customFilters = p6LayoutStore.useValue((state) => state.customFilters);
  const copied = filterClipboard.useValue(({ filter }) => filter);
  const [filters, setFilters] = useState(layout.filters);
  const [filterMatch, setFilterMatch] = useState(layout.filterMatch);
  const [filterMode, setFilterMode] = useState(layout.filterMode);
  const [highlighted, setHighlighted] = useState<string | null>(null);
  const [folded, setFolded] = useState({ Default: false, 'User Defined': false });
  const [edited, setEdited] = useState<ActivityFilter | null>(null);
  const known = allFilters(customFilters);
  const current = known.find(({ id }) => id === highlighted);
  // Membership goes by object identity, not by id, so an equal copy does not count as custom, and
  // neither does undefined.
  const isCustom = (filter: ActivityFilter | undefined) => filter !== undefined && customFilters.includes(filter);

  // Taking the id out first keeps the list free of duplicates. With ['a', 'b'], applying 'a' gives
  // ['b', 'a'], and lifting it gives ['b'].
  const setApplied = (id: string, isApplied: boolean) => {
    const others = filters.filter((other) => other !== id);
    setFilters(isApplied ? [...others, id] : others);
  };
  // Serves both the editor's save and Paste. Only a save from the editor also applies the filter,
  // because `edited` is null when Paste calls this; a pasted filter is just highlighted.
  const keep = (filter: ActivityFilter) => {
    let isKept = false;
    // First back to the list, where it can be said.
    flushSync(() => {
      // `flushSync` runs its callback before it returns, so `isKept` holds the real result by the
      // time it is reported below.
      isKept = saveFilter(filter);
      setHighlighted(filter.id);
      // A closed group would hide the row that has just been highlighted.
      setFolded({ ...folded, 'User Defined': false });
      if (edited) setApplied(filter.id, true);
      setEdited(null);
    });
    sayUnlessKept(isKept, `filter ${filter.name}`);
  };
  // Deleting does not wait for Apply. The id also leaves the pending choice, or Apply would write
  // the id of a deleted filter into the layout. A refusal changes nothing.
  const remove = async ({ id, name }: ActivityFilter) => {
    if (!(await askBeforeLoss(`Delete the filter "${name}"?`))) return;
    deleteFilter(id);
    setApplied(id, false);
    setHighlighted(null);
  };
  // Only the user's own filter is edited itself. For any other the editor gets a copy, so the
  // original is not what is being edited.
  const modify = (filter: ActivityFilter) => setEdited(isCustom(filter) ? filter : copyOfFilter(filter));
  const apply = () => set({ filters, filterMatch, filterMode });

  // This return must stay below the hooks: React needs the same hooks in the same order whether
  // the editor or the list is drawn.
  if (edited) return <FilterEditor filter={edited} onSave={keep} onCancel={() => setEdited(null)} />;

  // The non-null assertions rest on the `disabled` test of the same button. Delete needs no
  // separate test for a missing filter, since `isCustom` is false for undefined.
  const foot = (
    <>
      <ApplyAnswers onApply={apply} />
      <SideGap />
      <SideButton label="New..." onClick={() => setEdited(newFilter())} />
      <SideButton label="Delete" disabled={!isCustom(current)} onClick={() => void remove(current!)} />
      <SideButton label="Copy" disabled={!current} onClick={() => filterClipboard.setState({ filter: current! })} />
      <SideButton label="Paste" disabled={!copied} onClick={() => keep(copyOfFilter(copied!))} />
      <SideButton label="Modify..." disabled={!current} onClick={() => modify(current!)} />
    </>
  );

  // "All Activities" is worked out rather than stored: it is ticked when no known filter is
  // chosen. An id in the choice that matches no known filter therefore does not untick it.
  return (
    <P6DialogFrame title="Filters" width={760} help="filters" foot={foot}>
      <div className="halves narrow-first">
        <CheckBox
          label="All Activities"
          checked={!known.some(({ id }) => filters.includes(id))}
          onChange={() => setFilters([])}
        />
        <RadioGroup
          label="Show activities that match"
          inRow
          value={filterMatch}
          options={[
            ['all', 'All selected filters'],
            ['any', 'Any selected filter'],
          ]}
          onChange={setFilterMatch}
        />
      </div>
      <FilterList
        customFilters={customFilters}
        applied={filters}
        onApplied={setApplied}
        highlighted={highlighted}
        onHighlight={setHighlighted}
        folded={folded}
        onFold={(group, isFolded) => setFolded({ ...folded, [group]: isFolded })}
        onOpen={modify}
      />
      <RadioGroup
        label="When applying the selected filter(s):"
        value={filterMode}
        options={[
          ['replace', 'Replace activities shown in current layout'],
          ['highlight', 'Highlight activities in current layout which match criteria'],
        ]}
        onChange={setFilterMode}
      />
    </P6DialogFrame>
  );
}
