import { useState } from 'react';
import { runCommand } from '../../commands/command';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { loadPageSetup, type PageSetup, paperSizes, savePageSetup } from '../../panes/printing/page-setup';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { type Choice, Select } from '../../ui/controls/choices';
import { Field, TextInput } from '../../ui/controls/fields';
import { printLayout } from './print-layout';

const orientations: readonly Choice<PageSetup['orientation']>[] = [
  ['landscape', 'Landscape'],
  ['portrait', 'Portrait'],
];
const sizes = paperSizes.map((size) => [size, size] as const);

/** Sets paper, header and footer of printed layouts. */
export function PageSetupDialog() {
  const [setup, setSetup] = useState(loadPageSetup);
  const change = (patch: Partial<PageSetup>) => setSetup({ ...setup, ...patch });
  const keep = () => {
    savePageSetup(setup);
    closeP6Dialog();
  };
  const keepAndPrint = () => {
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
          <SideButton label="OK" primary onClick={keep} />
          <SideButton label="Cancel" onClick={closeP6Dialog} />
        </>
      }
    >
      <div className="halves">
        <Field label="Orientation">
          <Select
            value={setup.orientation}
            options={orientations}
            onChange={(orientation) => change({ orientation })}
          />
        </Field>
        <Field label="Paper size">
          <Select value={setup.size} options={sizes} onChange={(size) => change({ size })} />
        </Field>
      </div>
      <Field label="Header">
        <TextInput value={setup.header} onChange={(header) => change({ header })} />
      </Field>
      <Field label="Footer">
        <TextInput value={setup.footer} onChange={(footer) => change({ footer })} />
      </Field>
      <p className="muted">
        Use {'{project}'}, {'{datadate}'} and {'{page}'} in the header and footer. Printing uses the current layout;
        choose “Save as PDF” in the print dialog for a PDF.
      </p>
    </P6DialogFrame>
  );
}
