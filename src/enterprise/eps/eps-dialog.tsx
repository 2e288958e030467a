/*
 * Shows the tree of EPS nodes with commands to add, delete, move and copy them, and the details of
 * the selected node beneath. It keeps no state of its own: the tree, the selection, the clipboard
 * and the progress live in epsEditor, which the commands change and from which the dialog is drawn
 * again. The buttons are enabled from that same state, so they follow a running command.
 */
import { useEffect } from 'react';
import { type EpsEntry, previousSibling } from '../../core/company/eps-entries';
import { DisplayListHead } from '../../panes/dialog/display-list-head';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideArrows, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { TreeCell } from '../../ui/controls/tree-cell';
import { ActionMessage } from '../../ui/use-action';
import { EpsDetails } from './eps-details';
import {
  addEps,
  deleteEps,
  epsEditor,
  moveEpsLeft,
  moveEpsRight,
  openEpsEditor,
  pasteEps,
  selectEps,
  selectedEntry,
  takeEps,
  takenEntry,
} from './eps-editor';
import './eps.css';

const columns: GridColumn<EpsEntry>[] = [
  {
    head: 'EPS ID',
    cell: ({ id, depth }) => (
      <TreeCell depth={depth}>
        <span className="eps-mark" aria-hidden>
          ◆
        </span>{' '}
        {id}
      </TreeCell>
    ),
  },
  { head: 'EPS Name', cell: ({ name }) => name },
  { head: 'Projects', width: 76, align: 'right', cell: ({ projects }) => projects },
];

/** Maintains the structure in which the projects are filed. */
export function EpsDialog() {
  const state = epsEditor.useValue((all) => all);
  const { tree, added, busy } = state;
  // Derived from the state at each render, and missing while no node is selected. Delete, Cut,
  // Copy and the arrows depend on it.
  const entry = selectedEntry(state);
  // Reads the tree when the dialog mounts, so opening it again reads it again.
  useEffect(() => {
    void openEpsEditor();
  }, []);

  const entries = tree?.entries ?? [];
  // A move to the right puts the node under the sibling before it, so the first node among its
  // siblings cannot be indented.
  const canIndent = entry && previousSibling(entries, entry);
  // Commands that change the tree wait while busy is set, whereas Cut and Copy need just a
  // selected node. An arrow without a possible move gets no handler, as the left one at depth 0.
  const foot = (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideGap />
      <SideButton label="Add" disabled={busy} onClick={() => void addEps()} />
      <SideButton label="Delete" disabled={busy || !entry} onClick={() => void deleteEps()} />
      <SideButton label="Cut" kind="cut" disabled={!entry} onClick={() => takeEps(true)} />
      <SideButton label="Copy" disabled={!entry} onClick={() => takeEps(false)} />
      <SideButton label="Paste" disabled={busy || !takenEntry(state)} onClick={() => void pasteEps()} />
      <SideArrows
        left={!busy && entry && entry.depth > 0 ? () => void moveEpsLeft() : undefined}
        right={!busy && canIndent ? () => void moveEpsRight() : undefined}
      />
    </>
  );
  // Stands in the empty grid unless tree.left is 0. The invitation to add a first node thus does
  // not appear while the list is unread.
  const unknown = state.failed ? 'The projects could not be listed.' : 'Loading…';
  return (
    <P6DialogFrame title="Enterprise Project Structure (EPS)" width={680} help="eps" foot={foot}>
      <div>
        <DisplayListHead>EPS</DisplayListHead>
        <Grid
          label="Enterprise project structure"
          columns={columns}
          rows={entries}
          keyOf={({ key }) => key}
          isSelected={({ key }) => key === entry?.key}
          onSelect={selectEps}
          isList
          isLong
          height={280}
          empty={tree?.left === 0 ? noneYet('EPS nodes', 'Press Add for the first one.') : unknown}
        />
      </div>
      {entry ? (
        <EpsDetails entry={entry} isNew={added === entry.key} busy={busy} />
      ) : (
        <p className="muted no-eps">Select a node to rename it or to make somebody responsible.</p>
      )}
      <ActionMessage action={state} />
    </P6DialogFrame>
  );
}
