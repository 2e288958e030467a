import { isDisplayWindow } from '../platform/address';
import { onContrastTheme } from '../platform/contrast-theme';
import { hasDesktopBridge } from '../platform/desktop';
import { onStoredElsewhere } from '../platform/local-storage';
import type { StorageBackend } from '../storage/backend';
import { browserBackend } from '../storage/browser-backend';
import { cloudFolderBackend } from '../storage/cloud/folder-backend';
import { desktopBackend } from '../storage/desktop-backend';
import { serverBackend } from '../storage/server-backend';
import { createStore } from '../ui/create-store';
import { type AppConfig, configKey, folderInUse, type LayoutMode, loadAppConfig, saveAppConfig } from './app-config';
import { cloudClient } from './cloud-clients';

interface ConfigStore {
  config: AppConfig;
  /** The place where projects are kept. It stays the same object until the place or the user is another. */
  backend: StorageBackend;
  update: (change: Partial<AppConfig>) => void;
  /** Goes back to the local place. */
  signOut: () => void;
}

export const configStore = createStore<ConfigStore>((set, get) => {
  const show = (change: Partial<AppConfig>, renewsBackend: boolean) => {
    const config = { ...get().config, ...change };
    const isSame = !renewsBackend && backendIdentity(config) === backendIdentity(get().config);
    set({ config, backend: isSame ? get().backend : chooseBackend(config) });
  };
  const apply: typeof show = (change, renewsBackend) => {
    // Laid over what is stored now: a new theme in one tab must not undo a sign-out in another.
    saveAppConfig({ ...loadAppConfig(), ...change });
    show(change, renewsBackend);
  };
  onStoredElsewhere(configKey, () => {
    const stored = configOfWindow();
    const { theme, density, font, fontSize } = stored;
    // A main window keeps its layout and its place; a display window goes where its main window goes.
    show(isDisplayWindow() ? stored : { theme, density, font, fontSize }, false);
  });
  onContrastTheme(() => show({}, false));
  const config = configOfWindow();
  return {
    config,
    backend: chooseBackend(config),
    update: (change) => apply(change, false),
    signOut: () => apply({ token: null, user: null, storage: 'local' }, true),
  };
});

/** The stored configuration. A display window is a part of the P6 layout, whatever the main window shows. */
function configOfWindow(): AppConfig {
  const config = loadAppConfig();
  return isDisplayWindow() ? { ...config, mode: 'p6' } : config;
}

/** The layout that this window draws. */
export function useShownLayout(): LayoutMode {
  return configStore.useValue(({ config }) => config.mode);
}

/** The place that a configuration names. A choice that lacks its folder, address or sign-in works as the local one. */
function chooseBackend(config: AppConfig): StorageBackend {
  const { storage, serverUrl, token, user, serverPdf } = config;
  const [provider, folder] = folderInUse(config) ?? [];
  if (provider && folder) return cloudFolderBackend(cloudClient(provider, config), folder, user);
  if (storage === 'server' && serverUrl && token) return serverBackend(serverUrl, token, user, serverPdf);
  return localBackend();
}

/** The desktop host's database inside it, and the browser's elsewhere. */
export function localBackend(): StorageBackend {
  return hasDesktopBridge() ? desktopBackend() : browserBackend();
}

function backendIdentity({
  storage,
  serverUrl,
  token,
  user,
  cloudFolder,
  googleClientId,
  msClientId,
}: AppConfig): string {
  return JSON.stringify([
    storage,
    serverUrl,
    token,
    user?.email,
    user?.role,
    cloudFolder?.id,
    googleClientId,
    msClientId,
  ]);
}
