/*
 * Shows the fields of the page setup and passes each change to savePageSetup at once, without an
 * OK.
 */
import { useState } from 'react';
import { loadPageSetup, type PageSetup, savePageSetup } from '../../panes/printing/page-setup';
import { PageSetupFields } from '../../panes/printing/page-setup-fields';
import { FieldGroup } from '../../ui/controls/choices';

/** The page setup, which is kept as it is changed. */
export function PrintSettings() {
  // The function itself is passed, so the setup is loaded only on mounting.
  const [setup, setSetup] = useState(loadPageSetup);
  const change = (changed: PageSetup) => {
    savePageSetup(changed);
    setSetup(changed);
  };
  return (
    <FieldGroup label="Settings">
      <PageSetupFields setup={setup} onChange={change} />
    </FieldGroup>
  );
}
