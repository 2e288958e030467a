import type { BrowserContext } from '@playwright/test';
import { escapeHtml } from '../src/basics/texts';
import { accounts, tokenFor } from '../stand-ins/drives/drive';

interface MicrosoftAuthority {
  /** Nobody gets a token any more without signing in again. */
  endSessions: () => void;
}

/**
 * Answers in the place of Microsoft's sign-in host, with a page on which Ben can sign in. Its access tokens expire at
 * once, so every use of the drive needs the sign-in library.
 */
export async function fakeMicrosoftAuthority(context: BrowserContext): Promise<MicrosoftAuthority> {
  let session = 1;
  await context.route('https://login.microsoftonline.com/**', (route) => {
    const { pathname, searchParams } = new URL(route.request().url());
    if (pathname === '/common/oauth2/v2.0/authorize') {
      return route.fulfill({ contentType: 'text/html', body: signInPage(searchParams) });
    }
    if (pathname !== '/common/oauth2/v2.0/token') return route.abort();

    const form = new URLSearchParams(route.request().postData() ?? '');
    const headers = { 'Access-Control-Allow-Origin': '*' };
    const isValid = form.has('code') || form.get('refresh_token') === `session-${session}`;
    if (isValid) return route.fulfill({ headers, json: tokensFor(form, session) });
    return route.fulfill({ headers, status: 400, json: { error: 'invalid_grant' } });
  });
  return { endSessions: () => void session++ };
}

function signInPage(query: URLSearchParams): string {
  const back = (answer: Record<string, string>) =>
    escapeHtml(`${query.get('redirect_uri')}#${new URLSearchParams({ ...answer, state: query.get('state')! })}`);
  if (query.get('prompt') === 'none') {
    return `<meta http-equiv="refresh" content="0; url=${back({ error: 'login_required' })}">`;
  }
  // The code carries the nonce that the identity token has to repeat.
  return `<a href="${back({ code: query.get('nonce')! })}">${accounts.ben.email}</a>`;
}

function tokensFor(form: URLSearchParams, session: number): object {
  const encoded = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');
  const identity = {
    aud: form.get('client_id'),
    oid: 'ben',
    tid: 'site',
    preferred_username: accounts.ben.email,
    nonce: form.get('code') ?? undefined,
  };
  return {
    token_type: 'Bearer',
    scope: form.get('scope'),
    expires_in: 1,
    access_token: form.get('scope')?.includes('Files.ReadWrite.All') ? tokenFor('onedrive', 'ben') : 'without-files',
    refresh_token: `session-${session}`,
    id_token: `${encoded({ alg: 'none' })}.${encoded(identity)}.unsigned`,
    client_info: encoded({ uid: 'ben', utid: 'site' }),
  };
}
