import { lazy, StrictMode, Suspense } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/theme.css';
import '../ui/forced-colors.css';
import '../ui/controls/controls.css';
import { SignInGate } from '../enterprise/sign-in/sign-in-gate';
import { displayRouteFromHash } from '../platform/address';
import { registerOfflineCache } from '../platform/offline/register';
import { configStore } from '../state/config-store';
import { applyAppearance } from './appearance';
import { limitBrowserMenu } from './browser-menu';
import { MainWindowRoot } from './main-window-root';

const DisplayWindowApp = lazy(async () => ({
  default: (await import('./displays/display-window-app')).DisplayWindowApp,
}));

// The sign-in page stands before the shell, and has the chosen theme and font too.
applyAppearance(configStore.getState().config);
const display = displayRouteFromHash();
createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <SignInGate>
      <Suspense>{display ? <DisplayWindowApp {...display} /> : <MainWindowRoot />}</Suspense>
    </SignInGate>
  </StrictMode>,
);
limitBrowserMenu();
registerOfflineCache();
