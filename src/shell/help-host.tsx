import { Suspense } from 'react';
import { mayLeaveProject } from '../commands/files/replace-project';
import { loadSample } from '../commands/files/samples';
import { GuardedPart } from '../panes/guarded-part';
import { overlayStore } from '../state/overlay-store';
import { closeP6Dialog } from '../state/p6-ui-store';
import { useWindowEvent } from '../state/window-events';
import { latePart } from '../ui/late-part';

const GettingStartedDialog = latePart(async () => (await import('./getting-started-dialog')).GettingStartedDialog);

/** Draws the help while it is open, and opens it for every Help button, whatever its topic. */
export function HelpHost() {
  const isHelpOpen = overlayStore.useValue((overlays) => overlays.isHelpOpen);
  useWindowEvent('vantrel:help', () => overlayStore.setState({ isHelpOpen: true }));
  const close = () => overlayStore.setState({ isHelpOpen: false });
  const openDemo = async () => {
    close();
    if (!(await mayLeaveProject('Open the sample'))) return;
    // What a dialog under the help holds was meant for the project that goes.
    closeP6Dialog();
    loadSample('gis');
  };
  return (
    isHelpOpen && (
      <GuardedPart onClose={close}>
        <Suspense>
          <GettingStartedDialog onClose={close} onDemo={openDemo} />
        </Suspense>
      </GuardedPart>
    )
  );
}
