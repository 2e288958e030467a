import { minuteMs } from '../../../basics/time';
import { type DesktopBridge, desktopBridge, hostFailure } from '../../../platform/desktop';

/** One user's access tokens to one provider. */
export interface AccessTokens {
  /** Asks the user, also when a token is at hand. */
  signIn: () => Promise<void>;
  /** Takes up an earlier sign-in without any window, and tells whether it could. */
  resume: () => Promise<boolean>;
  getToken: () => Promise<string>;
  /** Forgets a token that the provider has refused. A newer one stays. */
  drop: (value: string) => void;
}

export interface CachedToken {
  value: string;
  /** When it expires. */
  until: number;
}

/** Gets a new token. When forced, it asks the user even where it could do without. */
export type AskForToken = (isForced: boolean) => Promise<CachedToken>;

/** Gets a token only where that takes nothing of the user. */
export type AskSilently = () => Promise<CachedToken | undefined>;

/**
 * Keeps a token while it is fresh. All who need a new one at the same time wait for one request, for there can be
 * only one sign-in window.
 */
export function keptTokens(ask: AskForToken, first?: CachedToken, askSilently?: AskSilently): AccessTokens {
  let cachedToken = isFresh(first) ? first : undefined;
  let pending: Promise<string> | undefined;

  const renew = (isForced: boolean) => {
    pending ??= ask(isForced)
      .then((token) => {
        cachedToken = token;
        return token.value;
      })
      .finally(() => {
        pending = undefined;
      });
    return pending;
  };

  return {
    signIn: async () => void (await renew(true)),
    resume: async () => {
      const token = isFresh(cachedToken) ? undefined : await askSilently?.().catch(() => undefined);
      // A sign-in that has ended meanwhile may be that of another account.
      if (!isFresh(cachedToken)) cachedToken = token;
      return isFresh(cachedToken);
    },
    getToken: async () => (isFresh(cachedToken) ? cachedToken.value : renew(false)),
    drop: (value) => {
      if (cachedToken?.value === value) cachedToken = undefined;
    },
  };
}

type HostClient = Parameters<NonNullable<DesktopBridge['oauth']>>[1];

/** The token that the desktop host has stored, or else one from a sign-in in the system's browser. */
export async function tokenFromHost(company: Company, client: HostClient, isForced: boolean): Promise<CachedToken> {
  const oauth = (command: 'token' | 'signIn') =>
    desktopBridge()
      ?.oauth?.(command, client)
      .catch((error) => Promise.reject(hostFailure(error)));
  const stored = isForced ? null : await oauth('token');
  const answer = stored?.access_token ? stored : await oauth('signIn');
  if (!answer?.access_token) throw signInCancelled(company);
  return lastingToken(answer.access_token, answer.expires_in);
}

/** The token that the desktop host has stored; none outside the host. */
export async function storedHostToken(client: HostClient): Promise<CachedToken | undefined> {
  const answer = await desktopBridge()?.oauth?.('token', client);
  return answer?.access_token ? lastingToken(answer.access_token, answer.expires_in) : undefined;
}

/** A token that has just been given out for so many seconds. */
export function lastingToken(value: string, seconds: number | string | undefined): CachedToken {
  return { value, until: Date.now() + (Number(seconds) || 3600) * 1000 };
}

type Company = 'Google' | 'Microsoft';

export function signInCancelled(company: Company): Error {
  return new Error(`${company} sign-in was cancelled.`);
}

/** Browsers open a window only just after a click or a key press, so the next try has a good chance. */
export function signInBlocked(company: Company): Error {
  return new Error(
    `The browser blocked the ${company} sign-in window. Try again, and allow pop-ups for this site if it is blocked again.`,
  );
}

function isFresh(token: CachedToken | undefined): token is CachedToken {
  return token !== undefined && token.until - Date.now() > minuteMs;
}
