import { hasDesktopBridge } from '../platform/desktop';
import type { CloudClient, CloudProvider } from '../storage/cloud/cloud-client';
import { googleDriveClient } from '../storage/cloud/drives/google-drive-client';
import { googleSignIn } from '../storage/cloud/drives/google-sign-in';
import { microsoftSignIn } from '../storage/cloud/drives/microsoft-sign-in';
import { oneDriveClient } from '../storage/cloud/drives/onedrive-client';
import type { AppConfig } from './app-config';

/** What the application is known by at Google and Microsoft. */
export type ClientIds = Pick<
  AppConfig,
  'googleClientId' | 'googleDesktopClientId' | 'googleDesktopClientSecret' | 'msClientId'
>;

const clients = new Map<string, CloudClient>();
const desktopSecrets = new Map<string, string | null>();

/** The client of a provider for the client id in force. It lasts as long as the page, and so does its sign-in. */
export function cloudClient(provider: CloudProvider, config: ClientIds): CloudClient {
  const clientId = provider === 'gdrive' ? effectiveGoogleClientId(config) : effectiveMicrosoftClientId(config);
  const key = `${provider}|${clientId}`;
  desktopSecrets.set(key, effectiveGoogleDesktopSecret(config));
  const client =
    clients.get(key) ??
    (provider === 'gdrive'
      ? googleDriveClient(googleSignIn(clientId, () => desktopSecrets.get(key) ?? null))
      : oneDriveClient(microsoftSignIn(clientId)));
  clients.set(key, client);
  return client;
}

// Behind each setting stands a default that a company can build in; see docs/CLOUD_STORAGE.md.

/** Google wants a client of another type inside the desktop host than in a browser. */
export function effectiveGoogleClientId(config: ClientIds): string {
  return hasDesktopBridge()
    ? config.googleDesktopClientId || import.meta.env.VITE_GOOGLE_DESKTOP_CLIENT_ID || ''
    : config.googleClientId || import.meta.env.VITE_GOOGLE_CLIENT_ID || '';
}

/** Null outside the desktop host, where no secret is used. */
export function effectiveGoogleDesktopSecret(config: ClientIds): string | null {
  if (!hasDesktopBridge()) return null;
  return config.googleDesktopClientSecret || import.meta.env.VITE_GOOGLE_DESKTOP_CLIENT_SECRET || null;
}

export function effectiveMicrosoftClientId(config: ClientIds): string {
  return config.msClientId || import.meta.env.VITE_MS_CLIENT_ID || '';
}
