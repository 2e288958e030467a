import { Suspense } from 'react';
import { GuardedPart } from '../panes/guarded-part';
import { configStore } from '../state/config-store';
import { overlayStore, type SettingsTab } from '../state/overlay-store';
import { latePart } from '../ui/late-part';

const SettingsDialog = latePart(async () => (await import('../enterprise/settings/settings-dialog')).SettingsDialog);
const SetupWizard = latePart(async () => (await import('../enterprise/settings/wizard/setup-wizard')).SetupWizard);

/** Draws the settings while they are open, and the setup wizard until it has been finished. */
export function SettingsHost() {
  const tab = overlayStore.useValue((overlays) => overlays.settingsTab);
  const isConfigured = configStore.useValue(({ config }) => config.configured);
  const open = (settingsTab: SettingsTab | null) => overlayStore.setState({ settingsTab });
  return (
    <>
      {tab && (
        <GuardedPart onClose={() => open(null)}>
          <Suspense>
            <SettingsDialog initialTab={tab} onClose={() => open(null)} />
          </Suspense>
        </GuardedPart>
      )}
      {/* Not within a Suspense: the window behind it must not be seen before it. */}
      <GuardedPart>{!isConfigured && <SetupWizard onDone={open} />}</GuardedPart>
    </>
  );
}
