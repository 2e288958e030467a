import { openDisplays } from '../commands/displays';
import { CommandButton } from './command-button';
import './displays-button.css';

/** Opens the Displays dialog from the top bar of a layout. There is none where there are no displays. */
export function DisplaysButton() {
  return (
    openDisplays && (
      <div className="displays-button">
        <CommandButton command={openDisplays} title="Displays: open views in their own windows, one per monitor">
          Displays
        </CommandButton>
      </div>
    )
  );
}
