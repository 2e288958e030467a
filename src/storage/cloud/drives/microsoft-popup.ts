import {
  AuthError,
  type AuthenticationResult,
  BrowserAuthErrorCodes,
  PublicClientApplication,
} from '@azure/msal-browser';
import { messageOf } from '../../../basics/errors';
import { minuteMs } from '../../../basics/time';
import { type AskForToken, type AskSilently, signInBlocked, signInCancelled } from './access-tokens';

export interface MicrosoftPopup {
  ask: AskForToken;
  askSilently: AskSilently;
}

const scopes = ['Files.ReadWrite.All', 'User.Read'];

/** Microsoft's sign-in in a browser: silent where it can be, else in a window of its own. */
export async function microsoftPopup(clientId: string, redirectUri: string): Promise<MicrosoftPopup> {
  const application = new WatchfulApplication({
    auth: { clientId, authority: 'https://login.microsoftonline.com/common', redirectUri },
    cache: { cacheLocation: 'localStorage' },
    // The library's one minute is too short for a password and a second factor.
    system: { popupBridgeTimeout: 10 * minuteMs },
  });
  await application.initialize();
  const knownAccount = () => application.getActiveAccount() ?? application.getAllAccounts().at(0);
  // The silent way can take so long to fail that the browser then blocks the window. The next try goes straight to it.
  let needsUser = false;

  async function signIn(isForced: boolean): Promise<AuthenticationResult> {
    const account = knownAccount();
    // The library would still wait for a window that was closed, or that was open when the page was reloaded.
    const request = { scopes, overrideInteractionInProgress: true };
    if (isForced || !account) return application.loginPopup({ ...request, prompt: 'select_account' });
    if (!needsUser) {
      try {
        return await application.acquireTokenSilent({ scopes, account });
      } catch (error) {
        if (isNetworkFailure(error)) throw error;
        needsUser = true;
      }
    }
    return application.acquireTokenPopup({ ...request, account });
  }

  return {
    ask: async (isForced) => {
      const { account, accessToken, expiresOn } = await signIn(isForced).catch((error) => {
        throw asSentence(error);
      });
      application.setActiveAccount(account);
      needsUser = false;
      return { value: accessToken, until: expiresOn?.getTime() ?? 0 };
    },
    askSilently: async () => {
      const account = knownAccount();
      const answer = account && (await application.acquireTokenSilent({ scopes, account }));
      return answer && { value: answer.accessToken, until: answer.expiresOn?.getTime() ?? 0 };
    },
  };
}

/**
 * The library does not notice that its window was closed, and would wait until its time is up. It makes no promise
 * about the method that is overridden here: a browser test holds it.
 */
class WatchfulApplication extends PublicClientApplication {
  protected override waitForPopupResponse(...values: Parameters<PublicClientApplication['waitForPopupResponse']>) {
    const [request, popup] = values;
    let watch: ReturnType<typeof setInterval>;
    return new Promise<string>((resolve, reject) => {
      super.waitForPopupResponse(...values).then(resolve, reject);
      // A sign-in page may cut its window off from this one, which looks the same but leaves the focus there. And
      // an answer that was sent just before the window closed needs a moment to arrive.
      let looksGone = 0;
      watch = setInterval(() => {
        looksGone = popup.closed && document.hasFocus() ? looksGone + 1 : 0;
        if (looksGone > 4) reject(new AuthError(BrowserAuthErrorCodes.userCancelled, request.correlationId));
      }, 250);
    }).finally(() => clearInterval(watch));
  }
}

function asSentence(error: unknown): Error {
  if (isNetworkFailure(error)) return new Error('Cannot reach Microsoft sign-in. Check the internet connection.');
  if (!(error instanceof AuthError)) return new Error(`Microsoft sign-in: ${messageOf(error)}`);
  const { popupWindowError, emptyWindowError, userCancelled, timedOut } = BrowserAuthErrorCodes;
  if ([popupWindowError, emptyWindowError].includes(error.errorCode)) return signInBlocked('Microsoft');
  if ([userCancelled, timedOut].includes(error.errorCode)) return signInCancelled('Microsoft');
  return new Error(`Microsoft sign-in: ${error.message}`, { cause: error });
}

function isNetworkFailure(error: unknown): boolean {
  const { noNetworkConnectivity, postRequestFailed, getRequestFailed } = BrowserAuthErrorCodes;
  const codes = [noNetworkConnectivity, postRequestFailed, getRequestFailed, 'endpoints_resolution_error'];
  return error instanceof AuthError && codes.includes(error.errorCode);
}
