import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { googleAccounts, type SignInOutcome } from '../../stand-ins/drives/google-accounts';
import { minuteMs } from '../basics/time';
import type { DesktopBridge } from '../platform/desktop';

/** The module as a page has it that was just loaded. */
function loadPage() {
  // Without the reset, the import would hand back the module already evaluated, with the clients
  // and secrets of earlier tests in its maps.
  vi.resetModules();
  return import('./cloud-clients');
}

beforeEach(() => {
  const session = new Map<string, string>();
  // The methods are bound because those of a Map throw when they are called on another object.
  vi.stubGlobal('sessionStorage', { getItem: session.get.bind(session), setItem: session.set.bind(session) });
  // Both providers tell the token that they were sent as the user's name.
  vi.stubGlobal('fetch', async (_address: string, { headers }: RequestInit) => {
    const displayName = new Headers(headers).get('Authorization')?.replace('Bearer ', '');
    return Response.json({ displayName, user: { displayName } });
  });
  // Only the date is faked, so it stands still until a test moves it, while real timers and
  // promises go on.
  vi.useFakeTimers({ toFake: ['Date'] });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

/**
 * Counts from the faked present, so calls add up: 58 minutes and then 1 make 59.
 */
const pass = (minutes: number) => vi.setSystemTime(Date.now() + minutes * minuteMs);

/** Google's sign-in windows end in these ways, one after the other. The result fills with their prompts. */
function googleWindows(...outcomes: SignInOutcome[]): string[] {
  const prompts: string[] = [];
  // What push returns is the new length, so the first prompt takes outcome 0, the second outcome
  // 1.
  vi.stubGlobal('google', { accounts: googleAccounts((prompt) => outcomes[prompts.push(prompt) - 1]) });
  return prompts;
}

function insideHost(oauth?: DesktopBridge['oauth']): void {
  vi.stubGlobal('vantrelDesktop', { invoke: async () => null, oauth });
}

test('a setting counts before the built-in default, and the desktop client only inside the host', async () => {
  const { effectiveGoogleClientId, effectiveGoogleDesktopSecret, effectiveMicrosoftClientId } = await loadPage();
  // The functions look for the host at each call, so the same page gives other answers once the
  // bridge is there.
  const inForce = (config: object) =>
    [effectiveGoogleClientId, effectiveGoogleDesktopSecret, effectiveMicrosoftClientId].map((read) => read(config));
  const settings = { googleClientId: 'w', googleDesktopClientId: 'd', googleDesktopClientSecret: 's', msClientId: 'm' };
  vi.stubEnv('VITE_GOOGLE_CLIENT_ID', 'W');
  vi.stubEnv('VITE_GOOGLE_DESKTOP_CLIENT_ID', 'D');
  vi.stubEnv('VITE_GOOGLE_DESKTOP_CLIENT_SECRET', 'S');
  vi.stubEnv('VITE_MS_CLIENT_ID', 'M');

  expect(inForce(settings)).toEqual(['w', null, 'm']);
  // An empty setting counts as none and gives way to the built-in default.
  expect(inForce({ googleClientId: '', msClientId: '' })).toEqual(['W', null, 'M']);
  insideHost();
  expect(inForce(settings)).toEqual(['d', 's', 'm']);
  expect(inForce({ googleClientId: 'w' })).toEqual(['D', 'S', 'M']);
});

test.each([
  ['gdrive', 'VITE_GOOGLE_CLIENT_ID', 'No Google client ID.'],
  ['onedrive', 'VITE_MS_CLIENT_ID', 'No Microsoft application (client) ID.'],
] as const)('%s without a client id says where to add one', async (provider, buildSetting, message) => {
  // Emptied so that an id set where the tests run cannot let the sign-in go on.
  vi.stubEnv(buildSetting, '');
  await expect((await loadPage()).cloudClient(provider, {}).signIn()).rejects.toThrow(message);
});

describe('Google in a browser', () => {
  const config = { googleClientId: 'web' };

  test('requests at the same time share one window, and its token serves until its last minute', async () => {
    const prompts = googleWindows({ token: 'first' }, { token: 'second' }, { token: 'third' });
    const client = (await loadPage()).cloudClient('gdrive', config);
    const token = async () => (await client.account()).name;
    expect(await Promise.all([token(), token(), token()])).toEqual(['first', 'first', 'first']);
    pass(58);
    expect(await token()).toBe('first');
    // Now 59 minutes have passed since the first token, and the client asks for another one.
    pass(1);
    expect(await token()).toBe('second');
    // Signing in opens a window although the second token is still fresh, and asks for consent,
    // where the two requests before it had an empty prompt.
    await client.signIn();
    expect(await token()).toBe('third');
    expect(prompts).toEqual(['', '', 'consent']);
  });

  test('a sign-in outlives a reload, but not another client id or the last minute', async () => {
    googleWindows({ token: 'first' });
    await (await loadPage()).cloudClient('gdrive', config).signIn();

    const { cloudClient } = await loadPage();
    expect(await cloudClient('gdrive', config).resume()).toBe(true);
    // The key is made of provider and client id, here "gdrive|web", so an equal copy of the
    // settings finds the same client.
    expect(cloudClient('gdrive', { ...config })).toBe(cloudClient('gdrive', config));
    expect(await cloudClient('gdrive', { googleClientId: 'other' }).resume()).toBe(false);
    pass(59);
    expect(await (await loadPage()).cloudClient('gdrive', config).resume()).toBe(false);
  });

  test.each<[SignInOutcome, string]>([
    ['popup_closed', 'Google sign-in was cancelled.'],
    ['popup_failed_to_open', 'The browser blocked the Google sign-in window.'],
    [{ error: 'access_denied' }, 'Google sign-in: access_denied'],
  ])('%j ends all who wait, and the next try begins anew', async (outcome, message) => {
    googleWindows(outcome, { token: 'second' });
    const client = (await loadPage()).cloudClient('gdrive', config);
    // Both calls start before the window ends. Had each opened its own, the second would get a
    // token and not reject.
    await Promise.all([client.account(), client.account()].map((asked) => expect(asked).rejects.toThrow(message)));
    expect((await client.account()).name).toBe('second');
  });

  test('the script that could not be loaded without a network is loaded when that is back', async () => {
    const append = vi.fn((script: { onerror: () => void; onload: () => void }) => script.onerror());
    vi.stubGlobal('document', { createElement: () => ({}), head: { append } });
    const client = (await loadPage()).cloudClient('gdrive', config);
    await expect(client.signIn()).rejects.toThrow('Could not load Google sign-in. Check the internet connection.');

    append.mockImplementation((script) => {
      googleWindows({ token: 'first' });
      script.onload();
    });
    expect((await client.account()).name).toBe('first');
  });
});

describe('inside the desktop host', () => {
  test.each([
    ['gdrive', 'Google'],
    ['onedrive', 'Microsoft'],
  ] as const)('%s asks the user only when the host has no token, or to sign in', async (provider, company) => {
    // Read in step with the commands: two nulls are a missing token and a cancelled sign-in, the
    // third null and "asked" serve both callers at once, "stored" comes after the hour, and "asked
    // again" answers the explicit sign-in.
    const answers = [null, null, null, 'asked', 'stored', 'asked again'];
    const commands: string[] = [];
    insideHost(async (command) => {
      const token = answers[commands.push(command) - 1];
      return token ? { access_token: token } : null;
    });
    const client = (await loadPage()).cloudClient(provider, { googleDesktopClientId: 'desktop', msClientId: 'ms' });
    const token = async () => (await client.account()).name;

    await expect(token()).rejects.toThrow(`${company} sign-in was cancelled.`);
    expect(await Promise.all([token(), token()])).toEqual(['asked', 'asked']);
    pass(60);
    expect(await token()).toBe('stored');
    await client.signIn();
    expect(await token()).toBe('asked again');
    expect(commands).toEqual(['token', 'signIn', 'token', 'signIn', 'token', 'signIn']);
  });

  test('a corrected secret reaches the client that is already in use', async () => {
    insideHost(async (_command, { clientSecret }) => {
      if (clientSecret === 'right') return { access_token: 'token' };
      throw new Error("Error invoking remote method 'oauth': Error: The secret is wrong.");
    });
    const { cloudClient } = await loadPage();
    const client = cloudClient('gdrive', { googleDesktopClientId: 'desktop', googleDesktopClientSecret: 'wrong' });
    await expect(client.signIn()).rejects.toEqual(new Error('The secret is wrong.'));
    // The result is not needed: the call puts the new secret under the same key, and the client in
    // use reads it from there at its next sign-in.
    cloudClient('gdrive', { googleDesktopClientId: 'desktop', googleDesktopClientSecret: 'right' });
    await expect(client.signIn()).resolves.toBeUndefined();
  });
});
