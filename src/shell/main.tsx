import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/theme.css';
import '../ui/controls/controls.css';
import { SignInGate } from '../enterprise/sign-in/sign-in-gate';
import { registerOfflineCache } from '../platform/offline/register';
import { configStore } from '../state/config-store';
import { applyAppearance } from './appearance';
import { MainWindowRoot } from './main-window-root';

// The sign-in page stands before the shell, and has the chosen theme and font too.
applyAppearance(configStore.getState().config);
createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <SignInGate>
      <MainWindowRoot />
    </SignInGate>
  </StrictMode>,
);
registerOfflineCache();
