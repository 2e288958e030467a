import { readSettings, readStored, writeStored } from '../platform/local-storage';
import { createStore } from '../ui/create-store';

export type LayoutMode = 'p6' | 'msp' | '4d';

/** The user's settings for this browser. */
export interface AppConfig {
  mode: LayoutMode;
  /** The id of a house font. */
  font: string;
  fontSize: number;
  /** "mode" follows the layout: dark in the 4D layout, light in the others. */
  theme: 'mode' | 'light' | 'dark';
  density: 'compact' | 'comfortable';
}

export const defaultAppConfig: AppConfig = {
  mode: '4d',
  font: 'vantrel',
  fontSize: 13,
  theme: 'mode',
  density: 'compact',
};

const configKey = 'vantrel.config.v1';

function loadAppConfig(): AppConfig {
  const config = readSettings(configKey, defaultAppConfig);
  return ['p6', 'msp', '4d'].includes(config.mode) ? config : { ...config, mode: defaultAppConfig.mode };
}

export const configStore = createStore<{ config: AppConfig; update: (change: Partial<AppConfig>) => void }>(
  (set, get) => ({
    config: loadAppConfig(),
    update: (change) => {
      const config = { ...get().config, ...change };
      writeStored(configKey, { ...readStored<object>(configKey, {}), ...config });
      set({ config });
    },
  }),
);

/** The layout that the main window draws: a mode that has no screen of its own shows the 4D layout. */
export function shownLayout({ mode }: AppConfig): LayoutMode {
  return mode === 'p6' ? mode : '4d';
}

/** The colour theme in force. */
export function effectiveTheme({ theme, mode }: AppConfig): 'light' | 'dark' {
  if (theme !== 'mode') return theme;
  return mode === '4d' ? 'dark' : 'light';
}
