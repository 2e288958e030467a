/*
 * Lists the saved setups followed by the examples, with links to open or delete them. Rows come
 * from the store, so a saved or removed setup changes the table by itself. Opening passes the
 * whole setup on, while deleting needs just its name.
 */
import { displayViewLabel } from '../../state/display-views';
import { type DisplaySetup, displaysStore } from '../../state/displays-store';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { keepingFocus } from '../../ui/focus';
import { exampleDisplaySetups } from './example-setups';
import { openDisplaySetup } from './open-display-window';

/**
 * Compares by reference, not by name: a saved setup that is named like an example still counts as
 * the user's own and can be deleted.
 */
const isExample = (setup: DisplaySetup) => exampleDisplaySetups.includes(setup);

const columns: GridColumn<DisplaySetup>[] = [
  {
    head: 'Setup',
    cell: (setup) => (
      <>
        <b>{setup.name}</b> {isExample(setup) && '(example)'}
      </>
    ),
  },
  { head: 'Windows', cell: ({ windows }) => windows.map(({ view }) => displayViewLabel(view)).join(' · ') },
  {
    head: '',
    width: 110,
    cell: (setup) => (
      <>
        <button
          type="button"
          className="link"
          aria-label={`Open ${setup.name}`}
          onClick={() => openDisplaySetup(setup)}
        >
          Open
        </button>
        {!isExample(setup) && (
          <button type="button" className="link" aria-label={`Delete ${setup.name}`} onClick={() => void remove(setup)}>
            Delete
          </button>
        )}
      </>
    ),
  },
];

async function remove({ name }: DisplaySetup): Promise<void> {
  // Nothing happens unless the question is confirmed. Removing the row also removes the focused
  // Delete button, hence the wrapper around the change.
  if (await askBeforeLoss(`Delete the setup "${name}"?`)) keepingFocus(() => displaysStore.getState().remove(name));
}

/** The setups that the user has saved, and some to begin with. */
export function SetupTable() {
  const saved = displaysStore.useValue(({ setups }) => setups);
  return <Grid label="Display setups" columns={columns} rows={[...saved, ...exampleDisplaySetups]} />;
}
