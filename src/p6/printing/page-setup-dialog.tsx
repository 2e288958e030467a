/*
 * Edits the page setup as a draft and saves it on OK or Print. The draft lives in the component's
 * state, so leaving the dialog in another way keeps the setup saved before.
 */
import { useState } from 'react';
import { runCommand } from '../../commands/command';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { loadPageSetup, savePageSetup } from '../../panes/printing/page-setup';
import { PageSetupFields } from '../../panes/printing/page-setup-fields';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { printLayout } from './print-layout';

/** Sets paper, header and footer of what is printed. */
export function PageSetupDialog() {
  // The function itself is passed, not its result, so the saved setup is read only when the dialog
  // opens.
  const [setup, setSetup] = useState(loadPageSetup);
  const keep = () => {
    savePageSetup(setup);
    closeP6Dialog();
  };
  const keepAndPrint = () => {
    // Must come first: the print command is not given the setup, so it has to be saved by then,
    // and the dialog closed.
    keep();
    void runCommand(printLayout);
  };
  return (
    <P6DialogFrame
      title="Page Setup"
      foot={
        <>
          <SideButton label="Print…" onClick={keepAndPrint} />
          <SideGap />
          <SideAnswers label="OK" onClick={keep} />
        </>
      }
    >
      <PageSetupFields setup={setup} onChange={setSetup} />
      <p className="muted">
        Use {'{project}'}, {'{datadate}'} and {'{page}'} in the header and footer. Print takes the window that is shown;
        choose “Save as PDF” in the print dialog for a PDF.
      </p>
    </P6DialogFrame>
  );
}
