/*
 * Draws one list of the stock layouts and the user's own, with a form that saves the current
 * layout and buttons that export and import. The list and the current name are read from
 * p6LayoutStore, so a saved, deleted or imported layout reaches the screen through the store and
 * not through state kept here. Opening a layout, and saving under another name, wait for an answer
 * from choose-layout, and a refusal ends the action with nothing changed here.
 */
import { Download, Upload } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { sayUnlessKept } from '../../commands/say-unless-kept';
import type { P6Layout } from '../../core/layouts/layout';
import { standardLayouts } from '../../core/layouts/standard-layouts';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { isOwnLayout, p6LayoutStore } from '../../state/p6-layout-store';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { Field, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { showInDialog } from '../../ui/dialogs/dialog';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { keepingFocus } from '../../ui/focus';
import { chooseLayout, mayTakeName } from './choose-layout';
import { exportLayout, importLayout } from './layout-files';

/**
 * The kind is part of the row's key, so a user's layout that has the name of a stock one is still
 * a row of its own. It also decides whether the row offers deletion.
 */
interface ListedLayout {
  layout: P6Layout;
  kind: 'Stock' | 'User';
}

/** Opens, saves and deletes layouts, and hands them on as files. */
export function OpenLayoutDialog() {
  const currentName = p6LayoutStore.useValue(({ layout }) => layout.name);
  const saved = p6LayoutStore.useValue((state) => state.saved);
  const rows: ListedLayout[] = [
    ...standardLayouts.map((layout) => ({ layout, kind: 'Stock' as const })),
    ...saved.map((layout) => ({ layout, kind: 'User' as const })),
  ];
  return (
    <P6DialogFrame title="Open Layout">
      <Grid
        label="Layouts"
        columns={columns}
        rows={rows}
        keyOf={({ kind, layout }) => `${kind} ${layout.name}`}
        isSelected={({ layout }) => layout.name === currentName}
        height={322}
      />
      <SaveLayoutForm currentName={currentName} />
      <div className="inline">
        <button type="button" className="tb framed" onClick={exportLayout}>
          <Download size={15} aria-hidden /> Export layout…
        </button>
        <button type="button" className="tb framed" onClick={() => void importLayout()}>
          <Upload size={15} aria-hidden /> Import layout…
        </button>
      </div>
      <p className="muted">
        A layout keeps the columns, filters, grouping and sorting, bars, timescale and panes. Export one to share it
        with your team.
      </p>
    </P6DialogFrame>
  );
}

/**
 * Used by the component above, which is fine because that reads it only when it renders, after the
 * module has loaded.
 */
const columns: readonly GridColumn<ListedLayout>[] = [
  { head: 'Layout', cell: ({ layout }) => <span title={layout.name}>{layout.name}</span> },
  { head: 'Kind', width: 70, cell: ({ kind }) => <span className="muted">{kind}</span> },
  { head: '', width: 124, cell: (row) => <LayoutLinks {...row} /> },
];

function LayoutLinks({ layout, kind }: ListedLayout) {
  // The dialog closes only once chooseLayout has agreed; after a refusal it stays, so that another
  // layout can be chosen.
  const openAndClose = async () => {
    if (await chooseLayout(layout)) closeP6Dialog();
  };
  const remove = async () => {
    if (!(await askBeforeLoss(`Delete the layout "${layout.name}"?`))) return;
    // The clicked link vanishes together with its row, and the focus would go with it, hence
    // keepingFocus around the removal.
    keepingFocus(() => p6LayoutStore.getState().remove(layout.name));
  };
  return (
    <div className="inline">
      <button type="button" className="link" aria-label={`Open ${layout.name}`} onClick={() => void openAndClose()}>
        Open
      </button>
      <div className="spacer" />
      {kind === 'User' && (
        <button type="button" className="link" aria-label={`Delete ${layout.name}`} onClick={() => void remove()}>
          Delete
        </button>
      )}
    </div>
  );
}

function SaveLayoutForm({ currentName }: { currentName: string }) {
  // What was typed gives way to the name of a layout that is imported meanwhile.
  const [typed, setTyped] = useState({ over: currentName, text: currentName });
  // Worked out on each render, so no effect has to reset the field. After "B" is typed over the
  // current name "A" the field shows "B"; once the current layout is called "C", the typed text no
  // longer counts and the field shows "C".
  const text = typed.over === currentName ? typed.text : currentName;
  const name = text.trim();
  const save = async (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    // Saving again under the same name asks nothing, but only while isOwnLayout() holds too;
    // otherwise even an unchanged name goes through mayTakeName.
    const isSameAgain = name === currentName && isOwnLayout();
    if (!isSameAgain && !(await mayTakeName(name))) return;
    const isKept = p6LayoutStore.getState().saveAs(name);
    if (sayUnlessKept(isKept, `layout ${name}`)) showInDialog(`Saved layout ${name}.`, 'done');
  };
  return (
    <form className="field-row" onSubmit={save}>
      <Field label="Save current layout as">
        <TextInput data-autofocus value={text} onChange={(text) => setTyped({ over: currentName, text })} />
      </Field>
      <button type="submit" className="tb framed" disabled={name === ''}>
        Save
      </button>
    </form>
  );
}
