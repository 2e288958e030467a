import type { GoogleAccounts } from '../../src/storage/cloud/drives/google-sign-in';

/** How a sign-in window ends. */
export type SignInOutcome = { token: string } | { error: string } | 'popup_closed' | 'popup_failed_to_open';

/** Google's token client without its window. Like the real one, it answers only the latest of several requests. */
export function googleAccounts(outcomeOf: (prompt: string) => SignInOutcome): GoogleAccounts {
  return {
    oauth2: {
      initTokenClient: ({ scope, callback, error_callback }) => {
        const mayUseDrive = scope.split(' ').includes('https://www.googleapis.com/auth/drive');
        let answering: ReturnType<typeof setTimeout> | undefined;
        return {
          requestAccessToken: ({ prompt }) => {
            const outcome = mayUseDrive ? outcomeOf(prompt) : { error: 'invalid_scope' };
            clearTimeout(answering);
            answering = setTimeout(() => {
              if (typeof outcome === 'string') error_callback({ type: outcome });
              else callback('token' in outcome ? { access_token: outcome.token, expires_in: '3599' } : outcome);
            });
          },
        };
      },
    },
  };
}
