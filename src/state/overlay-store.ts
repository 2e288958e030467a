import { createStore } from '../ui/create-store';

export type SettingsTab = 'interface' | 'data' | 'p6' | 'email' | 'users' | 'security' | 'aisoc';

interface Overlays {
  isHelpOpen: boolean;
  /** The tab at which the settings were opened; null while they are closed. */
  settingsTab: SettingsTab | null;
  isProjectListOpen: boolean;
}

/** The dialogs that belong to no layout, and stay open when it is switched. */
export const overlayStore = createStore<Overlays>(() => ({
  isHelpOpen: false,
  settingsTab: null,
  isProjectListOpen: false,
}));
