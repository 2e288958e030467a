/*
 * Runs the built application from a host of its own and takes that host away, makes it busy or
 * gives it another build, to see what the service worker does. The `host` fixture starts a server
 * for each test, and the tests steer it through `isBusy`, `folder` and `stop`. What is kept lives
 * in the cache `vantrel-app-v1`, which the helpers read and prune from within the page. A test
 * that goes on without the host first has to wait until all is kept, or files would be missing.
 */
import { createHash } from 'node:crypto';
import { test as base, expect, type Page } from '@playwright/test';
import { quickBrowserOptions } from '../scripts/chromium.mjs';
import { ifcFile } from '../src/interchange/models/ifc/ifc-file.fixture';
import { chooseFile, fromFileMenu } from './files';
import { activityRows } from './p6-screen';
import { failOnPageErrors, status } from './screen';
import { buildInto, startWebHost, type WebHost } from './web-host';

const test = base.extend<{ host: WebHost }>({
  host: async ({ page }, use) => {
    // This runs before the scripts of each page that is loaded. `??=` sets the configuration only
    // where none is stored, so a later load does not overwrite what the application has saved.
    await page.addInitScript(() => {
      localStorage['vantrel.config.v1'] ??= '{"configured":true,"mode":"p6"}';
    });
    const host = await startWebHost('dist');
    await use(host);
    // Two tests stop the host themselves, so `stop` has to bear a second call.
    host.stop();
  },
});

// The context's own `ignoreHTTPSErrors` does not reach the script of a service worker.
test.use({ launchOptions: quickBrowserOptions('--ignore-certificate-errors') });
test.beforeEach(failOnPageErrors);

const menuBar = (page: Page) => page.getByRole('menubar');
/**
 * Looks through all caches of the origin, and gives undefined while the address is not kept.
 */
const keptText = (page: Page, address: string) =>
  page.evaluate(async (address) => (await caches.match(address))?.text(), address);
/** Some of the old release may not have been kept before the new one came. */
const dropKept = (page: Page, name: string) =>
  page.evaluate(async (name) => {
    const cache = await caches.open('vantrel-app-v1');
    // Any address that contains the name is dropped, so the caller need not know the full name of
    // a built file.
    for (const { url } of await cache.keys()) if (url.includes(name)) await cache.delete(url);
  }, name);
/**
 * A worker that is still installing is not looked at, and until then the old one counts as active.
 * The caller therefore waits first for the kept text to change.
 */
const hasNewestWorkerTakenOver = (page: Page) =>
  page.evaluate(async () => {
    const { waiting, active } = await navigator.serviceWorker.ready;
    return !waiting && active?.state === 'activated';
  });

/** The page of the course comes last, after all files. */
async function untilAllIsKept(page: Page): Promise<void> {
  // Opening a cache that does not exist creates it, so polling before the worker has begun gives
  // an empty list and no error.
  const kept = () => page.evaluate(async () => (await (await caches.open('vantrel-app-v1')).keys()).map((r) => r.url));
  await expect.poll(kept, { timeout: 90_000 }).toContainEqual(expect.stringMatching(/learn\/index\.html$/));
}

test('after one visit all of the application works without its host', async ({ page, host }) => {
  test.slow();
  await page.goto(host.home);
  await untilAllIsKept(page);
  // The reload shows "Back soon" although everything is kept. The kept files are put to the test
  // only once the host has stopped.
  host.isBusy = true;
  await page.reload();
  await expect(page.getByText('Back soon')).toBeVisible();
  host.stop();

  const failed: string[] = [];
  // Listening starts after the host has stopped, so that what failed during the busy reload is not
  // counted.
  page.on('requestfailed', (request) => {
    // What is still on its way when the page is left is called off, and is no failure.
    if (request.resourceType() !== 'fetch' && request.failure()?.errorText !== 'net::ERR_ABORTED')
      failed.push(request.url());
  });
  // Addresses that name no file, with a query or a further folder, must open the application too.
  for (const address of ['', 'never-visited?at=all', 'never/visited']) {
    await page.goto(host.home + address);
    await expect(menuBar(page)).toBeVisible();
  }
  await page.getByRole('button', { name: 'or a small RC building' }).click();
  await expect(activityRows(page).first()).toBeVisible();
  await page.getByRole('radio', { name: '4D' }).click();
  await expect(page.locator('.viewport canvas').first()).toBeVisible();
  const content = Buffer.from(await ifcFile({ boxes: [{ name: 'Wall', center: [0, 1.5, 0], size: [4, 3, 0.2] }] }));
  await chooseFile(page, { name: 'wall.ifc', content }, fromFileMenu(page, 'Import 3D model…'));
  await page.getByRole('button', { name: 'OK' }).click({ timeout: 90_000 });
  await expect(status(page)).toContainText('Loaded wall.ifc: 1 element', { timeout: 90_000 });
  await page.getByTitle(/^Settings/).click();
  const licences = page.waitForEvent('popup');
  await page.getByRole('dialog').getByRole('link', { name: 'Licences of all' }).click();
  await expect((await licences).getByText('The source of web-ifc is at')).toBeVisible();
  expect(failed).toEqual([]);

  const session = await page.context().newCDPSession(page);
  const { installabilityErrors } = await session.send('Page.getInstallabilityErrors');
  // Playwright's contexts count as incognito, so this one error says nothing about the
  // application.
  expect(installabilityErrors.filter(({ errorId }) => errorId !== 'in-incognito')).toEqual([]);

  await page.goto(`${host.home}learn/index.html`);
  await expect(page.getByRole('heading', { name: 'Course map' })).toBeVisible();

  // These two belong to the host alone. If the worker answered them with a kept page, `goto` would
  // succeed instead of being refused.
  for (const address of ['api/status', 'auth.html']) {
    await expect((await page.context().newPage()).goto(host.home + address)).rejects.toThrow('ERR_CONNECTION_REFUSED');
  }
});

