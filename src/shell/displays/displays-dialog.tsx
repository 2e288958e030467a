/*
 * Shows the displays dialog while the store has it open, and otherwise just the blocked windows.
 * One action is shared by opening a view and saving a setup, so both report in the same message
 * line. A save asks the open windows where they are, then hands the answer to the store under the
 * typed name. The number of open windows is read from the display sync at intervals, and it
 * decides which buttons can be used.
 */
import { useEffect, useState } from 'react';
import { counted } from '../../basics/texts';
import { untilClosed } from '../../commands/say-unless-kept';
import { LayoutDialog } from '../../panes/dialog/layout-dialog';
import { hasSeveralScreens, listScreens } from '../../platform/screens';
import { displaysStore } from '../../state/displays-store';
import { AddRow } from '../../ui/controls/add-row';
import { TextInput } from '../../ui/controls/fields';
import { ToolButton } from '../../ui/controls/tool-button';
import { type Action, ActionMessage, useAction } from '../../ui/use-action';
import { BlockedWindows } from './blocked-windows';
import { captureDisplaySetup } from './capture-display-setup';
import './displays.css';
import { OpenView } from './open-view';
import { SetupTable } from './setup-table';
import { getDisplaySync } from './sync/display-sync';

/** Opens views in windows of their own, and keeps arrangements of them. */
export function DisplaysDialog() {
  // Closing unmounts OpenDialog, so a half-typed name, the monitors found and the counting timer
  // go with it, and the next opening starts afresh.
  const isOpen = displaysStore.useValue(({ open }) => open);
  return isOpen ? <OpenDialog /> : <BlockedWindows className="display-queue" />;
}

function OpenDialog() {
  const action = useAction();
  const close = () => displaysStore.getState().show(false);
  return (
    <LayoutDialog title="Displays" width={980} onClose={close} className="p6-dlg wide displays">
      <div className="displays-body" data-dialog-body>
        <p>
          Open a view in its own window and drag it to another monitor. All windows show the same project: select, edit
          or reschedule in one and the others follow.
        </p>
        <OpenView action={action} />
        <div className="displays-message">
          <ActionMessage action={action} />
        </div>
        <h3>Display setups</h3>
        <CurrentWindows action={action} />
        <SetupTable />
      </div>
      <BlockedWindows className="displays-blocked" />
      <footer className="dialog-buttons">
        <span className="muted">
          Tip: in the desktop app and in Chrome or Edge, Detect monitors places windows on a chosen screen.
        </span>
        <ToolButton label="Close" onClick={close} />
      </footer>
    </LayoutDialog>
  );
}

/** What can be done with the display windows that are open. */
function CurrentWindows({ action }: { action: Action }) {
  const [name, setName] = useState('');
  const count = useDisplayCount();
  // A name of spaces alone counts as none, and " Office " is saved as "Office".
  const setupName = name.trim();

  const save = () =>
    action.run(async ({ say }) => {
      say('Saving…');
      // Allowed once, the browser also puts windows back on other monitors than this one. Saving needs no answer.
      if (hasSeveralScreens()) void listScreens();
      const setup = await captureDisplaySetup(setupName);
      // The count can lag behind, so a window may be gone although the button was enabled.
      // Throwing here comes before the store is touched and before the field is emptied, so the
      // typed name stays for another try.
      if (setup.windows.length === 0) throw new Error('No display windows answered. Open some first.');
      const isKept = displaysStore.getState().save(setup);
      setName('');
      // By now the field is empty and the store has been given the setup; a false result turns the
      // message into an error instead of "Saved".
      if (!isKept) throw new Error(untilClosed(`setup “${setupName}”`));
      return `Saved “${setupName}” with ${counted(setup.windows.length, 'window')}.`;
    });

  return (
    <>
      <p className="muted">
        {count > 0 ? `${counted(count, 'display window')} open.` : 'No display windows open.'} Arrange them on your
        monitors, then save the arrangement to reopen it in one click.
      </p>
      <div className="inline">
        <AddRow
          className="field-row"
          action="Save current setup"
          canAdd={setupName !== '' && count > 0 && !action.busy}
          onAdd={save}
        >
          <TextInput
            title="Setup name"
            placeholder="Setup name, e.g. Office – 3 screens"
            value={name}
            onChange={setName}
          />
        </AddRow>
        <ToolButton
          label="Close all display windows"
          onClick={count > 0 ? () => getDisplaySync()?.post({ t: 'close' }) : undefined}
        />
      </div>
    </>
  );
}

const countingMs = 700;
/**
 * Without a sync there are no peers to count, which gives 0 and keeps saving and closing disabled.
 */
const countDisplays = () => getDisplaySync()?.peers.size ?? 0;

function useDisplayCount(): number {
  // The function itself is passed, so React calls it for the first render and the count is right
  // before the first tick.
  const [count, setCount] = useState(countDisplays);
  useEffect(() => {
    // Windows that come or go show up at the next tick, about 700 ms later at worst. Setting an
    // unchanged number does not redraw the dialog.
    const counting = setInterval(() => setCount(countDisplays()), countingMs);
    return () => clearInterval(counting);
  }, []);
  return count;
}
