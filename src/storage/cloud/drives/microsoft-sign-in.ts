import { hasDesktopBridge } from '../../../platform/desktop';
import { type AccessTokens, keptTokens, storedHostToken, tokenFromHost } from './access-tokens';
import type { MicrosoftPopup } from './microsoft-popup';

/** Tokens for OneDrive. They are renewed without the user, so one who has signed in stays so when they expire. */
export function microsoftSignIn(clientId: string): AccessTokens {
  let popup: MicrosoftPopup | undefined;

  const ask = async (isForced: boolean) => {
    if (!clientId) {
      throw new Error(
        'No Microsoft application (client) ID. Add it in Settings › Data & sign-in, where a page tells how to get one.',
      );
    }
    if (hasDesktopBridge()) {
      return tokenFromHost('Microsoft', { provider: 'onedrive', clientId }, isForced);
    }
    popup ??= await startPopup(clientId);
    return popup.ask(isForced);
  };
  const askSilently = async () => {
    if (hasDesktopBridge()) return storedHostToken({ provider: 'onedrive', clientId });
    popup ??= await startPopup(clientId);
    return popup.askSilently();
  };
  return keptTokens(ask, undefined, askSilently);
}

/** The page on which Microsoft's sign-in window lands; it has to be registered with the application id. */
export function authRedirectUrl(): string {
  return new URL('auth.html', location.href).href;
}

async function startPopup(clientId: string): Promise<MicrosoftPopup> {
  const { microsoftPopup } = await import('./microsoft-popup');
  return microsoftPopup(clientId, authRedirectUrl());
}
