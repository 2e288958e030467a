import { aNumberFrom, aText, recordOf } from '../../../basics/shapes';
import { hasDesktopBridge } from '../../../platform/desktop';
import {
  type AccessTokens,
  type CachedToken,
  keptTokens,
  lastingToken,
  signInBlocked,
  signInCancelled,
  storedHostToken,
  tokenFromHost,
} from './access-tokens';

/** What is used of the object that Google's sign-in script puts on the page as `google.accounts`. */
export interface GoogleAccounts {
  oauth2: {
    initTokenClient: (settings: {
      client_id: string;
      scope: string;
      callback: (answer: { access_token?: string; expires_in?: number | string; error?: string }) => void;
      error_callback: (failure: { type: string }) => void;
    }) => { requestAccessToken: (request: { prompt: string }) => void };
  };
}

/** Tokens for Google Drive. The desktop client's secret is read at each sign-in, so a corrected one counts at once. */
export function googleSignIn(clientId: string, desktopSecret: () => string | null): AccessTokens {
  let askInPopup: ReturnType<typeof tokenClient> | undefined;
  const hostClient = () => ({ provider: 'gdrive' as const, clientId, clientSecret: desktopSecret() });

  const ask = async (isForced: boolean) => {
    if (!clientId)
      throw new Error('No Google client ID. Add it in Settings › Data & sign-in, where a page tells how to get one.');
    if (hasDesktopBridge()) return tokenFromHost('Google', hostClient(), isForced);
    askInPopup ??= tokenClient(await loadGoogleSignInScript(), clientId);
    const token = await askInPopup(isForced ? 'consent' : '');
    keepForSession({ ...token, clientId });
    return token;
  };
  return keptTokens(ask, sessionToken(clientId), () => storedHostToken(hostClient()));
}

const scope = 'https://www.googleapis.com/auth/drive openid email profile';

/** Google's token client has one pair of callbacks for all requests: the next may begin only when the last has ended. */
function tokenClient({ oauth2 }: GoogleAccounts, clientId: string): (prompt: string) => Promise<CachedToken> {
  let waiting: { resolve: (token: CachedToken) => void; reject: (error: Error) => void };
  const client = oauth2.initTokenClient({
    client_id: clientId,
    scope,
    callback: ({ access_token, expires_in, error }) => {
      if (access_token) waiting.resolve(lastingToken(access_token, expires_in));
      else waiting.reject(error ? new Error(`Google sign-in: ${error}`) : signInCancelled('Google'));
    },
    error_callback: ({ type }) =>
      waiting.reject(type === 'popup_failed_to_open' ? signInBlocked('Google') : signInCancelled('Google')),
  });
  return (prompt) =>
    new Promise((resolve, reject) => {
      waiting = { resolve, reject };
      client.requestAccessToken({ prompt });
    });
}

let scriptLoad: Promise<unknown> | undefined;

async function loadGoogleSignInScript(): Promise<GoogleAccounts> {
  if (!googleAccounts()) {
    scriptLoad ??= new Promise((onEnd) => {
      const script = document.createElement('script');
      Object.assign(script, {
        src: 'https://accounts.google.com/gsi/client',
        async: true,
        onload: onEnd,
        onerror: onEnd,
      });
      document.head.append(script);
    });
    await scriptLoad;
    // A page that was opened without a network must be able to save once the network is back.
    scriptLoad = undefined;
  }
  const accounts = googleAccounts();
  if (!accounts) throw new Error('Could not load Google sign-in. Check the internet connection.');
  return accounts;
}

function googleAccounts(): GoogleAccounts | undefined {
  return (globalThis as { google?: { accounts?: GoogleAccounts } }).google?.accounts;
}

const sessionKey = 'vantrel.gdrive.token';

type SessionToken = CachedToken & { clientId?: string };

const aSessionToken = recordOf<SessionToken>({ value: aText, until: aNumberFrom(0, Infinity), clientId: aText }, [
  'value',
  'until',
]);

/** The token from before a reload, unless it was given to another client. */
function sessionToken(clientId: string): CachedToken | undefined {
  try {
    const token = aSessionToken(JSON.parse(sessionStorage.getItem(sessionKey) ?? 'null'));
    return (token?.clientId ?? clientId) === clientId ? token : undefined;
  } catch {
    return undefined;
  }
}

function keepForSession(token: SessionToken): void {
  try {
    sessionStorage.setItem(sessionKey, JSON.stringify(token));
  } catch {
    // Storage may be switched off; the token then lasts as long as the page.
  }
}
