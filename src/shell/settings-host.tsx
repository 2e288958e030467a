import { lazy, Suspense } from 'react';
import { configStore } from '../state/config-store';
import { overlayStore, type SettingsTab } from '../state/overlay-store';
import { ErrorBoundary } from '../ui/error-boundary';

const SettingsDialog = lazy(async () => ({
  default: (await import('../enterprise/settings/settings-dialog')).SettingsDialog,
}));
const SetupWizard = lazy(async () => ({
  default: (await import('../enterprise/settings/wizard/setup-wizard')).SetupWizard,
}));

/** Draws the settings while they are open, and the setup wizard until it has been finished. */
export function SettingsHost() {
  const tab = overlayStore.useValue((overlays) => overlays.settingsTab);
  const isConfigured = configStore.useValue(({ config }) => config.configured);
  const open = (settingsTab: SettingsTab | null) => overlayStore.setState({ settingsTab });
  return (
    <ErrorBoundary>
      <Suspense>{tab && <SettingsDialog initialTab={tab} onClose={() => open(null)} />}</Suspense>
      {/* Not within the Suspense: the window behind it must not be seen before it. */}
      {!isConfigured && <SetupWizard onDone={open} />}
    </ErrorBoundary>
  );
}
