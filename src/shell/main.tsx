/*
 * Starts the page: it applies the stored appearance, then draws either a display window or the
 * main window behind the sign-in gate. The address decides which, and is read once, so a window
 * keeps its kind until it is loaded again.
 */
import { StrictMode, Suspense } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/theme.css';
import '../ui/forced-colors.css';
import '../ui/controls/controls.css';
import { SignInGate } from '../enterprise/sign-in/sign-in-gate';
import { GuardedPart } from '../panes/guarded-part';
import { displayRouteFromHash } from '../platform/address';
import { explainMissingFiles } from '../platform/missing-files';
import { registerOfflineCache } from '../platform/offline/register';
import { configStore } from '../state/config-store';
import { latePart } from '../ui/late-part';
import { applyAppearance } from './appearance';
import { limitBrowserMenu } from './browser-menu';
import { MainWindowRoot } from './main-window-root';

/**
 * Imported on demand, so that a main window need not wait for it; the `Suspense` below covers the
 * loading.
 */
const DisplayWindowApp = latePart(async () => (await import('./displays/display-window-app')).DisplayWindowApp);

explainMissingFiles();
// The sign-in page stands before the shell, and has the chosen theme and font too.
applyAppearance(configStore.getState().config);
const display = displayRouteFromHash();
createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <SignInGate>
      <Suspense>
        {display ? (
          <GuardedPart>
            <DisplayWindowApp {...display} />
          </GuardedPart>
        ) : (
          <MainWindowRoot />
        )}
      </Suspense>
    </SignInGate>
  </StrictMode>,
);
limitBrowserMenu();
registerOfflineCache();
