/*
 * Lets the planner pick and order the table's columns in two lists, on a copy of the column ids
 * that reaches the layout store only through apply. The left list offers what is not chosen yet,
 * in groups that open and close; the right one shows the choice in table order. Each list has its
 * own marked entry, and the buttons between them act on those marks. Adding or removing clears the
 * mark it used, so a button does not go on pointing at an entry that has left its list.
 */
import { ChevronDown, ChevronLeft, ChevronRight, ChevronUp } from 'lucide-react';
import { useState } from 'react';
import { movedBy } from '../../basics/lists';
import type { ColumnDef } from '../../core/fields/column';
import { availableColumns, chosenColumns } from '../../core/layouts/column-choice';
import type { P6Layout } from '../../core/layouts/layout';
import { classicLayout } from '../../core/layouts/standard-layouts';
import { useColumns } from '../../panes/column-select';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { ApplyAnswers, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { IconButton } from '../../ui/controls/icon-button';
import { ListBox, type ListEntry } from '../../ui/controls/list-box';
import { SearchInput } from '../../ui/controls/search-input';

/** Chooses the columns of the activity table and their order. */
export function ColumnsDialog() {
  // Read once, when the dialog opens, and kept apart from the choice: the catalogue is asked for
  // with these ids, whatever is added or removed later.
  const [opened] = useState(() => columnIds(p6LayoutStore.getState().layout));
  const [chosen, setChosen] = useState(opened);
  const catalogue = useColumns(opened);
  // Serves for the names in the right list, with the bare id as a fallback, and for telling
  // columns from group headings, which have no entry here.
  const labels = new Map(catalogue.map(({ id, label }) => [id, label]));
  const [offered, setOffered] = useState<string | null>(null);
  const [marked, setMarked] = useState<string | null>(null);
  // Is -1 when nothing is marked, and also when the marked column is no longer chosen, as can
  // happen after Default. Remove and the two move buttons depend on it.
  const place = marked === null ? -1 : chosen.indexOf(marked);
  // The offered id may be that of a heading such as 'group:Dates', which the lookup in labels
  // rules out.
  const canAdd = offered !== null && labels.has(offered) && !chosen.includes(offered);

  const add = (id: string) => {
    setChosen([...chosen, id]);
    setOffered(null);
  };
  // At least one column has to stay. The button checks this too, but choosing an entry in the list
  // calls this function directly.
  const remove = (id: string) => {
    if (chosen.length === 1) return;
    setChosen(chosen.filter((other) => other !== id));
    setMarked(null);
  };
  // Gives a handler, not a move: undefined when no chosen column is marked, so the button has
  // nothing to call. Steps of -1 go up and 1 down.
  const move = (steps: number) => (place < 0 ? undefined : () => setChosen(movedBy(chosen, place, steps)));
  // The layout is read at the moment of applying, so the chosen ids are matched with its present
  // columns and not with those from the opening.
  const apply = () => {
    const { layout, set } = p6LayoutStore.getState();
    set({ columns: chosenColumns(chosen, layout.columns) });
  };

  const foot = (
    <>
      <ApplyAnswers onApply={apply} />
      <SideGap />
      <SideButton label="Default" onClick={() => setChosen(columnIds(classicLayout))} />
    </>
  );
  return (
    <P6DialogFrame title="Columns" wide foot={foot}>
      <div className="list-pair">
        <AvailableColumns catalogue={catalogue} chosen={chosen} current={offered} onCurrent={setOffered} onAdd={add} />
        <div className="stack">
          <IconButton icon={ChevronRight} title="Add" onClick={canAdd ? () => add(offered) : undefined} />
          <IconButton
            icon={ChevronLeft}
            title="Remove"
            onClick={place >= 0 && chosen.length > 1 ? () => remove(chosen[place]) : undefined}
          />
          <SideGap />
          <IconButton icon={ChevronUp} title="Move up" onClick={move(-1)} />
          <IconButton icon={ChevronDown} title="Move down" onClick={move(1)} />
        </div>
        <section>
          <h3>Selected Options</h3>
          <ListBox
            label="Selected Options"
            entries={chosen.map((id) => ({ id, label: labels.get(id) ?? id }))}
            current={marked}
            onCurrent={setMarked}
            onChoose={remove}
          />
        </section>
      </div>
    </P6DialogFrame>
  );
}

function columnIds({ columns }: P6Layout): string[] {
  return columns.map(({ id }) => id);
}

/**
 * The current id may name a group heading as well as a column; the dialog sorts that out before it
 * lets anything be added.
 */
interface AvailableColumnsProps {
  catalogue: readonly ColumnDef[];
  chosen: readonly string[];
  current: string | null;
  onCurrent: (id: string | null) => void;
  onAdd: (id: string) => void;
}

/**
 * The groups that start open while there is no search text; any other starts closed.
 */
const groupsOpenAtFirst = ['General', 'Dates'];

function AvailableColumns({ catalogue, chosen, current, onCurrent, onAdd }: AvailableColumnsProps) {
  const [search, setSearch] = useState('');
  // Holds the groups that differ from their starting state, not the open ones.
  const [toggled, setToggled] = useState<readonly string[]>([]);
  const entries = availableColumns(catalogue, chosen, search).flatMap(([group, columns]): ListEntry[] => {
    const id = `group:${group}`;
    // A toggle reverses the starting state. Without a search, 'General' starts open and a toggle
    // closes it, while a group outside the list starts closed and a toggle opens it. With a search
    // text every group starts open, so that matches are in view.
    const isOpen = (search !== '' || groupsOpenAtFirst.includes(group)) !== toggled.includes(id);
    return [{ id, label: group, isOpen }, ...(isOpen ? columns : [])];
  });
  // Toggles are forgotten because a search alters the starting state: a group opened by hand would
  // otherwise be closed by the first letter typed. The mark goes too, as its entry may not be
  // among the matches.
  const searchFor = (text: string) => {
    setSearch(text);
    setToggled([]);
    onCurrent(null);
  };
  return (
    <section>
      <h3>Available Options</h3>
      <SearchInput title="Search" value={search} onChange={searchFor} />
      <ListBox
        // Another search is another list, to be read from its top.
        key={search}
        label="Available Options"
        entries={entries}
        current={current}
        onCurrent={onCurrent}
        onChoose={onAdd}
        onToggle={(id) => setToggled(toggled.includes(id) ? toggled.filter((other) => other !== id) : [...toggled, id])}
        empty="No other column has such a name."
      />
    </section>
  );
}