test('nothing is registered without HTTPS, nor in the phone shell', async ({ page, host }) => {
  await page.addInitScript(() => {
    // Stands in for the phone shell, and says it is native only where the address ends in #phone.
    const Capacitor = { isNativePlatform: () => location.hash === '#phone' };
    // It never answers, so nothing is asked of a worker that does not exist.
    const register = () => new Promise(() => sessionStorage.setItem('registered', 'yes'));
    Object.assign(window, { Capacitor });
    Object.assign(navigator.serviceWorker, { register });
  });
  const registers = async (address: string) => {
    // A page that is left while it loads something reports that as an error.
    await page.goto(address, { waitUntil: 'networkidle' });
    return page.evaluate(() => 'registered' in sessionStorage);
  };
  expect(await registers('/')).toBe(false);
  expect(await registers(`${host.home}#phone`)).toBe(false);
  // The mark stays in the session storage of this origin, so the address that does register has to
  // come last. Its query also makes the browser load the page anew; a change of the hash alone
  // would not.
  expect(await registers(`${host.home}?browser`)).toBe(true);
});

test('a new release with a sign-in replaces the kept one, and opens for the right pair only', async ({
  page,
  host,
}) => {
  // The digest is taken over user name, colon and password, and is built into the gated release.
  const digest = createHash('sha256').update('demo:open sesame').digest('hex');
  const gated = await buildInto(test.info().outputPath('gated'), {
    VITE_SIGN_IN_DIGEST: digest,
    VITE_SIGN_IN_FORM_NOTE: 'Ask Ana.',
  });
  const user = page.getByLabel('User name');
  const password = page.getByLabel('Password');
  const button = page.getByRole('button', { name: 'Sign in' });

  await test.step('the new release is kept at its first visit, though the old worker is still busy', async () => {
    await page.goto(host.home);
    await untilAllIsKept(page);
    const before = await keptText(page, host.home);
    host.folder = gated;
    // A sign-in kept from another build must not open the gate of this one.
    await page.evaluate(() => localStorage.setItem('vantrel.login.v1', 'the digest of another build'));
    // Takes effect at the next load, which is the press of Reload below. The request then keeps
    // the old worker busy, and the empty catch swallows its failure when the host stops.
    await page.addInitScript(() => void fetch('assets/endless.js').catch(() => {}));
    // The shortcut below needs this file. The kept copy is gone and the host already serves the
    // other build, which brings up the message about a newer version.
    await dropKept(page, 'dashboards-page');
    await page.keyboard.press('Control+Alt+4');
    await expect(page.getByRole('alert')).toContainText('a newer version has been installed');
    await page.getByRole('button', { name: 'Reload' }).click();
    await expect.poll(() => keptText(page, host.home), { timeout: 90_000 }).not.toBe(before);
    // This ends the old worker's last request. A reload in the midst of the handing over can hang.
    host.stop();
    await expect.poll(() => hasNewestWorkerTakenOver(page), { timeout: 90_000 }).toBe(true);
    await page.reload();
  });

  await test.step('the gate is closed, and the keys of the shell rest', async () => {
    await expect(user).toBeFocused();
    await expect(page.getByText('Ask Ana.')).toBeVisible();
    // `dispatchEvent` gives false once a listener has called `preventDefault`. True therefore
    // means that the shell did not take Ctrl+S while the gate is closed.
    const isLeftAlone = await page.evaluate(() =>
      document.body.dispatchEvent(
        new KeyboardEvent('keydown', { key: 's', ctrlKey: true, bubbles: true, cancelable: true }),
      ),
    );
    expect(isLeftAlone).toBe(true);
    // The space at the end counts in a password but not around a user name: " demo " stays as it
    // is below, and the pair is right as soon as the password loses its space.
    await password.fill('open sesame ');
    await expect(button).toBeDisabled();
    await user.fill(' demo ');
    await button.click();
    await expect(page.getByRole('alert')).toHaveText('The user name or password is not correct.');
    await password.press('End');
    await password.press('Backspace');
    await expect(page.getByRole('alert')).toBeHidden();
  });

  await test.step('without SHA-256 the form says so and can be used again', async () => {
    // An own property hides the `subtle` of the prototype, so deleting it later brings the real
    // one back.
    await page.evaluate(() => Reflect.defineProperty(crypto, 'subtle', { value: undefined, configurable: true }));
    await button.click();
    await expect(page.getByRole('alert')).toContainText('needs a secure connection');
    await expect(button).toBeEnabled();
    await page.evaluate(() => Reflect.deleteProperty(crypto, 'subtle'));
  });

  await test.step('the right pair opens it, for later starts too', async () => {
    await password.press('Enter');
    await expect(menuBar(page)).toBeVisible();
    // The digest is what is stored, and the reload below opens without asking again.
    expect(await page.evaluate(() => localStorage['vantrel.login.v1'])).toBe(digest);
    await page.reload();
    await expect(menuBar(page)).toBeVisible();
  });
});
