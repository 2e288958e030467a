/*
 * Draws the top bar: quick commands on the left, the project's code with the product name in the
 * middle, and switches for the window on the right. Everything shown follows the stores, so
 * opening a project or changing the view updates the bar without props. The quick commands form
 * one toolbar for the keyboard, with focusSheet given as its way back to the view.
 */
import { Calculator } from 'lucide-react';
import { saveProject } from '../../commands/files/stored-projects';
import { redo, undo } from '../../commands/history';
import { schedule } from '../../commands/run-schedule';
import { CommandIcon } from '../../panes/command-icon';
import { DisplaysButton } from '../../panes/displays-button';
import { LayoutSwitch } from '../../panes/layout-switch';
import { ThemeToggle } from '../../panes/theme-toggle';
import { TrainingButton } from '../../panes/training-button';
import { configStore } from '../../state/config-store';
import { mspUiStore } from '../../state/msp-ui-store';
import { showsSheet } from '../../state/msp-views';
import { projectStore } from '../../state/project-store';
import { mayOnlyRead } from '../../storage/administration';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import { focusSheet } from './focus-sheet';

/**
 * A copy of the schedule command with another icon; its rules and what it runs stay the same.
 */
const calculate = { ...schedule, icon: Calculator };

export function TitleBar() {
  // Undefined while no schedule is loaded; the heading then has no tooltip and shows the product
  // name alone.
  const code = projectStore.useValue((state) => state.schedule?.projectCode);
  const isOnSheet = mspUiStore.useValue(showsSheet);
  // The leading space belongs to the text, since it is joined straight to the code. It is shown
  // only together with a code.
  const access = configStore.useValue(({ backend }) => (mayOnlyRead(backend) ? ' [Read only]' : ''));
  // The dash is needed only after a code: with "P1" and read access, the heading runs "P1 [Read
  // only]", then the dash and the product name.
  const product = code === undefined ? 'Vantrel 4D' : '  -  Vantrel 4D';
  return (
    <header className="msp-titlebar">
      {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: the role comes with the keys */}
      <div aria-label="Quick access" {...useToolbarKeys<HTMLDivElement>('horizontal', focusSheet)}>
        <CommandIcon command={saveProject} title="Save (Ctrl+S)" />
        <CommandIcon command={undo} title="Undo (Ctrl+Z)" />
        <CommandIcon command={redo} title="Redo (Ctrl+Y)" />
        <CommandIcon command={calculate} title="Calculate project (F9)" />
      </div>
      <h1 title={code && `${code}${access}${product}`}>
        <span>{code}</span>
        {code !== undefined && access}
        <span>{product}</span>
      </h1>
      <div>
        {isOnSheet && <span className="msp-context">Gantt Chart Tools</span>}
        <LayoutSwitch />
        <DisplaysButton />
        <TrainingButton className="tb cl-train" />
        <ThemeToggle />
      </div>
    </header>
  );
}
