import { aFlag, aNumberFrom, aText, oneOf, orNull, recordOf, recordOver } from '../basics/shapes';
import { aSignedInUser, type SignedInUser } from '../interchange/team/accounts';
import { contrastTheme } from '../platform/contrast-theme';
import { readStored, writeStored } from '../platform/local-storage';
import type { CloudFolderEntry, CloudProvider } from '../storage/cloud/cloud-client';

export type LayoutMode = 'p6' | 'msp' | '4d';

/** The user's settings for this browser. */
export interface AppConfig {
  /** The setup wizard has been finished. */
  configured: boolean;
  mode: LayoutMode;
  /** Where projects are kept; "local" is the desktop host's database inside it, and the browser's elsewhere. */
  storage: 'local' | 'server' | CloudProvider;
  serverUrl: string;
  token: string | null;
  /** The user of the server, or the account of the cloud folder. */
  user: SignedInUser | null;
  /** The server can print reports as PDF. */
  serverPdf: boolean;
  /** The id of a house font. */
  font: string;
  fontSize: number;
  /** "mode" follows the layout: dark in the 4D layout, light in the others. */
  theme: 'mode' | 'light' | 'dark';
  density: 'compact' | 'comfortable';
  cloudFolder?: CloudFolderEntry | null;
  googleClientId?: string | undefined;
  googleDesktopClientId?: string | undefined;
  googleDesktopClientSecret?: string | undefined;
  msClientId?: string | undefined;
}

export const defaultAppConfig: AppConfig = {
  configured: false,
  mode: '4d',
  storage: 'local',
  serverUrl: '',
  token: null,
  user: null,
  serverPdf: true,
  font: 'vantrel',
  fontSize: 13,
  theme: 'mode',
  density: 'compact',
};

/** What the browser keeps the configuration under. */
export const configKey = 'vantrel.config.v1';

const aConfig = recordOver(defaultAppConfig, {
  configured: aFlag,
  mode: oneOf(['p6', 'msp', '4d']),
  storage: oneOf(['local', 'server', 'gdrive', 'onedrive']),
  serverUrl: aText,
  token: orNull(aText),
  user: orNull(aSignedInUser),
  serverPdf: aFlag,
  font: aText,
  fontSize: aNumberFrom(8, 32),
  theme: oneOf(['mode', 'light', 'dark']),
  density: oneOf(['compact', 'comfortable']),
  cloudFolder: orNull(recordOf<CloudFolderEntry>({ id: aText, name: aText }, ['id', 'name'])),
  googleClientId: aText,
  googleDesktopClientId: aText,
  googleDesktopClientSecret: aText,
  msClientId: aText,
});

/** The configuration that the browser keeps; what is missing or unreadable takes its default. */
export function loadAppConfig(): AppConfig {
  return aConfig(readStored(configKey, null)) ?? defaultAppConfig;
}

export function saveAppConfig(config: AppConfig): void {
  writeStored(configKey, config);
}

/** The cloud folder that keeps the projects; null also when a drive is named without a folder. */
export function folderInUse({ storage, cloudFolder }: AppConfig): [CloudProvider, CloudFolderEntry] | null {
  return (storage === 'gdrive' || storage === 'onedrive') && cloudFolder ? [storage, cloudFolder] : null;
}

/** The colour theme in force. A contrast theme of the system has its own ground, on which colours have to be seen. */
export function effectiveTheme({ theme, mode }: AppConfig): 'light' | 'dark' {
  const forced = contrastTheme();
  if (forced) return forced;
  if (theme !== 'mode') return theme;
  return mode === '4d' ? 'dark' : 'light';
}
