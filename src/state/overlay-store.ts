import { createStore } from '../ui/create-store';

export type SettingsTab = 'interface' | 'data' | 'p6' | 'email' | 'users' | 'security' | 'aisoc';

export type ProjectListTab = 'database' | 'p6';

interface Overlays {
  isHelpOpen: boolean;
  /** The tab at which the settings were opened; null while they are closed. */
  settingsTab: SettingsTab | null;
  /** The tab at which the project list was opened; null while it is closed. */
  projectListTab: ProjectListTab | null;
}

/** The dialogs that belong to no layout, and stay open when it is switched. */
export const overlayStore = createStore<Overlays>(() => ({
  isHelpOpen: false,
  settingsTab: null,
  projectListTab: null,
}));
